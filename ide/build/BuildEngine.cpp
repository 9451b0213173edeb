#include "ide/build/BuildEngine.h"

#include "ide/build/BuildHost.h"
#include "ide/build/BuildInputTracker.h"
#include "ide/build/Librarian.h"
#include "ide/build/RunProcess.h"
#include "ide/build/SecondTimeProgram.h"
#include "ide/chip/BinFile.h"
#include "ide/chip/ChipProperty.h"
#include "ide/project/BuildPaths.h"
#include "ide/project/ProjectManager.h"
#include "ide/settings/ConfigurationWord.h"
#include "ide/texts/Multilanguage.h"
#include "platform/Dialogs.h"
#include "platform/Files.h"
#include "platform/Process.h"
#include "platform/Text.h"

#include <QDir>
#include <QDirIterator>
#include <QFileInfo>
#include <QMap>
#include <QRegularExpression>
#include <QStorageInfo>

#include <utility>

static const QString ChipLib = "Library/CHIPLIB/"; // the path of the tools in the program folder

TBuildEngine::TBuildEngine(TBuildHost &host, TProjectManager &project, const TChipProperty &chip,
                           const TUiProcess &ui, const TBuildVariant &variant)
    : m_Host(host), m_Project(project), m_Chip(chip), m_Variant(variant),
      m_Options(project, chip, ui, variant), m_Syntax(m_Options.IncludeFolders()) {}

bool TBuildEngine::Begin() {
    m_Host.ClearOutput();
    if (!PrepareProductFolder()) return false;
    const bool isSaved = m_Host.SaveWork();
    m_Host.AddOutput({isSaved ? "Compiling ..." : "The build was cancelled."});
    if (!isSaved) return false;
    const QString error = ObjectNameConflict(m_Project);
    return error.isEmpty() || Error(error);
}

bool TBuildEngine::BuildProject() {
    if (!CheckConfiguration() || !Begin()) return Finish(false);
    if (IsCProject(m_Project)) m_CSources = m_Options.Sources(m_Project.m_CFiles);
    m_AsmSources = m_Options.Sources(m_Project.m_AsmFiles);
    const bool isTranslated =
        PrepareInstructionTable() && PrepareSources() && RemoveStaleTables() && Compile() && Assemble();
    // A library is not linked, because it may need symbols from the programs that use it. If the project has
    // no files for the library, Link() is called nevertheless, because it reports this error.
    const bool isLibrary = m_Project.IsLibraryProject() && !MembersOf(m_Project).isEmpty();
    if (!isTranslated || isLibrary) return Finish(isTranslated);
    return Finish(Link() && RemoveImages() && CheckReuseSize() && RewriteListings() && MakeImages() &&
                  WriteProgram());
}

bool TBuildEngine::CompileFile(const QString &path) {
    // Uses the path as the project lists it, so that the products have the same names as in a complete build.
    QString entry = m_Project.EntryOf(path);
    for (const QString &listed : m_Project.AllFiles())
        if (SameFile(m_Project.AbsolutePath(listed), path)) entry = listed;
    TBuildSource source = m_Options.Source(entry);
    source.Name = path;

    m_Host.ClearOutput();
    if (!PrepareProductFolder()) return Finish(false);
    m_Host.AddOutput({"Compiling ..."});
    const QString extension = ExtensionOf(path).toUpper();
    if (extension == ".C") m_CSources << source;
    if (extension == ".ASM" || extension == ".S") m_AsmSources << source;
    const bool isSource = !m_CSources.isEmpty() || !m_AsmSources.isEmpty();
    if (isSource && !(PrepareSources() && Compile() && Assemble())) return Finish(false);
    m_Host.AddOutput({"Done ..."});
    return true;
}

bool TBuildEngine::BuildMinimalProgram() {
    m_AsmSources << m_Options.Source(m_Project.m_AsmFiles.value(0));
    m_Host.AddOutput({m_AsmSources[0].Path, "Assembling..."});
    return Finish(PrepareProductFolder() && PrepareInstructionTable() && PrepareSources() && Assemble() &&
                  Link() && WriteProgram());
}

