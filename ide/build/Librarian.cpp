#include "ide/build/Librarian.h"

#include "ide/build/BuildHost.h"
#include "ide/build/BuildMessages.h"
#include "ide/build/BuildResult.h"
#include "ide/build/BuildVariant.h"
#include "ide/build/RunProcess.h"
#include "ide/picc/PiccSearch.h"
#include "ide/project/BuildPaths.h"
#include "ide/project/ProjectManager.h"
#include "ide/texts/Multilanguage.h"
#include "platform/Files.h"
#include "platform/Process.h"
#include "platform/Text.h"

#include <QDir>
#include <QFileInfo>
#include <QHash>
#include <QRegularExpression>

static const TLibraryKind Fennlib{"Fennlib.exe", "a", "d", "Library file(*.lib)", "O file(*.o)", {".o"}};
static const TLibraryKind Libr{
    "Libr.exe",     "r", "d", "C Library file(*.lpp);;Library file(*.lib)", "p1 file(*.p1);;Obj file(*.obj)",
    {".p1", ".obj"}};

TLibrarian::TLibrarian(TBuildHost &host)
    : m_Host(host), m_Kind(Fennlib), m_Folder(ProgramFolder() + "Library/CHIPLIB") {}

TLibrarian::TLibrarian(TBuildHost &host, const QString &externalCompiler)
    : m_Host(host), m_Kind(Libr), m_Compiler(externalCompiler), m_Folder(BinFolderOf(externalCompiler)) {}

std::optional<QStringList> TLibrarian::Run(const QStringList &arguments, const QString &failure) {
    const QString tool = m_Folder.isEmpty() ? QString() : FindProgram(m_Folder, m_Kind.Program);
    if (tool.isEmpty()) {
        m_Host.ShowMessage(m_Kind.Program + QString(" dose not exists."));
        return {};
    }
    if (!m_Compiler.isEmpty() && !m_Host.ConfirmCompiler(m_Compiler)) return {};
    QByteArray output;
    if (!RunProgram(tool, arguments, TimeLimitFor(arguments, m_Host.ToolTimeLimitMs), {}, &output, [this] {
             m_Host.WhileToolRuns();
         }).Ran()) {
        m_Host.ShowMessage(failure);
        return {};
    }
    return DecodeMessages(output).remove('\r').split('\n');
}

bool TLibrarian::CollectERRORInformation(const QStringList &output) {
    QStringList lines;
    TMessageCount count;
    for (const QString &line : output)
        if (const QString text = Trimmed(line); !text.isEmpty()) lines << text;
    count.Add(lines);
    m_Host.AddOutput(lines << count.Summary());
    return count.Errors == 0;
}

// Returns an error message if two objects have the same path or, in a library, the same file name. The
// message names their source files: sources[i] is the source file of objects[i]. Returns "" if there is no
// conflict. Ignores case, because some file systems do.
static QString SharedObjectError(const QStringList &sources, const QStringList &objects, bool isLibrary) {
    const char *const error =
        isLibrary ? "Error: %1 and %2 have the same name in the library. Please rename one of them."
                  : "Error: %1 and %2 have the same object file. Please rename one of them.";
    QHash<QString, QString> owners;
    for (qsizetype i = 0; i < objects.size(); ++i) {
        QString &owner = owners[(isLibrary ? FileNameOf(objects[i]) : objects[i]).toLower()];
        if (!owner.isEmpty()) return QString(error).arg(owner, sources[i]);
        owner = sources[i];
    }
    return {};
}

bool TLibrarian::CreateLibrary(const QString &library, const QStringList &objects,
                               const QStringList &sources) {
    if (objects.isEmpty()) return false;
    if (const QString error = SharedObjectError(sources.isEmpty() ? objects : sources, objects, true);
        !error.isEmpty())
        return CollectERRORInformation({error});
    QStringList missing, arguments{m_Kind.Add, QDir::toNativeSeparators(library)};
    for (const QString &object : objects) {
        arguments << QDir::toNativeSeparators(object);
        if (!QFile::exists(object)) missing << "Error: " + arguments.last() + " is missing";
    }
    if (!missing.isEmpty()) return CollectERRORInformation(missing);
    if (!RemoveDanglingLink(library)) return CollectERRORInformation({"Error: cannot write " + library});
    const auto output = Run(arguments, "Fail to create library.");
    return output && CollectERRORInformation(*output) && QFile::exists(library);
}

