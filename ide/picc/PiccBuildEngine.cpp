#include "ide/picc/PiccBuildEngine.h"

#include "ide/build/BuildHost.h"
#include "ide/build/Librarian.h"
#include "ide/build/RunProcess.h"
#include "ide/chip/BinFile.h"
#include "ide/chip/ChipProperty.h"
#include "ide/chip/UiProcess.h"
#include "ide/picc/HiTech.h"
#include "ide/picc/PiccSearch.h"
#include "ide/picc/TemporaryFileSwap.h"
#include "ide/picc/ToolRuns.h"
#include "ide/project/BuildPaths.h"
#include "ide/project/ProjectManager.h"
#include "platform/Files.h"

#include <QFileInfo>

#include <algorithm>

TPiccBuildEngine::TPiccBuildEngine(TBuildHost &host, TProjectManager &project, const TChipProperty &chip,
                                   const TUiProcess &ui, TPiccSearch &search)
    : TBuildEngine(host, project, chip, ui, TranslatedBuild), m_Search(search), m_Files(project),
      m_ProjectStem(ReplaceFileExtension(project.ProjectFile(), {})),
      m_ChipHeader("Velmor_" + ui.EffectiveChipName(project.m_ChipType) + ".h") {}

bool TPiccBuildEngine::BuildProject() {
    if (!Begin() || !CheckProject() || !FindCompiler() || !RemoveOldProducts() || !CompileAll())
        return Finish(false);
    return Finish(m_Project.IsLibraryProject() ? KeepLibrary()
                                               : Translate() && ConvertDebugInformation() && MakeProgram());
}

bool TPiccBuildEngine::Report(const QString &text) {
    m_Host.AddOutput({text});
    return false;
}

bool TPiccBuildEngine::CheckProject() {
    if (m_Project.m_ProjectFolder.contains(' '))
        return Error("Error : Project path error! Please delete space character. ");
    if (m_Files.Sources.isEmpty() && m_Files.Libraries.isEmpty())
        return Error("Warning : C project has no c/asm file to compile!");
    if (const QString error = PiccError(m_Project, m_Files); !error.isEmpty()) return Error(error);
    return m_Project.IsLibraryProject() || CheckTranslationPath();
}

// Checks that the build can write the translated program. Any existing file with this name must be the
// translation of an earlier build, and not one of the user's source files.
bool TPiccBuildEngine::CheckTranslationPath() {
    const QString path = m_ProjectStem + ".asm";
    const bool isListed = std::ranges::any_of(m_Project.AllFiles(), [&](const QString &entry) {
        return SameFile(m_Project.AbsolutePath(entry), path);
    });
    const bool isFree =
        !QFileInfo::exists(path) || ReadFile(path).value_or(QByteArray()).trimmed().startsWith(";.CPU");
    return (isFree && !isListed) ||
           Error("Error: the build would overwrite " + path + " with the translated program. Please " +
                 (isListed ? "remove this file from the project." : "rename this file."));
}

bool TPiccBuildEngine::FindCompiler() {
    auto fail = [this](const QString &reason) {
        Error(reason);
        return Report("Please choose the PICC compiler in Project > Project Settings, \"Build Tools\".");
    };
    m_Compiler = FindPicc(m_Project.m_PiccPath);
    if (!m_Compiler.isEmpty())
        return m_Host.ConfirmCompiler(m_Compiler) ||
               fail("Error: " + m_Compiler + " was not started, because it has not been approved");
    m_Search.FindCompiler();
    if (m_Search.m_PiccExeList.isEmpty())
        return fail("Auto retry notice!!! /nCan not find file Fennicc.exe. Please wait for a moment !");
    m_Project.m_PiccPath.clear();
    m_Project.m_PiccIncPath.clear();
    for (const QString &program : m_Search.m_PiccExeList)
        m_Project.AddPath("PiccPath", program);
    for (const QString &folder : m_Search.m_PiccFolderList)
        m_Project.AddPath("PiccIncPath", folder);
    m_Compiler = m_Project.m_PiccPath.first();
    return true;
}