bool TBuildEngine::BuildBlank(bool isFilled) {
    m_AsmSources << m_Options.Source(m_Project.m_AsmFiles.value(0));
    return Finish(PrepareProductFolder() && PrepareSources() && Assemble() && Link() &&
                  MakeBlankImages(isFilled));
}

bool TBuildEngine::Finish(bool isGood) {
    ShowFullDisk();
    if (!isGood && Result.Messages.Errors == 0) Result.Messages.Errors = 1;
    return isGood;
}

// Reports a full disk, because most tools do not say why they could not write a file. Finish() calls this
// even after a successful build, because the images may be missing.
void TBuildEngine::ShowFullDisk() {
    constexpr qint64 least = 64 << 10; // even a small program needs more than this
    const QStorageInfo disk(m_Project.m_ProjectFolder);
    if (disk.bytesTotal() > 0 && disk.bytesAvailable() < least) // some network disks report no size
        m_Host.AddOutput({QString("The disk is full: %1 has %2 KB left")
                              .arg(disk.rootPath())
                              .arg(disk.bytesAvailable() >> 10)});
}

bool TBuildEngine::Fail(const QString &message) {
    m_Host.ShowMessage(message);
    return false;
}

bool TBuildEngine::Error(const QString &message) {
    m_Host.AddOutput({message});
    ++Result.Messages.Errors;
    return false;
}

bool TBuildEngine::CheckConfiguration() {
    TConfigurationWord word(*m_Chip.Config, m_Project.m_ChipType, m_Options.ChipName(), false);
    word.ConfigValue = m_Project.m_ConfigValue;
    if (word.CanBeBuilt()) return true;
    m_Host.ClearOutput();
    m_Host.AddOutput({"Compiling Fail..."});
    return Error("[Error] Since IRCS is 8MHz. LVRE should be changed to \"2.9V, always enabled\"");
}

// Deletes files that earlier versions of the tools have left behind. In the project folder, only deletes
// files whose names no user would choose, because all other files there belong to the user.
static void DeleteBuildFiles(const TProjectManager &project) {
    QDir folder(project.m_ProjectFolder);
    QStringList old =
        folder.entryList({"_DeclFuncExportName_1.*", "machcode.fag", "$_SourceFileDebug.dat"}, QDir::Files);
    for (const QString &name : {BareNameOf(project.m_ProjectName) + ".LBL",
                                QString("_DeclFuncExportName_1.s"), QString("_DeclFuncExportName_1.o")})
        old << "DEBUGFILE/" + name;
    for (const QString &name : old)
        folder.remove(name);
}

// Deletes the symbolic links and pipes in the folder of the build products, and the folder itself if it is a
// link. In a project from another person, the links could lead to any of the user's files, and the tools
// would overwrite these files. Writing to a pipe could block the IDE forever. Returns "" if none of them is
// left. Otherwise, returns the path of one that cannot be deleted, or of a folder that cannot be searched.
static QString RemoveLinksAndPipes(const QString &folder) {
    const auto tryClean = [](const QFileInfo &file) {
        const bool isPipe = file.exists() && !file.isFile() && !file.isDir();
        if (file.isSymLink() || isPipe) return QFile::remove(file.filePath());
        // The tools cannot follow links in a folder that the user may not enter, such as "lost+found".
        return !file.isDir() || file.isReadable() || !file.isExecutable();
    };
    if (!tryClean(QFileInfo(folder))) return folder;
    QDirIterator products(folder, QDir::AllEntries | QDir::Hidden | QDir::System | QDir::NoDotAndDotDot,
                          QDirIterator::Subdirectories);
    while (products.hasNext())
        if (const QFileInfo product(products.next()); !tryClean(product)) return product.filePath();
    return {};
}

