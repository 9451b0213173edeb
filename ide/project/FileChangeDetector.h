#pragma once

#include "platform/FileStamp.h"

#include <QString>

#include <optional>

// A file as the program has last read or written it, so that it notices what others write.
class TFileChangeDetector {
public:
    TFileChangeDetector() = default;
    explicit TFileChangeDetector(const QString &path); // as it is just now
    // As the program has just written it. Others may have done so since.
    TFileChangeDetector(const QString &path, const QByteArray &written);

    const QByteArray &Content() const { return m_Content; }
    bool IsChanged() const; // holds something else now; one that is gone does not
    bool TakeNewVersion();  // once each time that somebody writes something else; hardly ever reads it
    bool TakeChange() { return TakeNewVersion() && IsChanged(); }
    void ReportAgain(); // what TakeNewVersion has told

private:
    QString m_Path;
    TFileStamp m_Stamp;
    std::optional<QByteArray> m_Seen; // the version that was looked at last
    QByteArray m_Content;
};
