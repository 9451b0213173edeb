#include "ide/emulator/Core.h"

#include <gtest/gtest.h>

#include <set>
#include <sstream>

// These tests describe the state of a core as a text such as "W=0F 20=01": W is 0x0F, and the register at
// address 0x20 is 1. "R5" is a byte of the R-plane, and "S" is a return address, the latest one last. "PC" is
// only given if the program does not continue at the next address. "O" and "U" are the flags for an overflow
// and an underflow of the stack. Everything else is 0.

static constexpr uint16_t Start = 0x100;

struct TCase {
    const char *Instruction; // the operands are hexadecimal
    const char *Before;
    const char *After;
    const char *AfterOnBankedChip = After;
};

static TCore NewCore(bool isBanked) {
    TCore core;
    core.SetModel({.IsBanked = isBanked,
                   .BankSize = 0x80,
                   .FirstBankedAddress = isBanked ? 0 : 0x20,
                   .PageRegister = isBanked ? 10 : 3,
                   .PageMask = isBanked ? 0x08 : 0x40,
                   .PageSize = isBanked ? 0x800 : 0x1000,
                   .RsrAddress = 0x0D,
                   .StackLevels = 2});
    core.DPH = 0x30;
    core.DPL = 0x31;
    core.SetInstruction(0x123, *FindInstruction("NOP"), 0, 0, 0x3A5C);
    return core;
}

static void SetState(TCore &core, const std::string &state) {
    core.Reset();
    core.Events = 0;
    core.PC = Start + 1;
    std::istringstream entries(state);
    for (std::string entry; entries >> entry;) {
        const std::string name = entry.substr(0, entry.find('='));
        const int value = name == entry ? 1 : std::stoi(entry.substr(name.size() + 1), nullptr, 16);
        if (name == "W")
            core.W = value;
        else if (name == "PC")
            core.PC = value;
        else if (name == "S")
            core.Stack.push_back(value);
        else if (name == "O")
            core.StackOverflow = true;
        else if (name == "U")
            core.StackUnderflow = true;
        else if (name[0] == 'R')
            core.RPlane[std::stoi(name.substr(1), nullptr, 16)] = value;
        else
            core.Write(std::stoi(name, nullptr, 16), value);
    }
}

static std::string Describe(const TCore &core) {
    std::ostringstream text;
    text << std::hex << std::uppercase << "W=" << int(core.W) << " PC=" << core.PC;
    for (size_t i = 0; i < core.FPlane.size(); ++i)
        if (core.FPlane[i] && i != TCore::PCL) text << ' ' << i << '=' << int(core.FPlane[i]);
    for (size_t i = 0; i < core.RPlane.size(); ++i)
        if (core.RPlane[i]) text << " R" << i << '=' << int(core.RPlane[i]);
    for (uint16_t address : core.Stack)
        text << " S=" << address;
    return text.str() + (core.StackOverflow ? " O" : "") + (core.StackUnderflow ? " U" : "");
}

static void Execute(TCore &core, const std::string &instruction) {
    static const std::vector<uint8_t> noStops(TCore::ProgramSize);
    std::istringstream words(instruction);
    std::string mnemonic;
    int a = -1, b = -1;
    char comma;
    words >> mnemonic >> std::hex >> a >> comma >> b;
    core.PC = Start;
    core.SetInstruction(Start, *FindInstruction(mnemonic), a, b, 0);
    int count = 1;
    core.Execute(count, noStops, true);
}

