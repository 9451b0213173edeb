#include "ide/emulator/Core.h"

static uint16_t EndOfProgram(TCore &core, uint16_t pc, int, int) {
    core.Events |= TCore::ProgramEnd;
    return pc;
}

TCore::TCore() : Program(ProgramSize, {EndOfProgram, 0, 0, 0}) {}

void TCore::Reset() {
    W = 0;
    PC = 0;
    FPlane.fill(0);
    RPlane.fill(0);
    ThirdPlane.fill(0);
    Stack.clear();
    StackOverflow = StackUnderflow = false;
    CallDepth = 0;
}

bool TCore::Execute(int &count, const std::vector<uint8_t> &stops, bool stopsInCalls) {
    const TInstruction *program = Program.data();
    const uint8_t *isStop = stops.data();
    uint16_t pc = PC;
    int left = count;
    bool reached = false;
    for (; left > 0 && !reached && !Events; --left) {
        Write(PCL, pc + 1);
        const TInstruction &instruction = program[pc];
        pc = instruction.Execute(*this, pc, instruction.A, instruction.B);
        reached = isStop[pc] && (stopsInCalls || CallDepth == 0);
    }
    PC = pc;
    Write(PCL, pc + 1);
    count = left;
    return reached;
}
