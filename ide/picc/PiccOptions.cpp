#include "ide/picc/PiccOptions.h"

#include "ide/build/BuildMessages.h"
#include "ide/build/ToolOptions.h"
#include "ide/project/ProjectManager.h"
#include "platform/Paths.h"

#include <QDir>
#include <QFileInfo>
#include <QRegularExpression>

#include <algorithm>

static QString Native(const QString &path) { return QDir::toNativeSeparators(path); }

TPiccFiles::TPiccFiles(const TProjectManager &project) {
    Sources = project.PathsOnDisk(project.m_CFiles);
    Headers = project.PathsOnDisk(project.m_HeaderFiles);
    Libraries = project.PathsOnDisk(project.m_LibFiles);
    Libraries.removeDuplicates(); // the project may list a file twice, in different spellings
    Stem = project.AbsolutePath("DEBUGFILE/" + BareNameOf((Sources + Libraries).value(0)));
}

static QString OptimisationOf(const TProjectManager &project) {
    const QString wanted = project.m_PiccOPT.trimmed();
    if (wanted.startsWith("--")) return wanted;
    return "--opt=" + (wanted.isEmpty() ? "default" : wanted);
}

QString PiccError(const TProjectManager &project, const TPiccFiles &files) {
    for (const QString &file : files.Sources + files.Libraries)
        if (file.contains(' '))
            return "Error: the path " + file + " contains a space. Please rename the file or folder.";
    static const QRegularExpression optimisation(QRegularExpression::anchoredPattern("--opt=[\\w,+-]*"),
                                                 QRegularExpression::CaseInsensitiveOption);
    const QString option = OptimisationOf(project);
    return optimisation.match(option).hasMatch()
               ? QString()
               : "Error: " + option +
                     " is not a valid optimisation option. Please choose another one in Project > Project "
                     "Settings, \"Build Tools\".";
}

QStringList PiccCommand(const TProjectManager &project, const TPiccFiles &files) {
    QStringList lines = files.Sources + files.Libraries, refused;
    lines << "--time"
          << "--proto"
          << "-ID:"
          << "-IC:"
          << "-q"
          << "--chip=16F883"
          << "-P"
          << "--runtime=default" << OptimisationOf(project)
          << "--DOUBLE=" + QString(project.m_PiccDOUBLE == "32" ? "32" : "24") << "-g";
    if (!project.IsLibraryProject()) lines << "--asmlist";
    lines << "--outdir=" + project.AbsolutePath("DEBUGFILE");
    if (project.IsLibraryProject())
        lines << "--output=lpp"
              << "--NODEL"
              << "--SHROUD";
    lines << "-e" + files.Product(".cerr") << "--cr=" + files.Product(".crf") << "-M" + files.Product(".map")
          << "--ADDRQUAL=request"
          << R"(--errformat="%f(%l):(col=%c): Error (%n): %s")"
          << R"(--warnformat="%f(%l):(col=%c): Warning (%n): %s" )";
    for (const QString &folder : PiccIncludeFolders(project, refused))
        lines << "-I" + folder;
    for (QString &line : lines)
        line = Native(line) + " \\"; // the command continues on the next line
    return lines;
}

QStringList PiccIncludeFolders(const TProjectManager &project, QStringList &refused) {
    const QString home = FolderOf(ProgramFolder());
    QStringList folders{project.m_ProjectFolder, home + "/Include"};
    for (const QString &entry : project.m_HeaderPath) {
        const QString folder = project.PathOnDisk(entry);
        const bool exists = QFileInfo(folder).isDir(); // the project may list folders of another machine
        if (exists && !SameFile(folder, project.m_ProjectFolder) && !SameFile(folder, home))
            folders << folder;
    }
    refused = folders.filter(" ");
    folders.removeIf([&](const QString &folder) { return refused.contains(folder); });
    return folders;
}

QStringList SymbridgeCommand(const TPiccFiles &files, const QString &variables, const QString &correlation) {
    QStringList lines;
    for (const QString &source : files.Sources + files.Headers + files.Libraries)
        lines << "-src " + Native(source) + " ";
    for (const char *extension : {".sdb", ".sym"})
        lines << "-f " + Native(files.Product(extension));
    return lines << "-out_cfn " + Native(variables) << "-lst " + Native(files.Product(".lst"))
                 << "-lst_start " + Native(JoinPath(FolderOf(files.Stem), "startup.lst"))
                 << "-out_scd " + Native(correlation);
}

// Leaves out lines that contain the compiler's name, or the time that one of its steps has taken.
QStringList PiccMessages(const QString &path) {
    static const char *const chatter[] = {"Preprocessor",  "Parser",    "Code generator",
                                          "Assembler",     "Linker",    "Output file conversion",
                                          "microchip",     "TOTAL ",    "Compilation stage times:",
                                          "(C) Copyright", " PRO mode", "Cross reference",
                                          " Lite mode",    " HI-TECH"};
    QStringList lines = ReadMessages(path);
    lines.removeIf([](const QString &line) {
        const bool isMessage = line.contains("): Error") || line.contains("): Warning");
        return !isMessage &&
               std::ranges::any_of(chatter, [&](const char *text) { return line.contains(text); });
    });
    return lines;
}

// Removes everything from the options that does not change the program: the folders of the project and of the
// IDE, the IDE's version, and the oscillator trim. Otherwise, the images of a project would be treated as out
// of date on another machine.
// Also removes the include folders, because only the files in these folders matter, and TBuildInputTracker
// reads these files itself.
static QStringList RelevantOptions(QStringList options, const TProjectManager &project) {
    const auto folder = [](const QString &path) {
        return QRegularExpression(QRegularExpression::escape(Native(path)) + R"((?=[/\\;\s]|$))");
    };
    static const QRegularExpression irrelevant(R"(-(IDEVersion|Ircf) \S*)");
    options.removeIf([](const QString &option) { return option.startsWith("-I"); });
    for (const QString &entry : project.AllFiles())
        if (entry.startsWith("../"))
            options.replaceInStrings(Native(project.PathOnDisk(entry)), Native(entry));
    return options.replaceInStrings(folder(project.m_ProjectFolder), ".")
        .replaceInStrings(folder(FolderOf(ProgramFolder())), "")
        .replaceInStrings(irrelevant, "");
}

TBuildInputs InputsOf(const TProjectManager &project, const TChipProperty &chip, const TUiProcess &ui) {
    const TToolOptions options(project, chip, ui, BuildVariantOf(project));
    TBuildInputs inputs{options.Linker(), {}, options.IncludeFolders()};
    inputs.Options << options.Generate(options.ConfigValue());
    if (UsesExternalCompiler(project)) {
        const TPiccFiles files(project);
        inputs.Options = RelevantOptions(inputs.Options + PiccCommand(project, files), project);
        inputs.Files = files.Sources + files.Libraries;
        return inputs;
    }
    static const QRegularExpression linkerFile("\\.ini$", QRegularExpression::CaseInsensitiveOption);
    // Compiler() and Assembler() are called without a source file, because only the options that are the same
    // for all files are needed. The names of all objects are already in the linker's options.
    inputs.Options =
        RelevantOptions(inputs.Options + options.Compiler({}) + options.Assembler({}, {}), project);
    QStringList entries = project.m_AsmFiles + project.m_LibFiles + project.m_OtherFiles.filter(linkerFile);
    if (IsCProject(project)) entries += project.m_CFiles;
    inputs.Files = project.PathsOnDisk(entries);
    return inputs;
}
