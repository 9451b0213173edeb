#include "ide/shell/ui/AutoSave.h"

#include <gtest/gtest.h>

TEST(AutoSave, SecondSuspendKeepsTheStateOfTheFirst) {
    TAutoSave saved;
    bool enabled = true;
    quint32 interval = 1;
    saved.GetKillHint(enabled, interval);
    EXPECT_FALSE(enabled);
    EXPECT_EQ(interval, 0u);

    saved.SetKillHint(true, 500);
    saved.SetReloadFile(true, 70);
    saved.SetKillHint(false, 0); // stopped by the first suspend
    saved.GetKillHint(enabled, interval);
    EXPECT_TRUE(enabled);
    EXPECT_EQ(interval, 500u);

    saved.SetKillHint(false, 10); // after a resume
    saved.GetKillHint(enabled, interval);
    EXPECT_FALSE(enabled);
    EXPECT_EQ(interval, 10u);
}
