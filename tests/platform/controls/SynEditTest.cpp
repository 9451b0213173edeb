#include "platform/controls/SynEdit.h"

#include "platform/Files.h"
#include "platform/controls/SynCompletionProposal.h"
#include "platform/controls/SynCppSyn.h"
#include "platform/controls/SynGeneralSyn.h"
#include "tests/Printers.h"

#include <QPainter>
#include <QTemporaryDir>
#include <QTest>

TEST(SynEdit, FileComesBackByteForByte) {
    QTemporaryDir folder;
    QString path = folder.filePath("mixed.asm");
    for (const char *content :
         {"a\r\nb\nc\rd", "\r\n\n", "", "no end", "\xEF\xBB\xBFmark\r\n", "caf\xE9\r\n\xFF\n"}) {
        ASSERT_TRUE(WriteFile(path, content));
        TSynEdit editor;
        ASSERT_TRUE(editor.LoadFromFile(path));
        EXPECT_FALSE(editor.isUndoAvailable());
        ASSERT_TRUE(editor.SaveToFile(path));
        EXPECT_EQ(*ReadFile(path), QByteArray(content));
    }
}

TEST(SynEdit, CaretCountsCharactersFromOne) {
    TSynEdit editor;
    editor.SetText("one\n\tzw\u00F6lf x\nend");
    editor.SetCaretXY({7, 2});
    EXPECT_EQ(editor.CaretXY(), (TBufferCoord{7, 2}));
    editor.SetSelText("!");
    EXPECT_EQ(editor.LineText(2), "\tzw\u00F6lf! x");
    editor.SetCaretXY({99, 2});
    EXPECT_EQ(editor.CaretX(), 10);
    editor.SetCaretXY({1, 99});
    EXPECT_EQ(editor.CaretY(), 3);
}
