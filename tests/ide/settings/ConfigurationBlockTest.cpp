#include "ide/settings/ConfigurationBlock.h"

#include "ide/chip/ConfigObject.h"
#include "tests/Printers.h"

#include <QDateTime>

TEST(ConfigurationBlock, ListsToolsAndChosenOptions) {
    TConfigObject chip;
    chip.SYSCFGSize = 14;
    chip.ConfigBits = {{"FIRC Adjustment", 0, 8, 1, false, "", {{"0x00", 0}}},
                       {"LVR", 1, 4, 2, false, "", {{"2.1V", 3}, {"Disable", 0}}},
                       {"WDTE", 2, 2, 2, false, "", {{"Enable", 3}}}};
    const QStringList expected{";/*Information",
                               ";Date:2026/3/4 Time:05:06",
                               ";",
                               ";VersionList{",
                               ";   fennasm.exe Version : 1.2.3.4",
                               ";}VersionList",
                               ";",
                               ";Project_Config{",
                               ";     LVR               2.1V",
                               ";     Value             0x0030",
                               ";}Project_Config",
                               ";Information_End*/"};
    EXPECT_EQ(
        ConfigurationBlock(chip, 0x30, {"fennasm.exe Version : 1.2.3.4"}, QDateTime({2026, 3, 4}, {5, 6, 7})),
        expected);
    EXPECT_EQ(LengthOfConfigurationBlock(expected + QStringList("code")), expected.size());
}

TEST(ConfigurationBlock, IsOnlyFoundIfComplete) {
    const struct {
        const char *Source;
        std::optional<int> Length;
    } cases[] = {
        {"", 0},
        {"code\n;/*Information\n;Information_End*/", 0},
        {";/*INFORMATION\n\n; x\n;INFORMATION_END*/\ncode", 4},
        {";/*Information\n; x", {}},
        {";/*Information\nmovlw 1\n;Information_End*/", {}},
    };
    for (const auto &[source, length] : cases)
        EXPECT_EQ(LengthOfConfigurationBlock(QString(source).split('\n')), length) << source;
}
