#pragma once

#include <deque>
#include <map>
#include <set>
#include <tuple>

#include "sample/toolchain/Expression.h"
#include "sample/toolchain/Instructions.h"
#include "sample/toolchain/c/Generator.h"

namespace fenncc {

// A source file of the program, a member of a library, or a file of the runtime library.
struct TModule {
    TMessages messages;
    TProgram program; // empty for the runtime library
    bool isFromLibrary = false;
    TMachineCode code;
    std::map<std::string, int> labels; // the labels, and their addresses after the module has been placed

    int AddressOf(const std::string &label) const {
        const auto found = labels.find(label);
        return found == labels.end() ? 0 : found->second;
    }
};

// A function, a routine of the runtime library, or a table. It occupies consecutive words of the ROM, and
// code must fit into one page.
struct TPart {
    TModule *module;
    std::vector<TInstruction> code;
    bool isPlaced = false; // true if the program specifies the address
    int address = 0;
    bool isStartup = false;                // runs before main
    std::vector<std::uint16_t> words = {}; // machine code, one word for each instruction

    const std::string &Name() const { return code[0].label; }
    bool IsTable() const { return code.back().mnemonic == "retlw"; }
    int Size() const;
};

struct TChipMemory {
    // The number of words in the ROM, and the first and last address of the RAM.
    int romSize = 0, ramStart = 0, ramEnd = 0;
};

// Links a program: places its code and variables in the memories of a banked chip. A jump can only reach the
// page that the register PCLATH selects. A page has 2048 words. The instructions that change PCLATH before a
// jump are called a page selection.
class TImage {
public:
    static constexpr int InterruptEntry = 4;
    static constexpr const char *UpperPageBit = "0x0A,4"; // a bit in PCLATH that each page selection clears

    TImage(const TInstructions &instructions, const TChipMemory &memory)
        : m_Instructions(instructions), m_Memory(memory), m_NextRam(memory.ramStart) {}

    // Links the modules. The first "sources" modules are the source files of the program. The others are only
    // included if the program needs them.
    void Build(std::deque<TModule> &modules, std::size_t sources);

    const std::vector<TModule *> &Modules() const { return m_Modules; }
    const std::vector<TPart> &Parts() const { return m_Parts; } // sorted by address
    int UsedRom() const;
    int UsedRam() const { return m_NextRam - m_Memory.ramStart; }

private:
    static constexpr int PageSize = 0x800, StackLevels = 8;
    // The interrupt enable register, its bit for all interrupts, and its bits for single interrupts.
    static constexpr int EnableRegister = 0x0B, EnableAll = 0x80, EnableOne = 0x1F;

    void Report(TModule &module, TPosition position, const std::string &text);
    void ChooseModules(std::deque<TModule> &modules, std::size_t sources);
    void CheckDefinitions();
    void SkipPlacedRam(int bytes);
    void Reserve(TModule &module, const TReserved &variable);
    void AddStartup();
    void MakeParts();

    void SelectPages();
    void SelectPages(TPart &part);
    bool PlaceParts(bool isPaged);
    bool Place(TPart &part, bool isPaged);
    void SetLabels();
    void Encode(TPart &part);
    void WarnOfCalls();

    int AddressOf(const TModule &module, const std::string &label) const;
    const TModule *OwnerOf(const TModule &module, const std::string &label) const;
    std::uint16_t WordOf(const TInstruction &instruction, const TLookUp &lookUp) const;

    const TInstructions &m_Instructions;
    const TChipMemory m_Memory;
    TModule m_Start; // the start-up code, and the jumps to it and to the interrupt function
    std::vector<TModule *> m_Modules;
    std::vector<TPart> m_Parts;
    std::vector<bool> m_UsedWords; // for each word of the ROM: true if it is used
    int m_NextRam;
    bool m_HasErrors = false;
    // Errors that have been reported. A line may use the same missing name several times.
    std::set<std::tuple<TModule *, int, std::string>> m_ReportedErrors;
};

} // namespace fenncc
