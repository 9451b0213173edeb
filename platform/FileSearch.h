#pragma once

#include <QHash>
#include <QStringList>

// Finds files even if their names differ in upper and lower case, like FindFile(), but is faster for many
// files. It reads each folder only once, so it does not notice files that are created or deleted later.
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
        QHash<QString, QStringList> Names; // the names on the disk, by their lower-case form
    };
    const TFolder &List(const QString &path);

    QHash<QString, TFolder> m_Folders;
};
