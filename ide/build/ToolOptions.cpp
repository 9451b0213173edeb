#include "ide/build/ToolOptions.h"

#include "ide/build/SecondTimeProgram.h"
#include "ide/chip/ChipFamily.h"
#include "ide/chip/ChipProperty.h"
#include "ide/chip/UiProcess.h"
#include "ide/project/BuildPaths.h"
#include "ide/project/ProjectManager.h"
#include "platform/FileVersion.h"

#include <QCoreApplication>
#include <QDir>

#include <algorithm>

static QString Native(const QString &path) { return QDir::toNativeSeparators(path); }
// Returns the option for an input file. If the path begins with "-", puts "./" in front of it, because the
// tool would otherwise mistake the path for another option.
static QString Input(const QString &path) { return Native((path.startsWith('-') ? "./" : "") + path); }
static QString Home() { return FolderOf(ProgramFolder()); }
static QString ChipLib() { return ProgramFolder() + "Library/CHIPLIB"; }
static QString InChipLib(const QString &name) { return Native(AsOnDisk(JoinPath(ChipLib(), name))); }

TToolOptions::TToolOptions(const TProjectManager &project, const TChipProperty &chip, const TUiProcess &ui,
                           const TBuildVariant &variant)
    : m_Project(project), m_Chip(chip), m_Variant(variant), m_ChipName(ui.GetMappedChip(project.m_ChipType)) {
    if (m_ChipName.isEmpty()) m_ChipName = chip.Config->ChipName;
    m_FileChip = m_ChipName.isEmpty() ? project.m_ChipType : m_ChipName;
}

TBuildSource TToolOptions::Source(const QString &entry) const { return Sources({entry}).first(); }

QList<TBuildSource> TToolOptions::Sources(const QStringList &entries) const {
    const QStringList paths = m_Project.PathsOnDisk(entries);
    QList<TBuildSource> sources;
    for (qsizetype i = 0; i < entries.size(); ++i)
        sources.append(
            {paths[i], ProductName(entries[i]), OutputStem(m_Project.m_ProjectFolder, entries[i])});
    return sources;
}

QString TToolOptions::Product(const char *extension) const {
    return ProjectProduct(m_Project.ProjectFile(), extension);
}

QString TToolOptions::ChipFile(const QString &ending) const {
    return FindFile(JoinPath(ChipLib(), m_FileChip + ending));
}

QString TToolOptions::RamBanks() const {
    return QString("-D __RAMBANK_SIZE__=%1").arg(m_Chip.FPlane2->Size > 0 ? 2 : 1);
}

QStringList TToolOptions::IncludeFolders() const {
    QStringList folders{Native(m_Project.m_ProjectFolder), Native(Home() + "/Include")};
    for (const QString &entry : m_Project.m_HeaderPath) {
        const QString folder = m_Project.PathOnDisk(entry);
        if (!SameFile(folder, m_Project.m_ProjectFolder) && !SameFile(folder, Home()))
            folders << Native(folder);
    }
    return folders;
}

// Returns true if no symbol can come from another file, because the program has only one assembler file.
bool TToolOptions::IsSingleAsmFileProject() const {
    return m_Project.m_Compiler == "ASM" && m_Project.m_AsmFiles.size() == 1 &&
           m_Project.m_LibFiles.isEmpty();
}

QStringList TToolOptions::Compiler(const TBuildSource &source) const {
    QStringList lines{Native(source.Path), QString("--save-stkptr %1").arg(m_Project.m_StkPtrSize),
                      "--project-dir " + Native(m_Project.m_ProjectFolder),
                      "-e " + Native(source.Product(".CERR"))};
    if (m_Variant.IsPiccFenncc)
        lines << "-c " + m_ChipName << "-b 4";
    else
        lines << "--cpu " + m_ChipName;
    if (m_Variant.NamesFiles) lines << "-o " + Native(source.Product(".s"));
    return lines << "--signed-chars"
                 << "-g"
                 << "-d"
                 << "-T"
                 << "-Oi " << RamBanks() << "-I " + IncludeFolders().join(';');
}

