#include "sample/toolchain/picc/Picc.h"
#include "ide/emulator/Core.h"
#include "sample/toolchain/picc/Unit.h"
#include "symbridge/HiTech2Zent.h"
#include "tests/sample/CPrograms.h"
#include "tests/tools/TemporaryFolder.h"
#include "tools/common/Disassembly.h"
#include "tools/common/Files.h"
#include "tools/common/HexRecord.h"
#include "tools/common/Text.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <random>

namespace {

const std::string Program = PROGRAM_FOLDER "/";

// Programs for the outside compiler, compiled with the command file that the IDE writes. They run on a
// machine that knows nothing but their HEX file.
class TPiccProject {
public:
    // A private installation with the chip's header in it, as it is while the IDE builds.
    TPiccProject() {
        std::filesystem::create_directory(m_Debug);
        for (const char *folder : {"include", "lib", "dat"})
            std::filesystem::copy(Program + "PICC/" + folder, m_Compiler + "/" + folder,
                                  std::filesystem::copy_options::recursive);
        const std::pair<const char *, const char *> files[] = {{"pic_1HalvoICE.h", "include/pic.h"},
                                                               {"Velmor_Brant02.h", "include/pic16f883.h"},
                                                               {"Brant02.ini", "dat/picc.ini"}};
        for (const auto &[own, replaced] : files)
            std::filesystem::copy_file(Program + "Include/" + own, m_Compiler + "/" + replaced,
                                       std::filesystem::copy_options::overwrite_existing);
    }

    void Write(const std::string &name, std::string_view text) {
        EXPECT_TRUE(WriteWholeFile(m_Folder / name, text));
    }
    // Gives the error file without the project's folder. The files lie in the project; the first names the
    // products.
    std::string Compile(const std::vector<std::string> &files, bool isLibrary = false) {
        std::string commands;
        for (const std::string &file : files)
            commands += (m_Folder / file) + " \\\n";
        m_Stem = m_Debug + "/" + files[0].substr(0, files[0].rfind('.'));
        for (const std::string &option :
             {std::string("--time"), std::string("-ID:"), std::string("-q"), std::string("--chip=16F883"),
              std::string("-P"), std::string("--opt=default"), std::string("--DOUBLE=24"),
              "--outdir=" + m_Debug, std::string(isLibrary ? "--output=lpp" : "--asmlist"),
              "-e" + m_Stem + ".cerr", "--cr=" + m_Stem + ".crf", "-M" + m_Stem + ".map",
              std::string("--errformat=\"%f(%l):(col=%c): Error (%n): %s\"")})
            commands += option + " \\\n";
        commands += "--warnformat=\"%f(%l):(col=%c): Warning (%n): %s\"  \\\n-I" + m_Folder.Path + " \\\n-I" +
                    Program + "Include \\\n";
        Write("longcmdline1.cmd", commands);
        fenncc::RunPicc({"-D__RAMBANK_SIZE__=2", "@" + (m_Folder / "longcmdline1.cmd")}, m_Compiler);
        return Read(".cerr");
    }

    // A product, without the project's folder.
    std::string Read(const std::string &extension) {
        std::string text = ReadWholeFile(m_Stem + extension).value_or("(no file)");
        for (auto at = text.find(m_Folder.Path); at != text.npos; at = text.find(m_Folder.Path))
            text.erase(at, m_Folder.Path.size() + 1);
        return text;
    }

    // What Symbridge has to say about the debug files; the tables lie beside them.
    std::vector<std::string> Convert(const std::vector<std::string> &sources) {
        std::string commands;
        for (const std::string &source : sources)
            commands += "-src " + (m_Folder / source) + " \n";
        commands += "-f " + m_Stem + ".sdb\n-f " + m_Stem + ".sym\n-out_cfn " + m_Stem + ".cfn\n-lst " +
                    m_Stem + ".lst\n-lst_start " + m_Debug + "/startup.lst\n-out_scd " + m_Stem + ".scd\n";
        Write("cfnfiles.txt", commands);
        CHiTech2Zent converter;
        converter.Run(m_Folder / "cfnfiles.txt");
        return converter.m_Errors;
    }

