#include "ide/board/RamBank.h"

#include <gtest/gtest.h>

TEST(RamBank, IsOnlySelectedIfNecessary) {
    const struct {
        const char *Chip;
        bool Answers;
        // The values that Select() should write to the register while the test selects the F-planes 1, 2, 3,
        // 4 and 4, and then an F-plane that does not exist.
        std::vector<int> Written;
    } cases[] = {
        {"Brant02", true, {0, 1}},
        {"Jolo02A", true, {0, 0, 1, 1, 1}},
        {"Corvo01", true, {}},
        {"Dorsa01", false, {0, 0, 1, 1, 1}}, // the register loses the value, so each call tries again
    };
    for (const auto &c : cases) {
        std::vector<int> written;
        TRamBank bank(c.Chip, 0x31, [&](int address, uint8_t value) {
            EXPECT_EQ(address, 0x31);
            written.push_back(value);
            return c.Answers ? value : 0xFF;
        });
        for (int plane : {0, 1, 2, 3, 3, 4})
            bank.Select(plane);
        EXPECT_EQ(written, c.Written) << c.Chip;
    }
}
