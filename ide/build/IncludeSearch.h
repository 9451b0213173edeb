#pragma once

#include "platform/FileSearch.h"
#include "platform/Paths.h"

#include <QHash>
#include <QStringList>

// Finds included files in the same way as the tools: first in the folder of the source file, then in the
// include folders. Ignores the case of file names.
class TIncludeSearch {
public:
    explicit TIncludeSearch(const QStringList &folders) : m_Folders(folders) {}

    QString Find(const QString &name, const QString &sourceFolder) { // returns "" if the file is missing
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
    QHash<QString, QString> m_Found; // a cache; the keys consist of the source folder and the name
};