bool TBuildEngine::PrepareProductFolder() {
    if (const QString left = RemoveLinksAndPipes(m_Project.AbsolutePath("DEBUGFILE")); !left.isEmpty())
        return Error("Error: cannot write " + left);
    // Never creates the project folder itself. If it is missing, its disk may be disconnected. Files in a new
    // folder would be hidden as soon as the disk is connected again.
    const QDir folder(m_Project.m_ProjectFolder);
    if (!folder.exists("DEBUGFILE") && !folder.mkdir("DEBUGFILE")) {
        m_Host.ShowMessage(GetLangMessage(g_iLanguage, txCannotCreateDirectory));
        ShowMessageBox({}, QString("Fail to CreateDirectory for templates in %1\n").arg(m_Variant.Name));
        return false;
    }
    DeleteBuildFiles(m_Project);
    return true;
}

// Checks that the chip's instruction table exists, such as "Corvo01.coe". Some chips have a special table for
// builds of this variant, such as "Corvo01_C.coe". The build then copies the special table to "Corvo01.coe".
bool TBuildEngine::PrepareInstructionTable() {
    const QString own = m_Options.ChipFile(m_Variant.OwnTable);
    QString table = m_Options.ChipFile(".coe");
    if (!own.isEmpty() && ReadFile(own) != ReadFile(table)) {
        if (table.isEmpty()) table = own.chopped(int(strlen(m_Variant.OwnTable))) + ".coe";
        if (!TBinFile::CopyFileWhole(own, table, false)) return Fail("Cannot write " + table);
    }
    return !table.isEmpty() || Fail("Can not find *.COE file.");
}

// Returns the paths of the products that exist, as they are spelled on the disk. The tools may have changed
// the case of the names.
static QStringList ExistingProducts(const QStringList &products) {
    QMap<QString, QSet<QString>> names; // the names in each folder, in lower case
    for (const QString &path : products)
        names[FolderOf(path)] << FileNameOf(path).toLower();
    QStringList found;
    for (const auto &[folder, wanted] : names.asKeyValueRange())
        for (const QString &name :
             QDir(folder).entryList(QDir::AllEntries | QDir::Hidden | QDir::System, QDir::Unsorted))
            if (wanted.contains(name.toLower())) found << JoinPath(folder, name);
    return found;
}

// Creates the folders for the products, and deletes the products of earlier builds, so that they cannot be
// mistaken for new ones.
bool TBuildEngine::PrepareSources() {
    for (const TBuildSource &source : m_CSources + m_AsmSources)
        if (const QString folder = FolderOf(source.Stem); !QDir().mkpath(folder))
            return Error("Error: cannot create " + folder);
    QStringList old{m_Project.AbsolutePath("DEBUGFILE/equ_error.txt")};
    for (const TBuildSource &source : m_CSources)
        old << source.Product(".CERR") << source.Product(".s");
    for (const TBuildSource &source : m_CSources + m_AsmSources)
        old << source.Product(".AERR") << source.Product(".o");
    return RemoveFiles(ExistingProducts(old));
}

// Deletes symbol tables (".equ", ".ram") that are named after an include file, but not after a source file.
// They may belong to a source file that has been removed from the project. For example, if the project
// contains "util.inc" but no longer "util.asm", the debugger would still show the symbols in "util.ram".
bool TBuildEngine::RemoveStaleTables() {
    QSet<QString> sources;
    for (const TBuildSource &source : m_CSources + m_AsmSources)
        sources << source.Stem.toLower();
    QStringList old;
    for (const TBuildSource &include : m_Options.Sources(m_Project.m_IncludeFiles))
        if (!sources.contains(include.Stem.toLower()))
            old << include.Product(".equ") << include.Product(".ram");
    return RemoveFiles(ExistingProducts(old));
}

bool TBuildEngine::RemoveFiles(const QStringList &paths) {
    for (const QString &path : paths)
        // exists() returns false for a link to a missing file, but a tool would create this file.
        if (const QFileInfo file(path); !QFile::remove(path) && (file.exists() || file.isSymLink()))
            return Error("Error: cannot write " + path);
    return true;
}

