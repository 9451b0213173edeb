#pragma once

#include "probelink/Devices.h"

// What the library and a program that stands in for the board agree on.
//
// The program listens on two sockets in a folder of its own; the variable tells the library of it. Each
// packet is a transfer:
//   hid    a report to the board, answered by one byte: 1 when it was taken. The board's own reports come as
//          they are, a failed one as a single byte.
//   drive  the command and the data for the board, answered by one byte, 1 when it was carried out, and the
//          data from the board.
namespace SoftwareBoard {
constexpr char FolderVariable[] = "ZENTRA_SOFTWARE_BOARD";
constexpr char HidSocket[] = "hid", DriveSocket[] = "drive";
constexpr size_t LargestPacket = 1024;

inline TBoardIdentity Identity() {
    return {0xFFFF, 0xFFFF, "ZENTRAS", {0x5A, 0x45, 0x4E, 0x54, 0x52}, "SoftwareBoard.bit"};
}
} // namespace SoftwareBoard