QStringList TToolOptions::Assembler(const TBuildSource &source, const QString &input) const {
    QStringList lines{"--project-dir " + Native(m_Project.m_ProjectFolder)};
    lines.insert(m_Variant.NamesFiles ? 0 : 1, Native(input));
    lines << "-l" << RamBanks() << "--cpu " + m_ChipName << "--defineoldstyle"
          << "-e " + Native(source.Product(".AERR"))
          << QString("--romsize %1").arg(GetRomSizeFromChipCfg(ChipFile("_FalxXX.CFG")));
    if (m_Variant.IsTranslated) return lines;
    if (IsSingleAsmFileProject()) lines << "--ignore-autoimport";
    const QString reuse = GetReuseRomSizeOption(*m_Chip.Config, m_Project.m_ConfigValue);
    if (!reuse.isEmpty()) lines << reuse;
    for (const QString &folder : IncludeFolders())
        lines << "-I " + folder;
    const bool isCompiled = ExtensionOf(input).toUpper() == ".S";
    if (isCompiled) lines << "-I " + Native(ChipLib()) << "";
    return lines;
}

QStringList TToolOptions::Linker() const {
    const QString &chip = m_ChipName;
    const TProjectManager &project = m_Project;
    const bool checksBanks = project.m_Compiler == "ASM" && !m_Variant.HasOneSource;
    QStringList lines{"--project-dir " + Native(project.m_ProjectFolder),
                      "-C " + InChipLib(m_FileChip + "_FalxXX.CFG"),
                      "--cpu " + chip,
                      QString::asprintf("--nullcode %4X", unsigned(m_Chip.Config->ObjectDefault)),
                      "--list " + Native(Product(".dlst")),
                      "-Ln " + Native(Product(".LBL")),
                      "-v",
                      "--mapfile " + Native(Product(".map")),
                      "--dbgfile " + Native(Product(".dbg")),
                      "-e " + Native(Product(".LERR"))};

    if (checksBanks && KeepsBankBitsZero(chip)) lines << "-A1 ";
    if (checksBanks && KeepsPageBitsZero(chip, m_Chip.RomSize)) lines << "-A2 ";

    lines += m_Variant.HasOneSource ? QStringList(Native(Product(".o"))) : Objects();
    lines << "-o " + Native(Product(".cds"));
    lines << InChipLib("runtimeCorvo_" + m_FileChip + ".lib");
    if (!m_Variant.HasOneSource)
        for (const QString &entry : project.m_OtherFiles)
            if (ExtensionOf(entry).toUpper() == ".INI") lines << Input(entry);
    return lines;
}

// The object of the main file comes first, so that the program begins with the code of this file.
QStringList TToolOptions::Objects() const {
    const TProjectManager &project = m_Project;
    QStringList objects;
    auto add = [&](const QString &entry) {
        objects << Input(ReplaceFileExtension(ProductName(entry), ".o"));
    };
    const auto named = std::ranges::find_if(project.m_AsmFiles, [&](const QString &entry) {
        return project.m_Compiler == "ASM" && entry.compare(project.m_MainFile, Qt::CaseInsensitive) == 0;
    });
    const QString main = named == project.m_AsmFiles.end() ? QString() : *named;
    if (!main.isEmpty()) add(main);
    if (IsCProject(project)) std::ranges::for_each(project.m_CFiles, add);
    for (const QString &entry : project.m_AsmFiles)
        if (entry != main) add(entry);
    for (const QString &path : project.PathsOnDisk(project.m_LibFiles))
        objects << Native(path);
    return objects;
}

// The order of these options matters: Listwright searches for the listing of an "-in" option in the folder of
// the last "-DebugFolder" option before this "-in" option.
QStringList TToolOptions::Listwright() const {
    QStringList lines;
    QString folder;
    auto lookIn = [&](const QString &wanted) {
        if (folder == wanted) return;
        folder = wanted;
        lines << "-DebugFolder " + Native(folder);
    };
    const QString products = m_Project.AbsolutePath("DEBUGFILE");
    lookIn(products);
    auto add = [&](const QString &entry, const QString &name) {
        lookIn(FolderOf(OutputStem(m_Project.m_ProjectFolder, entry)));
        lines << "-in " + Native(name);
    };
    if (IsCProject(m_Project))
        for (const QString &entry : m_Project.m_CFiles)
            add(entry, entry);
    for (const QString &entry : m_Project.m_AsmFiles)
        add(entry, m_Project.AbsolutePath(entry));
    lookIn(products);
    return lines << "-prj " + BareNameOf(m_Project.m_ProjectName);
}