bool TBuildEngine::WriteCommandFile(const QString &name, const QStringList &lines, const QString &lineEnd) {
    for (const QString &line : lines)
        if (WithoutControlCharacters(line) != line)
            return Error("Error: a file name or build option contains a line break: " +
                         WithoutControlCharacters(line));
    QFile file(JoinPath(m_Folder.path(), name));
    const QByteArray text = (lines.join(lineEnd) + lineEnd).toUtf8();
    // Overwrites the old content without emptying the file first. Emptying it for each run of a tool would
    // keep the disk busy.
    if (m_Folder.isValid() && file.open(QIODevice::ReadWrite) && file.write(text) == text.size() &&
        file.flush() && file.resize(text.size()))
        return true;
    return Error(file.fileName() + " open error! Error : " +
                 (m_Folder.isValid() ? file.errorString() : m_Folder.errorString()));
}

bool TBuildEngine::FindTool(const QString &name) {
    m_Tool = FindProgram(ProgramFolder(), name);
    return !m_Tool.isEmpty() || Fail("Can not find file " + FileNameOf(name) + ".");
}

bool TBuildEngine::RunTool(const QString &commandFile, const QStringList &lines, const QString &product,
                           const char *failure) {
    constexpr qsizetype longest = 2000;
    quint32 exitCode = 0; // not used: the tools report errors in their message files
    QByteArray output;
    if (!WriteCommandFile(commandFile, lines)) return false;
    const int timeLimitMs = std::max(m_Variant.ToolTimeLimitMs, TimeLimitFor(lines, m_Host.ToolTimeLimitMs));
    const bool hasEnded = RunProcess(m_Host, m_Tool, {"--collectivefile", m_Folder.filePath(commandFile)},
                                     exitCode, m_Project.m_ProjectFolder, timeLimitMs, &output);
    m_ToolOutput[product] = output.left(longest);
    // Some tools spell the name of the product like the name of the source file on the disk. If the project
    // spells this name in a different case, the product is renamed.
    if (const QString made = AsOnDisk(product); made != product) QFile::rename(made, product);
    if (hasEnded) return true;
    m_Host.AddOutput(QStringList(product) + ToolOutputFor(product));
    return Fail(failure);
}

bool TBuildEngine::Compile() {
    if (m_CSources.isEmpty()) return true;
    if (m_Options.ChipFile("_FalxXX.CFG").isEmpty()) return Fail("Can not find file FalxXX.CFG.");
    if (!FindTool(ChipLib + m_Variant.Compiler)) return false;
    for (const TBuildSource &source : m_CSources)
        if (!RunTool("$$~ccfiles~$$.txt", m_Options.Compiler(source), source.Product(".s"),
                     m_Variant.CompilerFailed)) {
            RemoveFiles({source.Product(".CERR"), source.Product(".s")});
            return false;
        }
    if (!CollectCERRORInformation(false)) return false;

    if (FindFile(ProgramFolder() + ChipLib + "Corvosysdef.inc").isEmpty())
        return Fail("Can not find file Corvosysdef.inc.");
    if (!FindTool(ChipLib + "Fennasm.exe")) return false;
    return std::ranges::all_of(m_CSources, [this](const TBuildSource &source) {
        return AssembleSource(source, source.Product(".s"), m_Variant.AssemblerFailedForC);
    });
}

bool TBuildEngine::AssembleSource(const TBuildSource &source, const QString &input, const char *failure) {
    if (RunTool("$$~cafiles~$$.txt", m_Options.Assembler(source, input), source.Product(".o"), failure))
        return true;
    RemoveFiles({source.Product(".AERR"), source.Product(".o")});
    return false;
}

bool TBuildEngine::Assemble() {
    if (!FindTool(ChipLib + "Fennasm.exe")) return false;
    QStringList report;
    for (const TBuildSource &source : m_AsmSources) {
        if (!AssembleSource(source, source.Path, m_Variant.AssemblerFailed)) return false;
        if (m_Variant.ChecksSyntax) report += m_Syntax.CheckAsmSyntax(source.Path);
    }
    if (!report.isEmpty() && !WriteFile(m_Project.AbsolutePath("DEBUGFILE/equ_error.txt"),
                                        (report.join("\r\n") + "\r\n").toUtf8()))
        return Error("Error: cannot write equ_error.txt");
    return CollectCERRORInformation(true);
}

