#pragma once

#include <QHash>
#include <QStringList>

// Finds files as FindFile does, for a question that asks for many: it lists no folder twice, and so notices
// nothing that comes or goes meanwhile.
class TFileSearch {
public:
    QString Find(const QString &path);       // "" when there is none
    QString FindLatest(const QString &path); // of those that only letter case tells apart
    QString AsOnDisk(const QString &path);   // the path itself when there is none

private:
    struct TFolder {
        QString Path;
        QHash<QString, QStringList> Names; // by their small letters
    };
    const TFolder &List(const QString &path);

    QHash<QString, TFolder> m_Folders;
};
