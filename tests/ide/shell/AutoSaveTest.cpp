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
    saved.SetKillHint(false, 0); // a second suspend: the timer is already stopped
    saved.GetKillHint(enabled, interval);
    EXPECT_TRUE(enabled);
    EXPECT_EQ(interval, 500u);

    saved.SetKillHint(false, 10); // the state has been read, so it can be overwritten
    saved.GetKillHint(enabled, interval);
    EXPECT_FALSE(enabled);
    EXPECT_EQ(interval, 10u);
}
