#include "ide/project/InterruptTable.h"
#include "tests/Printers.h"

#include <QDomDocument>

static bool Read(TInterruptTable &table, const char *interrupts) {
    QDomDocument chip;
    chip.setContent("<?xml version=\"1.0\"?><IC>" + QByteArray(interrupts) + "</IC>");
    return table.Read(chip);
}

TEST(InterruptTable, ReadsEveryTableOfAChip) {
    TInterruptTable table;
    EXPECT_TRUE(Read(table, "<Interrupt Size='2' AutoSaveFlag='W'><!-- pins -->"
                            "<a><Source> INT0 </Source><Address>0x1C</Address><Priority>1</Priority><X/>"
                            "<Description> Edge </Description></a><b><Source>TM0</Source></b></Interrupt>"
                            "<Other/><Interrupt Size='0x1' AutoSaveFlag=''><c/></Interrupt>"));
    ASSERT_EQ(table.Items.size(), 3u);
    const TIRCItem &first = table.Items[0];
    EXPECT_EQ(first.Source + "|" + first.Description + "|" + first.FunctionName, "INT0|Edge|INT0_Interrupt");
    EXPECT_EQ(first.Address, 28);
    EXPECT_EQ(first.Priority, 1);
    EXPECT_EQ(table.Items[1].Address, 0); // the previous item's address is not used again
    EXPECT_EQ(table.AutoSaveFlag, "");

    EXPECT_TRUE(Read(table, ""));
    EXPECT_TRUE(table.Items.empty());
}

TEST(InterruptTable, InvalidNumbersAreRefused) {
    for (const char *damaged :
         {"<Interrupt Size=''/>", "<Interrupt Size='1'><a><Address>4h</Address></a></Interrupt>",
          "<Interrupt Size='1'><a><Priority/></a></Interrupt>"}) {
        TInterruptTable table;
        EXPECT_FALSE(Read(table, damaged)) << damaged;
        EXPECT_TRUE(table.Items.empty());
    }
}

TEST(InterruptTable, WritesSelectedFunctionsAndPrototypes) {
    std::vector<TIRCItem> items{{"INT0", "Edge on pin", 4, 1, "OnEdge", true, 0},
                                {"TM0", "Timer", 12, 2, "TM0_Interrupt", false, 0},
                                {"PIN", "Change\n  of a pin", 0x1C, 3, "", true, 1}};
    EXPECT_EQ(InterruptFunctions(items).join("\n"), R"(//--------------------------------------
// Edge on pin //
void interrupt OnEdge(void)@0x04
{
	 ISR_SaveData();       // Save operation data
	 // [TODO] write interrupt function here

	 ISR_RestoreData();    // restore operation data
}
//--------------------------------------
// Change of a pin //
void interrupt PIN_Interrupt(void)@0x1C
{
	 ISR_SaveData_5();     // Save operation data
	 // [TODO] write interrupt function here

	 ISR_RestoreData_5();  // restore operation data
})");
    EXPECT_EQ(InterruptPrototypes(items).join("\n"), R"(// Function prototype of asm codes
void ISR_SaveData(void);
void ISR_RestoreData(void);
void ISR_SaveData_5(void);
void ISR_RestoreData_5(void);)");

    items[0].Selected = false;
    EXPECT_EQ(InterruptPrototypes(items).size(), 3);
    items[2].Selected = false;
    EXPECT_TRUE(InterruptPrototypes(items).isEmpty());
    EXPECT_TRUE(InterruptFunctions(items).isEmpty());
}
