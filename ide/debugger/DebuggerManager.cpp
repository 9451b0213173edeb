#include "ide/debugger/DebuggerManager.h"

#include "ide/chip/ChipProperty.h"
#include "ide/project/BuildPaths.h"
#include "platform/Files.h"
#include "platform/Numbers.h"

#include <QFileInfo>

#include <algorithm>

TDebuggerManager::TDebuggerManager(TDebugHost &host, TLookAhead &lookAhead, const TProjectManager &project,
                                   const TChipProperty &chip, const QString &mappedChip)
    : m_Project(project), m_Chip(chip),
      m_NextStops(host, lookAhead, m_Listing, m_Correlation, chip, mappedChip) {
    for (const TSourceLocation &breakpoint : project.m_Breakpoint)
        if (!project.IsFileInProject(breakpoint.File)) {
            if (!std::ranges::count(m_UnlistedBreakpoints, breakpoint))
                m_UnlistedBreakpoints.push_back(breakpoint);
        } else if (!LinesOf(breakpoint.File)->IsBreakpointLine(breakpoint.Line)) {
            (void)ToggleBreakpoint(breakpoint.File, breakpoint.Line);
        }
}

// ---- The last build

QString TDebuggerManager::DebugFile(const QString &extension) const {
    return LatestProduct(ProjectProduct(m_Project.ProjectFile(), extension));
}

void TDebuggerManager::LoadDebugFiles(bool isOwnBrand) {
    // A failed build does not change the tables. The old tables must not be loaded again, because their line
    // numbers do not take into account the edits since the last build. The content is compared as well as the
    // time, because some disks store times in steps of two seconds.
    const QString correlation = DebugFile(".scd"), listing = DebugFile(".dlst");
    const QDateTime time = QFileInfo(correlation).lastModified();
    const QByteArray content = ReadFile(correlation).value_or("") + ReadFile(listing).value_or("");
    if (time.isValid() && time == m_TablesTime && content == m_TablesContent) return;
    m_TablesTime = time;
    m_TablesContent = content;
    m_Listing = {};
    m_AsmListing = {};
    m_Correlation = {};
    m_Correlation.LoadFromFile(correlation);
    m_Listing.LoadFromFile(listing);
    LoadAsmListing(isOwnBrand);
    m_NextStops.UseTables();

    SetCurrentAddress(-1);
    for (const auto &[file, lines] : m_Files)
        lines->SetExecutableLines(ExecutableLines(file));
    m_ProgramMemory->SetExecutableLines(ExecutableProgramMemoryLines());
    ShowBreakpointsInProgramMemory();
}

void TDebuggerManager::LoadAsmListing(bool isOwnBrand) {
    if (!m_Listing.GetCount() || m_Project.m_Compiler != "ASM" || m_Project.m_AsmFiles.GetFileCount() != 1)
        return;
    const QString listing =
        LatestProduct(OutputStem(m_Project.m_ProjectFolder, m_Project.m_AsmFiles.GetFileName(0)) + ".lst");
    // The linker writes a second listing, "main.lst1". Its program words contain the final addresses.
    const QString linked = LatestProduct(listing + "1");
    const bool isNew = QFileInfo(linked).lastModified() >= QFileInfo(listing).lastModified();
    m_AsmListing.LoadFromAsmListFile(isNew ? linked : listing, isOwnBrand);
    // If the listing does not contain an address of the program, the linker has moved code. In this case, the
    // addresses in the listing are wrong, so the listing is not used. Library code is never in the listing,
    // so lines whose source file does not exist are ignored.
    const bool isMoved = std::ranges::any_of(m_Correlation.Records(), [this](const SCD &line) {
        return m_AsmListing.GetListLineOfAddress(line.uiFirstAddress) <= 0 &&
               QFileInfo::exists(line.strFullName);
    });
    if (isMoved) m_AsmListing = {};
}

std::vector<int> TDebuggerManager::ExecutableLines(const QString &file) const {
    std::vector<int> lines;
    QString name; // the file of the previous record, so that SameFile() is only called for new names
    bool isFile = false;
    for (const SCD &record : m_Correlation.Records()) {
        if (record.strFullName != name) {
            name = record.strFullName;
            isFile = SameFile(name, file);
        }
        if (isFile) lines.push_back(record.uiLine);
    }
    return lines;
}

std::vector<int> TDebuggerManager::ExecutableProgramMemoryLines() const {
    const TLSTObject &listing = IsSingleAsmFile() ? m_AsmListing : m_Listing;
    std::vector<int> lines;
    for (uint32_t i = 0; i < listing.GetCount(); ++i)
        if (listing.IsProgrammed(i)) lines.push_back(IsSingleAsmFile() ? listing.GetListLineAt(i) : i + 1);
    return lines;
}

QString TDebuggerManager::GetProgramMemoryText() const {
    return IsSingleAsmFile() ? m_AsmListing.GetListingText() : m_Listing.GetText();
}

// ---- Breakpoints

bool TDebuggerManager::ToggleBreakpoint(const QString &file, int line) {
    TDebuggerLines &lines = *LinesOf(file);
    if (!lines.IsBreakpointLine(line) && int(GetAllBreakpoints().size()) >= m_Chip.BreakPoint) return false;
    lines.ToggleBreakpoint(line);
    ShowBreakpointsInProgramMemory();
    return true;
}

void TDebuggerManager::ClearBreakpoints(const QString &file) {
    LinesOf(file)->ClearAllBreakpoints();
    ShowBreakpointsInProgramMemory();
}

