#pragma once

#include "platform/FileStamp.h"

#include <QString>

#include <optional>

// Remembers the content of a file as this program has last read or written it, and notices when another
// program changes the file.
class TFileChangeDetector {
public:
    TFileChangeDetector() = default;
    explicit TFileChangeDetector(const QString &path); // remembers the current content
    // Use this constructor for a file that this program has just written. If another program has replaced the
    // content in the meantime, the next check reports a change.
    TFileChangeDetector(const QString &path, const QByteArray &written);

    const QByteArray &Content() const { return m_Content; } // the remembered content

    // Returns true if the content of the file differs from the remembered content. Returns false if the file
    // has been deleted.
    bool IsChanged() const;

    // Returns true once for each new version of the file, even if it is equal to the remembered content. This
    // function can be called often, because it only reads the file if its size or times have changed.
    bool TakeNewVersion();
    // Like TakeNewVersion(), but ignores versions that are equal to the remembered content.
    bool TakeChange() { return TakeNewVersion() && IsChanged(); }
    void ReportAgain(); // lets TakeNewVersion() report the current version once more

private:
    QString m_Path;
    TFileStamp m_Stamp;
    std::optional<QByteArray> m_Seen; // the version that TakeNewVersion() read last
    QByteArray m_Content;
};
