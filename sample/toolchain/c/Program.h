#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "sample/toolchain/c/Messages.h"

namespace fenncc {

// Each RAM bank begins with registers. The bytes from FirstRamByte on are free for variables.
constexpr int Banks = 4, BankSize = 0x80, FirstRamByte = 0x20;

// These types describe a parsed C source file. The parser creates the objects, and the code generator and the
// writer of the debugger's variable table read them. All objects belong to a TProgram and are valid as long
// as it exists.

struct TStructure;

struct TType {
    enum TKind { Void, Bit, Integer, Pointer, Array, Structure };
    TKind kind = Void;
    int bytes = 0; // size of a Bit, Integer or Pointer
    bool isSigned = false;
    bool isConst = false;      // stored in the ROM
    const TType *of = nullptr; // the type to which a pointer points, or the type of an array's elements
    int count = 0;             // number of elements of an array
    const TStructure *structure = nullptr;

    bool operator==(const TType &) const = default;
    int Size() const;
    const TType &Element() const { return kind == Array ? of->Element() : *this; } // the innermost element
    bool IsInRom() const { return kind == Array ? of->IsInRom() : isConst; }
    bool IsNumber() const { return kind == Bit || kind == Integer; }
};

struct TMember {
    std::string name;
    const TType *type = nullptr;
    int offset = 0;
    int bit = 0, width = 0; // bit field: the lowest bit in the byte at "offset", and the number of bits
    bool isReadOnly = false;
};

struct TStructure {
    std::string name;
    bool isUnion = false;
    bool isComplete = false;
    int size = 0;
    std::vector<TMember> members;
};

inline int TType::Size() const {
    if (kind == Structure) return structure->isComplete ? structure->size : 0;
    return kind == Array ? count * of->Size() : bytes;
}

struct TExpression;
struct TStatement;
struct TFunction;

// One number, pointer or bit field of a variable's initial value.
struct TInitialValue {
    int offset = 0;
    const TType *type = nullptr;
    int bit = 0, width = 0;
    const TExpression *value = nullptr;
};

struct TVariable {
    enum TMemoryKind { Ram, Rom, RPlane };
    std::string name;
    std::string label; // name in the assembler source
    const TType *type = nullptr;
    TMemoryKind memory = Ram;
    std::optional<int> address;    // fixed address of a register
    int bit = 0;                   // number of the bit, if the type is Bit
    std::optional<int> romAddress; // fixed address of a constant
    bool isDefined = false;        // true if this source file defines the variable
    bool isReadOnly = false;
    bool isLocal = false; // initialized each time its block is entered
    bool isUsed = false;
    TPosition position;
    // The function in which the variable is declared. Only set if the variable is stored like a global one,
    // because it is static, in the ROM or at a fixed address.
    const TFunction *owner = nullptr;
    TStatement *block = nullptr; // the block in which a local variable is declared
    std::vector<TInitialValue> values;

    bool IsStatic() const { return label.ends_with("?s"); } // declared "static" outside of functions
};

struct TExpression {
    enum TKind {
        Number,      // "number", or the address of "variable" plus "number"
        Variable,    // the value of "variable"
        Member,      // a member of left
        Dereference, // what left points to
        Convert,     // left, converted to the type
        Binary,      // left op right
        Condition,   // left ? right : third
        Assign,      // left = right
        Post,        // the value of left before right is evaluated: "i++"
        Comma,       // evaluates left, then returns right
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
    bool IsLvalue() const { return kind == Variable || kind == Member || kind == Dereference; }
};

using TKind = TExpression::TKind;

// Returns the number of bits of a bit field. The expression may also be an assignment to the bit field.
// Returns 0 for all other expressions.
inline int FieldWidth(const TExpression &e) {
    if (e.kind == TKind::Member) return e.member->width;
    if (e.kind == TKind::Comma) return FieldWidth(*e.right);
    return e.kind == TKind::Assign || e.kind == TKind::Post ? FieldWidth(*e.left) : 0;
}

struct TStatement {
    enum TKind { Block, Expression, Initialize, If, Loop, Switch, Case, Break, Continue, Return };
    TKind kind = Block;
    TPosition position;
    const TExpression *value = nullptr;  // the expression, condition, result or value of a Case
    const TVariable *variable = nullptr; // the variable of an Initialize
    const TExpression *step = nullptr;   // for a Loop: evaluated after each pass
    bool testsLast = false;              // "do ... while"
    bool isDefault = false;              // a Case without a value
    // The label of a Block whose addresses the debugger needs, because the function has several variables
    // with the same name. "" for all other blocks.
    std::string label;
    // The statements inside this statement. For an If, body[0] follows "if", and body[1] follows "else".
    std::vector<TStatement *> body;
};

struct TFunction {
    std::string name;
    std::string label;
    const TType *result = nullptr;
    std::vector<TVariable *> parameters; // in consecutive RAM locations
    std::vector<TVariable *> locals;
    const TStatement *body = nullptr; // null if this source file does not define the function
    bool isInterrupt = false;
    std::optional<int> vector; // address at which an interrupt enters the function
    TPosition position, end;
    std::vector<const TFunction *> calls;
};

struct TProgram {
    // A text that is added to the label of the start routine to make the label unique. "" if the linker adds
    // a number instead.
    std::string name;
    bool isBanked = false;       // for a chip with four RAM banks
    std::vector<int> interrupts; // addresses at which the chip enters interrupt functions
    std::deque<TType> types;
    std::deque<TStructure> structures;
    std::deque<TExpression> expressions;
    std::deque<TStatement> statements;
    std::deque<TVariable> variables; // global variables, and locals that are stored like them
    std::deque<TVariable> locals;
    std::deque<TFunction> functions;
};

// A function or variable that this source file defines without "static", so that other source files can use
// it.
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

// Returns everything that the user has declared in a function: parameters, local variables and constants.
inline std::vector<const TVariable *> LocalsOf(const TProgram &program, const TFunction &function) {
    std::vector<const TVariable *> locals(function.parameters.begin(), function.parameters.end());
    locals.insert(locals.end(), function.locals.begin(), function.locals.end());
    for (const TVariable &variable : program.variables)
        if (variable.owner == &function) locals.push_back(&variable);
    std::erase_if(locals, [](const TVariable *variable) { return variable->name.empty(); });
    return locals;
}

} // namespace fenncc