QStringList TBuildEngine::ToolOutputFor(const QString &product) const {
    return DecodeMessages(m_ToolOutput.value(product)).remove('\r').split('\n', Qt::SkipEmptyParts);
}

// Returns what the tool has printed, followed by an error message about the missing product. The printed
// text may be the only explanation, because a tool that cannot write or does not start properly leaves no
// message file.
QStringList TBuildEngine::MissingProductMessages(const QString &path) {
    const bool isProtected = !QFileInfo(FolderOf(path)).isWritable();
    return ToolOutputFor(path) << "Error: " + path + " was not written" +
                                      (isProtected ? ": its folder is write-protected" : "");
}

bool TBuildEngine::CollectCERRORInformation(bool isAssembled) {
    QStringList shown;
    TMessageCount count;
    auto add = [&](const TBuildSource &source, QStringList messages, const char *product) {
        TMessageCount own;
        own.Add(messages);
        if (own.Errors == 0 && !QFileInfo::exists(source.Product(product))) {
            messages << MissingProductMessages(source.Product(product));
            ++own.Errors;
        }
        shown << source.Name << messages;
        count.Errors += own.Errors;
        count.Warnings += own.Warnings;
    };
    for (const TBuildSource &source : m_CSources)
        add(source, ReadMessages(source.Product(".CERR")) + ReadMessages(source.Product(".AERR")),
            isAssembled ? ".o" : ".s");
    if (!isAssembled && count.Errors == 0) return true; // the messages are shown after the assembler has run
    if (isAssembled)
        for (const TBuildSource &source : m_AsmSources)
            add(source, ReadMessages(source.Product(".AERR")), ".o");
    const QStringList report = ReadMessages(m_Project.AbsolutePath("DEBUGFILE/equ_error.txt"));
    count.Add(report);
    Result.Messages.Errors += count.Errors;
    Result.Messages.Warnings += count.Warnings;
    ShowMessages(shown + report);
    return count.Errors == 0;
}

void TBuildEngine::ShowMessages(QStringList lines) {
    m_Host.AddOutput(lines << Result.Messages.Summary());
    DeleteCCCFile();
}

// Deletes temporary files that the tools leave next to the source files and the products.
void TBuildEngine::DeleteCCCFile() {
    for (const QString &entry : m_Project.m_CFiles + m_Project.m_AsmFiles)
        QFile::remove(ReplaceFileExtension(m_Project.AbsolutePath(entry), ".ccc"));
    const QString chip = m_Project.m_ChipType, project = BareNameOf(m_Project.m_ProjectName);
    for (const QString &name : {chip + "link.ccc", chip + "link.cml", project + "ccc.ccc", chip + ".ccc"})
        QFile::remove(m_Project.AbsolutePath("DEBUGFILE/" + name));
    QFile::remove(m_Project.AbsolutePath("63.ccc"));
}

// Returns true if a C program has no function main(). Searches the linker's list of all labels, because this
// function may also be in an assembler source file.
bool TBuildEngine::LacksMain() const {
    static const QRegularExpression main("(^|\\W)_?main(\\W|$)", QRegularExpression::CaseInsensitiveOption);
    const auto labels = ReadFile(m_Options.Product(".LBL"));
    return !m_CSources.isEmpty() && labels && !QString::fromLatin1(*labels).contains(main);
}

