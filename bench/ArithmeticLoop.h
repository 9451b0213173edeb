#pragma once

#include <QString>

#include <iterator>

// A program for the simulator. Three nested counters run the loop 256 * 256 * 256 times. BTFSC always skips
// the next instruction.
static const char *const Program[] = {
    "ADDWF 0x20,0x1", "SUBWF 0x21,0x1",  "RLF 0x22,0x1",    "XORWF 0x23,0x0", "INCF 0x24,0x1",
    "BTFSC 0x2F,0x0", "ANDLW 0x7F",      "DECFSZ 0x25,0x1", "GOTO 0x0",       "DECFSZ 0x26,0x1",
    "GOTO 0x0",       "DECFSZ 0x27,0x1", "GOTO 0x0",        "GOTO 0x0",
};
constexpr int End = std::size(Program) - 1;
constexpr int64_t Rounds = 256 * 256 * 256;
constexpr int64_t Instructions = 8 * Rounds + Rounds / 256 + Rounds / 65536;

// Returns the listing of the program. If the program is shorter than this number of words, NOPs are added.
inline QString ListingText(int words = End + 1) {
    QString text;
    for (int i = 0; i < words; ++i)
        text += QString::asprintf("%06X: 0000  %s\n", i, i <= End ? Program[i] : "NOP");
    return text;
}
