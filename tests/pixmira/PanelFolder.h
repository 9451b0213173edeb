#pragma once

#include "platform/Files.h"
#include "tests/Printers.h"

#include <QTemporaryDir>

// A folder with a copy of the desk clock's panel: clock.lcd, and its pictures beside it.
class PanelFolder : public testing::Test {
protected:
    PanelFolder() {
        for (const char *name : {"clock.lcd", "clock_LCD.xml"})
            Write(name, Sample(name));
    }

    static QByteArray Sample(const QString &name, const QString &project = "DeskClock") {
        return ReadFile(SOURCE_FOLDER "/sample/projects/" + project + "/" + name).value();
    }
    QString File(const QString &name) const { return m_Folder.filePath(name); }
    QByteArray Content(const QString &name) const { return ReadFile(File(name)).value_or("(none)"); }
    QString Write(const QString &name, const QByteArray &content) const {
        EXPECT_TRUE(WriteFile(File(name), content));
        return File(name);
    }

    QTemporaryDir m_Folder;
};
