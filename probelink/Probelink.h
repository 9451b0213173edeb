#pragma once

#include "probelink/BoardRecords.h"

// The library through which programs drive the emulator board: plain C functions, found by name.
//
// One caller at a time, from one thread. Results: 1 for success and 0 for a failed transfer, unless a comment
// says otherwise. What could not be read keeps the caller's values. A board that does not answer for about
// two seconds is closed; every later call fails at once until the board is looked for again.
//
// Nothing here needs a window: `window` is for callers written for systems where device events do.

#define PROBELINK_API __attribute__((visibility("default")))

enum TProbelinkStatus {
    plNoBoard = -1,            // none is open, or it does not answer
    plNoPower = -2,            //
    plNotConfigured = -3,      // its logic holds no configuration, or did not accept it
    plWrongConfigWord = -4,    // the configuration word read back differs
    plNoConfigurationFile = -5 //
};

extern "C" {

// 59: the older board. Anything else: 99, the USB board. Gives the one selected.
PROBELINK_API int FalxDLLSelectBoard(int board);

// --- Connection
// Opens the board unless it is open, and makes sure that an open one still answers: 1, or -1 without a board.
// Call it now and then: this is how a board that was plugged in or out is noticed.
PROBELINK_API int Zentra_CheckUSB_HIDMode(void *window);
// Closes the board and opens it again. 0 and -1: there is none.
PROBELINK_API int ZentraReOpenHIDDevice(void *window);
// How often the board was opened. While it was closed, another program may have used it, or its cable may
// have been out: when this has changed, nobody knows what the board holds.
PROBELINK_API int Zentra_BoardOpenings();
// Why the last search found no board, as a line for the user; "" when there is probably none. Stands until
// the next call.
PROBELINK_API const char *Zentra_BoardObstacle();
// 1 when a software board stands in for real ones, which are then never looked for.
PROBELINK_API int Zentra_IsSoftwareBoard();
// Around a sleep of the system. Both concern the older board; the USB board is opened again after it.
PROBELINK_API int Zentra_SuspendUSB();
PROBELINK_API int Zentra_ResumeUSB();
PROBELINK_API int FalxDLLGetUsbModeFlag(); // 1: the older board hangs on USB

// --- Start. 1, or a TProbelinkStatus.
// Loads the board's logic from the file beside the program. *evChip: the number of the emulation chip, 0xFF
// when there is none. Only the older board uses the others.
PROBELINK_API short FalxDLLBoardInit(int writeReports, void *window, uint16_t *evChip, char *chipName,
                                     int download, char showProgress);
PROBELINK_API int FalxDLL_CheckDeviceStatus(uint16_t *status);
// Here 0 is success. -1 also when the program counter is not 0 after five attempts.
PROBELINK_API int FalxDLLBoardReset();
PROBELINK_API unsigned char FalxDLL_ReadEVchipNumber(); // 0xFF when it could not be read

// --- State of the CPU
// How the following decodes it, for each project that is opened.
PROBELINK_API void FalxDLLChipFrameInfo(ChipFrameInfo frame);
// An IceBoardStatus. On a failure it still shows the last stop.
PROBELINK_API int FalxDLLBoardReadStatus(void *status);
// 1 when either flag is set.
PROBELINK_API int FalxDLLReadStackOverUnderFlowFlag(unsigned keepLatched, uint16_t *overflow,
                                                    uint16_t *underflow);

// --- Running
PROBELINK_API int FalxDLLSetStepRunMode(); // halts a program that runs
PROBELINK_API int FalxDLLSetFreeRunMode();
PROBELINK_API int FalxDLLStepNext(); // one instruction, or the start of a free run
// Also true when the board is gone: ask FalxDLL_CheckDeviceStatus before telling of a stop.
PROBELINK_API bool FalxDLLIsBreak();
PROBELINK_API int FalxDLLSetBreakPoint(uint16_t address); // one more
PROBELINK_API int FalxDLLClearBreakPoint();               // all
PROBELINK_API int FalxDLLGoToPCMode(uint16_t pc);

// --- Memory
// The program: two bytes a word, the low one first.
PROBELINK_API int FalxDLLWritePromramROM(unsigned char *image, unsigned byteCount);
PROBELINK_API int FalxDLLReadPromramROM(unsigned char *image, unsigned byteCount);
// F-plane, R-plane, and the LCD RAM, which lies in the R-plane: a byte for each address.
PROBELINK_API int FalxDLLReadDataRAM(unsigned char *bytes, uint16_t start, short count);
PROBELINK_API int FalxDLLWriteDataRAM(unsigned char *bytes, uint16_t start, uint16_t count);
PROBELINK_API int FalxDLLR_PlaneReadDataRAM(unsigned char *bytes, uint16_t start, uint16_t count);
PROBELINK_API int FalxDLLR_planeWriteDataRAM(unsigned char *bytes, uint16_t start, uint16_t count);
PROBELINK_API int FalxDLLReadLCDRAM(unsigned char *bytes, uint16_t start, uint16_t count);
PROBELINK_API int FalxDLLWriteLCDRAM(unsigned char *bytes, uint16_t start, uint16_t count);
// By words. Space 1: F-plane, 2: R-plane, 3: the third space. The first one reads a whole range in one go.
PROBELINK_API int Zentra_DLLReadDataByWordFastBlock(uint16_t *words, uint16_t first, uint16_t last,
                                                    int space);
PROBELINK_API int Zentra_DLLReadDataByWord(uint16_t *words, short start, short count, int space);
PROBELINK_API int Zentra_DLLWriteDataByWord(unsigned char *words, short start, short count, int space);
// Tries ROM and RAM and puts back what they held: 0, -1 when one of them has errors, -2 when both have.
PROBELINK_API int FalxDLLBoardMemoryCheck(int writeReports);

// --- Configuration word and oscillator
PROBELINK_API int FalxDLLBoardReadConfig(uint16_t *config);
PROBELINK_API int FalxDLLBoardWriteConfig(uint16_t config);
PROBELINK_API int FalxDLL_ZentraICE_IRC_OUT(uint16_t value);    // what the chip puts out for the measurement
PROBELINK_API int FalxDLL_ZentraICE_TRIM_IRC(uint16_t *result); // the frequency measured

// --- The older board
PROBELINK_API int FalxDLLSetICType(char *chipName); // 1; 0 without a name, -1 for one that is not known

PROBELINK_API int fnProbelink(); // 42: the library is there
extern PROBELINK_API int nProbelink;
}

// Holds nothing. Callers may link against it.
class PROBELINK_API CProbelink {
public:
    CProbelink();
    CProbelink &operator=(const CProbelink &);
};