int TToolOptions::ConfigValue(std::optional<int> ofProgram) const {
    constexpr int bitsWithout9 = 0x3DFF; // the lower 14 bits, except bit 9
    const int value = ofProgram.value_or(m_Project.m_ConfigValue);
    return LacksBit9(m_ChipName) ? value & bitsWithout9 : value;
}

QStringList TToolOptions::LostSettings(int configValue) const {
    const TConfigObject &chip = *m_Chip.Config;
    const int lost =
        configValue & MakersConfigMask(m_ChipName, chip) & ~m_Variant.ConfigMask(m_ChipName, chip);
    QStringList names;
    for (const _CfgNode &field : chip.ConfigBits)
        if (field.ValueIn(lost) != 0) names << field.Name;
    return names;
}

QStringList TToolOptions::ReplacedSettings(int configValue) const {
    const TConfigObject &chip = *m_Chip.Config;
    const int stored = m_Variant.ConfigMask(m_ChipName, chip) & ~chip.SystemConfigOrValue,
              replaced = (configValue ^ ConfigValue()) & stored;
    QStringList names;
    for (const _CfgNode &field : chip.ConfigBits)
        if (!IsTrimField(field) && field.ValueIn(replaced) != 0) names << field.Name;
    return names;
}

QString TToolOptions::Generate(int configValue) const {
    const TConfigObject &chip = *m_Chip.Config;
    return ImageOptions(chip.ProductID, chip.ObjectDefault,
                        configValue & m_Variant.ConfigMask(m_ChipName, chip));
}

QString TToolOptions::Otpmaker(bool isFilled) const {
    const TConfigObject &chip = *m_Chip.Config;
    const int productId = chip.ProductID | 0x800;
    if (IsBrant17Line(m_ChipName) ||
        StartsWithAny(m_ChipName, {"Corvo", "Gyra", "Falx", "Ibex", "Jolo", "Holt"}))
        return ImageOptions(productId, 0xFFFF, m_Project.m_ConfigValue & chip.ObjectDefault);
    return ImageOptions(productId, isFilled ? 0x3FFF : 0,
                        m_Project.m_ConfigValue & m_Variant.ConfigMask(m_ChipName, chip));
}

QString TToolOptions::ImageOptions(int productId, int objectDefault, int configValue) const {
    const TConfigObject &chip = *m_Chip.Config;
    const auto version = FileVersionOf(QCoreApplication::applicationFilePath());
    const struct {
        const char *Name;
        QString Value;
    } options[] = {
        {"-f", Native(Product(".cds"))},
        {"-ChipName", m_ChipName},
        {"-IDEVersion", version ? "v" + VersionText(*version, 3) : ""},
        {"-ICType", QString::number(chip.ICType)},
        {"-DeviceIDLength", QString::number(chip.DeviceIDLength)},
        {"-IDNumber", QString::number(chip.IDNumber)},
        {"-ReuseMaxAddress", QString::number(chip.ReuseMaxAddress)},
        {"-ProductID", QString::number(productId)},
        {"-ObjectDefault", QString::number(objectDefault)},
        {"-SegMax", QString::number(chip.SegMax)},
        {"-ComMax", QString::number(chip.ComMax)},
        {"-ROMSize", QString::number(chip.RomSize)},
        {"-IC_REUSE_BIT", QString::number(chip.IC_REUSE_BIT)},
        {"-ConfigValue", QString::number(configValue)},
        {"-SystemConfigOrValue", QString::number(chip.SystemConfigOrValue)},
        {"-LibraryProtect", chip.LibraryProtect ? "1" : "0"},
        {"-Ircf", m_Variant.Ircf ? m_Variant.Ircf : QString::number(std::max(m_Project.m_BestIrcfValue, 0))},
        {"-DataRom", QString::number(m_Project.m_DataROMSize)},
        {"-DataRomStepRange", QString::number(chip.IapSizeSel.Step)},
        {"-DataRomAddr", QString("%1_%2").arg(chip.IapSizeSel.LowBit).arg(chip.IapSizeSel.HighBit)},
        {"-LibInforAddress", QString::number(chip.LibraryInforAddr)},
    };
    QStringList texts;
    for (const auto &[name, value] : options)
        texts << name + (" " + value);
    return texts.join(' ');
}
