#pragma once

#include "platform/ProgramLink.h"
#include "platform/SharedStruct.h"

// What the LCD pattern editor and the IDE agree on.

constexpr char LcdEditorTitle[] = "LCD Editor";   // of its window, by which the IDE finds it
constexpr char LcdEditorClass[] = "TSegmiraForm"; // also of one that is being closed

// What the IDE tells it, once the block that a message is about is written. The value is the size of that.
namespace LcdMessage {
enum : unsigned { StartDebug = ProgramMessage::User + 1, EndDebug, Memory, OpenFile, ChipInfo, ProjectPath };
}

struct TLcdBlocks {
    TSharedStruct<_ShareData> FileName{"shareLCDFileName"}, ChipInfo{"shareChipInfo"},
        RPlane{"shareRPlaneRameData"}, FPlane{"shareFPlaneRameData"}, ProjectPath{"shareProjectPath"};
};