// Deletes the products of earlier builds, so that they cannot be mistaken for new ones.
bool TPiccBuildEngine::RemoveOldProducts() {
    QStringList old = ObjectsOf(m_Project);
    for (const char *extension : {".hex", ".hxl", ".sym", ".sdb", ".lst", ".lpp", ".cerr"})
        old << m_Files.Product(extension);
    old << m_ProjectStem + (m_Project.IsLibraryProject() ? ".lpp" : ".asm");
    for (const char *extension : {".cds", ".BIN", ".cfn", ".scd"})
        old << m_Options.Product(extension);
    return RemoveFiles(old);
}

bool TPiccBuildEngine::CompileAll() {
    m_Host.AddOutput(m_Project.m_CFiles + m_Project.m_HeaderFiles + m_Project.m_LibFiles);
    QStringList refused;
    PiccIncludeFolders(m_Project, refused);
    for (const QString &folder : refused)
        Report("Include path exception warning ( space error ) : " + folder);
    if (!m_Project.m_AsmFiles.isEmpty()) {
        Report("Warning: assembler files are not built with the external C compiler: " +
               m_Project.m_AsmFiles.join(", "));
        ++Result.Messages.Warnings;
    }
    TTemporaryFileSwap swap(m_Compiler);
    const bool hasRun = SwapFiles(swap) && RunCompiler();
    if (!swap.Restore()) return Error("Error: cannot restore " + swap.m_FailedFile);
    return hasRun && (CollectCERRORInformation_PICC() || Report("1. Compiling Fail..."));
}

// Replaces the files in which the compiler describes one of its own chips, because it does not support the
// project's chip. The new files describe the registers and the memory of the project's chip.
bool TPiccBuildEngine::SwapFiles(TTemporaryFileSwap &swap) {
    constexpr int timeLimitMs = 60000;
    if (!swap.Reserve(0)) {
        Report("Another build is using the compiler. Waiting ...");
        if (!swap.Reserve(timeLimitMs, [this] { m_Host.WhileToolRuns(); }))
            return Error("Error: another build is still using " + m_Compiler + ". Please try again later.");
    }
    const QString own = ProgramFolder() + "Include/";
    QMap<QString, QString> files{{"dat/picc.ini", FindFile(own + m_Project.m_ChipType + ".ini")},
                                 {"include/pic.h", FindFile(own + "pic_1HalvoICE.h")}};
    if (!m_Chip.ExtChipName.isEmpty())
        files["include/pic" + m_Chip.ExtChipName + ".h"] = FindFile(own + m_ChipHeader);
    return swap.Replace(files) || Error("Error: cannot replace " + swap.m_FailedFile +
                                        ". Please check your access rights and the free disk space.");
}

bool TPiccBuildEngine::RunCompiler() {
    const QStringList command = PiccCommand(m_Project, m_Files);
    const int timeLimitMs = TimeLimitFor(command, 30000);
    if (!WriteCommandFile("longcmdline1.cmd", command, "\n")) return false;
    const int end =
        RunToolThroughCmd(m_Compiler, "\"@" + m_Folder.filePath("longcmdline1.cmd") + "\"", timeLimitMs,
                          m_Project.m_ProjectFolder, &m_CompilerOutput, [this] { m_Host.WhileToolRuns(); });
    return end == 0 || Error("Error: " + m_Compiler +
                             (end == 1 ? " could not be started" : " was stopped, because it took too long"));
}

// Shows the compiler's messages. If they contain no memory summary, the program has not been linked. Then the
// text that the compiler has printed is shown as well, because the reason may only be mentioned there.
bool TPiccBuildEngine::CollectCERRORInformation_PICC() {
    QStringList messages = PiccMessages(m_Files.Product(".cerr"));
    Result.Messages.Add(messages);
    if (Result.Messages.Errors == 0 && !m_Project.IsLibraryProject() &&
        messages.filter("MEMORY SUMMARY", Qt::CaseInsensitive).isEmpty()) {
        messages << DecodeMessages(m_CompilerOutput).split('\n', Qt::SkipEmptyParts)
                 << "Error: the compiler has not created a program";
        ++Result.Messages.Errors;
    }
    ShowMessages(messages);
    return Result.Messages.Errors == 0;
}

