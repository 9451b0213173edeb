#pragma once

#include <QHash>
#include <QStringList>

// Finds files by name, ignoring case. Like FindFile(), but faster for many files: each folder is read only
// once, so files that are created or deleted later are not noticed.
class TFileSearch {
public:
    // Returns the path as it is spelled on the disk, or "" if there is no such file.
    QString Find(const QString &path);
    // Like Find(), but if several names differ only in case, returns the file that was modified last.
    QString FindLatest(const QString &path);
    // Like Find(), but returns the path unchanged if there is no such file.
    QString AsOnDisk(const QString &path);

private:
    struct TFolder {
        QString Path;
        QHash<QString, QStringList> Names; // maps a lower-case name to all matching names on the disk
    };
    const TFolder &List(const QString &path);

    QHash<QString, TFolder> m_Folders;
};
