#pragma once

#include <deque>
#include <map>
#include <set>
#include <tuple>

#include "sample/toolchain/Expression.h"
#include "sample/toolchain/Instructions.h"
#include "sample/toolchain/c/Generator.h"

namespace fenncc {

// One source of the program, a member of a library, or a file of the runtime library.
struct TModule {
    TMessages messages;
    TProgram program; // empty for the runtime library
    bool isFromLibrary = false;
    TMachineCode code;
    std::map<std::string, int> labels; // with their addresses, once the module has its place

    int AddressOf(const std::string &label) const {
        const auto found = labels.find(label);
        return found == labels.end() ? 0 : found->second;
    }
};

// A function, routine or table: it lies in one piece on one page of the ROM.
struct TPart {
    TModule *module;
    std::vector<TInstruction> code;
    bool isPlaced = false; // at an address that the program wants
    int address = 0;
    bool isStartup = false;                // runs before main
    std::vector<std::uint16_t> words = {}; // of the instructions, without those that are labels alone

    const std::string &Name() const { return code[0].label; }
    bool IsTable() const { return code.back().mnemonic == "retlw"; }
    int Size() const;
};

struct TChipMemory {
    int romSize = 0, ramStart = 0, ramEnd = 0; // the last one belongs to the RAM
};

// Puts a program together in the memories of a banked chip. Jumps reach 2048 words, a page; before a jump to
// another one, PCLATH must name it.
class TImage {
public:
    static constexpr int InterruptEntry = 4;
    static constexpr const char *UpperPageBit = "0x0A,4"; // is cleared before each page selection

    TImage(const TInstructions &instructions, const TChipMemory &memory)
        : m_Instructions(instructions), m_Memory(memory), m_NextRam(memory.ramStart) {}

    // The sources come first. Of the others only those become part of the program that it needs.
    void Build(std::deque<TModule> &modules, std::size_t sources);

    const std::vector<TModule *> &Modules() const { return m_Modules; }
    const std::vector<TPart> &Parts() const { return m_Parts; } // by address
    int UsedRom() const;
    int UsedRam() const { return m_NextRam - m_Memory.ramStart; }

private:
    static constexpr int PageSize = 0x800, StackLevels = 8;
    static constexpr int EnableRegister = 0x0B, EnableAll = 0x80, EnableOne = 0x1F; // of interrupts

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
    TModule m_Start; // where the program and its interrupt begin
    std::vector<TModule *> m_Modules;
    std::vector<TPart> m_Parts;
    std::vector<bool> m_Taken; // words of the ROM
    int m_NextRam;
    bool m_HasErrors = false;
    std::set<std::tuple<TModule *, int, std::string>> m_Told; // a line may need a missing name several times
};

} // namespace fenncc
