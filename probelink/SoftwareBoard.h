#pragma once

#include "probelink/Devices.h"

// The protocol between this library and a software board, which is a program that replaces the emulator
// board.
//
// The software board listens on two sockets in a folder of its own. An environment variable contains the path
// of this folder. Each packet is one transfer:
//   hid    A report to the board. The answer is one byte: 1 if the board accepted the report. Reports from
//          the board are sent unchanged. A single byte instead of a report means that the transfer failed.
//   drive  A command to the drive, followed by the data for the board. The answer is one byte (1: success),
//          followed by the data from the board.
namespace SoftwareBoard {
constexpr char FolderVariable[] = "ZENTRA_SOFTWARE_BOARD";
constexpr char HidSocket[] = "hid", DriveSocket[] = "drive";
constexpr size_t LargestPacket = 1024;

inline TBoardIdentity Identity() {
    return {0xFFFF, 0xFFFF, "ZENTRAS", {0x5A, 0x45, 0x4E, 0x54, 0x52}, "SoftwareBoard.bit"};
}
} // namespace SoftwareBoard
