// Part of TParser: declarations.
#include "sample/toolchain/c/Parser.h"

#include <algorithm>

#include "sample/toolchain/Labels.h"
#include "tools/common/Text.h"

namespace fenncc {

void TParser::Declaration() {
    if (Take(";")) return;
    const TToken &first = Here();
    if (BelongsInFunction(first)) Fail(first.Quoted() + " outside of a function");
    const TSpecifiers specifiers = Specifiers();
    if (At(";") || AtTypeWord()) return Expect(";");
    do {
        TDeclarator declarator = Declarator(specifiers.type);
        if (declarator.isFunction && !specifiers.isTypedef) {
            DeclareFunction(specifiers, declarator);
            // If the next line is indented, it is treated as the function's body, whose "{" is missing.
            const bool isIndented = Here().isFirst && Here().position.column > first.position.column;
            if (At("{") || (isIndented && !At(",") && !At(";")))
                return FunctionBody(*Find(declarator.name)->function);
        } else {
            Declare(specifiers, declarator, nullptr);
        }
    } while (Take(","));
    Expect(";");
}

// Returns the address in the RAM that a declaration specifies after "@". If the declaration also names a
// bank, the address may include the bank or not: "bank1 char a @0xA0" and "bank1 char a @0x20" mean 0xA0.
static int RamAddress(const TSpecifiers &specifiers, const TDeclarator &declarator) {
    const int address = *declarator.address;
    return address < BankSize ? address + specifiers.bank * BankSize : address;
}

// Returns true if the variable has the address that this declaration specifies after "@".
static bool HasAddressOf(const TVariable &variable, const TSpecifiers &specifiers,
                         const TDeclarator &declarator) {
    if (declarator.type->IsInRom()) return variable.romAddress == declarator.address;
    return variable.address == RamAddress(specifiers, declarator) && variable.bit == declarator.bit &&
           variable.memory == specifiers.memory;
}

// Declares a variable or a typedef. In a function, adds the statement that initializes the variable to
// "block". Outside of functions, "block" is null.
void TParser::Declare(const TSpecifiers &specifiers, const TDeclarator &declarator, TStatement *block) {
    const std::string &name = declarator.name;
    const TType *type = declarator.type;
    auto fail = [&](const std::string &text) {
        throw TCompileError(declarator.position, "\"" + name + text);
    };
    if (name.empty()) Fail("expected name before " + Here().Quoted());
    if (specifiers.isTypedef) {
        m_Scopes.back()[name] = {.type = type};
        return;
    }
    if (type->kind == TType::Void && (At("{") || Here().kind == TToken::Name))
        throw TCompileError(declarator.position, "expected \"(\" after \"" + name + "\"");
    if (type->kind == TType::Void) fail("\" cannot be void");
    CheckMembers(type, declarator.position);

    const auto known = m_Scopes.back().find(name);
    const bool isNew = known == m_Scopes.back().end();
    // The first three scopes contain the global names, the parameters, and the function's body.
    const bool isParameter = block && m_Scopes.size() == 3 && m_Scopes[1].contains(name);
    if (isParameter || (!isNew && (block || !known->second.variable))) fail("\" is already defined");
    if (!isNew && !MayRedeclare(*known->second.variable, type))
        fail("\" is already declared with another type");
    TVariable &variable = isNew ? NewVariable(specifiers, declarator, block) : *known->second.variable;
    if (!isNew && declarator.address) {
        // Other source files may only know the earlier declaration. They can still find a constant, but they
        // would access a variable at another address.
        if (type->IsInRom() && !variable.isDefined && !variable.romAddress)
            variable.romAddress = declarator.address;
        else if (!HasAddressOf(variable, specifiers, declarator))
            fail("\" is already declared without this address");
    }
    m_Scopes.back()[name] = {.variable = &variable};
    if (!variable.isDefined && !specifiers.isExtern && !variable.address) {
        variable.isDefined = true;
        variable.position = declarator.position;
    }
    if (type->count > 0) variable.type = type;
    if (!At("=")) {
        if (variable.isDefined && variable.type->Size() == 0) fail("\" has an unknown size");
        return;
    }

    if (block && variable.address && !specifiers.isStatic && !specifiers.isExtern) {
        TExpression *target = New(TKind::Variable, type, declarator.position);
        target->variable = &variable;
        variable.isUsed = true;
        ++m_At;
        block->body.push_back(NewStatement(TStatement::Expression));
        block->body.back()->position = declarator.position;
        block->body.back()->value = Assign(target, Value(Assignment()));
        return;
    }
    if (!variable.values.empty()) fail("\" is already defined");
    if (!variable.isDefined) fail("\" cannot be initialized here");
    ++m_At;
    InitialValue(variable, {0, variable.type}, true);
    if (variable.isLocal) {
        block->body.push_back(NewStatement(TStatement::Initialize));
        block->body.back()->position = declarator.position;
        block->body.back()->variable = &variable;
        return;
    }
    for (const TInitialValue &part : variable.values)
        if (part.value->kind != TKind::Number) Fail(part.value, "initial value is not constant");
}

// Returns true if a global variable may be declared again with this type. The types must be the same, but one
// of the two declarations may omit the size of an array.
bool TParser::MayRedeclare(const TVariable &variable, const TType *type) {
    const bool areArrays = type->kind == TType::Array && variable.type->kind == TType::Array;
    return variable.type == type ||
           (areArrays && type->of == variable.type->of && type->count * variable.type->count == 0);
}

// Adds a variable or constant. These rules apply inside a function:
// - Constant arrays and structures are stored in the ROM, like global constants.
// - Other constants are stored in the RAM, like the function's variables, unless they are static.
// - A variable with a fixed address in the RAM is a register of the chip.
TVariable &TParser::NewVariable(const TSpecifiers &specifiers, const TDeclarator &declarator,
                                TStatement *block) {
    const TType *type = declarator.type;
    const bool isPlain = type->kind != TType::Array && type->kind != TType::Structure,
               isPlaced = declarator.address && !type->IsInRom();
    if (block && !isPlaced && !specifiers.isStatic && !specifiers.isExtern && (isPlain || !type->IsInRom())) {
        TVariable &variable = NewLocal(declarator.name, WithoutConst(type), declarator.position);
        variable.isReadOnly = type->isConst;
        variable.block = block;
        return variable;
    }
    TVariable &variable = m_Program.variables.emplace_back();
    variable.name = declarator.name;
    variable.type = type;
    variable.position = declarator.position;
    variable.label = LabelOf(declarator.name);
    if (block && (isPlaced || !specifiers.isExtern)) {
        variable.label = LocalLabel(declarator.name);
        variable.owner = m_Context.function;
        variable.block = block;
    } else if (specifiers.isStatic) {
        // Without the suffix, the linker would report an error if another source file has a global variable
        // with the same name.
        variable.label += "?s";
    }
    if (isPlaced) {
        const int first = RamAddress(specifiers, declarator), last = first + type->Size() - 1;
        if (last >= Banks * BankSize) throw TCompileError(declarator.position, "address is out of range");
        variable.address = first;
        variable.bit = declarator.bit;
        variable.memory = specifiers.memory;
        if (variable.memory == TVariable::Ram && first % BankSize >= FirstRamByte &&
            last / BankSize > first / BankSize)
            m_Messages.Warn(declarator.position, "\"" + declarator.name + "\" crosses a RAM bank boundary");
    } else if (declarator.address) {
        variable.romAddress = declarator.address;
        variable.memory = TVariable::Rom;
    } else if (type->IsInRom()) {
        variable.memory = TVariable::Rom;
    }
    return variable;
}

TVariable &TParser::NewLocal(const std::string &name, const TType *type, TPosition position) {
    TVariable &variable = m_Program.locals.emplace_back();
    variable.name = name;
    variable.label = LocalLabel(name);
    variable.type = type;
    variable.position = position;
    variable.isDefined = variable.isLocal = true;
    m_Context.function->locals.push_back(&variable);
    return variable;
}

// Returns a label for a local variable. The label ends with a number if an earlier block of the function has
// a variable with the same name.
std::string TParser::LocalLabel(const std::string &name) {
    const std::string label = m_Context.function->label + "?" + LabelOf(name);
    const int number = ++m_Labels[label];
    return number == 1 ? label : label + Format("@%d", number);
}

// Reads the initial value of a part of the variable: a number or pointer, or the elements of an array or
// structure, depending on the part's type. "isOutermost" means that the part is the whole variable.
void TParser::InitialValue(TVariable &variable, const TInitialValue &part, bool isOutermost) {
    const TType *type = part.type;
    const bool isWhole = type->kind == TType::Structure && isOutermost && !At("{");
    if ((type->kind != TType::Array && type->kind != TType::Structure) || isWhole) {
        const bool isEnclosed = Take("{");
        variable.values.push_back(part);
        variable.values.back().value = ConvertForAssignment(Value(Assignment()), type, part.width);
        if (isEnclosed) Expect("}");
        return;
    }
    const bool isText =
        type->kind == TType::Array && type->of->kind == TType::Integer && Here().kind == TToken::Text;
    const int count = isText ? InitialText(variable, part) : InitialElements(variable, part, isOutermost);
    if (type->kind == TType::Array && type->count == 0 && isOutermost)
        variable.type = ArrayOf(type->of, count);
}

int TParser::InitialText(TVariable &variable, const TInitialValue &part) {
    const TPosition position = Here().position;
    const std::string text = Text();
    if (part.type->count > 0 && std::ssize(text) > part.type->count)
        throw TCompileError(position, "too many initial values for \"" + variable.name + "\"");
    int count = 0;
    for (char c : text + '\0')
        if (part.type->count == 0 || count < part.type->count)
            variable.values.push_back(
                {part.offset + count++, part.type->of, 0, 0, NumberOf(c, Integer(1, true), position)});
    return count;
}

// Reads the values of an array or structure and returns their number. If the braces around an inner array are
// omitted, it takes as many values as it needs.
int TParser::InitialElements(TVariable &variable, const TInitialValue &part, bool isOutermost) {
    const bool isEnclosed = Take("{");
    if (!isEnclosed && isOutermost) Fail("expected \"{\" before " + Here().Quoted());
    const TStructure *structure = part.type->structure;
    const int members = structure ? static_cast<int>(structure->members.size()) : 0;
    int limit = members;
    if (!structure)
        limit = part.type->count > 0 ? part.type->count : LargestObject;
    else if (structure->isUnion)
        limit = std::min(members, 1);
    int count = 0;
    while (!At("}") && count < limit) {
        if (structure) {
            const TMember &member = structure->members[count];
            InitialValue(variable, {part.offset + member.offset, member.type, member.bit, member.width});
        } else {
            InitialValue(variable, {part.offset + count * part.type->of->Size(), part.type->of});
        }
        ++count;
        const bool isLast = count == limit && !isEnclosed; // the next comma belongs to the outer braces
        if (isLast || !Take(",")) break;
    }
    if (!isEnclosed || Take("}")) return count;
    CheckMembers(part.type, variable.position);
    const bool isNextRow = !isOutermost && At("{") && Here().isFirst; // the "}" of this row is missing
    if (count == limit && !isNextRow && !At(";"))
        Fail("too many initial values for \"" + variable.name + "\"");
    Expect(count == limit || At(";") ? "}" : ",");
    return count;
}

void TParser::DeclareFunction(const TSpecifiers &specifiers, TDeclarator &declarator) {
    TSymbol &symbol = m_Scopes.front()[declarator.name];
    const TType *result = WithoutConst(declarator.type);
    if (result->kind == TType::Structure) Fail("functions can only return numbers or pointers");
    if (symbol.function) {
        const auto &before = symbol.function->parameters;
        const bool same =
            symbol.function->result == result &&
            std::equal(before.begin(), before.end(), declarator.parameters.begin(),
                       declarator.parameters.end(), [](auto *a, auto *b) { return a->type == b->type; });
        if (!same)
            throw TCompileError(declarator.position,
                                "\"" + declarator.name + "\" is already declared with another type");
    } else if (symbol.variable || symbol.type || symbol.constant) {
        throw TCompileError(declarator.position, "\"" + declarator.name + "\" is already defined");
    } else {
        symbol.function = &m_Program.functions.emplace_back();
        symbol.function->name = declarator.name;
        symbol.function->label = LabelOf(declarator.name) + (specifiers.isStatic ? "?s" : "");
        symbol.function->result = result;
    }
    TFunction &function = *symbol.function;
    function.isInterrupt |= specifiers.isInterrupt;
    if (declarator.address) function.vector = declarator.address;
    if (function.isInterrupt && (result->kind != TType::Void || !declarator.parameters.empty()))
        throw TCompileError(declarator.position,
                            "interrupt functions cannot have parameters or a return value");
    if (function.body) return;
    function.position = declarator.position;
    function.parameters = declarator.parameters;
    for (std::size_t i = 0; i < function.parameters.size(); ++i)
        function.parameters[i]->label = function.label + Format("@%zu", i + 1);
}

// Checks the address at which an interrupt enters the function. If the chip has only one interrupt, the
// source file does not have to specify this address.
void TParser::CheckInterrupt(TFunction &function) {
    const std::vector<int> &entries = m_Program.interrupts;
    if (!function.vector && entries.size() == 1) function.vector = entries[0];
    if (function.vector &&
        (entries.empty() || std::find(entries.begin(), entries.end(), *function.vector) != entries.end()))
        return;
    std::string list;
    for (const int entry : entries)
        list += (list.empty() ? "" : ", ") + Format("0x%02X", static_cast<unsigned>(entry));
    m_Messages.Error({function.position, "\"" + function.name + "\" needs an interrupt address" +
                                             (list.empty() ? "" : ": " + list)});
}

void TParser::FunctionBody(TFunction &function) {
    if (function.body)
        throw TCompileError(m_Tokens[m_At - 1].position, "\"" + function.name + "\" is already defined");
    if (function.isInterrupt) CheckInterrupt(function);
    m_Context.function = &function;
    m_Scopes.emplace_back();
    for (TVariable *parameter : function.parameters) {
        if (parameter->name.empty()) throw TCompileError(parameter->position, "parameter has no name");
        m_Scopes.back()[parameter->name] = {.variable = parameter};
    }
    const std::set<std::string> skipped = m_Skipped;
    try {
        function.body = Block(false);
    } catch (const TNextFunction &next) {
        m_At = next.start;
        m_Messages.Error(
            {m_Tokens[m_At - 1].position, "expected \"}\" before function \"" + next.name + "\""});
    }
    function.end = m_Tokens[m_At - 1].position;
    m_Skipped = skipped;
    m_Scopes.resize(1);
    m_Context = {};
}

// Reports functions that call themselves, directly or through other functions. This is not allowed, because
// their variables have fixed addresses. The linker checks calls through other source files.
void TParser::CheckCalls() {
    std::map<const TFunction *, int> states; // 1: being checked, 2: done
    auto visit = [&](auto &self, const TFunction &function) -> void {
        states[&function] = 1;
        for (const TFunction *called : function.calls)
            if (states[called] == 1)
                m_Messages.Error(
                    {function.position, "recursive calls of \"" + called->name + "\" are not supported"});
            else if (states[called] == 0)
                self(self, *called);
        states[&function] = 2;
    };
    for (const TFunction &function : m_Program.functions)
        if (states[&function] == 0) visit(visit, function);
}

// Labels blocks with variables whose names occur several times in the function. The debugger needs the
// addresses of these blocks to choose the right variable.
void TParser::LabelAmbiguousBlocks() {
    for (const TFunction &function : m_Program.functions) {
        const auto locals = LocalsOf(m_Program, function);
        int count = 0;
        for (const TVariable *local : locals) {
            const auto isNamesake = [&](const TVariable *other) { return other->name == local->name; };
            const bool isAlone =
                std::ranges::count_if(locals, isNamesake) == 1 && !m_Scopes.front().contains(local->name);
            if (isAlone || !local->block || local->block == function.body || !local->block->label.empty())
                continue;
            local->block->label = function.label + Format("?block%d", ++count);
        }
    }
}

} // namespace fenncc
