#include "sample/toolchain/c/ExpressionCode.h"

#include <algorithm>

#include "tools/common/Text.h"

namespace fenncc {

namespace {

constexpr int CommonRam = 0x70; // on chips with RAM banks, all banks share the memory from this address on

class TGenerator : private TExpressionCode {
public:
    explicit TGenerator(const TProgram &program) : m_Program(program) {}
    TMachineCode Run();

private:
    void BeginPart(const std::string &label) {
        m_Code.parts.push_back(m_Code.instructions.size());
        EmitLabel(label);
    }
    // next: the label where the program continues after the statement; "" if this is the code that follows
    // the statement.
    void Statement(const TStatement &statement, const std::string &next = {});
    void Return();
    void Loop(const TStatement &loop, const std::string &next);
    void Switch(const TStatement &statement, const std::string &next);
    void Initialize(const TVariable &variable);
    void Function(const TFunction &function);
    void Constants(const TVariable &variable);
    void Startup();
    void Reserve(const TVariable &variable); // for variables with a fixed address

    const TProgram &m_Program;
    const TFunction *m_Function = nullptr;
    std::string m_Break, m_Continue; // targets of "break" and "continue"
    std::map<const TStatement *, std::string> m_Cases;
};

void TGenerator::Statement(const TStatement &statement, const std::string &next) {
    m_Position = statement.position;
    m_Temporaries = 0;
    switch (statement.kind) {
    case TStatement::Block:
        if (!statement.label.empty()) EmitLabel(statement.label);
        for (const TStatement *part : statement.body)
            Statement(*part, part == statement.body.back() ? next : "");
        if (!statement.label.empty()) EmitLabel(EndOf(statement.label));
        return;
    case TStatement::Expression:
        return Do(*statement.value);
    case TStatement::Initialize:
        if (statement.variable->type->kind > TType::Pointer)
            Clear(statement.variable->label, statement.variable->type->Size());
        return Initialize(*statement.variable);
    case TStatement::If: {
        // The jump over the second branch belongs to the last line of the first branch. If the program skips
        // this line, it must not reach the jump, because the debugger would show the skipped line. So the
        // last statement of the branch continues at the target of the jump.
        const bool hasElse = statement.body.size() > 1;
        const std::string other = NewLabel(), end = NewLabel(), after = next.empty() ? end : next;
        JumpIf(*statement.value, false, hasElse ? other : after);
        Statement(*statement.body[0], after);
        if (hasElse) {
            Goto(after);
            EmitLabel(other);
            Statement(*statement.body[1], after);
        }
        return EmitLabel(end);
    }
    case TStatement::Loop:
        return Loop(statement, next);
    case TStatement::Switch:
        return Switch(statement, next);
    case TStatement::Case:
        return EmitLabel(m_Cases[&statement]);
    case TStatement::Break:
        return Goto(m_Break);
    case TStatement::Continue:
        return Goto(m_Continue);
    case TStatement::Return:
        if (statement.value) ComputeInto(*statement.value, Named("op1", m_Function->result->Size()));
        return Return();
    }
}

// Main has no caller, so the program ends in an endless loop.
void TGenerator::Return() {
    if (m_Function->name == "main")
        Goto(m_Prefix + "?stop");
    else
        Emit(m_Function->isInterrupt ? "reti" : "ret");
}

void TGenerator::Loop(const TStatement &loop, const std::string &next) {
    const std::string outerBreak = m_Break, outerContinue = m_Continue, start = NewLabel(), end = NewLabel();
    m_Break = next.empty() ? end : next;
    m_Continue = NewLabel();
    EmitLabel(start);
    if (!loop.testsLast && loop.value) JumpIf(*loop.value, false, m_Break);
    Statement(*loop.body[0]);
    EmitLabel(m_Continue);
    m_Position = loop.testsLast ? loop.value->position : loop.position;
    m_Temporaries = 0;
    if (loop.step) Do(*loop.step);
    if (loop.testsLast)
        JumpIf(*loop.value, true, start);
    else
        Goto(start);
    EmitLabel(end);
    m_Break = outerBreak;
    m_Continue = outerContinue;
}

void TGenerator::Switch(const TStatement &statement, const std::string &next) {
    const std::string outerBreak = m_Break, end = NewLabel(), after = next.empty() ? end : next;
    m_Break = after;
    const int size = statement.value->type->Size();
    const TValue value = ValueOf(*statement.value, size);
    std::string other = after;
    for (const TStatement *part : statement.body[0]->body) {
        if (part->kind != TStatement::Case) continue;
        const std::string label = m_Cases[part] = NewLabel();
        if (part->isDefault)
            other = label;
        else
            JumpIfEqual(value, Literal(part->value->number, size), size, true, label);
    }
    Goto(other);
    Statement(*statement.body[0], after);
    EmitLabel(end);
    m_Break = outerBreak;
}

void TGenerator::Initialize(const TVariable &variable) {
    for (const TInitialValue &part : variable.values) {
        TValueLocation location = LocationOf(variable);
        location.registers.number += part.offset;
        location = OfType(location, *part.type);
        location.bit = part.bit;
        location.width = part.type->kind == TType::Bit ? 1 : part.width;
        const bool isZero = part.value->IsNumber() && part.value->number == 0;
        if (isZero && variable.type->kind > TType::Pointer) continue; // the variable has already been cleared
        if (location.width == 0)
            ComputeInto(*part.value, location.registers);
        else
            Write(location, ValueOf(*part.value, location.registers.size));
    }
}

void TGenerator::Function(const TFunction &function) {
    m_Function = &function;
    m_Prefix = function.label;
    m_LabelCount = m_MostTemporaries = 0;
    m_Position = function.position;
    BeginPart(function.label);
    Statement(*function.body);
    m_Position = function.end;
    if (function.name == "main") EmitLabel(m_Prefix + "?stop");
    if (!m_Code.instructions.back().mnemonic.starts_with("ret")) Return();
    EmitLabel(EndOf(function.label));
    for (const auto *variables : {&function.parameters, &function.locals})
        for (const TVariable *variable : *variables)
            m_Code.ram.push_back({variable->label, variable->type->Size()});
    if (m_MostTemporaries > 0) m_Code.ram.push_back({m_Prefix + "?temp", m_MostTemporaries});
    if (function.vector) m_Code.vectors.push_back({*function.vector, {{"", "goto", function.label, {}}}});
}

// Writes each byte of a constant as a RETLW instruction, so that the program can also read the byte by
// calling its address.
void TGenerator::Constants(const TVariable &variable) {
    std::vector<TByte> bytes(static_cast<std::size_t>(variable.type->Size()), Literal(0, 1).Byte(0));
    for (const TInitialValue &part : variable.values) {
        const TValue value = ValueOf(*part.value, part.type->Size());
        const int size = part.width ? (part.bit + part.width + 7) / 8 : part.type->Size();
        const std::int64_t field = (value.number & ((1 << part.width) - 1)) << part.bit;
        for (int i = 0; i < size; ++i) {
            TByte &byte = bytes[static_cast<std::size_t>(part.offset + i)];
            byte = part.width ? Literal(byte.number | (field >> 8 * i & 0xFF), 1).Byte(0) : value.Byte(i);
        }
    }
    TPlacedCode &table = m_Code.tables.emplace_back(variable.romAddress);
    table.instructions.push_back({variable.label, "", "", m_Position});
    for (const TByte &byte : bytes)
        table.instructions.push_back({"", "retlw", byte.text, m_Position});
}

// Adds the routine that initializes the variables of this source file. The startup code, which the linker
// adds, calls this routine of each source file before main.
void TGenerator::Startup() {
    m_Prefix = "init?" + m_Program.name;
    m_LabelCount = m_MostTemporaries = 0;
    BeginPart(m_Prefix);
    if (m_Code.clearedBytes > 0) Clear(m_Code.ram[0].label, m_Code.clearedBytes);
    for (const TVariable &variable : m_Program.variables)
        if (variable.isDefined && variable.memory == TVariable::Ram) Initialize(variable);
    Emit("ret");
    if (m_MostTemporaries > 0) m_Code.ram.push_back({m_Prefix + "?temp", m_MostTemporaries});
}

// Reserves the bytes of a variable with a fixed address, so that the linker does not use them for other
// variables. In the upper banks, the linker only uses the common RAM, so only this part is reserved.
void TGenerator::Reserve(const TVariable &variable) {
    const int offset = *variable.address % BankSize, end = offset + variable.type->Size(),
              first = std::max(offset, CommonRam);
    if (offset < FirstRamByte) return;
    if (*variable.address < BankSize)
        m_Code.placed.push_back({variable.label, variable.type->Size(), offset});
    else if (m_Program.isBanked && end > first)
        m_Code.placed.push_back({variable.label + "?common", end - first, first});
}

TMachineCode TGenerator::Run() {
    for (const TVariable &variable : m_Program.variables) {
        if (variable.address && variable.memory == TVariable::Ram) Reserve(variable);
        if (!variable.isDefined || variable.memory != TVariable::Ram) continue;
        m_Code.ram.push_back({variable.label, variable.type->Size()});
        m_Code.clearedBytes += variable.type->Size();
    }
    for (const TFunction &function : m_Program.functions) {
        if (!function.body) continue;
        Function(function);
        if (function.name != "main") continue;
        // The jump to the startup code has the source position of main, so that the debugger shows main
        // after a reset.
        m_Code.vectors.push_back({0, {{"", "goto", "startup", function.position}}});
    }
    m_Position = {};
    if (m_Code.clearedBytes > 0) Startup();
    for (const TVariable &variable : m_Program.variables)
        if (variable.isDefined && variable.memory == TVariable::Rom) Constants(variable);
    return std::move(m_Code);
}

} // namespace

TMachineCode Generate(const TProgram &program) { return TGenerator(program).Run(); }

} // namespace fenncc