bool TPiccBuildEngine::KeepLibrary() {
    const QString library = m_Files.Product(".lpp");
    if (!QFileInfo::exists(library)) return Error("Error: the compiler has not created a library");
    return (TBinFile::CopyFileWhole(library, m_ProjectStem + ".lpp", false) && QFile::remove(library)) ||
           Error("Error: cannot write " + m_ProjectStem + ".lpp");
}

bool TPiccBuildEngine::Translate() {
    const QString program = m_Files.Product(".hex");
    if (!QFileInfo::exists(program)) return Fail("Compile fail ! 2. Can not find Hex file. ");

    Hi_Tech translation;
    if (!translation.LoadInstructionTable(FindFile(ProgramFolder() + "Library/CHIPLIB/Corvo09.COE")))
        return Fail("Can not find coe file!");
    if (!translation.ReadHexFile(program)) return Error("Error: " + program + " does not contain a program");
    const QString source = translation.Source(m_Options.ChipName(), m_Chip.Config->RomSize);
    m_ConfigValue = translation.m_ConfigValue;
    if (translation.m_HasEepromData) {
        Report("Warning: the image files cannot store the program's EEPROM data");
        ++Result.Messages.Warnings;
    }
    return WriteFile(m_ProjectStem + ".asm", source.toUtf8()) || Fail("ERROR: Target file open failure !");
}

// Creates the debugger's tables from the debug information of the compiler. The tables stay in the temporary
// folder until the program has been linked, because the linker writes tables with the same names, which only
// describe the translated source. If the tables cannot be created, the build continues, but the program
// cannot be debugged in C.
bool TPiccBuildEngine::ConvertDebugInformation() {
    const QString variables = m_Folder.filePath(".cfn"), correlation = m_Folder.filePath(".scd");
    const QStringList command = SymbridgeCommand(m_Files, variables, correlation);
    const int timeLimitMs = TimeLimitFor(command, 20000);
    if (!WriteCommandFile("cfnfiles.txt", command)) return false;
    RunToolThroughCmd("Symbridge.exe", "\"" + m_Folder.filePath("cfnfiles.txt") + "\"", timeLimitMs,
                      m_Project.m_ProjectFolder, nullptr, [this] { m_Host.WhileToolRuns(); });
    if (!QFileInfo::exists(variables) || !QFileInfo::exists(correlation))
        Report("Symbridge has not created any debug information, so the program cannot be debugged in C.");
    return true;
}

bool TPiccBuildEngine::MakeProgram() {
    m_AsmSources = {{m_ProjectStem + ".asm", m_ProjectStem + ".asm", m_Options.Product("")}};
    // The debugger's tables refer to the compiler's listing. If the project has the same name as its first
    // source file, the assembler overwrites this listing. So the listing is read now, and written again after
    // the build.
    const QString listing = m_Files.Product(".lst");
    const auto compilersListing = ReadFile(listing);
    Report("Assembler checking....");
    if (!PrepareInstructionTable() || !PrepareSources() || !Assemble()) return Report("Assembler error !!");
    if (!Link()) return Report("Link error !!");
    if (!RemoveImages() || !CheckReuseSize()) return false;
    Report("** Generating .OBJ/.MTP .OTP/.HEX file ...");
    if (!MakeImages()) return Report("Generate error !!");
    for (const char *table : {".cfn", ".scd"}) {
        const auto content = ReadFile(m_Folder.filePath(table));
        if (content && !WriteFile(m_Options.Product(table), *content))
            return Error("Error: cannot write " + m_Options.Product(table));
    }
    if (compilersListing && !WriteFile(listing, *compilersListing))
        return Error("Error: cannot write " + listing);
    return WriteProgram();
}
