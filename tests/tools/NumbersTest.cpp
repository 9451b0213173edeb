#include "tools/common/Numbers.h"

#include <gtest/gtest.h>

TEST(ReadNumber, AcceptsOnlyCompleteNumbersThatFit) {
    struct {
        const char *text;
        std::optional<std::int32_t> value;
    } cases[] = {
        {"4096", 4096},
        {" 12\t", 12},
        {"-1", -1},
        {"+7", 7},
        {"0x4000", 0x4000},
        {"$fF", 255},
        {"xA", 10},
        {"0XFFFFFFFF", -1},
        {"2147483647", 2147483647},
        {"-2147483648", INT32_MIN},
        {"2147483648", {}},
        {"0x100000000", {}},
        {"", {}},
        {"0x", {}},
        {"12a", {}},
        {"--1", {}},
        {"1 2", {}},
        {"- 1", {}},
    };
    for (auto &c : cases)
        EXPECT_EQ(ReadNumber(std::string_view(c.text)), c.value) << '"' << c.text << '"';
}

TEST(ReadLeadingNumber, IgnoresTextAfterTheNumber) {
    EXPECT_EQ(ReadLeadingNumber(" 12x"), 12);
    EXPECT_EQ(ReadLeadingNumber("-7F2 0", 16), -0x7F2);
    EXPECT_EQ(ReadLeadingNumber("x1"), 0);
    EXPECT_EQ(ReadLeadingNumber("99999999999999999999"), INT32_MAX);
}
