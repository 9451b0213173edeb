#pragma once

#include "tests/TestFolder.h"

// A temporary folder with a copy of the DeskClock project's panel: clock.lcd and its picture file.
class PanelFolder : public testing::Test, protected TTestFolder {
protected:
    PanelFolder() {
        for (const char *name : {"clock.lcd", "clock_LCD.xml"})
            Write(name, Sample(name));
    }

    static QByteArray Sample(const QString &name, const QString &project = "DeskClock") {
        return ReadFile(SOURCE_FOLDER "/sample/projects/" + project + "/" + name).value();
    }
};
