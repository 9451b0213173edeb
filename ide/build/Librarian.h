#pragma once

#include <QStringList>

#include <optional>

class TBuildHost;
class TProjectManager;

// How the librarians differ.
struct TLibraryKind {
    const char *Program, *Add, *Delete;
    const char *LibraryFilter, *MemberFilter; // of file dialogs
    QStringList MemberExtensions;
};

// The librarian of the maker's toolchain, or that of the outside C compiler.
class TLibrarian {
public:
    explicit TLibrarian(TBuildHost &host); // the maker's
    TLibrarian(TBuildHost &host, const QString &externalCompiler);
    const TLibraryKind &Kind() const { return m_Kind; }

    // What the librarian says stands in the output list. False: it reports an error, or could not run, which
    // was told.

    // Makes the library, or adds the objects to it. Who gives their sources finds those in the errors.
    bool CreateLibrary(const QString &library, const QStringList &objects, const QStringList &sources = {});
    bool DeleteMembers(const QString &library, const QStringList &members);
    std::optional<QStringList> ListLibrary(const QString &library);

private:
    std::optional<QStringList> Run(const QStringList &arguments, const QString &failure);
    bool CollectERRORInformation(const QStringList &output);

    TBuildHost &m_Host;
    const TLibraryKind &m_Kind;
    QString m_Compiler; // when its librarian is used
    QString m_Folder;   // of the program
};

// The files in a library of the outside C compiler.
QStringList MembersOfLpp(const QByteArray &library);

TLibrarian LibrarianOf(TBuildHost &host, const TProjectManager &project);
QString LibraryOf(const TProjectManager &project);
QStringList SourcesOf(const TProjectManager &project); // that a build translates
QStringList ObjectsOf(const TProjectManager &project); // one of each
// Returns the objects in the library of a library project: those of its sources, and those that the project
// lists.
QStringList MembersOf(const TProjectManager &project);
// Names two sources of which a build would keep one object alone; "" when there are none.
QString ObjectNameConflict(const TProjectManager &project);
// Makes the library anew from the last build and the objects that the project lists.
bool MakeProjectLibrary(TBuildHost &host, const TProjectManager &project);