bool TBuildEngine::Link() {
    if (m_CSources.isEmpty() && m_AsmSources.isEmpty())
        return Error(IsCProject(m_Project) ? "Warning : C project has no c/asm file to compile!"
                                           : "Warning : Assembly project has no asm file to compile!");
    if (m_Variant.ReportsSteps) m_Host.AddOutput({"Linking ..."});
    const QString codeFile = m_Options.Product(".cds"), messageFile = m_Options.Product(".LERR");
    QStringList old{codeFile, messageFile};
    for (const char *extension : {".BIN", ".LBL", ".cfn"}) // the linker only writes ".cfn" for C programs
        old << m_Options.Product(extension);
    if (!RemoveFiles(ExistingProducts(old)) || !FindTool(ChipLib + m_Variant.Linker) ||
        !RunTool("$$~ldfiles~$$.txt", m_Options.Linker(), codeFile, "fail to link source code.\n"))
        return false;

    const TLinkOutput output(messageFile);
    Result.StartAddress = output.StartAddress().value_or(0);
    QStringList messages = output.m_Items;
    Result.Messages.Add(messages);
    // The ".cds" file begins with two 16-bit numbers: how many words follow, and how many of them are used.
    const QByteArray code = ReadFile(codeFile).value_or(QByteArray());
    const auto count = [&](int at) {
        return code.size() < 4 ? 0 : quint8(code[at]) | quint8(code[at + 1]) << 8;
    };
    Result.CodeSize = count(2);
    const bool isWhole = code.size() >= 4 + 2 * std::max(count(0), Result.CodeSize);
    if (Result.Messages.Errors == 0 && (!isWhole || LacksMain())) {
        if (isWhole)
            messages << "Error: the program has no function \"main\"";
        else if (QFileInfo::exists(codeFile))
            messages << "Error: " + codeFile + " is incomplete";
        else
            messages << MissingProductMessages(codeFile);
        messages.last().prepend("LINK: ");
        ++Result.Messages.Errors;
    }
    ShowMessages(messages);
    return Result.Messages.Errors == 0;
}

// Some chips can be programmed twice. Checks that a second program fits into the ROM after the first one.
bool TBuildEngine::CheckReuseSize() {
    const TConfigObject &chip = *m_Chip.Config;
    const int config = m_Options.ConfigValue(m_ConfigValue);
    if (!chip.ReuseMaxAddress || Result.CodeSize <= chip.ReuseMaxAddress ||
        !IsSecondTimeProgram(chip, config))
        return true;
    ++Result.Messages.Errors;
    ShowMessages(
        {CodeSizeLine(),
         QString("Error: with the setting \"Second time program\", the code can have at most %1 Word(s)")
             .arg(chip.ReuseMaxAddress)});
    return Fail("Build fail ! Code Size bigger than Reuse Max Address.");
}

// Prepares the listings for the debugger. The build continues if the tool is missing or fails, because the
// program works without listings.
bool TBuildEngine::RewriteListings() {
    m_Host.AddOutput({"* Generating .OBJ/.MTP .OTP/.HEX file ..."});
    const QString tool = FindProgram(ProgramFolder(), "Listwright.exe"),
                  commandFile = "$$~FileConvert~$$.txt";
    if (tool.isEmpty()) {
        m_Host.AddOutput({"Missing Listwright!"});
        return true;
    }
    QFile::remove(m_Options.Product(".lst1"));
    const QStringList lines = m_Options.Listwright();
    if (!WriteCommandFile(commandFile, lines)) return false;
    RunProgram(tool, {m_Folder.filePath(commandFile)}, TimeLimitFor(lines, m_Host.ToolTimeLimitMs),
               m_Project.m_ProjectFolder, nullptr, [this] { m_Host.WhileToolRuns(); });
    return true;
}

bool TBuildEngine::PrepareImageTool(const QString &name) {
    m_Project.m_ConfigValue = m_Options.ConfigValue();
    return FindTool(name);
}

// Deletes the images of the last build, so that the user cannot order chips with an old image if the new
// images cannot be created. Call this only after the new program has been linked, because an error in a
// source file must not delete the images.
bool TBuildEngine::RemoveImages() {
    const QString base = ReplaceFileExtension(m_Project.ProjectFile(), {});
    QStringList images{m_Options.Product(".hex")};
    for (const char *extension :
         {".obj", ".hex", ".mtp", ".otp", ".rom", ".mess", ".err", TBuildInputTracker::SealExtension})
        images << base + extension << FindFile(base + extension);
    images.removeAll(QString());
    return RemoveFiles(images);
}