    // Until the program stands still behind main. The words are decoded one by one, or as who reads them back
    // into assembler does: jumps lead to a page that the instructions before them tell.
    void Run(bool isReadBack = false, int interval = 0) {
        m_Core = TCore();
        m_Core.SetModel({.IsBanked = true,
                         .BankSize = 0x80,
                         .PageRegister = TCore::PCLATH,
                         .PageMask = 8,
                         .PageSize = 0x800,
                         .StackLevels = 8});
        m_Core.DPL = 7;
        m_Core.DPH = 8;
        LoadHexFile(isReadBack);
        m_Core.FPlane.fill(0xA5);
        m_Core.FPlane[TCore::STATUS] = m_Core.FPlane[TCore::PCLATH] = 0;
        for (int steps = 1; steps < 1'000'000 && !m_Core.Events; ++steps) {
            const int before = m_Core.PC;
            Step();
            if (m_Core.PC == before) return;
            if (interval > 0 && steps % interval == 0) Interrupt();
        }
        ADD_FAILURE() << "the program does not end; at " << m_Core.PC;
    }

    std::string Bytes(const std::string &name, int count) {
        const std::string symbols = "\n" + Read(".sym");
        const auto at = symbols.find("\n_" + name + " ");
        if (at == symbols.npos) return "no " + name;
        const unsigned address = std::stoul(symbols.substr(at + name.size() + 3), nullptr, 16);
        std::string text;
        for (int i = 0; i < count; ++i)
            text += Format("%02X", m_Core.Read(address + i));
        return text;
    }

private:
    void LoadHexFile(bool isReadBack) {
        const auto table = ReadCoeFile(Program + "Library/CHIPLIB/Corvo09.COE");
        ASSERT_TRUE(table);
        const std::string text = Read(".hex");
        int latch = 0;
        std::string before;
        for (std::string_view line : LinesOf(text)) {
            THexRecord record;
            ASSERT_EQ(ReadHexRecord(line, record), THexFault::None) << line;
            for (std::size_t i = 0; i + 1 < record.Data.size(); i += 2) {
                const int address = (record.Address + int(i)) / 2,
                          word = record.Data[i + 1] << 8 | record.Data[i];
                const TCoeEntry *entry = FindInstruction(*table, word);
                ASSERT_TRUE(entry) << line;
                TOperands operands = OperandsOf(*entry, word, false);
                std::string name = entry->mnemonic;
                const bool isJump = name == "CALL" || name == "GOTO";
                const bool isPageBit = operands.first == TCore::PCLATH && operands.second == 3;
                if (isPageBit)
                    latch = name != "BCF";
                else if (name.starts_with("BTFS") || name.ends_with("FSZ") ||
                         (isJump && before != "BCF" && before != "BSF"))
                    latch = address / 0x800;
                before = name;
                if (isReadBack && isJump) {
                    name = "L" + name;
                    operands.first += 0x800 * latch;
                }
                m_Core.SetInstruction(address, *FindInstruction(name), operands.first, operands.second, word);
            }
        }
    }
    void Step() {
        static const std::vector<std::uint8_t> noStops(TCore::ProgramSize);
        int one = 1;
        m_Core.Execute(one, noStops, true);
    }
    void Interrupt() {
        const std::size_t depth = m_Core.Stack.size();
        m_Core.Stack.push_back(m_Core.PC);
        m_Core.PC = 4;
        while (m_Core.Stack.size() > depth && !m_Core.Events)
            Step();
    }

    TemporaryFolder m_Folder;
    const std::string m_Debug = m_Folder / "DEBUGFILE", m_Compiler = m_Folder / "";
    std::string m_Stem;
    TCore m_Core;
};

bool IsClean(const std::string &messages) { return messages.starts_with("Memory Summary:\n"); }

} // namespace

TEST(Picc, ProgramsLeaveTheRightBytes) {
    std::vector<TCProgram> programs(std::begin(CPrograms), std::end(CPrograms));
    programs.push_back(BankedProgram);
    for (const TCProgram &program : programs) {
        TPiccProject project;
        project.Write("main.c", program.source);
        const std::string messages = project.Compile({"main.c"});
        EXPECT_TRUE(IsClean(messages)) << program.construct << "\n" << messages;
        EXPECT_EQ(project.Convert({"main.c"}), std::vector<std::string>()) << program.construct;
        for (const bool isReadBack : {false, true}) {
            project.Run(isReadBack);
            EXPECT_EQ(project.Bytes("out", int(std::string(program.out).size()) / 2), program.out)
                << program.construct;
        }
    }
}
