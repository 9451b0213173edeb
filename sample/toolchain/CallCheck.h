#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "sample/toolchain/ChipFile.h"
#include "tools/common/Disassembly.h"

// A whole program as its calls are looked at: every word with its instruction, and where the routines begin.
struct TLinkedProgram {
    struct TStep {
        const TCoeEntry *instruction; // null for a data word
        TOperands operands;           // of a jump the whole address
    };
    struct TRoutine {
        std::string name;
        bool isOfC = false;
        std::string places = {}; // where it keeps its values; routines with the same ones spoil each other's
    };
    TChipFile chip; // with those interrupts alone for which the program has code
    std::map<int, TStep> code;
    std::map<int, TRoutine> routines;

    // The labels are those of the routine's source that name variables.
    void AddRoutine(int address, const std::string &label, bool isOfC,
                    const std::set<std::string> &variables);
    void AddRuntime(int address, const std::string &label);
};

struct TCallWarning {
    std::vector<int> calls; // where it happens; the first one is the closest to the trouble
    std::string text;
};

// What goes wrong though every source is right by itself: calls that are too deep for the chip's return
// stack, routines that an interrupt enters while the program is in them, interrupts in C that spoil the
// program's W or flags, and functions that call each other.
std::vector<TCallWarning> CheckCalls(const TLinkedProgram &program);
