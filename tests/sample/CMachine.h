#pragma once

#include "ide/emulator/Core.h"
#include "tools/common/Text.h"

#include <gtest/gtest.h>

// The simulator's core, which runs a compiled C program.
class TCMachine {
public:
    explicit TCMachine(bool isBanked) {
        Core.SetModel({.IsBanked = isBanked,
                       .BankSize = 0x80,
                       .FirstBankedAddress = isBanked ? 0 : 0x20,
                       .PageRegister = isBanked ? TCore::PCLATH : TCore::STATUS,
                       .PageMask = isBanked ? 8 : 0,
                       .PageSize = 0x800,
                       .StackLevels = 8});
        Core.DPL = isBanked ? 0x07 : 0x0B;
        Core.DPH = Core.DPL + 1;
    }

    // Resets the chip and runs the program until it reaches the endless loop after main. If "interval" is not
    // 0, an interrupt occurs each time this number of instructions has been executed.
    void RunToEnd(int interval = 0) {
        Core.FPlane.fill(0xA5); // the program itself has to clear the memory
        Core.FPlane[TCore::STATUS] = Core.FPlane[TCore::PCLATH] = 0;
        Core.PC = 0;
        for (int steps = 1; steps <= 1'000'000 && !Core.Events; ++steps) {
            const int before = Core.PC;
            Step();
            if (Core.PC == before) return;
            if (interval > 0 && steps % interval == 0) Interrupt();
        }
        ADD_FAILURE() << "the program does not end; at " << Core.PC;
    }

    // Returns bytes of the memory in hexadecimal: "0A00".
    std::string Bytes(unsigned address, int count) const {
        std::string text;
        for (int i = 0; i < count; ++i)
            text += Format("%02X", Core.Read(address + i));
        return text;
    }

    TCore Core;

private:
    void Step() {
        static const std::vector<std::uint8_t> noStops(TCore::ProgramSize);
        int one = 1;
        Core.Execute(one, noStops, true);
    }
    void Interrupt() {
        const std::size_t depth = Core.Stack.size();
        Core.Stack.push_back(Core.PC);
        Core.PC = 4;
        while (Core.Stack.size() > depth && !Core.Events)
            Step();
    }
};
