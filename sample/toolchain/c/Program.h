#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "sample/toolchain/c/Messages.h"

namespace fenncc {

constexpr int BankSize = 0x80, FirstRamByte = 0x20; // registers lie below, in each RAM bank

// What a C source means, free of how it was written: the parser makes it, the code generator and the writer
// of the debugger's variable table read it. Everything belongs to the TProgram and lives as long as that.

struct TStructure;

struct TType {
    enum TKind { Void, Bit, Integer, Pointer, Array, Structure };
    TKind kind = Void;
    int bytes = 0; // of Bit, Integer and Pointer
    bool isSigned = false;
    bool isConst = false;      // lies in the ROM
    const TType *of = nullptr; // what a pointer points to, or an array's element
    int count = 0;             // of elements
    const TStructure *structure = nullptr;

    bool operator==(const TType &) const = default;
    int Size() const;
    const TType &Element() const { return kind == Array ? of->Element() : *this; } // behind all dimensions
    bool IsInRom() const { return kind == Array ? of->IsInRom() : isConst; }
    bool IsNumber() const { return kind == Bit || kind == Integer; }
};

struct TMember {
    std::string name;
    const TType *type = nullptr;
    int offset = 0;
    int bit = 0, width = 0; // of a bit field: its lowest bit in the byte at offset, and its bits
};

struct TStructure {
    std::string name;
    bool isUnion = false;
    bool isComplete = false;
    int size = 0;
    std::vector<TMember> members;
};

inline int TType::Size() const {
    return kind == Array ? count * of->Size() : kind == Structure ? structure->size : bytes;
}

struct TExpression;
struct TStatement;
struct TFunction;

// A part of a variable's initial value: a number, pointer or bit field in it.
struct TInitialValue {
    int offset = 0;
    const TType *type = nullptr;
    int bit = 0, width = 0;
    const TExpression *value = nullptr;
};

struct TVariable {
    enum TMemoryKind { Ram, Rom, RPlane };
    std::string name;
    std::string label; // for the assembler
    const TType *type = nullptr;
    TMemoryKind place = Ram;
    std::optional<int> address;    // of a register
    int bit = 0;                   // of a Bit
    std::optional<int> romAddress; // of a constant that was given one
    bool isDefined = false;        // here, not in another source
    bool isReadOnly = false;
    bool isLocal = false; // gets its initial value whenever its block is entered
    bool isUsed = false;
    TPosition position;
    const TFunction *owner = nullptr; // of a local that keeps its value or has an address of its own
    TStatement *block = nullptr;      // in which a local lives
    std::vector<TInitialValue> values;

    bool IsStatic() const { return label.ends_with("?s"); } // outside of functions
};

struct TExpression {
    enum TKind {
        Number,      // with a variable: the address of the byte "number" in it
        Variable,    //
        Member,      // of left
        Dereference, // what left points to
        Convert,     // left to the type
        Binary,      // left op right
        Condition,   // left ? right : third
        Assign,      // left = right
        Post,        // the value that left has before right is done
        Comma,       // right, after left
        Call,
    };
    TKind kind = Number;
    const TType *type = nullptr;
    TPosition position;
    std::int64_t number = 0;
    std::string op;
    TVariable *variable = nullptr;
    const TMember *member = nullptr;
    const TFunction *function = nullptr;
    const TExpression *left = nullptr, *right = nullptr, *third = nullptr;
    std::vector<const TExpression *> arguments;

    bool IsNumber() const { return kind == Number && !variable; }
    bool IsPlace() const { return kind == Variable || kind == Member || kind == Dereference; }
};

using TKind = TExpression::TKind;

// The bits of a bit field, or of what is assigned to one; else 0.
inline int FieldWidth(const TExpression &e) {
    if (e.kind == TKind::Member) return e.member->width;
    if (e.kind == TKind::Comma) return FieldWidth(*e.right);
    return e.kind == TKind::Assign || e.kind == TKind::Post ? FieldWidth(*e.left) : 0;
}

struct TStatement {
    enum TKind { Block, Expression, Initialize, If, Loop, Switch, Case, Break, Continue, Return };
    TKind kind = Block;
    TPosition position;
    const TExpression *value = nullptr;  // what to do, or the condition
    const TVariable *variable = nullptr; // that gets its initial value
    const TExpression *step = nullptr;   // of a Loop: done before the condition is looked at again
    bool testsLast = false;              // a Loop that runs at least once
    bool isDefault = false;              // a Case without a value
    std::string label;                   // of a Block that the debugger must know
    std::vector<TStatement *> body;      // of an If: then, else
};

struct TFunction {
    std::string name;
    std::string label;
    const TType *result = nullptr;
    std::vector<TVariable *> parameters; // one behind the other in the RAM
    std::vector<TVariable *> locals;
    const TStatement *body = nullptr; // null when it is defined elsewhere
    bool isInterrupt = false;
    std::optional<int> vector; // where an interrupt enters
    TPosition position, end;
    std::vector<const TFunction *> calls;
};

struct TProgram {
    std::string name;            // in the label of its start routine, unless the linker tells them apart
    bool isBanked = false;       // for a chip with four RAM banks
    std::vector<int> interrupts; // where the chip enters their functions
    std::deque<TType> types;
    std::deque<TStructure> structures;
    std::deque<TExpression> expressions;
    std::deque<TStatement> statements;
    std::deque<TVariable> variables; // the global ones, and the locals that keep their value
    std::deque<TVariable> locals;
    std::deque<TFunction> functions;
};

// A function or variable that is defined here and that other sources may use: one that is not "static".
struct TGlobal {
    std::string name, label;
    TPosition position;
    bool isFunction;
};

inline std::vector<TGlobal> GlobalsOf(const TProgram &program) {
    std::vector<TGlobal> globals;
    for (const TFunction &function : program.functions)
        if (function.body) globals.push_back({function.name, function.label, function.position, true});
    for (const TVariable &variable : program.variables)
        if (variable.isDefined && !variable.owner && !variable.name.empty())
            globals.push_back({variable.name, variable.label, variable.position, false});
    std::erase_if(globals, [](const TGlobal &global) { return global.label.ends_with("?s"); });
    return globals;
}

inline std::string EndOf(const std::string &label) { return label + "?end"; }

// What the user has declared in a function: parameters, locals, those that keep their value, and constants.
inline std::vector<const TVariable *> LocalsOf(const TProgram &program, const TFunction &function) {
    std::vector<const TVariable *> locals(function.parameters.begin(), function.parameters.end());
    locals.insert(locals.end(), function.locals.begin(), function.locals.end());
    for (const TVariable &variable : program.variables)
        if (variable.owner == &function) locals.push_back(&variable);
    std::erase_if(locals, [](const TVariable *variable) { return variable->name.empty(); });
    return locals;
}

} // namespace fenncc
