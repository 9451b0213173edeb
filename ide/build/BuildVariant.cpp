#include "ide/build/BuildVariant.h"

#include "ide/chip/ChipFamily.h"
#include "ide/project/ProjectManager.h"

constexpr int AllBits = 0xFFFF, Low14Bits = 0x3FFF;

// Returns whether images keep all 16 bits of the chip's configuration word.
static bool HasWideWord(const TConfigObject &chip) {
    constexpr int firstType = 10329; // for chips with a lower type, images only keep 14 bits
    return chip.ICType >= firstType && chip.SYSCFGSize == 16 && chip.ROMCompare16Bit;
}

static bool HasMaskOfItsOwn(const QString &chipName) {
    return IsBrant17Line(chipName) || IsJolo02Line(chipName);
}

int MakersConfigMask(const QString &chipName, const TConfigObject &chip) {
    if (HasMaskOfItsOwn(chipName)) return chip.ObjectDefault;
    const bool isWide = HasWideWord(chip) &&
                        StartsWithAny(chipName, {"Brant", "Corvo", "Gyra", "Falx", "Ibex", "Jolo", "Holt"});
    return isWide ? AllBits : Low14Bits;
}

static int PiccConfigMask(const QString &chipName, const TConfigObject &chip) {
    return HasMaskOfItsOwn(chipName) ? chip.ObjectDefault : Low14Bits;
}

static int TranslatedConfigMask(const QString &chipName, const TConfigObject &chip) {
    if (IsBrant17Line(chipName) || StartsWithAny(chipName, {"Corvo", "Falx", "Gyra", "Ibex", "Holt", "Jolo",
                                                            "Kelp01", "Kelp02", "Kelp03"}))
        return chip.ObjectDefault;
    return chipName.startsWith("Brant") && HasWideWord(chip) ? AllBits : Low14Bits;
}

const TBuildVariant ProjectBuild;
const TBuildVariant FileBuild{.NamesFiles = true,
                              .HasOneSource = true,
                              .ChecksSyntax = false,
                              .CompilerFailed = "fail to compile c source code.\n",
                              .AssemblerFailedForC = "fail to compile s file.\n"};
const TBuildVariant BlankBuild{
    .NamesFiles = true, .HasOneSource = true, .ChecksSyntax = false, .ReportsSteps = false};
const TBuildVariant PiccProjectBuild{.Name = "BuildBuildVelmor_PiccFenncc",
                                     .Compiler = "PiccFenncc.exe",
                                     .Linker = "PiccFennlink.exe",
                                     .IsPiccFenncc = true,
                                     .ConfigMask = PiccConfigMask};
const TBuildVariant PiccFileBuild{.Compiler = "PiccFenncc.exe",
                                  .IsPiccFenncc = true,
                                  .NamesFiles = true,
                                  .ChecksSyntax = false,
                                  .CompilerFailed = "fail to compile c source code.\n",
                                  .AssemblerFailedForC = "fail to compile s file.\n"};
const TBuildVariant TranslatedBuild{.OwnTable = "_C.coe",
                                    .HasOneSource = true,
                                    .IsTranslated = true,
                                    .ChecksSyntax = false,
                                    .Ircf = "0x3F",
                                    .ConfigMask = TranslatedConfigMask,
                                    .ToolTimeLimitMs = 50000,
                                    .ImagesFailed = "**** fail to generate .obj/.MTP .otp/.hex files.\n",
                                    .CodeSize = "Max Code Address = %1 = %2h",
                                    .CheckSum = "1. Check Sum = "};

const TBuildVariant &BuildVariantOf(const TProjectManager &project) {
    if (UsesExternalCompiler(project)) return TranslatedBuild;
    return project.m_Compiler == "PICC" ? PiccProjectBuild : ProjectBuild;
}

bool IsCProject(const TProjectManager &project) {
    return project.m_Compiler == "C" || project.m_Compiler == "PICC";
}

bool UsesExternalCompiler(const TProjectManager &project) {
    return project.m_Compiler == "PICC" && project.m_ToolSuite != "Fenncc";
}
