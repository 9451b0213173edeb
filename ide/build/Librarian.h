#pragma once

#include <QStringList>

#include <optional>

class TBuildHost;
class TProjectManager;

// The properties in which the chip maker's librarian differs from that of the external C compiler.
struct TLibraryKind {
    const char *Program, *Add, *Delete;
    const char *LibraryFilter, *MemberFilter; // for file dialogs
    QStringList MemberExtensions;
};

// Creates, changes and lists libraries. Uses either the chip maker's librarian or that of the external C
// compiler.
class TLibrarian {
public:
    explicit TLibrarian(TBuildHost &host); // uses the chip maker's librarian
    TLibrarian(TBuildHost &host, const QString &externalCompiler);
    const TLibraryKind &Kind() const { return m_Kind; }

    // CreateLibrary() and DeleteMembers() show the librarian's messages in the output list. They return false
    // if the librarian reports errors or could not run.

    // Creates the library, or adds the objects to an existing library. "sources" may contain the source file
    // of each object. If two objects have the same name, the error message then mentions the source files
    // instead of the objects.
    bool CreateLibrary(const QString &library, const QStringList &objects, const QStringList &sources = {});
    bool DeleteMembers(const QString &library, const QStringList &members);
    std::optional<QStringList> ListLibrary(const QString &library);

private:
    // Runs the librarian and returns the lines that it prints. If the librarian does not finish, shows the
    // message "failure". Returns nothing if the librarian did not run or did not finish.
    std::optional<QStringList> Run(const QStringList &arguments, const QString &failure);
    bool CollectERRORInformation(const QStringList &output); // shows the lines; returns false on errors

    TBuildHost &m_Host;
    const TLibraryKind &m_Kind;
    QString m_Compiler; // the external C compiler; "" if it is not used or not found
    QString m_Folder;   // the folder that contains the librarian
};

// Returns the names of the files in a library of the external C compiler.
QStringList MembersOfLpp(const QByteArray &library);

TLibrarian LibrarianOf(TBuildHost &host, const TProjectManager &project);
QString LibraryOf(const TProjectManager &project);     // the path of the library that the project creates
QStringList SourcesOf(const TProjectManager &project); // the files that a build compiles or assembles
QStringList ObjectsOf(const TProjectManager &project); // the object files of SourcesOf(), in the same order
// Returns the object files for the library of a library project: the objects of the project's source files,
// and the objects that the project lists as additional members.
QStringList MembersOf(const TProjectManager &project);
// Returns an error message if two source files would have the same object file, or if two members of the
// project's library would have the same name. Returns "" if there is no such conflict.
QString ObjectNameConflict(const TProjectManager &project);
// Creates the library of a project that the chip maker's toolchain builds. Any existing library is replaced.
// Call this after a successful build.
bool MakeProjectLibrary(TBuildHost &host, const TProjectManager &project);
