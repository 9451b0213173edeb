#include "ide/editor/LineHistory.h"

#include <gtest/gtest.h>

TEST(LineHistory, FindsLineAfterEditsAndUndo) {
    TLineHistory lines;
    lines.Add("a.asm", {1, 100});
    const int revision = lines.Revision();
    auto now = [&](std::initializer_list<int> noted) {
        QString text;
        for (int line : noted)
            text += QString::number(lines.LineNow("a.asm", line, revision)) + " ";
        return text.trimmed();
    };
    EXPECT_EQ(now({4, 5, 6}), "4 5 6");
    lines.Add("a.asm", {5, 3});
    lines.Add("b.asm", {1, 7});
    EXPECT_EQ(now({4, 5, 6}), "4 8 9");
    const TLineChange deletions[] = {{8, -1}, {8, -1}};
    for (const TLineChange &deletion : deletions)
        lines.Add("a.asm", deletion);
    EXPECT_EQ(now({4, 5, 6, 7}), "4 8 8 8");
    const TLineChange typed{8, 1};
    lines.Add("a.asm", typed);
    EXPECT_EQ(now({4, 5, 6, 7}), "4 9 9 9") << "typing a new line must not restore a deleted one";
    lines.Add("a.asm", typed.Undone());
    lines.Add("a.asm", deletions[1].Undone());
    EXPECT_EQ(now({4, 5, 6, 7}), "4 8 8 9");
    lines.Add("a.asm", deletions[0].Undone());
    EXPECT_EQ(now({4, 5, 6, 7}), "4 8 9 10");
    lines.Add("a.asm", deletions[0]); // redo
    EXPECT_EQ(now({4, 5, 6, 7}), "4 8 8 9");
    EXPECT_EQ(lines.LineNow("a.asm", 8, lines.Revision()), 8);
}
