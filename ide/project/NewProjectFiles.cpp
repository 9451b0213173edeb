#include "ide/project/NewProjectFiles.h"

#include "ide/chip/ChipFamily.h"
#include "ide/chip/ChipProperty.h"
#include "ide/chip/UiProcess.h"
#include "ide/picc/PiccSearch.h"
#include "ide/project/NewProject.h"
#include "ide/project/ProjectManager.h"
#include "ide/texts/Multilanguage.h"
#include "platform/Dialogs.h"
#include "platform/Files.h"
#include "platform/Numbers.h"
#include "platform/Paths.h"

#include <QDir>
#include <QFileInfo>

static QString IncludeFolder() { return ProgramFolder() + "Include/"; }

// Returns true if the file does not exist yet or already has this content. Otherwise asks the user, because
// he may have changed the file for another project in the same folder. The question ignores keys at first,
// because he may have pressed Return twice in the previous window.
static bool ConfirmOverwrite(const QString &path, const QByteArray &content) {
    const auto old = ReadFile(path);
    if (!old || *old == content) return true;
    const QString question =
        GetLangMessage(g_iLanguage, txOverwriteFile) + "\n" + QDir::toNativeSeparators(path);
    return TDialogs::Current().ShowMessageBox({GetLangMessage(g_iLanguage, txNotice),
                                               question,
                                               {mrYes, mrNo},
                                               GetLangMessage(g_iLanguage, txPauseBeforeKeys)}) == mrYes;
}

static int CopyIntoProject(const QString &source, const TProjectManager &project) {
    const auto content = ReadFile(FindFile(source));
    if (!content) return txNoHeaderFile;
    const QString target = project.AbsolutePath(FileNameOf(source));
    return !ConfirmOverwrite(target, *content) || WriteFile(target, *content) ? txNone : txCannotOpenFile;
}

static bool WriteMainFile(const QString &path, const QByteArray &text) {
    return QDir().mkpath(FolderOf(path)) && WriteFile(path, text);
}

static QByteArray WithCrLf(QByteArray text) {
    if (!text.endsWith('\n')) text += '\n';
    return text.replace("\r\n", "\n").replace("\n", "\r\n");
}

// Returns the absolute path of the main file. If it does not exist yet, its name is converted to lower case.
static QString MainFileOf(const TProjectManager &project, const TNewProject &wanted) {
    const QString path = project.AbsolutePath(WithSlashes(wanted.MainFile)), existing = FindFile(path);
    return existing.isEmpty() ? JoinPath(FolderOf(path), FileNameOf(path).toLower()) : existing;
}

// Returns the lines that a new assembler program needs for certain chips: data at fixed addresses, or
// comments that warn the programmer.
static QByteArray ChipLines(const QString &chip, int romSize) {
    if (chip.compare("Corvo21", Qt::CaseInsensitive) == 0)
        return "\n.ORG 7FCH\n.DT 0000h   ; un-used\n.DT 0000h   ; un-used\n"
               ".DT 053Eh   ; ADCQ[11:0] @VCC=3.6V\n.DT 03C6h   ; ADCQ[11:0] @VCC=5.0V\n";
    if (!KeepsBankBitsZero(chip)) return {};

    const QByteArray head = "\n;========== Important Notification !! ==========\n",
                     foot = ";========== ========================= ==========\n";
    QByteArray lines = head + "; RP0 have to keep zero (RP0=0)\n; RP1 have to keep zero (RP1=0)\n" + foot;
    if (KeepsPageBitsZero(chip, romSize))
        lines += head + "; PCLATH.3 have to keep zero (0x0A.3=0)\n; PCLATH.4 have to keep zero (0x0A.4=0)\n" +
                 foot + "\n";
    return lines;
}

static int AddAssemblerFiles(TProjectManager &project, const TNewProject &wanted, const TChipProperty &chip,
                             const QString &mappedChip) {
    project.m_Compiler = "ASM";
    const QString include = chip.IncludeFile(wanted.Chip);
    if (int error = CopyIntoProject(IncludeFolder() + include, project)) return error;
    if (!wanted.InsertMainFile) return txNone;

    const QString main = MainFileOf(project, wanted);
    if (!QFileInfo::exists(main)) {
        const auto frame = ReadFile(FindFile(IncludeFolder() + "main.asm"));
        if (!frame) return txNoAsmFile;
        QByteArray text = ".include \"" + include.toUtf8() + "\"\n" + WithCrLf(*frame);
        if (!project.IsLibraryProject()) text += ChipLines(mappedChip, chip.RomSize);
        if (!WriteMainFile(main, WithCrLf(text))) return txCannotOpenFile;
    }
    project.AddFile(project.EntryOf(main));
    project.m_MainFile = project.EntryOf(main);
    project.AddFile(include);
    return txNone;
}

// Returns a C definition that reserves the end of the ROM in programs for the external C compiler.
static QString ReservedWord(int romSize) {
    if (romSize <= 0) return "const unsigned int szTemp @0x7fe =0;";
    return "const unsigned int szTemp @0x" + HexText(romSize - 2, 4) +
           "=0;//Don't remove or remark this line.";
}

static QByteArray CProgram(const TProjectManager &project, const TNewProject &wanted, const QString &header,
                           int romSize) {
    const bool isLibrary = project.IsLibraryProject(), isPicc = project.m_Compiler == "PICC" && !isLibrary;
    const QString line = "//--------------------------------------";
    QStringList lines;
    if (isPicc)
        lines << "#include <htc.h>\n" << ReservedWord(romSize);
    else
        lines << "#include \"" + header + "\""
              << "\n";
    lines << InterruptPrototypes(wanted.Interrupts);
    if (isPicc) lines << "\n";
    lines << InterruptFunctions(wanted.Interrupts);
    if (!isLibrary)
        lines << line << "//main function"
              << "void main(void)"
              << "{"
              << "}" << line;
    return WithCrLf(lines.join('\n').toUtf8());
}

static int AddCFiles(TProjectManager &project, const TNewProject &wanted, const TChipProperty &chip,
                     const TUiProcess &ui, TPiccSearch &compiler) {
    project.m_Compiler = IsBankedChip(ui.EffectiveChipName(wanted.Chip)) ? "PICC" : "C";

    const QString header = ui.IsOwnBrand ? "Velmor_" + wanted.Chip + ".h" : wanted.Chip + "_H.h";
    QString include = IncludeFolder() + header;
    if (project.m_Compiler == "PICC") {
        compiler.FindCompiler();
        if (ui.IsOwnBrand && !project.IsLibraryProject()) {
            compiler.FindIncludeFolders();
            for (const QString &folder : compiler.m_PiccIncludeList)
                if (const QString found = FindFile(JoinPath(folder, header)); !found.isEmpty()) {
                    include = found; // use the header of the compiler instead of ours
                    break;
                }
        }
    }
    if (int error = CopyIntoProject(include, project)) return error;
    if (!wanted.InsertMainFile) return txNone;

    const QString main = MainFileOf(project, wanted);
    if (!QFileInfo::exists(main) && !WriteMainFile(main, CProgram(project, wanted, header, chip.RomSize)))
        return txCannotOpenFile;
    project.AddFile(project.EntryOf(main));
    project.AddFile(header);
    return txNone;
}

int AddNewProjectFiles(TProjectManager &project, const TNewProject &wanted, const TChipProperty &chip,
                       const TUiProcess &ui, TPiccSearch &compiler) {
    if (wanted.IsAssembler)
        return AddAssemblerFiles(project, wanted, chip, ui.EffectiveChipName(wanted.Chip));
    return AddCFiles(project, wanted, chip, ui, compiler);
}
