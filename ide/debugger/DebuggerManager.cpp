#include "ide/debugger/DebuggerManager.h"

#include "ide/build/BuildPaths.h"
#include "ide/debugger/StopSearch.h"
#include "ide/project/ProjectManager.h"

TDebuggerManager::TDebuggerManager(TDebugHost &host, TStopSearch &search, const TProjectManager &project,
                                   const TChipProperty &chip, const QString &mappedChip)
    : m_Search(search), m_Project(project), m_NextStops(host, search) {
    m_NextStops.SetChipProperty(&chip, mappedChip);
    m_NextStops.SetDebugTables(&m_Listing, &m_Correlation);
}

bool TDebuggerManager::IsSingleAsmFile() const {
    return m_Project.m_Compiler == "ASM" && m_Project.m_AsmFiles.GetFileCount() == 1;
}

QString TDebuggerManager::DebugFile(const QString &extension) const {
    return ReplaceFileExtension(GetDebugFilePath(m_Project.ProjectFile()), extension);
}

void TDebuggerManager::LoadDebugFiles() {
    m_Listing = {};
    m_AsmListing = {};
    m_Correlation = {};
    m_Correlation.LoadFromFile(DebugFile(".scd"));
    m_Listing.LoadFromFile(DebugFile(".dlst"));
    m_NextStops.SetDebugTables(&m_Listing, &m_Correlation);
    m_Search.SetLSTObject(m_Listing);
    m_Search.SetSCDObject(m_Correlation);
}
