#include "symbridge/HiTech2Zent.h"
#include "tools/common/Files.h"
#include "tools/common/Paths.h"
#include "tools/common/Text.h"

#include <algorithm>

namespace {

bool IsListing(const std::string &path) { return ExtensionOf(path) == ".lst"; }

// The kinds of blocks in the .scd file, in the order in which they are written.
struct TBlockKind {
    const char *Name;
    bool IsLstFile, HasListing;
};
constexpr TBlockKind BlockKinds[] = {
    {"LST FILE", true, true}, {"ASM FILE", false, true}, {"C FILE", false, false}};

bool IsOfKind(const CScdInfo &entry, const TBlockKind &kind) {
    if (entry.m_IsLstFile || kind.IsLstFile) return entry.m_IsLstFile == kind.IsLstFile;
    return std::any_of(entry.m_Files.begin(), entry.m_Files.end(), IsListing) == kind.HasListing;
}

std::string BlockOf(CScdInfo entry, const char *kind) {
    std::string text = Format("%s %zu {\n", kind, entry.m_Files.GetCount());
    // For the start-up code, the table names the assembler source file instead of its listing.
    for (const std::string &path : entry.m_Files)
        text += (IsListing(path) && !entry.m_IsLstFile ? WithExtension(path, ".as") : path) + "\n";
    std::stable_sort(entry.m_Counters.begin(), entry.m_Counters.end(),
                     [](const auto &a, const auto &b) { return a.m_Line < b.m_Line; });
    for (const CPcCounterInfo &record : entry.m_Counters)
        text += Format("%d %08X %04X %04X\n", record.m_FileIndex, record.m_Line, record.m_FirstAddr,
                       record.m_LastAddr);
    return text + "}\n";
}

} // namespace

void CHiTech2Zent::WriteScdFile(const std::string &path) {
    if (path.empty()) return;
    std::string text;
    for (const CAutoFile &file : m_AutoFiles)
        if (const auto entry = file.m_Funcs.find("main"); entry != file.m_Funcs.end()) {
            text = Format("main %04X ", entry->second.m_StartAddr) + FindSrcPath(file.m_Name) + "\n";
            break;
        }
    for (const TBlockKind &kind : BlockKinds)
        for (const auto &[name, entry] : m_ScdMap)
            if (IsOfKind(entry, kind)) text += BlockOf(entry, kind.Name);
    if (!WriteWholeFile(path, text)) m_Errors.push_back("cannot write \"" + path + "\"");
}