void TDebuggerManager::ClearAllBreakpoints() {
    for (const TFile &file : m_Files)
        file.Lines->ClearAllBreakpoints();
    m_ProgramMemory->ClearAllBreakpoints();
    m_UnlistedBreakpoints.clear();
}

std::vector<BreakPointWithSourceCodeFileName> TDebuggerManager::GetAllBreakpoints() const {
    std::vector<BreakPointWithSourceCodeFileName> breakpoints;
    for (const auto &[file, lines] : m_Files)
        for (const TDebuggerLines::TTrackedLine &tracked : lines->TrackedLines())
            if (tracked.IsBreakpoint) breakpoints.push_back({file, tracked.Line});
    return breakpoints;
}

std::vector<BreakPointWithSourceCodeFileName> TDebuggerManager::GetBreakpointsToStore() const {
    auto breakpoints = GetAllBreakpoints();
    breakpoints.insert(breakpoints.end(), m_UnlistedBreakpoints.begin(), m_UnlistedBreakpoints.end());
    return breakpoints;
}

TStopList TDebuggerManager::GetBreakpointAddresses() const {
    std::set<uint32_t> addresses;
    for (const auto &[file, lines] : m_Files)
        for (const TDebuggerLines::TTrackedLine &tracked : lines->TrackedLines())
            if (tracked.IsBreakpoint && tracked.BuiltLine)
                addresses.merge(m_Correlation.GetAddressesOfLine(file, tracked.BuiltLine));
    return {addresses.begin(), addresses.end()};
}

void TDebuggerManager::ShowBreakpointsInProgramMemory() {
    m_ProgramMemory->ClearAllBreakpoints();
    for (uint32_t address : GetBreakpointAddresses())
        m_ProgramMemory->ToggleBreakpoint(ProgramMemoryLineOf(address));
}

// ---- Lines

std::shared_ptr<TDebuggerLines> TDebuggerManager::LinesOf(const QString &file) {
    for (const TFile &known : m_Files)
        if (SameFile(known.Name, file)) return known.Lines;
    m_Files.push_back({file, std::make_shared<TDebuggerLines>()});
    const auto lines = m_Files.back().Lines;
    lines->SetExecutableLines(ExecutableLines(file));
    std::erase_if(m_UnlistedBreakpoints, [&](const TSourceLocation &breakpoint) {
        if (!SameFile(breakpoint.File, file)) return false;
        if (!lines->IsBreakpointLine(breakpoint.Line)) (void)ToggleBreakpoint(file, breakpoint.Line);
        return true; // removes the stored breakpoint even if the chip does not support another one
    });
    return lines;
}

void TDebuggerManager::RenameFile(const std::shared_ptr<TDebuggerLines> &lines, const QString &name) {
    const auto file = std::find_if(m_Files.begin(), m_Files.end(),
                                   [&](const TFile &known) { return known.Lines == lines; });
    if (file == m_Files.end() || SameFile(file->Name, name) || QFileInfo::exists(file->Name)) return;
    file->Name = name;
    std::erase_if(m_Files,
                  [&](const TFile &other) { return other.Lines != lines && SameFile(other.Name, name); });
}

TSourceLocation TDebuggerManager::LocationOfAddress(int address) {
    TSourceLocation location;
    const int builtLine = m_Correlation.GetLineOfAddress(address, location.File);
    if (builtLine > 0) location.Line = LinesOf(location.File)->LineNow(builtLine);
    return location;
}

TSourceLocation TDebuggerManager::SetCurrentAddress(int address) {
    const TSourceLocation location = LocationOfAddress(address);
    for (const TFile &file : m_Files)
        file.Lines->SetCurrentLine(0);
    QString file;
    const int builtLine = m_Correlation.GetLineOfAddress(address, file);
    if (builtLine > 0) LinesOf(file)->SetCurrentLine(location.Line, builtLine);
    m_ProgramMemory->SetCurrentLine(ProgramMemoryLineOf(address));
    return location;
}

TStopList TDebuggerManager::AddressesOfLine(const QString &file, int line) {
    const auto addresses = m_Correlation.GetAddressesOfLine(file, LinesOf(file)->BuiltLine(line));
    return {addresses.begin(), addresses.end()};
}

TStopList TDebuggerManager::AddressesOfProgramMemoryLine(int line) const {
    const int address = IsSingleAsmFile() ? m_AsmListing.GetAddressOfListLine(line) : line - 1;
    return address < 0 ? TStopList() : TStopList{uint32_t(address)};
}

TSourceLocation TDebuggerManager::LocationOfProgramMemoryLine(int line) {
    const TStopList addresses = AddressesOfProgramMemoryLine(line);
    if (addresses.empty()) return {};
    // If several source lines have this address, prefer a line with a breakpoint.
    for (const TSourceLocation &location : GetAllBreakpoints())
        if (std::ranges::count(AddressesOfLine(location.File, location.Line), addresses[0])) return location;
    return LocationOfAddress(addresses[0]);
}

int TDebuggerManager::ProgramMemoryLineOf(int address) const {
    if (IsSingleAsmFile()) return std::max(m_AsmListing.GetListLineOfAddress(address), 0);
    return address >= 0 && address < int(m_Listing.GetCount()) ? address + 1 : 0;
}

void TDebuggerManager::TraceStep(int address, const TStopList &stops) const {
    QString text = "current pc = " + HexText(address, 8) + "\n";
    for (uint32_t stop : stops)
        text += "next PC = " + HexText(stop, 8) + "\n";
    QFile trace(GetDebugFilePath(m_Project.AbsolutePath("xxx.txt")));
    // Errors are ignored, because the IDE never reads this file.
    if (trace.open(QIODevice::Append)) trace.write(text.toLatin1());
}