bool TLibrarian::DeleteMembers(const QString &library, const QStringList &members) {
    const auto output = Run(QStringList{m_Kind.Delete, QDir::toNativeSeparators(library)} + members,
                            "Fail to delete file from library.");
    return output && CollectERRORInformation(*output);
}

std::optional<QStringList> TLibrarian::ListLibrary(const QString &library) {
    if (&m_Kind == &Libr) return MembersOfLpp(ReadFile(library).value_or(QByteArray()));
    auto output = Run({"l", QDir::toNativeSeparators(library)}, "Fail to list library contents.");
    if (output && output->last().isEmpty()) output->removeLast();
    return output;
}

// Each name in the library ends with a zero byte. The names of ".p1" files follow a "^", and all other files
// have absolute paths. Only the names are decoded, not the binary data before them: in Chinese code pages,
// the last byte of this data could be mistaken for the first half of a character.
QStringList MembersOfLpp(const QByteArray &library) {
    static const QRegularExpression member(R"(\^(.+\.p1.*)$|([A-Za-z]:\\.*)$|^(/.*)$)");
    QStringList members;
    for (const QByteArray &bytes : library.split('\0'))
        if (const auto match = member.match(QString::fromLatin1(bytes)); match.hasMatch())
            members << DecodeText(match.captured(match.lastCapturedIndex()).toLatin1(), g_iLanguage).Text;
    members.removeDuplicates();
    return members;
}

TLibrarian LibrarianOf(TBuildHost &host, const TProjectManager &project) {
    return UsesExternalCompiler(project) ? TLibrarian(host, FindPicc(project.m_PiccPath)) : TLibrarian(host);
}

QString LibraryOf(const TProjectManager &project) {
    return ReplaceFileExtension(project.ProjectFile(), UsesExternalCompiler(project) ? ".lpp" : ".lib");
}

// Returns the source files that are compiled or assembled, as the project lists them. If the external C
// compiler builds the project, assembler files are left out, because this compiler does not support them.
static QStringList SourceEntries(const TProjectManager &project) {
    if (UsesExternalCompiler(project)) return project.m_CFiles;
    if (IsCProject(project)) return project.m_CFiles + project.m_AsmFiles;
    return project.m_AsmFiles;
}

QStringList SourcesOf(const TProjectManager &project) { return project.PathsOnDisk(SourceEntries(project)); }

// The external C compiler writes all objects into the same folder, wherever the source files are.
QStringList ObjectsOf(const TProjectManager &project) {
    QStringList objects;
    for (const QString &entry : SourceEntries(project))
        objects << (UsesExternalCompiler(project)
                        ? project.AbsolutePath("DEBUGFILE/" + BareNameOf(project.PathOnDisk(entry)) + ".p1")
                        : OutputStem(project.m_ProjectFolder, entry) + ".o");
    return objects;
}

// Returns the objects that the project lists as additional members of its library.
static QStringList ListedObjects(const TProjectManager &project) {
    const QStringList own = ObjectsOf(project);
    const TLibraryKind &kind = UsesExternalCompiler(project) ? Libr : Fennlib;
    QStringList objects;
    for (const QString &entry : project.m_LibFiles)
        if (const QString object = project.PathOnDisk(entry);
            kind.MemberExtensions.contains(ExtensionOf(entry).toLower()) &&
            !own.contains(object, Qt::CaseInsensitive))
            objects << object;
    objects.removeDuplicates(); // the project may list a file twice, in different spellings
    return objects;
}

QStringList MembersOf(const TProjectManager &project) { return ObjectsOf(project) + ListedObjects(project); }

QString ObjectNameConflict(const TProjectManager &project) {
    const bool isLibrary = project.IsLibraryProject();
    const QStringList listed = isLibrary ? ListedObjects(project) : QStringList();
    return SharedObjectError(SourcesOf(project) + listed, ObjectsOf(project) + listed, isLibrary);
}

bool MakeProjectLibrary(TBuildHost &host, const TProjectManager &project) {
    const QString library = LibraryOf(project);
    // Deletes any existing library, because the librarian would keep the old objects in it.
    if (!QFile::remove(library) && QFileInfo::exists(library)) {
        host.AddOutput({"Error: cannot write " + library});
        return false;
    }
    return TLibrarian(host).CreateLibrary(library, MembersOf(project));
}
