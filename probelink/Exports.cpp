#include "probelink/Probelink.h"

#include "probelink/MemoryCheck.h"
#include "probelink/UsbBoard.h"
#include "probelink/older/OlderBoard.h"

#include <cstring>

namespace {

struct TLibrary {
    IceChipState Chip;
    TUsbBoard Usb{Chip};
    // This board cannot be connected, so its function for error messages is never called.
    TOlderBoard Older{Chip, nullptr, [](const std::string &, bool) { return false; }};
    bool IsOlderSelected = false;

    TBoard &Board() { return IsOlderSelected ? static_cast<TBoard &>(Older) : Usb; }
};

TLibrary &Library() {
    static TLibrary library;
    return library;
}
TBoard &Board() { return Library().Board(); }
TUsbBoard &Usb() { return Library().Usb; }

TBoardMemory SpaceOf(int number) {
    return number == 2 ? TBoardMemory::RPlane : number == 3 ? TBoardMemory::Eeprom : TBoardMemory::FPlane;
}

} // namespace

int FalxDLLSelectBoard(int board) {
    Library().IsOlderSelected = board == 59;
    return board == 59 ? 59 : 99;
}

// ---- Connection

int Zentra_CheckUSB_HIDMode(void *) {
    if (Library().IsOlderSelected) return 0;
    return Usb().Open() ? 1 : plNoBoard;
}

int ZentraReOpenHIDDevice(void *) {
    Usb().Close();
    if (Usb().Open()) return 1;
    return Usb().HasHid() ? plNoBoard : 0;
}

// These functions do nothing: the older board is never connected, and for the USB board, callers
// use ZentraReOpenHIDDevice().
int Zentra_SuspendUSB() { return 1; }
int Zentra_ResumeUSB() { return 1; }
int FalxDLLGetUsbModeFlag() { return 0; }

int Zentra_BoardOpenings() { return Usb().Openings(); }

const char *Zentra_BoardObstacle() {
    static std::string obstacle;
    obstacle = Usb().ConnectionError();
    return obstacle.c_str();
}

int Zentra_IsSoftwareBoard() { return IsSoftwareBoard(); }

// ---- Start

short FalxDLLBoardInit(int writeReports, void *, uint16_t *evChip, char *chipName, int download, char) {
    TLibrary &library = Library();
    if (library.IsOlderSelected) {
        uint16_t code = 0xFFFF;
        const int status = library.Older.Initialize(code, writeReports, download);
        if (evChip) *evChip = code;
        if (chipName) std::strcpy(chipName, library.Chip.ChipName);
        return status;
    }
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
    return bytes && Board().ReadBytes(TBoardMemory::FPlane, start, count, bytes);
}
int FalxDLLWriteDataRAM(unsigned char *bytes, uint16_t start, uint16_t count) {
    return bytes && Board().WriteBytes(TBoardMemory::FPlane, start, count, bytes);
}
int FalxDLLR_PlaneReadDataRAM(unsigned char *bytes, uint16_t start, uint16_t count) {
    return bytes && Board().ReadBytes(TBoardMemory::RPlane, start, count, bytes);
}
int FalxDLLR_planeWriteDataRAM(unsigned char *bytes, uint16_t start, uint16_t count) {
    return bytes && Board().WriteBytes(TBoardMemory::RPlane, start, count, bytes);
}
int FalxDLLReadLCDRAM(unsigned char *bytes, uint16_t start, uint16_t count) {
    return bytes && Board().ReadBytes(TBoardMemory::Lcd, start, count, bytes);
}
int FalxDLLWriteLCDRAM(unsigned char *bytes, uint16_t start, uint16_t count) {
    return bytes && Board().WriteBytes(TBoardMemory::Lcd, start, count, bytes);
}

// Only the USB board can read and write words.
int Zentra_DLLReadDataByWordFastBlock(uint16_t *words, uint16_t first, uint16_t last, int space) {
    return words && !Library().IsOlderSelected && Usb().ReadBlock(SpaceOf(space), first, last, words);
}
int Zentra_DLLReadDataByWord(uint16_t *words, short start, short count, int space) {
    return words && !Library().IsOlderSelected && Usb().ReadWords(SpaceOf(space), start, count, words);
}
int Zentra_DLLWriteDataByWord(unsigned char *words, short start, short count, int space) {
    return words && !Library().IsOlderSelected &&
           Usb().WriteWords(SpaceOf(space), start, count, reinterpret_cast<uint16_t *>(words));
}

int FalxDLLBoardMemoryCheck(int writeReports) {
    return CheckMemory(Board(), Usb(), Library().Chip, writeReports);
}

// ---- Configuration word and oscillator

int FalxDLLBoardReadConfig(uint16_t *config) { return config && Board().ReadConfig(*config); }
int FalxDLLBoardWriteConfig(uint16_t config) { return Board().WriteConfig(config); }
int FalxDLL_ZentraICE_IRC_OUT(uint16_t value) { return Usb().SetOscillatorOutput(value); }
int FalxDLL_ZentraICE_TRIM_IRC(uint16_t *result) { return result && Usb().MeasureOscillator(*result); }

int FalxDLLSetICType(char *chipName) {
    if (!chipName || !*chipName) return 0;
    return SelectChip(Library().Chip, chipName) ? 1 : -1;
}

int nProbelink = 0;
int fnProbelink() { return 42; }
CProbelink::CProbelink() = default;
CProbelink &CProbelink::operator=(const CProbelink &) = default;
