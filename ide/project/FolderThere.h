#pragma once

#include <QHash>
#include <QStringList>

bool IsForeignPath(const QString &path); // has a drive or a server, so it stems from another machine

// The path that leads to the same place from another folder: below it, beside it or above. Either folder may
// be on another machine. Unchanged where no such path leads there.
QString MovedPath(const QString &path, const QString &from, const QString &to);

// The folder that a project had on the machine that stored it. What its file names there by full paths, with
// a drive or a server, leads nowhere here until it is moved to the project's folder of today.
class TFolderThere {
public:
    // The names tell it: what lay below that folder lies below the one here. Listed files tell most.
    TFolderThere(const QString &here, const QStringList &listed, const QStringList &others);

    QString Path; // "" when no name tells it

    // How a file from there is listed here: relative below the project's folder. Names that cannot lead to
    // one, and others, stay as they are.
    QString EntryHere(const QString &name, bool isFolder = false);

private:
    QString m_Here;
    QHash<QString, QHash<QString, QString>> m_Entries; // of each folder, by their names in small letters

    QString FolderWithSameFiles(const QString &here, const QStringList &listed, const QStringList &others);
    QString Find(const QString &path);
};
