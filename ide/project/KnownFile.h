#pragma once

#include <QString>

// A file as the program has last read or written it, so that it notices what others write.
class TKnownFile {
public:
    void Know(const QString &path); // it has been read or written just now
    bool IsChanged() const;         // has another content since; one that is gone has none
    bool IsNews();                  // the same, but once for each content: a "No" holds until the next one

private:
    QString m_Path;
    QByteArray m_Content, m_Told;
};
