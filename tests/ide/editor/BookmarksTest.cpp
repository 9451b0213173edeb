#include "ide/editor/Bookmarks.h"
#include "tests/Printers.h"

TEST(Bookmarks, TextsAreParsedIntoLocations) {
    static const struct {
        const char *Text, *File;
        int Line;
    } Cases[] = {
        {"3. main.asm: 120", "main.asm", 120},
        {"3. C:/p/my. file: x.c: 7", "C:/p/my. file: x.c", 7},
        {"3. main.asm: x", "main.asm", 1},
        {"3. main.asm", "main.asm", 1},
        {"3. --", nullptr, 0},
        {"", nullptr, 0},
    };
    for (auto &c : Cases) {
        TBookmarks bookmarks;
        bookmarks.SetTexts({"1. --", "2. --", c.Text});
        auto location = bookmarks.LocationOf(2);
        EXPECT_EQ(location.has_value(), c.File != nullptr) << c.Text;
        if (!location) continue;
        EXPECT_EQ(location->File, c.File);
        EXPECT_EQ(location->Line, c.Line);
    }
}

TEST(Bookmarks, ListAlwaysHasTenEntries) {
    TBookmarks bookmarks;
    bookmarks.Set(2, {"main.asm", 120});
    bookmarks.Set(9, {"a.c", 1});
    EXPECT_EQ(bookmarks.Texts().join('|'),
              "1. --|2. --|3. main.asm: 120|4. --|5. --|6. --|7. --|8. --|9. --|10. a.c: 1");
    bookmarks.SetTexts(QStringList(12, "x. a.c: 5"));
    EXPECT_EQ(bookmarks.Texts(), QStringList(10, "x. a.c: 5"));
    bookmarks.SetTexts({"1. b.c: 6"});
    EXPECT_EQ(bookmarks.Texts().join('|'),
              "1. b.c: 6|2. --|3. --|4. --|5. --|6. --|7. --|8. --|9. --|10. --");
}
