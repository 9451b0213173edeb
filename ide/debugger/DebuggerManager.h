#pragma once

#include "ide/debugger/LSTObject.h"
#include "ide/debugger/NextStops.h"
#include "ide/debugger/SCDObject.h"

#include <vector>

class TChipProperty;
class TProjectManager;
class TStopSearch;

// What the debugger knows of the open project's last build. Lives as long as the project is open.
class TDebuggerManager {
public:
    // All of them outlive the manager.
    TDebuggerManager(TDebugHost &host, TStopSearch &search, const TProjectManager &project,
                     const TChipProperty &chip, const QString &mappedChip);

    // The tables of the last build, after each build and when the project is opened. Without the files they
    // are empty.
    void LoadDebugFiles();

    const TLSTObject &GetLSTObject() const { return m_Listing; }    // record index = program address
    const TLSTObject &GetAsmListing() const { return m_AsmListing; } // of a project with a single source
    const TSCDObject &GetSCDObject() const { return m_Correlation; }
    TNextStops &NextStops() { return m_NextStops; }

    // The program-memory view shows the assembler's listing in place of the disassembly.
    bool IsSingleAsmFile() const;

private:
    QString DebugFile(const QString &extension) const; // of the project, in DEBUGFILE

    TStopSearch &m_Search;
    const TProjectManager &m_Project;
    TLSTObject m_Listing, m_AsmListing;
    TSCDObject m_Correlation;
    TNextStops m_NextStops;
};
