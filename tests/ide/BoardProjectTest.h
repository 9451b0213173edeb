#pragma once

#include "ide/board/IceBoard.h"
#include "ide/debugger/ui/DebugTarget.h"
#include "tests/SoftwareBoard.h"
#include "tests/ide/SampleProjectTest.h"

// The same for a user who may have an emulator board. The test's CMake line needs SoftwareBoard as well.
class BoardProjectTest : public SampleProjectTest {
protected:
    void ConnectBoard(const QString &chip) {
        Board.emplace(chip);
        qputenv("ZENTRA_HOME", Home.path().toUtf8()); // the window has a program folder of its own
        QFile::link(PROGRAM_FOLDER "/SoftwareBoard.bit", Home.filePath("softwareboard.BIT")); // as it comes
        Window->Target->Board->NeedsPauses = false;
    }

    std::optional<TSoftwareBoard> Board;
};
