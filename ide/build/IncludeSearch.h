#pragma once

#include "platform/FileSearch.h"
#include "platform/Paths.h"

#include <QHash>
#include <QStringList>

// Where the tools find a file that a source includes: beside the source, then in the folders, in whatever
// letter case.
class TIncludeSearch {
public:
    explicit TIncludeSearch(const QStringList &folders) : m_Folders(folders) {}

    QString Find(const QString &name, const QString &sourceFolder) { // "" when it is missing
        const QString key = JoinPath(sourceFolder, name);
        if (const auto known = m_Found.constFind(key); known != m_Found.constEnd()) return *known;
        QString found = m_Files.Find(key);
        for (const QString &folder : m_Folders)
            if (found.isEmpty()) found = m_Files.Find(JoinPath(folder, name));
        return m_Found[key] = found;
    }

private:
    QStringList m_Folders;
    TFileSearch m_Files;
    QHash<QString, QString> m_Found; // by folder and name: many sources include the same files
};
