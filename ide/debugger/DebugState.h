#pragma once

#include <QtGlobal>

// What the target was told last. The value stays after the target has stopped by itself: whether it runs is
// told by GoRunning alone.
enum TDebugState : quint8 {
    dsStopped = 0,
    dsGo = 1,
    dsFreeRun = 2,
    dsSingleStep = 3,
    dsPause = 5,
    dsStepOver = 6,
    dsStepOut = 8,
    dsRunToCursor = 9,
    dsOutOfDate = 11 // the program on the target no longer matches the sources
};

// One target for the whole program.
inline TDebugState DebugState = dsStopped;
inline bool SoftwareEmulatorMode = false; // the simulator stands in for the board
inline bool GoRunning = false;            // a run is in progress

// A paused run is still to return, but the target stands, also when its sources have changed since.
inline bool IsTargetRunning() { return GoRunning && DebugState != dsPause && DebugState != dsOutOfDate; }

// A running program goes on; it is out of date once it has stopped.
inline bool ChangedDuringRun = false;
inline void MarkProgramOutOfDate() {
    if (IsTargetRunning())
        ChangedDuringRun = true;
    else
        DebugState = dsOutOfDate;
}
