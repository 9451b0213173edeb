#include "probelink/Probelink.h"

#include "probelink/MemoryCheck.h"
#include "probelink/UsbBoard.h"

#include <cstring>

namespace {

struct TLibrary {
    IceChipState Chip;
    TUsbBoard Usb{Chip};
    int Selected = 99;

    TBoard &Board() { return Usb; }
};

TLibrary &Library() {
    static TLibrary library;
    return library;
}
TBoard &Board() { return Library().Board(); }
TUsbBoard &Usb() { return Library().Usb; }

TSpace SpaceOf(int number) {
    return number == 2 ? TSpace::RPlane : number == 3 ? TSpace::Third : TSpace::FPlane;
}

} // namespace

int FalxDLLSelectBoard(int board) { return Library().Selected = board == 59 ? 59 : 99; }

// ---- Connection

int Zentra_CheckUSB_HIDMode(void *) { return Usb().Open() ? 1 : plNoBoard; }

int ZentraReOpenHIDDevice(void *) {
    Usb().Close();
    if (Usb().Open()) return 1;
    return Usb().HasHid() ? plNoBoard : 0;
}

// The USB board is opened again by its caller. The older one has no pipes that could be open.
int Zentra_SuspendUSB() { return 1; }
int Zentra_ResumeUSB() { return 1; }
int FalxDLLGetUsbModeFlag() { return 0; }

int Zentra_IsSoftwareBoard() { return IsSoftwareBoard(); }

// ---- Start

short FalxDLLBoardInit(int, void *, uint16_t *evChip, char *, int, char) {
    uint8_t number = 0xFF;
    const int status = Usb().Initialize(number);
    if (evChip) *evChip = number;
    return status;
}

int FalxDLL_CheckDeviceStatus(uint16_t *status) { return Usb().CheckStatus(status); }
int FalxDLLBoardReset() { return Board().Reset(); }
unsigned char FalxDLL_ReadEVchipNumber() { return Usb().EvChipNumber().value_or(0xFF); }

// ---- State of the CPU

void FalxDLLChipFrameInfo(ChipFrameInfo frame) {
    IceChipState &chip = Library().Chip;
    chip.Frame = frame;
    chip.ResetAddress = frame.ResetAddress;
    chip.PCMask = frame.PCMask;
    chip.DataRamStart = frame.FPlaneStart;
    chip.DataRamEnd = frame.FPlaneSize;
}

int FalxDLLBoardReadStatus(void *status) {
    const bool isRead = Board().ReadStatus();
    if (status) std::memcpy(status, &Library().Chip.Status, sizeof(IceBoardStatus));
    return isRead;
}

int FalxDLLReadStackOverUnderFlowFlag(unsigned keepLatched, uint16_t *overflow, uint16_t *underflow) {
    if (!Board().ReadStackFlags(keepLatched)) return 0;
    const IceBoardStatus &status = Library().Chip.Status;
    if (overflow) *overflow = status.StackOverFlow.Value;
    if (underflow) *underflow = status.StackUnderFlow.Value;
    return status.StackOverFlow.Value || status.StackUnderFlow.Value;
}

// ---- Running

int FalxDLLSetStepRunMode() { return Board().Halt(); }
int FalxDLLSetFreeRunMode() { return Board().SetFreeRun(); }
int FalxDLLStepNext() { return Board().StepNext(); }
bool FalxDLLIsBreak() { return Board().IsStopped(); }
int FalxDLLSetBreakPoint(uint16_t address) { return Board().SetBreakPoint(address); }
int FalxDLLClearBreakPoint() { return Board().ClearBreakPoints(); }
int FalxDLLGoToPCMode(uint16_t pc) { return Board().GoToPC(pc); }

// ---- Memory

int FalxDLLWritePromramROM(unsigned char *image, unsigned byteCount) {
    return image && Board().WriteRom(image, byteCount);
}
int FalxDLLReadPromramROM(unsigned char *image, unsigned byteCount) {
    return image && Board().ReadRom(image, byteCount);
}
int FalxDLLReadDataRAM(unsigned char *bytes, uint16_t start, short count) {
    return bytes && Board().ReadBytes(TSpace::FPlane, start, count, bytes);
}
int FalxDLLWriteDataRAM(unsigned char *bytes, uint16_t start, uint16_t count) {
    return bytes && Board().WriteBytes(TSpace::FPlane, start, count, bytes);
}
int FalxDLLR_PlaneReadDataRAM(unsigned char *bytes, uint16_t start, uint16_t count) {
    return bytes && Board().ReadBytes(TSpace::RPlane, start, count, bytes);
}
int FalxDLLR_planeWriteDataRAM(unsigned char *bytes, uint16_t start, uint16_t count) {
    return bytes && Board().WriteBytes(TSpace::RPlane, start, count, bytes);
}
int FalxDLLReadLCDRAM(unsigned char *bytes, uint16_t start, uint16_t count) {
    return FalxDLLR_PlaneReadDataRAM(bytes, start, count);
}
int FalxDLLWriteLCDRAM(unsigned char *bytes, uint16_t start, uint16_t count) {
    return FalxDLLR_planeWriteDataRAM(bytes, start, count);
}

int Zentra_DLLReadDataByWordFastBlock(uint16_t *words, uint16_t first, uint16_t last, int space) {
    return words && Usb().ReadBlock(SpaceOf(space), first, last, words);
}
int Zentra_DLLReadDataByWord(uint16_t *words, short start, short count, int space) {
    return words && Usb().ReadWords(SpaceOf(space), start, count, words);
}
int Zentra_DLLWriteDataByWord(unsigned char *words, short start, short count, int space) {
    return words && Usb().WriteWords(SpaceOf(space), start, count, reinterpret_cast<uint16_t *>(words));
}

int FalxDLLBoardMemoryCheck(int writeReports) {
    return CheckMemory(Board(), Usb(), Library().Chip, writeReports);
}

// ---- Configuration word and oscillator

int FalxDLLBoardReadConfig(uint16_t *config) { return config && Board().ReadConfig(*config); }
int FalxDLLBoardWriteConfig(uint16_t config) { return Board().WriteConfig(config); }
int FalxDLL_ZentraICE_IRC_OUT(uint16_t value) { return Usb().SetOscillatorOutput(value); }
int FalxDLL_ZentraICE_TRIM_IRC(uint16_t *result) { return result && Usb().MeasureOscillator(*result); }

int nProbelink = 0;
int fnProbelink() { return 42; }
