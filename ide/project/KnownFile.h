#pragma once

#include <QDateTime>

// A file as the program has last read or written it, so that it notices what others write.
class TKnownFile {
public:
    void Know(const QString &path); // it has been read or written just now
    bool IsChanged() const;         // holds something else now; one that is gone does not
    bool IsNews();                  // the same, but once each time that somebody writes it

private:
    QString m_Path;
    QByteArray m_Content;
    QDateTime m_Age; // of the version that was looked at last
};
