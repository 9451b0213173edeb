#pragma once

#include "platform/ProgramLink.h"
#include "platform/SharedStruct.h"

// The interface between Pixmira, the LCD editor that is a separate program, and the IDE.

// The IDE finds Pixmira's window by this title. While the window closes, it has another title,
// but the same class.
constexpr char LcdEditorTitle[] = "LCD Editor";
constexpr char LcdEditorClass[] = "TSegmiraForm";

// The messages that the IDE sends. Before the last four, it writes their data to the shared blocks below and
// passes its size in bytes as the message's value; for ProjectPath, the value is the size plus 1.
namespace LcdMessage {
enum : unsigned { StartDebug = ProgramMessage::User + 1, EndDebug, Memory, OpenFile, ChipInfo, ProjectPath };
}

// Blocks of shared memory.
struct TLcdBlocks {
    TSharedStruct<_ShareData> FileName{"shareLCDFileName"}, ChipInfo{"shareChipInfo"},
        RPlane{"shareRPlaneRameData"}, FPlane{"shareFPlaneRameData"}, ProjectPath{"shareProjectPath"};
};
