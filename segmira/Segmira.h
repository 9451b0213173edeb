#pragma once

#include <QEvent>

#include <cstdint>

class QWidget;

// The interface of Segmira, the LCD editor that is built into the IDE as a library. There is only one editor
// window. All functions must be called on the GUI thread.

constexpr int LcdMemorySize = 128; // how many bytes of a chip's LCD memory the library can show

// Describes a chip. The structure is passed to the library as plain bytes, so its layout must not change.
#pragma pack(push, 1)
struct LcdChipInfo {
    uint32_t ChipId;
    char ChipName[16]; // ends with a zero
    int16_t SegCount, ComCount;
    uint16_t LcdRamStart, Reserved; // LcdRamStart: the R-plane address of the LCD memory
};
#pragma pack(pop)
static_assert(sizeof(LcdChipInfo) == 28);

// An event for the owner of the editor window, sent while the window is being created. The owner may write
// the current content of the LCD memory to "Memory", which initially contains zeros.
class TLcdDataRequest : public QEvent {
public:
    static constexpr Type Id = Type(User + 11);
    explicit TLcdDataRequest(uint8_t *memory) : QEvent(Id), Memory(memory) {}
    uint8_t *const Memory; // LcdMemorySize bytes
};

#define SEGMIRA_EXPORT extern "C" __attribute__((visibility("default")))

// Returns the editor window, and creates it if necessary. Closing the window deletes it. "owner" is the IDE's
// main window, or null. It receives a TLcdDataRequest, and the function keys that the user presses in the
// editor window.
SEGMIRA_EXPORT QWidget *Orl8LCDeditor_CreateWindow(QWidget *owner);
// Call this after the window has been created, because a new window starts with 20 SEG and 8 COM lines.
SEGMIRA_EXPORT void Orl8LCDeditor_ChipInfo(const LcdChipInfo *chip);
// Opens a panel file. The path is in UTF-8. Returns 0 if the path is empty, or if the file cannot be opened.
// In the second case, a message has been shown. Returns 1 if the file is open, or if the previous panel stays
// open because its changes have not been saved.
SEGMIRA_EXPORT int Orl8LCDeditor_OpenFile(const char *path);
// Returns true if closing the window would ask whether to save the panel.
SEGMIRA_EXPORT bool Orl8LCDeditor_IsModified();

// Starts the debug display: the window stays on top of other windows and shows only the lit segments. If
// "mode" is negative, first finds out which segments are lit, using the memory from the last call of
// Orl8LCDeditor_UpdateLCDPanel(). Otherwise, uses the segments that this call has already found.
SEGMIRA_EXPORT void Orl8LCDeditor_StartDebug(int mode);
// Call this after each stop of the program. lcdMemory: LcdMemorySize bytes from the address LcdRamStart.
SEGMIRA_EXPORT void Orl8LCDeditor_UpdateLCDPanel(const uint8_t *lcdMemory);
SEGMIRA_EXPORT int Orl8LCDeditor_EndDebug(); // returns 0 if there is no window
