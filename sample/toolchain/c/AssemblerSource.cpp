#include "sample/toolchain/c/AssemblerSource.h"

#include "sample/toolchain/c/VariableTable.h"
#include "tools/common/Text.h"

namespace fenncc {

namespace {

class TText {
public:
    explicit TText(const std::vector<std::string> &files) : m_Files(files) {}

    void Line(const std::string &label, const std::string &text) {
        m_Text += (label.empty() ? "" : label + ":") + (text.empty() ? "\n" : "\t" + text + "\n");
    }
    void Code(const TInstruction &instruction) {
        const TPosition &position = instruction.position;
        if (position.file != m_Position.file) Line("", ".source " + m_Files[position.file]);
        if (position.line != m_Position.line) Line("", Format(".line %d", position.line));
        m_Position = position;
        Line(instruction.label,
             instruction.mnemonic + (instruction.operands.empty() ? "" : "\t" + instruction.operands));
    }

    std::string m_Text;

private:
    const std::vector<std::string> &m_Files;
    TPosition m_Position;
};

} // namespace

std::string AssemblerSource(const TProgram &program, const TMachineCode &code,
                            const std::vector<std::string> &files) {
    TText text(files);
    text.Line("", program.isBanked ? ".include \"Brantsysdef.inc\"" : ".include \"Corvosysdef.inc\"");
    text.Line("", ".source " + files[0]);
    for (const std::string &line : VariableTable(program, files))
        text.Line("", ".variable " + line);
    text.Line("", ".data");
    for (const TReserved &variable : code.ram)
        text.Line(variable.label, Format(".ds %d", variable.bytes));
    for (const TReserved &variable : code.placed) {
        text.Line("", Format(".data 0x%X", static_cast<unsigned>(variable.address)));
        text.Line(variable.label, Format(".ds %d", variable.bytes));
    }
    text.Line("", ".code");
    for (const TInstruction &instruction : code.instructions)
        text.Code(instruction);
    // Tables and vectors come last, because ".org" and ".table" begin segments that contain all
    // code after them.
    for (const auto *placed : {&code.tables, &code.vectors})
        for (const TPlacedCode &part : *placed) {
            text.Line("",
                      part.address ? Format(".org 0x%X", static_cast<unsigned>(*part.address)) : ".table");
            for (const TInstruction &instruction : part.instructions)
                text.Code(instruction);
        }
    for (const TGlobal &global : GlobalsOf(program))
        text.Line("", ".place " + global.label + " " + files[global.position.file] +
                          Format("(%d)", global.position.line));
    return text.m_Text;
}

} // namespace fenncc
