#pragma once

#include "ide/debugger/DebuggerLines.h"
#include "ide/debugger/LSTObject.h"
#include "ide/debugger/NextStops.h"
#include "ide/debugger/SCDObject.h"
#include "ide/project/ProjectManager.h"

#include <QDateTime>

#include <memory>
#include <vector>

class TChipProperty;
class TLookAhead;

// What the debugger knows of the open project: the last build, the breakpoints, and which lines of the
// sources have code. Lives as long as the project is open.
class TDebuggerManager {
public:
    // All of them outlive the manager. It begins with the project's stored breakpoints.
    TDebuggerManager(TDebugHost &host, TLookAhead &search, const TProjectManager &project,
                     const TChipProperty &chip, const QString &mappedChip);

    // The tables of the last build, after each build. Without the files they are empty. The assembler of
    // another brand begins its listing with a title.
    void LoadDebugFiles(bool isOwnBrand = true);

    const TLSTObject &GetLSTObject() const { return m_Listing; } // record index = program address
    const TSCDObject &GetSCDObject() const { return m_Correlation; }
    TNextStops &NextStops() { return m_NextStops; }

    // The program-memory view shows the assembler's listing in place of the disassembly.
    bool IsSingleAsmFile() const { return m_AsmListing.GetCount(); }
    QString GetProgramMemoryText() const;

    // ---- breakpoints belong to the files, whether or not a page shows them
    // False: the chip can hold no more.
    [[nodiscard]] bool ToggleBreakpoint(const QString &file, int line);
    void ClearBreakpoints(const QString &file);
    void ClearAllBreakpoints();
    std::vector<BreakPointWithSourceCodeFileName> GetAllBreakpoints() const;
    std::vector<BreakPointWithSourceCodeFileName> GetBreakpointsToStore() const; // in the project file
    TStopList GetBreakpointAddresses() const; // where the target has to stop; ascending

    // ---- the lines of the texts as they are now: edits since the build count
    std::shared_ptr<TDebuggerLines> LinesOf(const QString &file);
    std::shared_ptr<TDebuggerLines> ProgramMemoryLines() const { return m_ProgramMemory; }
    // A page has got another file name. Where the file before is gone, or never was, all goes along.
    void RenameFile(const std::shared_ptr<TDebuggerLines> &lines, const QString &name);
    // After breakpoints have come or gone with their lines.
    void ShowBreakpointsInProgramMemory();

    TSourceLocation LocationOfAddress(int address); // line 0 where the sources have none
    TSourceLocation SetCurrentAddress(int address); // where the program stands, in all texts; -1: nowhere
    TSourceLocation LocationOfProgramMemoryLine(int line); // that of a breakpoint first
    // Where the program comes to a line; none when it has no code.
    TStopList AddressesOfLine(const QString &file, int line);
    TStopList AddressesOfProgramMemoryLine(int line) const;
    int ProgramMemoryLineOf(int address) const; // 0 when the view does not have it

    // Appends where a step began and where it may end to DEBUGFILE/xxx.txt, for inspection.
    void TraceStep(int address, const TStopList &stops) const;

private:
    struct TFile {
        QString Name;
        std::shared_ptr<TDebuggerLines> Lines;
    };

    QString DebugFile(const QString &extension) const; // of the project, in DEBUGFILE
    void LoadAsmListing(bool isOwnBrand);
    std::vector<int> ExecutableLines(const QString &file) const;
    std::vector<int> ExecutableProgramMemoryLines() const;

    const TProjectManager &m_Project;
    const TChipProperty &m_Chip;
    TLSTObject m_Listing, m_AsmListing;
    TSCDObject m_Correlation;
    QDateTime m_TablesAge;
    QByteArray m_Tables;
    TNextStops m_NextStops;
    std::vector<TFile> m_Files;
    // Stored breakpoints of files that the project does not list, such as included files. They are set as
    // soon as LinesOf() is called for their file. Until then nobody can see them, so they take no room on the
    // chip.
    std::vector<TSourceLocation> m_Unlisted;
    std::shared_ptr<TDebuggerLines> m_ProgramMemory = std::make_shared<TDebuggerLines>();
};
