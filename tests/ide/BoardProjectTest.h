#pragma once

#include "ide/board/IceBoard.h"
#include "ide/debugger/ui/DebugTarget.h"
#include "tests/SoftwareBoard.h"
#include "tests/ide/SampleProjectTest.h"

// Like SampleProjectTest, but tests can also connect a software board. The test's CMake line must also
// contain SoftwareBoard after NEEDS.
class BoardProjectTest : public SampleProjectTest {
protected:
    void ConnectBoard(const QString &chip) {
        Board.emplace(chip);
        qputenv("ZENTRA_HOME", Home.path().toUtf8()); // necessary because TSoftwareBoard has changed it
        // The IDE has to find this file even if the case of its name differs.
        QFile::link(PROGRAM_FOLDER "/SoftwareBoard.bit", Home.filePath("softwareboard.BIT"));
        Window->Target->Board->NeedsPauses = false;
    }

    std::optional<TSoftwareBoard> Board;
};
