#include "ide/board/TrimProgram.h"

#include "ide/chip/ChipFamily.h"
#include "ide/chip/ChipProperty.h"
#include "ide/project/ProjectManager.h"
#include "platform/Files.h"

// Returns true if the chip's program may be at an address that only "lgoto" can reach, not "goto".
static bool HasLongJump(const QString &chip) {
    return IsBrant17Line(chip) || IsJolo02Line(chip) || ContainsAny(chip, {"Brant01", "Brant11"});
}

int TrimProgramConfig(const QString &mappedChip) {
    const bool isOther = IsBrant12Line(mappedChip) || IsJolo02Line(mappedChip) ||
                         ContainsAny(mappedChip, {"Brant15", "Brant18"});
    return isOther ? 0xBFFF : 0x0100;
}

static QString SourceText(const QString &chipName, const TChipProperty &chip, const QString &mappedChip) {
    const QStringList start =
        HasCpuClockBit(mappedChip) ? QStringList("bsf cpucks") : chip.Config->CalIrcf2Reg.AddrInst;
    const char *end = chip.Config->TrimIRCFMethod == tmRunOnce ? "goto $"
                      : HasLongJump(mappedChip)                ? "lgoto loop"
                                                               : "goto loop";
    QString text = ".include \"" + chip.IncludeFile(chipName) + "\"\n.case on \nloop:\n";
    for (const QString &instruction : start + QStringList{"nop", end})
        text += "\t" + instruction + "\n";
    return text;
}

std::unique_ptr<TProjectManager> MakeTrimProgram(const QString &folder, const TProjectManager &project,
                                                 const TChipProperty &chip, const QString &mappedChip) {
    auto program = std::make_unique<TProjectManager>();
    program->m_ProjectFolder = folder;
    program->m_ProjectName = "Trim.prj";
    program->m_Compiler = "ASM";
    program->m_ChipType = project.m_ChipType;
    program->m_ConfigValue = project.m_ConfigValue;
    for (const QString &entry : project.m_HeaderPath)
        program->m_HeaderPath << project.AbsolutePath(entry);
    program->m_MainFile = "Trim.asm";
    program->AddFile(program->m_MainFile);
    const QByteArray source = SourceText(project.m_ChipType, chip, mappedChip).toUtf8();
    return WriteFile(program->AbsolutePath(program->m_MainFile), source) ? std::move(program) : nullptr;
}
