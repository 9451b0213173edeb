#pragma once

#include <QEvent>

#include <cstdint>

class QWidget;

// The interface of the LCD panel library. There is one editor window; everything is called on its thread.

constexpr int LcdMemorySize = 128; // as much of a chip's LCD memory as the library looks at

// The record that describes a chip, as it crosses the border of the library.
#pragma pack(push, 1)
struct LcdChipInfo {
    uint32_t ChipId;
    char ChipName[16]; // ends with a zero
    int16_t SegCount, ComCount;
    uint16_t LcdRamStart, Reserved;
};
#pragma pack(pop)
static_assert(sizeof(LcdChipInfo) == 28);

// Sent to the owner while the editor window is made: it may fill in the LCD's memory, which is 0 until then.
class TLcdDataRequest : public QEvent {
public:
    static constexpr Type Id = Type(User + 11);
    explicit TLcdDataRequest(uint8_t *memory) : QEvent(Id), Memory(memory) {}
    uint8_t *const Memory; // LcdMemorySize bytes
};

#define SEGMIRA_EXPORT extern "C" __attribute__((visibility("default")))

// Gives the editor window, which is made when there is none. It goes when it is closed or deleted.
SEGMIRA_EXPORT QWidget *Orl8LCDeditor_CreateWindow(QWidget *owner);
// After the window: a new window begins with a chip of 20 segment and 8 common lines.
SEGMIRA_EXPORT void Orl8LCDeditor_ChipInfo(const LcdChipInfo *chip);
// Opens a panel file, named in UTF-8; 0 when it was refused, which was told.
SEGMIRA_EXPORT int Orl8LCDeditor_OpenFile(const char *path);

// The debug display shows the segments that are lit and stays in front of other windows. It begins with
// those of the last update, or, when mode is negative, computes them anew.
SEGMIRA_EXPORT void Orl8LCDeditor_StartDebug(int mode);
SEGMIRA_EXPORT void Orl8LCDeditor_UpdateLCDPanel(const uint8_t *lcdMemory); // LcdMemorySize bytes
SEGMIRA_EXPORT int Orl8LCDeditor_EndDebug();                                // 0 when there is no window
