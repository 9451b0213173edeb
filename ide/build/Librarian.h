#pragma once

#include <QStringList>

#include <optional>

class TBuildHost;
class TProjectManager;

// The librarian of the maker's toolchain.
class TLibrarian {
public:
    explicit TLibrarian(TBuildHost &host) : m_Host(host) {}

    // What the librarian says stands in the output list. False: it reports an error, or could not run, which
    // was told.
    bool CreateLibrary(const QString &library, const QStringList &objects); // or adds them to it
    bool DeleteMembers(const QString &library, const QStringList &members);
    std::optional<QStringList> ListLibrary(const QString &library);

private:
    std::optional<QStringList> Run(const QStringList &arguments, const QString &failure);
    bool CollectERRORInformation(const QStringList &output);

    TBuildHost &m_Host;
};

QString LibraryOf(const TProjectManager &project);
QStringList ObjectsOf(const TProjectManager &project); // of its sources
// Makes the library anew from the last build and the objects that the project lists.
bool MakeProjectLibrary(TBuildHost &host, const TProjectManager &project);
