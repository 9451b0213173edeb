#include "ide/debugger/ui/StatusLists.h"
#include "ide/chip/ConfigObject.h"
#include "platform/controls/ValueListEditor.h"
#include "tests/Printers.h"
#include "tests/TreeText.h"

// Returns the rows as text, with "*" at the end if the value is red.
static QStringList Rows(const TValueListEditor &list) {
    QStringList rows = TreeText(*list.model());
    for (int row = 0; row < rows.size(); ++row)
        if (list.item(row, 1)->foreground().color() == QColor(Qt::red)) rows[row] += "*";
    return rows;
}

TEST(StatusLists, ChangedIceStatusIsRed) {
    TValueListEditor list;
    FillIceStatusList(list);
    IceBoardStatus before, now;
    now.PC = 0x1AB;
    now.W = before.W = 0xFF;
    ShowIceStatus(list, now, before);
    TConfigObject config;
    config.ICEItems = {{"SPout", 2}, {"EV_ADR8", 900}};
    const uint8_t rPlane[] = {0, 0, 0x5A};
    ShowIceRegisters(list, config, rPlane);
    EXPECT_EQ(Rows(list), QStringList({"W|00FF", "PC|01AB*", "Stack Over Flow|0000", "Stack Under Flow|0000",
                                       "EV_ADR8|-", "SPout|A"}));
}

TEST(StatusLists, StackChangesAreRedFromSecondStop) {
    TValueListEditor list;
    InitStackPanel(list, 2);
    ShowStack(list, {0x12, 0x34}, {});
    EXPECT_EQ(Rows(list), QStringList({"Stack0|0012", "Stack1|0034"}));
    ShowStack(list, {0x12, 0x35}, {0x12, 0x34});
    EXPECT_EQ(Rows(list), QStringList({"Stack0|0012", "Stack1|0035*"}));
}
