#include "symbridge/HiTech2Zent.h"
#include "tools/common/Numbers.h"
#include "tools/common/Text.h"

#include <algorithm>
#include <limits>

namespace {

constexpr std::string_view EndPrefix = "__end_of"; // followed by the symbol of the function

int Hex(const std::string &text) { return ReadLeadingNumber(text, 16); }

template <class Record> Record *Named(std::map<std::string, Record> &records, const std::string &name) {
    const auto found = records.find(name);
    return found == records.end() ? nullptr : &found->second;
}

// Finds the record that a symbol belongs to if several source files have static variables or functions with
// the same name. The records and the symbols are in the same order, so the second symbol belongs to the
// second record.
//
// Set "earlierSymbols" to the number of earlier symbols with this name, then call this function for each
// record with this name. It returns true for the right record. "count" is the number of symbols that belong
// to the record.
bool TakeSymbol(int &earlierSymbols, int count = 1) {
    const bool belongs = earlierSymbols >= 0 && earlierSymbols < count;
    earlierSymbols -= count;
    return belongs;
}

int BitAddress(int address, int bit) {
    const std::int64_t sum = std::int64_t(address) + std::max(bit, 0);
    return static_cast<int>(std::min<std::int64_t>(sum, std::numeric_limits<int>::max()));
}

} // namespace

// Each line of the .sym file contains one symbol, in one of these forms:
// - "_name address bit section" for a function or global variable. If two source files have a static variable
//   with the same name, the second symbol is "source@name".
// - "__end_of_function address"
// - "function@local address"
bool CHiTech2Zent::ReadSymFile(const std::string &path) {
    std::vector<std::string> lines;
    if (!ReadLines(path, lines)) return false;

    std::map<std::string, int> seen;
    for (const std::string &line : lines) {
        const auto pieces = SplitText(line, " ");
        const std::string symbol = pieces.GetAt(0);
        const int address = Hex(pieces.GetAt(1));
        int earlierSymbols = seen[symbol]++;
        if (symbol.starts_with(EndPrefix)) {
            const std::string name = FunctionOfSymbol(symbol.substr(EndPrefix.size()));
            for (CAutoFile &file : m_AutoFiles)
                if (CFuncInfo *function = Named(file.m_Funcs, name); function && TakeSymbol(earlierSymbols)) {
                    function->m_EndAddr = address;
                    m_FuncFileMap[name].push_back(file.m_Name);
                }
            continue;
        }
        for (std::size_t i = 0; i < m_GlobalFiles.GetCount(); ++i) {
            CParamInfo *variable = Named(m_GlobalFiles.begin()[i].m_Vars, symbol);
            CFuncInfo *function = Named(m_AutoFiles.begin()[i].m_Funcs, FunctionOfSymbol(symbol));
            if ((!variable && !function) || !TakeSymbol(earlierSymbols)) continue;
            if (function) function->m_StartAddr = address;
            if (!variable) continue;
            const bool isBit = variable->m_Type == "bit";
            variable->m_Addr = isBit ? BitAddress(address, Hex(pieces.GetAt(2))) : address;
            variable->m_InFPlane = pieces.GetAt(3) != "CODE";
        }
        if (!Contains(symbol, "@")) continue;
        const auto names = SplitText(symbol, "@"); // function, variable
        for (CAutoFile &file : m_AutoFiles)
            if (CFuncInfo *function = Named(file.m_Funcs, names.GetAt(0)))
                if (CParamInfo *local = Named(function->m_Locals, names.GetAt(1));
                    local && TakeSymbol(earlierSymbols, std::max(local->m_BlockCount, 1)) &&
                    local->m_BlockCount <= 1)
                    local->m_Addr = address;
    }
    return true;
}
