#pragma once

#include "probelink/BoardRecords.h"

// The interface of the emulator library. Programs control the emulator board with these C functions, and may
// load them by name.
//
// The functions are not thread-safe. Unless a comment says otherwise, they return 1 for success and 0 if a
// transfer failed. If a value could not be read, the caller's variable keeps its old value. A board that does
// not answer for about two seconds is disconnected. After that, all calls fail immediately until
// Zentra_CheckUSB_HIDMode(), ZentraReOpenHIDDevice() or FalxDLLBoardInit() finds the board again.
//
// The parameter "window" is not used. It only exists for old callers.

#define PROBELINK_API __attribute__((visibility("default")))

enum TProbelinkStatus {
    plNoBoard = -1, // no board is connected, or it does not answer
    plNoPower = -2,
    plNotConfigured = -3,   // the board's logic is not configured, or configuring it failed
    plWrongConfigWord = -4, // the configuration word was written, but reading it returned another value
    plNoConfigurationFile = -5
};

extern "C" {

// Selects the board that the other functions use: 59 is the older board, any other value the USB board.
// Returns 59 for the older board, 99 for the USB board.
PROBELINK_API int FalxDLLSelectBoard(int board);

// ---- Connection

// Connects to the board, or checks that a connected board still answers. Returns 1, or plNoBoard if there is
// no board. Call this regularly to notice that a board has been plugged in or removed.
PROBELINK_API int Zentra_CheckUSB_HIDMode(void *window);
// Disconnects from the board and connects again. The board consists of two USB devices: a HID device and a
// drive. Returns 1 for success, 0 if the HID device could not be opened, or -1 if the drive could not be
// opened.
PROBELINK_API int ZentraReOpenHIDDevice(void *window);
// Returns how often the library has connected to the board. If this number has changed, the board may contain
// another program, because it may have lost its power or been used by another process in the meantime.
PROBELINK_API int Zentra_BoardOpenings();
// Returns the reason why the last search found no board, as a message for the user, or "" if no board seems
// to be plugged in. The text is valid until the next call.
PROBELINK_API const char *Zentra_BoardObstacle();
// Returns 1 if this program uses a software board, which is a program that replaces the emulator board. Real
// boards are ignored in this case.
PROBELINK_API int Zentra_IsSoftwareBoard();
// Call these functions before the system goes to sleep and after it has woken up. They only concern the older
// board. For the USB board, call ZentraReOpenHIDDevice() after the system has woken up.
PROBELINK_API int Zentra_SuspendUSB();
PROBELINK_API int Zentra_ResumeUSB();
PROBELINK_API int FalxDLLGetUsbModeFlag(); // 1 if the older board is connected by USB

// ---- Start

// Prepares the board: loads the configuration of its programmable logic from "zentra.bit" in the program
// folder, and writes the number of the emulation chip to *evChip, or 0xFF if there is no chip. Returns 1 for
// success, otherwise a TProbelinkStatus. writeReports, chipName and download are only used by the older
// board. showProgress is not used.
PROBELINK_API short FalxDLLBoardInit(int writeReports, void *window, uint16_t *evChip, char *chipName,
                                     int download, char showProgress);
// Checks whether the board has power and its logic is configured. Returns 1 if this is the case, otherwise a
// TProbelinkStatus. Writes the board's status byte to *status.
PROBELINK_API int FalxDLL_CheckDeviceStatus(uint16_t *status);
// Resets the chip. Unlike the other functions, returns 0 for success, otherwise a TProbelinkStatus. plNoBoard
// can also mean that the board answers, but five attempts to reset the chip have failed.
PROBELINK_API int FalxDLLBoardReset();
PROBELINK_API unsigned char FalxDLL_ReadEVchipNumber(); // returns 0xFF if the number could not be read

// ---- State of the CPU

// Sets the register layout of the chip, which the following functions need. Call this each time a project has
// been opened.
PROBELINK_API void FalxDLLChipFrameInfo(ChipFrameInfo frame);
// Writes an IceBoardStatus to *status. If the transfer fails, this is the state at the previous stop.
PROBELINK_API int FalxDLLBoardReadStatus(void *status);
// Finds out whether the stack has overflowed or underflowed, and writes 1 or 0 to *overflow and *underflow.
// Returns 1 if one of the two errors has occurred. keepLatched is only used by the older board: if it is not
// 0, an error that was reported before is reported again.
PROBELINK_API int FalxDLLReadStackOverUnderFlowFlag(unsigned keepLatched, uint16_t *overflow,
                                                    uint16_t *underflow);

// ---- Running

PROBELINK_API int FalxDLLSetStepRunMode(); // halts the running program
PROBELINK_API int FalxDLLSetFreeRunMode(); // the next call of FalxDLLStepNext() starts the program
PROBELINK_API int FalxDLLStepNext();       // executes one instruction, or starts the program in free-run mode
// Returns true if the program has stopped, but also if the board has been disconnected. Call
// FalxDLL_CheckDeviceStatus() to distinguish the two cases.
PROBELINK_API bool FalxDLLIsBreak();
PROBELINK_API int FalxDLLSetBreakPoint(uint16_t address); // adds a breakpoint
PROBELINK_API int FalxDLLClearBreakPoint();               // deletes all breakpoints
PROBELINK_API int FalxDLLGoToPCMode(uint16_t pc); // sets the program counter and calls FalxDLLStepNext()

// ---- Memory

// Write and read the program memory. Each word has two bytes, the low byte first.
PROBELINK_API int FalxDLLWritePromramROM(unsigned char *image, unsigned byteCount);
PROBELINK_API int FalxDLLReadPromramROM(unsigned char *image, unsigned byteCount);
// Read and write the F-plane, the R-plane and the LCD RAM, which is part of the R-plane. Each address
// contains one byte.
PROBELINK_API int FalxDLLReadDataRAM(unsigned char *bytes, uint16_t start, short count);
PROBELINK_API int FalxDLLWriteDataRAM(unsigned char *bytes, uint16_t start, uint16_t count);
PROBELINK_API int FalxDLLR_PlaneReadDataRAM(unsigned char *bytes, uint16_t start, uint16_t count);
PROBELINK_API int FalxDLLR_planeWriteDataRAM(unsigned char *bytes, uint16_t start, uint16_t count);
PROBELINK_API int FalxDLLReadLCDRAM(unsigned char *bytes, uint16_t start, uint16_t count);
PROBELINK_API int FalxDLLWriteLCDRAM(unsigned char *bytes, uint16_t start, uint16_t count);
// These functions transfer words, and only support the USB board. "space" is 1 for the F-plane, 2 for the
// R-plane and 3 for the EEPROM. The first function reads all words from "first" to "last" with one command.
PROBELINK_API int Zentra_DLLReadDataByWordFastBlock(uint16_t *words, uint16_t first, uint16_t last,
                                                    int space);
PROBELINK_API int Zentra_DLLReadDataByWord(uint16_t *words, short start, short count, int space);
PROBELINK_API int Zentra_DLLWriteDataByWord(unsigned char *words, short start, short count, int space);
// Tests ROM and RAM and restores their contents. Returns 0 if both are good, -1 if one of them has errors,
// and -2 if both have errors. If writeReports is not 0, the result for each address is written to
// "ROMver.dat" and "RAMver.dat" in the current folder.
PROBELINK_API int FalxDLLBoardMemoryCheck(int writeReports);

// ---- Configuration word and oscillator

PROBELINK_API int FalxDLLBoardReadConfig(uint16_t *config);
PROBELINK_API int FalxDLLBoardWriteConfig(uint16_t config);
// Selects the oscillator output with the low byte of "value", and the supply voltage with the bit 0x100: 3 V
// if the bit is set, otherwise 5 V.
PROBELINK_API int FalxDLL_ZentraICE_IRC_OUT(uint16_t value);
PROBELINK_API int FalxDLL_ZentraICE_TRIM_IRC(uint16_t *result); // reads the measured frequency

// ---- The older board

// Selects the chip that the older board emulates. Returns 1 for success, 0 if the name is empty, or -1 if the
// older board does not support the chip.
PROBELINK_API int FalxDLLSetICType(char *chipName);

PROBELINK_API int fnProbelink(); // returns 42, so that a program can check that the library was loaded
extern PROBELINK_API int nProbelink;
}

// An empty class, which only exists because old programs may link against it.
class PROBELINK_API CProbelink {
public:
    CProbelink();
    CProbelink &operator=(const CProbelink &);
};
