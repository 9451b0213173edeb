#include "ide/build/Librarian.h"

#include "ide/build/BuildHost.h"
#include "ide/build/BuildMessages.h"
#include "ide/build/BuildPaths.h"
#include "ide/project/ProjectManager.h"
#include "ide/texts/Multilanguage.h"
#include "platform/Files.h"
#include "platform/Process.h"
#include "platform/Text.h"

#include <QDir>
#include <QFile>

std::optional<QStringList> TLibrarian::Run(const QStringList &arguments, const QString &failure) {
    const QString tool = ToolPath(ProgramFolder() + "Library/CHIPLIB", "Fennlib.exe");
    if (tool.isEmpty()) {
        m_Host.Tell("Fennlib.exe dose not exists.");
        return {};
    }
    QByteArray output;
    if (!RunProgram(tool, arguments, m_Host.ToolTimeLimitMs, {}, &output, [this] {
             m_Host.WhileToolRuns();
         }).Ran()) {
        m_Host.Tell(failure);
        return {};
    }
    return DecodeText(output, g_iLanguage).Text.split('\n');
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

bool TLibrarian::CreateLibrary(const QString &library, const QStringList &objects) {
    QStringList missing, arguments{"a", QDir::toNativeSeparators(library)};
    for (const QString &object : objects) {
        arguments << QDir::toNativeSeparators(object);
        if (!QFile::exists(object)) missing << "Error: " + arguments.last() + " is missing";
    }
    if (objects.isEmpty()) return false;
    if (!missing.isEmpty()) return CollectERRORInformation(missing);
    const auto output = Run(arguments, "Fail to create library.");
    return output && CollectERRORInformation(*output);
}

bool TLibrarian::DeleteMembers(const QString &library, const QStringList &members) {
    const auto output = Run(QStringList{"d", QDir::toNativeSeparators(library)} + members,
                            "Fail to delete file from library.");
    return output && CollectERRORInformation(*output);
}

std::optional<QStringList> TLibrarian::ListLibrary(const QString &library) {
    auto output = Run({"l", QDir::toNativeSeparators(library)}, "Fail to list library contents.");
    if (output && output->last().isEmpty()) output->removeLast();
    return output;
}

QString LibraryOf(const TProjectManager &project) {
    return ReplaceFileExtension(project.ProjectFile(), ".lib");
}

QStringList ObjectsOf(const TProjectManager &project) {
    QStringList sources = project.m_AsmFiles, objects;
    if (project.m_Compiler == "C") sources = project.m_CFiles + sources;
    for (const QString &entry : sources)
        objects << OutputStem(project.m_ProjectFolder, entry) + ".o";
    return objects;
}

bool MakeProjectLibrary(TBuildHost &host, const TProjectManager &project) {
    QStringList objects = ObjectsOf(project);
    for (const QString &entry : project.m_LibFiles)
        if (ExtensionOf(entry).toUpper() == ".O") objects << project.FullPath(entry);
    const QString library = LibraryOf(project);
    QFile::remove(library);
    return TLibrarian(host).CreateLibrary(library, objects);
}
