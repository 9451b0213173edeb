#pragma once

#include "platform/FileSearch.h"
#include "platform/Paths.h"

#include <QHash>
#include <QStringList>

// Finds included files in the same way as the tools: first in the folder of the source, then in the include
// folders, in any letter case.
class TIncludeSearch {
public:
    explicit TIncludeSearch(const QStringList &folders) : m_Folders(folders) {}

    QString Find(const QString &name, const QString &sourceFolder) { // "" if the file is missing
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
    QHash<QString, QString> m_Found; // cache, by source folder and name
};