bool TBuildEngine::MakeImages() {
    if (!PrepareImageTool("generate.exe")) return false;
    const int configValue = m_Options.ConfigValue(m_ConfigValue);
    const QString options = m_Options.Generate(configValue);
    quint32 exitCode = 0;
    const bool hasEnded =
        RunProcess(m_Host, m_Tool, {options}, exitCode, m_Project.m_ProjectFolder, m_Variant.ToolTimeLimitMs);
    const QString report = ReplaceFileExtension(m_Project.ProjectFile(), ".err");
    QStringList lines;
    for (const QString &line : ReadMessages(report))
        if (const QString text = Trimmed(line); !text.isEmpty()) lines << text;
    if (hasEnded && exitCode == 0)
        QFile::remove(report);
    else
        RemoveImages();
    if (!hasEnded) return Fail(m_Variant.ImagesFailed);

    const auto warn = [&](const char *text, const QStringList &settings) {
        if (exitCode != 0 || settings.isEmpty()) return;
        lines << text + settings.join(", ");
        ++Result.Messages.Warnings;
    };
    warn("Warning: the image files cannot store these configuration settings: ",
         m_Options.LostSettings(configValue));
    warn("Warning: __CONFIG() replaces these project settings in the image files, but not on the board: ",
         m_Options.ReplacedSettings(configValue));
    if (exitCode == 0)
        ReadCheckSum();
    else
        ShowGenerateFailure(int(exitCode), options);
    DeleteCCCFile();
    m_Host.AddOutput(lines << "Done ...");
    return true;
}

bool TBuildEngine::MakeBlankImages(bool isFilled) {
    if (!PrepareImageTool("otpmaker.exe")) return false;
    quint32 exitCode = 0;
    if (!RunProcess(m_Host, m_Tool, {m_Options.Otpmaker(isFilled)}, exitCode, m_Project.m_ProjectFolder))
        return Fail("** fail to generate .obj/.MTP .otp/.hex files.\n");
    if (exitCode != 0) return Fail("*** fail to generate .obj/.MTP .otp/.hex files.\n");
    ReadCheckSum();
    return true;
}

void TBuildEngine::ReadCheckSum() {
    Result.CheckSum =
        TBinFile::CheckSumOfImage(FindFile(ReplaceFileExtension(m_Project.ProjectFile(), ".obj")));
}

// Shows why there are no images. The build continues, because the program can still be debugged.
void TBuildEngine::ShowGenerateFailure(int exitCode, const QString &options) {
    static const char *const reasons[] = {"ARGUMENT_OVER", "ARGUMENT_LESS",  "OBJ_OPENERROR",
                                          "HEX_OPENERROR", "MTP_COPYERROR",  "OTP_OPENERROR",
                                          "CDS_OPENERROR", "OBJ_CREATERROR", "TOHEX_SOURCEOPENERROR"};
    QStringList lines{"generate fail ...", "/*", options, "*/"};
    if (exitCode < 0 && exitCode >= -int(std::size(reasons)))
        lines << QString("generate %1 error ...").arg(reasons[-exitCode - 1]);
    m_Host.AddOutput(lines);
}

QString TBuildEngine::CodeSizeLine() const {
    const int size = m_Variant.IsTranslated ? std::max(Result.CodeSize - 1, 0) : Result.CodeSize;
    return QString(m_Variant.CodeSize).arg(size).arg(QString::number(size, 16).toUpper());
}

bool TBuildEngine::WriteProgram() {
    m_Host.AddOutput({CodeSizeLine()});
    if (!Result.CheckSum.isEmpty()) m_Host.AddOutput({m_Variant.CheckSum + Result.CheckSum});
    const auto code = ReadFile(m_Options.Product(".cds"));
    const QString program = m_Options.Product(".BIN");
    return (code && WriteFile(program, code->mid(4))) || Error("Error: cannot write " + program);
}
