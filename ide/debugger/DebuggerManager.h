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

// The debug tables of the last build, the breakpoints, and the executable lines of all source files.
// Exists as long as the project is open.
class TDebuggerManager {
public:
    // Restores the breakpoints that the project file contains. host, lookAhead, project and chip must outlive
    // the manager. mappedChip is the result of TUiProcess::EffectiveChipName().
    TDebuggerManager(TDebugHost &host, TLookAhead &lookAhead, const TProjectManager &project,
                     const TChipProperty &chip, const QString &mappedChip);

    // Loads the debug tables of the last build. Call this after each build. If the file of a table does not
    // exist, the table is empty. isOwnBrand: false if the IDE is sold under another brand, whose assembler
    // writes a title line at the beginning of each listing.
    void LoadDebugFiles(bool isOwnBrand = true);

    const TLSTObject &GetLSTObject() const { return m_Listing; } // the index of a record is its address
    const TSCDObject &GetSCDObject() const { return m_Correlation; }
    TNextStops &NextStops() { return m_NextStops; }

    // Returns true if the program-memory view shows the assembler's listing instead of the disassembly. This
    // is only possible for assembler projects with a single source file.
    bool IsSingleAsmFile() const { return m_AsmListing.GetCount(); }
    QString GetProgramMemoryText() const;

    // ---- Breakpoints. They belong to a file, whether or not an editor page shows it.
    // Returns false if the chip does not support another breakpoint.
    [[nodiscard]] bool ToggleBreakpoint(const QString &file, int line);
    void ClearBreakpoints(const QString &file);
    void ClearAllBreakpoints();
    std::vector<BreakPointWithSourceCodeFileName> GetAllBreakpoints() const;
    // Returns the breakpoints to store in the project file, including those in m_UnlistedBreakpoints.
    std::vector<BreakPointWithSourceCodeFileName> GetBreakpointsToStore() const;
    // Returns the addresses at which the target has to stop, in ascending order. Breakpoints on lines that
    // are not executable have no address.
    TStopList GetBreakpointAddresses() const;

    // ---- Lines. All line numbers are the current ones, after all edits since the last build.
    std::shared_ptr<TDebuggerLines> LinesOf(const QString &file);
    std::shared_ptr<TDebuggerLines> ProgramMemoryLines() const { return m_ProgramMemory; }
    // Call this when the file name of an editor page changes. If the old file does not exist, its breakpoints
    // move to the new file name. Otherwise, they stay with the old file.
    void RenameFile(const std::shared_ptr<TDebuggerLines> &lines, const QString &name);
    // Updates the breakpoints in the program-memory view. Call this after an edit has deleted or restored
    // lines, because these lines may have breakpoints.
    void ShowBreakpointsInProgramMemory();

    // Returns the source location of a program address. Its line is 0 if the address does not belong to a
    // source line, or if that line has been deleted.
    TSourceLocation LocationOfAddress(int address);
    // Marks the source line of this address as the current line and returns its location. Pass -1 if there is
    // no current line.
    TSourceLocation SetCurrentAddress(int address);
    // Returns the source line that belongs to a line of the program-memory view. If several source lines
    // match, returns a line that has a breakpoint.
    TSourceLocation LocationOfProgramMemoryLine(int line);
    // Returns the addresses at which the program reaches a source line; none if the line is not executable.
    TStopList AddressesOfLine(const QString &file, int line);
    // Returns the address of a line of the program-memory view; none if the line does not have an address.
    TStopList AddressesOfProgramMemoryLine(int line) const;
    int ProgramMemoryLineOf(int address) const; // 0 if the program-memory view does not show the address

    // Appends the address where a step begins and the addresses where it may end to DEBUGFILE/xxx.txt. This
    // file is only used for troubleshooting.
    void TraceStep(int address, const TStopList &stops) const;

private:
    struct TFile {
        QString Name;
        std::shared_ptr<TDebuggerLines> Lines;
    };

    // Returns the path of a file in DEBUGFILE that has the project's name and this extension.
    QString DebugFile(const QString &extension) const;
    void LoadAsmListing(bool isOwnBrand);
    std::vector<int> ExecutableLines(const QString &file) const;
    std::vector<int> ExecutableProgramMemoryLines() const;

    const TProjectManager &m_Project;
    const TChipProperty &m_Chip;
    TLSTObject m_Listing, m_AsmListing; // the disassembly, and the assembler's listing if it is shown
    TSCDObject m_Correlation;
    // The time and content of the loaded files. LoadDebugFiles() uses them to recognize that the files have
    // not changed, for example after a failed build.
    QDateTime m_TablesTime;
    QByteArray m_TablesContent;
    TNextStops m_NextStops;
    std::vector<TFile> m_Files;
    // Stored breakpoints in files that the project does not list, such as included files. They are set when
    // LinesOf() is called for their file. Until then, the user cannot see these breakpoints, so they do not
    // count towards the number of breakpoints that the chip supports.
    std::vector<TSourceLocation> m_UnlistedBreakpoints;
    std::shared_ptr<TDebuggerLines> m_ProgramMemory = std::make_shared<TDebuggerLines>();
};