static const TCase Cases[] = {
    // C is bit 0 of register 3, DC bit 1, Z bit 2
    {"ADDWF 20,1", "W=0F 20=01", "W=0F 20=10 3=02"},
    {"ADDWF 20,0", "W=FF 20=01", "20=01 3=07"},
    {"ADDWF 20", "W=01 20=01", "W=02 20=01"},
    {"ADDWF 3,1", "W=FF 3=01", "W=FF 3=00"}, // the result overwrites the flags
    {"ADDWX 20,1", "W=80 20=80", "W=80 3=05"},
    {"ADDLW 1", "W=FF", "3=07"},
    {"SUBWF 20,0", "W=05 20=05", "20=05 3=07"},
    {"SUBWF 20,1", "W=06 20=05", "W=06 20=FF"},
    {"SUBWF 20", "W=01 20=05", "W=01 20=04 3=03"},
    {"SUBWX 20,1", "W=01 20=10", "W=01 20=0F 3=01"},
    {"SUBLW 10", "", "W=10 3=03"},
    {"ANDWF 20,1", "W=F0 20=3C", "W=F0 20=30"},
    {"ANDWF 3,1", "W=18 3=07", "W=18 3=04"}, // the flag overwrites the result
    {"ANDWX 20,0", "W=0F 20=F0", "20=F0 3=04"},
    {"ANDLW 0F", "W=F3", "W=03"},
    {"IORWF 20,1", "W=01 20=80", "W=01 20=81"},
    {"IORWF 20", "W=01 20=80", "W=01 20=81"},
    {"IORWX 20,0", "", "3=04"},
    {"IORLW 30", "W=03 3=04", "W=33"},
    {"XORWF 20,1", "W=FF 20=FF", "W=FF 3=04"},
    {"XORWX 20,0", "W=0F 20=FF", "W=F0 20=FF"},
    {"XORLW 55", "W=55", "3=04"},
    {"COMF 20,1", "20=0F", "20=F0"},
    {"COMX 20,0", "20=FF", "20=FF 3=04"},
    {"INCF 20,1", "20=FF 3=03", "3=07"},
    {"INCX 20,0", "20=7F", "W=80 20=7F"},
    {"DECF 20,1", "3=04", "20=FF"},
    {"DECX 20,0", "20=01 W=9", "20=01 3=04"},
    {"INCFSZ 20,1", "20=FF", "PC=102"},
    {"INCFSZ 20,1", "20=01", "20=02"},
    {"INCXSZ 20,0", "20=FF W=1", "20=FF PC=102"},
    {"DECFSZ 20,1", "20=01", "PC=102"},
    {"DECFSZ 20,1", "", "20=FF"},
    {"DECXSZ 20,0", "20=01 W=7", "20=01 PC=102"},
    {"RLF 20,1", "20=80 3=01", "20=01 3=01"},
    {"RLF 20,0", "20=41", "W=82 20=41"},
    {"RLX 20,1", "20=80", "3=01"},
    {"RRF 20,1", "20=02 3=01", "20=81"},
    {"RRX 20,0", "20=01", "20=01 3=01"},
    {"SWAPF 20,1", "20=A5", "20=5A"},
    {"SWAPX 20,0", "20=12", "W=21 20=12"},
    {"BCF 20,7", "20=81", "20=01"},
    {"BCX 20,0", "20=81", "20=80"},
    {"BSF 20,7", "20=01", "20=81"},
    {"BSX 20,0", "3=20", "3=20 20=01"},
    {"BTFSC 20,1", "20=02", "20=02"},
    {"BTFSC 20,1", "20=FD", "20=FD PC=102"},
    {"BTXSC 20,0", "", "PC=102"},
    {"BTFSS 20,1", "20=02", "20=02 PC=102"},
    {"BTFSS 20,1", "20=FD", "20=FD"},
    {"BTXSS 20,0", "", ""},
    {"CLRF 3", "3=FB", "3=04"},
    {"CLRX 20", "20=55", "3=04"},
    {"CLRW", "W=55", "3=04"},
    {"TESTZ 20", "W=1", "W=1 3=04"},
    {"TSTF 20", "20=1 3=04", "20=1"},
    {"TSTX 20", "", "3=04"},
    {"MOVF 20,0", "20=07", "W=07 20=07"},
    {"MOVF 20,1", "W=05", "", "W=05 3=04"}, // on banked chips, this only sets the Z flag
    {"MOVFW 20", "20=07", "W=07 20=07"},
    {"MOVX 20,0", "20=07 3=20", "W=07 20=07 3=20"},
    {"MOVXW 0", "3=80 4=25 125=66", "W=66 3=80 4=25 125=66"},
    {"MOVWF 20", "W=07", "W=07 20=07"},
    {"MOVWX 0", "W=07 3=80 4=25", "W=07 3=80 4=25 125=07"},
    {"MOVLW 80", "3=04", "W=80 3=04"},
    {"MOVWR 5", "W=07", "W=07 R5=07"},
    {"MOVWR 0", "W=07 D=1F", "W=07 D=1F R1F=07"},
    {"MOVRW 5", "R5=07", "W=07 R5=07"},
    {"MOVRW 0", "D=1F R1F=07", "W=07 D=1F R1F=07"},
    {"MOVRW 100", "W=7", ""},
    {"TABRL", "30=01 31=23", "W=5C 30=01 31=23"},
    {"TABRH", "30=01 31=23", "W=3A 30=01 31=23"},
    {"GOTO 50", "", "PC=50"},
    {"GOTO 50", "3=40 A=08", "3=40 A=08 PC=1050", "3=40 A=08 PC=850"},
    {"LGOTO 50", "3=40 A=08", "3=40 A=08 PC=1050", "3=40 A=08 PC=50"},
    {"CALL 50", "S=7", "S=7 S=101 PC=50"},
    {"CALL 50", "S=7 S=8", "S=8 S=101 O PC=50"}, // the oldest address is lost
    {"LCALL 50", "3=40 A=08", "3=40 A=08 S=101 PC=1050", "3=40 A=08 S=101 PC=50"},
    {"RET", "S=7 S=8 O", "S=7 PC=8"},
    {"RET", "", "U PC=100"},
    {"RETI", "S=8 U", "PC=8"},
    {"RETLW 42", "S=8", "W=42 PC=8"},
    {"RETLW 42", "", "W=42 U PC=100"},
    {"NOP", "W=7 3=7", "W=7 3=7"},
    {"SLEEP", "3=10", "3=08"},
    {"CLRWDT", "3=1F", "3=07"},

    // Registers in different banks
    {"BSF 20,0", "3=20", "3=20 A0=01"},
    {"BSF 20,0", "3=40", "3=40 20=01", "3=40 120=01"},
    {"BSF 19,0", "3=20", "3=20 19=01", "3=20 99=01"},
    {"INCF 0,1", "4=25", "4=25 25=01"},
    {"INCF 0,1", "4=25 3=20", "4=25 3=20 A5=01"},
    {"INCX 0,1", "4=25 3=20", "4=25 3=20 25=01"},
    // On banked chips, all banks share the register 72, and banks 1 and 3 share the register 81.
    {"MOVWF 72", "W=7", "W=7 72=07"},
    {"MOVWF 1", "W=7 3=20", "W=7 3=20 1=07", "W=7 3=20 81=07"},
    {"MOVWF 1FF", "W=7 3=20", "W=7 3=20"}, // the address is after the end of the F-plane
    {"MOVFW 1FF", "W=7 3=20", "3=20"},
    {"MOVWF 82", "W=7 3=60", "W=7 3=60 102=07", "W=7 3=60"}, // not a jump: the address is 0x102, not 2 (PCL)

    // Jumps through PCL
    {"MOVWF 2", "W=40", "W=40 PC=140"},
    {"MOVWF 2", "W=0", "PC=100"},
    {"MOVWF 2", "W=40 3=20", "W=40 3=20 PC=140"},
    {"ADDWF 2,1", "W=04", "W=04 PC=105"},
    {"MOVFW 2", "", "W=1"},
};

TEST(Instructions, ChangeRegistersAndFlags) {
    std::set<std::string> seen;
    for (bool isBanked : {false, true}) {
        TCore core = NewCore(isBanked), expected = NewCore(isBanked);
        for (const TCase &c : Cases) {
            SetState(core, c.Before);
            Execute(core, c.Instruction);
            SetState(expected, isBanked ? c.AfterOnBankedChip : c.After);
            EXPECT_EQ(Describe(core), Describe(expected))
                << c.Instruction << " with " << c.Before << (isBanked ? " on a banked chip" : "");
            seen.insert(std::string(c.Instruction, strcspn(c.Instruction, " ")));
        }
    }
    EXPECT_EQ(seen.size(), 66);
}

// The last instruction of a block of 256 words writes the value that PCL already contains, so the program
// continues in the next block.
TEST(Instructions, WritingTheSamePclIsNotAJump) {
    TCore core;
    core.PC = 0x1FF;
    core.SetInstruction(core.PC, *FindInstruction("MOVWF"), TCore::PCL, -1, 0);
    int count = 1;
    core.Execute(count, std::vector<uint8_t>(TCore::ProgramSize), true);
    EXPECT_EQ(core.PC, 0x200);
}
