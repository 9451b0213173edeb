#include "ide/editor/SearchResultAndOutput.h"
#include "tests/Printers.h"

TEST(SearchResultAndOutput, IgnoresHitsBeyondCapacity) {
    TSearchResultAndOutput list;
    for (size_t i = 0; i < TSearchResultAndOutput::Capacity + 2; ++i)
        list.AddHit("/p/a.c", "a.c", int(i), "x");
    EXPECT_EQ(list.Items().size(), 65535u);
    EXPECT_EQ(list.Items()[7].Text, "a.c(7): x");
    EXPECT_EQ(list.Items()[7].FileName, "/p/a.c");
}
