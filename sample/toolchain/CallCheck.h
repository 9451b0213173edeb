#pragma once

#include <map>
#include <set>
#include <string>
#include <vector>

#include "sample/toolchain/ChipFile.h"
#include "tools/common/Disassembly.h"

// A linked program, prepared for CheckCalls(): each word with its instruction, and the start of each routine.
struct TLinkedProgram {
    struct TStep {
        const TCoeEntry *instruction; // null for a data word
        TOperands operands;           // for a jump, "first" is the complete target address
    };
    struct TRoutine {
        std::string name;
        bool isFromC = false;
        // Identifies the memory that contains the routine's variables. Routines with the same value overwrite
        // each other's variables. "" if the routine has no variables.
        std::string variableMemory = {};
    };
    TChipFile chip; // contains only the interrupts for which the program has code
    std::map<int, TStep> code;
    std::map<int, TRoutine> routines;

    // Adds a routine of the program. "variables" contains the labels of all variables in its source file.
    void AddRoutine(int address, const std::string &label, bool isFromC,
                    const std::set<std::string> &variables);
    // Adds a routine of the runtime library.
    void AddRuntime(int address, const std::string &label);
};

struct TCallWarning {
    // Addresses of the instruction that causes the problem and of the calls that lead to it, innermost first.
    std::vector<int> calls;
    std::string text;
};

// Finds problems that only become visible when the whole program is linked:
// - calls that are too deep for the chip's return stack
// - routines that an interrupt may enter while the program is executing them
// - interrupt functions in C that destroy the program's W or flags
// - functions that call themselves through other functions
std::vector<TCallWarning> CheckCalls(const TLinkedProgram &program);
