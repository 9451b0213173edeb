#include "ide/build/BuildRoad.h"

#include "ide/chip/ChipFamily.h"
#include "ide/project/ProjectManager.h"

static bool HasWideWord(const TConfigObject &chip) {
    return chip.ICType >= 10329 && chip.SYSCFGSize == 16 && chip.ROMCompare16Bit;
}

static bool HasMaskOfItsOwn(const QString &chipName) {
    return chipName.contains("Brant17") || chipName.startsWith("Jolo02");
}

int MakersConfigMask(const QString &chipName, const TConfigObject &chip) {
    if (HasMaskOfItsOwn(chipName)) return chip.ObjectDefault;
    const bool isWide = HasWideWord(chip) &&
                        StartsWithAny(chipName, {"Brant", "Corvo", "Gyra", "Falx", "Ibex", "Jolo", "Holt"});
    return isWide ? 0xFFFF : 0x3FFF;
}

static int HostedConfigMask(const QString &chipName, const TConfigObject &chip) {
    return HasMaskOfItsOwn(chipName) ? chip.ObjectDefault : 0x3FFF;
}

static int TranslatedConfigMask(const QString &chipName, const TConfigObject &chip) {
    if (StartsWithAny(chipName, {"Corvo", "Falx", "Gyra", "Ibex", "Holt", "Jolo", "Kelp01", "Kelp02",
                                 "Kelp03", "Brant17", "Brant18"}))
        return chip.ObjectDefault;
    return chipName.startsWith("Brant") && HasWideWord(chip) ? 0xFFFF : 0x3FFF;
}

const TBuildRoad ProjectRoad;
const TBuildRoad FileRoad{.NamesFiles = true,
                          .HasOneSource = true,
                          .ChecksSyntax = false,
                          .CompilerFailed = "fail to compile c source code.\n",
                          .AssemblerFailedForC = "fail to compile s file.\n"};
const TBuildRoad BlankRoad{
    .NamesFiles = true, .HasOneSource = true, .ChecksSyntax = false, .TellsSteps = false};
const TBuildRoad HostedRoad{.Name = "BuildBuildVelmor_PiccFenncc",
                            .Compiler = "PiccFenncc.exe",
                            .Linker = "PiccFennlink.exe",
                            .IsHosted = true,
                            .ConfigMask = HostedConfigMask};
const TBuildRoad HostedFileRoad{.Compiler = "PiccFenncc.exe",
                                .IsHosted = true,
                                .NamesFiles = true,
                                .ChecksSyntax = false,
                                .CompilerFailed = "fail to compile c source code.\n",
                                .AssemblerFailedForC = "fail to compile s file.\n"};
const TBuildRoad TranslatedRoad{.OwnTable = "_C.coe",
                                .HasOneSource = true,
                                .IsTranslated = true,
                                .ChecksSyntax = false,
                                .Ircf = "0x3F",
                                .ConfigMask = TranslatedConfigMask,
                                .ToolTimeLimitMs = 50000,
                                .ImagesFailed = "**** fail to generate .obj/.MTP .otp/.hex files.\n",
                                .CodeSize = "Max Code Address = %1 = %2h",
                                .CheckSum = "1. Check Sum = "};

const TBuildRoad &RoadOf(const TProjectManager &project) {
    if (UsesOutsideCompiler(project)) return TranslatedRoad;
    return project.m_Compiler == "PICC" ? HostedRoad : ProjectRoad;
}

bool HasCSources(const TProjectManager &project) {
    return project.m_Compiler == "C" || project.m_Compiler == "PICC";
}

bool UsesOutsideCompiler(const TProjectManager &project) {
    return project.m_Compiler == "PICC" && project.m_ToolSuite != "Fenncc";
}
