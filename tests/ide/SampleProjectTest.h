#pragma once

#include "ide/editor/ui/Editor.h"
#include "tests/ide/IdeTest.h"

#include <QTest>

// Opens copies of the sample projects in the IDE, which can build them with the real tools. The test's CMake
// line must contain "NEEDS sample_chips toolchain generate Listwright".
class SampleProjectTest : public IdeTest {
protected:
    SampleProjectTest() {
        for (const char *tool : {"generate", "Listwright"})
            QFile::link(PROGRAM_FOLDER "/" + QString(tool), Home.filePath(tool));
        Window->show();
    }

    void OpenSample(const QString &name) {
        const QDir sample(SOURCE_FOLDER "/sample/projects/" + name);
        for (const QString &file : sample.entryList(QDir::Files))
            Write(file, ReadFile(sample.filePath(file)).value());
        ASSERT_TRUE(OpenProject(File(name + ".prj")));
    }

    QStringList Output() const {
        QStringList lines;
        for (int i = 0; i < Window->ListBox_Output->count(); ++i)
            lines << Window->ListBox_Output->item(i)->text();
        return lines;
    }

    // Clicks next to a line, which sets or removes a breakpoint.
    static void ClickMargin(TSynEdit &editor, int line) {
        editor.SetTopLine(line - 2);
        QTest::mouseClick(editor.viewport(), Qt::LeftButton, {},
                          {18, editor.RowColumnToPixels({1, line}).y() + 5});
    }
};
