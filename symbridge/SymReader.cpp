#include "symbridge/HiTech2Zent.h"
#include "tools/common/Numbers.h"
#include "tools/common/Text.h"

#include <algorithm>
#include <limits>

namespace {

constexpr std::string_view EndMark = "__end_of_";

int Hex(const std::string &text) { return ReadLeadingNumber(text, 16); }

// The first of the files' records under that name, with its file.
template <class File, class Record>
std::pair<File *, Record *> FirstNamed(CAutoBuffer<File> &files, std::map<std::string, Record> File::*records,
                                       const std::string &name) {
    for (File &file : files)
        if (auto found = (file.*records).find(name); found != (file.*records).end())
            return {&file, &found->second};
    return {nullptr, nullptr};
}

int BitAddress(int address, int bit) {
    const std::int64_t sum = std::int64_t(address) + std::max(bit, 0);
    return static_cast<int>(std::min<std::int64_t>(sum, std::numeric_limits<int>::max()));
}

} // namespace

// One symbol a line: "_name address bit psect", "__end_of_function address" or "function@local address".
bool CHiTech2Zent::ReadSymFile(const std::string &path) {
    std::vector<std::string> lines;
    if (!ReadLines(path, lines)) return false;

    for (const std::string &line : lines) {
        const auto pieces = SplitText(line, " ");
        const int address = Hex(pieces.GetAt(1));
        if (line.starts_with(EndMark)) {
            const std::string name = pieces.GetAt(0).substr(EndMark.size());
            if (auto [file, function] = FirstNamed(m_AutoFiles, &CAutoFile::m_Funcs, name); function) {
                function->m_EndAddr = address;
                m_FuncFileMap[name] = file->m_Name;
            }
        } else if (line.starts_with('_')) {
            const std::string name = pieces.GetAt(0).substr(1);
            if (auto *variable = FirstNamed(m_GlobalFiles, &CGlobalFile::m_Vars, name).second) {
                const bool isBit = variable->m_Type == "bit";
                variable->m_Addr = isBit ? BitAddress(address, Hex(pieces.GetAt(2))) : address;
                variable->m_InFPlane = pieces.GetAt(3) != "CODE";
            }
            if (auto *function = FirstNamed(m_AutoFiles, &CAutoFile::m_Funcs, name).second)
                function->m_StartAddr = address;
        } else if (Contains(line, "@")) {
            const auto halves = SplitText(line, "@");
            const auto local = SplitText(halves.GetAt(1), " ");
            if (auto *function = FirstNamed(m_AutoFiles, &CAutoFile::m_Funcs, halves.GetAt(0)).second)
                if (auto found = function->m_Locals.find(local.GetAt(0)); found != function->m_Locals.end())
                    found->second.m_Addr = Hex(local.GetAt(1));
        }
    }
    return true;
}
