#include "tests/Printers.h"
#include "tests/ScriptedDialogs.h"

TEST(ScriptedDialogs, AnswerInOrderAndRecordUnexpectedDialogs) {
    EXPECT_EQ(ShowMessageBox("Notice", "nobody there"), mrCancel);
    TScriptedDialogs dialogs;
    dialogs.Answer("Save", mrYes);
    dialogs.AnswerFiles({"a.c"});
    EXPECT_EQ(ShowMessageBox("Notice", "Save it?", {mrYes, mrNo}), mrYes);
    EXPECT_EQ(AskForFile({}), "a.c");
    EXPECT_TRUE(dialogs.Finished());
    EXPECT_EQ(ShowMessageBox("Notice", "and this?"), mrCancel);
    EXPECT_EQ(dialogs.Unforeseen, QStringList("and this?"));
    EXPECT_FALSE(dialogs.Finished());
}
