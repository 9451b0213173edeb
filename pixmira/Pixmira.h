#pragma once

#include "platform/ProgramLink.h"
#include "platform/SharedStruct.h"

// The interface between the IDE and Pixmira, the LCD editor that runs as a separate program.

// The IDE finds Pixmira's window by this title. While the window is closing, it has another title, but still
// the same class.
constexpr char LcdEditorTitle[] = "LCD Editor";
constexpr char LcdEditorClass[] = "TSegmiraForm";

// The messages that the IDE sends. Memory, OpenFile, ChipInfo and ProjectPath have data: the IDE writes it to
// the shared blocks below, and then sends the message with the size of the data in bytes as its value. For
// ProjectPath, the value is the size plus 1.
namespace LcdMessage {
enum : unsigned { StartDebug = ProgramMessage::User + 1, EndDebug, Memory, OpenFile, ChipInfo, ProjectPath };
}

// The blocks of shared memory that contain the data of these messages.
struct TLcdBlocks {
    TSharedStruct<_ShareData> FileName{"shareLCDFileName"}, ChipInfo{"shareChipInfo"},
        RPlane{"shareRPlaneRameData"}, FPlane{"shareFPlaneRameData"}, ProjectPath{"shareProjectPath"};
};
