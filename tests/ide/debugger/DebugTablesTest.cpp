#include "ide/debugger/DebugFile.h"
#include "ide/debugger/LSTObject.h"
#include "ide/debugger/SCDObject.h"
#include "tests/Printers.h"
#include "tests/ScriptedDialogs.h"

#include <QTemporaryDir>

namespace {

class DebugTables : public testing::Test {
protected:
    QString Write(const QByteArray &text) {
        EXPECT_TRUE(WriteFile(Folder.filePath("file"), text));
        return Folder.filePath("file");
    }
    QByteArray Copy(const char *name) { return ReadFile(Folder.filePath(name)).value_or("none"); }

    // Loads a correlation table and returns its records as text: "uiLine uiFirstAddress-uiLastAddress
    // uiRepeatPCCount uiPreviousLine, ...".
    QString Records(const QByteArray &correlation) {
        Correlation.LoadFromFile(Write(correlation));
        QStringList text;
        for (const SCD &r : Correlation.Records())
            text += QString::asprintf("%X %X-%X %d %X", r.uiLine, r.uiFirstAddress, r.uiLastAddress,
                                      r.uiRepeatPCCount, r.uiPreviousLine);
        return text.join(", ");
    }

    QTemporaryDir Folder;
    TLSTObject Listing;
    TSCDObject Correlation;
};

} // namespace

TEST_F(DebugTables, ReadsDisassembly) {
    Listing.LoadFromFile(Write("main.dlst 3FFF\n"
                               "--------------- rom code ---------------\n"
                               "000000: 1A05  BTFSC   0x5,0x3\n"
                               "000001: 3FFF  dt\t\t$3fff\n"
                               "\n"
                               "000002: 2812  GOTO    _L12\n"
                               "000003: 3456  RETLW   0x3FFF\n" // 3FFF is an operand here, not an empty word
                               "000004: 3FFF  dt\t\t$3fff\n"));
    EXPECT_EQ(Listing.GetCount(), 4);
    EXPECT_EQ(Listing.GetOPCodeName(0), "BTFSC");
    EXPECT_EQ(Listing.GetSubCode(0), 5);
    EXPECT_EQ(Listing.GetParameter(0), 3);
    EXPECT_FALSE(Listing.IsProgrammed(1));
    EXPECT_EQ(Listing.GetSubCode(2), 0); // the operand is a label
    EXPECT_EQ(Listing.GetParameter(2), -1);
    EXPECT_EQ(Listing.GetListLineOfAddress(2), 4);
    EXPECT_EQ(Listing.GetAddressOfListLine(4), 2);
    EXPECT_TRUE(Listing.GetText().startsWith("000000:\t1A05\tBTFSC\t0x05, 3\r\n"));
    EXPECT_TRUE(Copy("zzz.txt").contains("\r\n00000002, 00002812, GOTO, 00000000, FFFFFFFF\r\n"));

    EXPECT_EQ(Listing.GetOPCode(4), -1);
    EXPECT_EQ(Listing.GetOPCodeName(-1), "");
    EXPECT_EQ(Listing.GetRecord(4).uiListLine, 0);

    EXPECT_EQ(Listing.GetConstValue(2, 2, "const char"), "5612");
    EXPECT_EQ(Listing.GetConstValue(2, 2, "const_t"), "34562812");
    EXPECT_EQ(Listing.GetConstValue(3, 9, "const char"), "56"); // the program is shorter than the constant
    EXPECT_EQ(Listing.GetConstValue(9, 1, "const char"), "");

    Listing.LoadFromFile("none");
    EXPECT_EQ(Listing.GetCount(), 0);
}

TEST_F(DebugTables, WordsAreStoredAtTheirAddress) {
    Listing.LoadFromFile(Write("--------------- ROM Code --------------- \n"
                               "000001: 2801  GOTO    0x1\n"
                               "\n"
                               "26 Dec 2026 12:30 Page 2\n"
                               "000004: 0003  RET\n"));
    QStringList words;
    for (uint32_t i = 0; i < Listing.GetCount(); ++i)
        words << HexText(Listing.GetOPCode(i), 4);
    EXPECT_EQ(words, QStringList({"3FFF", "2801", "3FFF", "3FFF", "0003"}));
}

TEST_F(DebugTables, ReadsAssemblerListing) {
    EXPECT_EQ(Listing.GetListingText(), "0");
    const QString file = Write("000006r 1  0186  |     clrf PBD\n"
                               "000007 01        | label:\n"
                               "000003 01  2006  |     goto $\n"
                               "Listing of main.asm\n");
    Listing.LoadFromAsmListFile(file);
    EXPECT_EQ(Listing.GetCount(), 4); // addresses 3 to 6; 4 and 5 are not in the listing
    EXPECT_EQ(Listing.GetProgramCount(0), 3);
    EXPECT_EQ(Listing.GetListLineAt(0), 3);
    EXPECT_EQ(Listing.GetProgramCount(2), 5);
    EXPECT_FALSE(Listing.IsProgrammed(2));
    EXPECT_EQ(Listing.GetListLineAt(2), -1);
    EXPECT_EQ(Listing.GetAddressOfListLine(1), 6);
    EXPECT_EQ(Listing.GetAddressOfListLine(2), -1);
    EXPECT_EQ(Listing.GetAddressOfListLine(4), -1);

    Listing.LoadFromAsmListFile(file, false); // skips the first line as a title
    EXPECT_EQ(Listing.GetCount(), 1);
    EXPECT_EQ(Listing.GetListLineAt(0), 2);
    EXPECT_TRUE(Listing.GetListingText().startsWith("000007 01"));
    EXPECT_TRUE(Copy("DEBUG_asmlist.txt").endsWith("[0] 00000003, 00002006, 0002\r\n"));
}

TEST_F(DebugTables, ReadsSourceLines) {
    EXPECT_EQ(Records("main 0020 /home/me/my main.c\n"
                      "C FILE 2 {\n/x/a.c\n/x/b.h\n"
                      "0 00000010 0020 0022\n"
                      "@@@@@ 1 2 3\n"
                      "0 00000011 0023 0023\n"
                      "0 00000012 0023 0025\n"
                      "1 00000012 0024 0030\n"
                      "0 00000012 0040 0041\n"
                      "}\n"),
              "10 20-22 0 0, 12 23-25 1 11, 12 24-30 0 12, 12 40-41 0 12");
    EXPECT_EQ(Correlation.GetMainAddress(), 0x20);
    EXPECT_TRUE(Copy("ooo.txt").contains("00000012, 00000023, 00000025, /x/a.c, 00000001, 00000011\r\n"));

    QString file = "as it was";
    EXPECT_EQ(Correlation.GetLineOfAddress(0x1F, file), -1);
    EXPECT_EQ(file, "as it was");
    EXPECT_EQ(Correlation.GetLineOfAddress(0x25, file), 0x12); // the first of two matching records is used
    EXPECT_EQ(file, "/x/a.c");
    EXPECT_EQ(Correlation.GetLineOfAddressInFile(0x25, "/X/B.H"), 0x12);
    EXPECT_EQ(Correlation.GetAddressesOfLine("/x/A.c", 0x12), (std::set<uint32_t>{0x23, 0x40}));

    int first = 0, last = 0;
    EXPECT_EQ(Correlation.GetRecordCountOfLine("/x/a.c", 0x12, first, last), 2);
    EXPECT_EQ(first, 0x40);
    EXPECT_EQ(last, 0x41);
    EXPECT_EQ(Correlation.GetLineRangeOfAddress(0x99, file, first, last), -1);
    EXPECT_EQ(first, 0);
}

TEST_F(DebugTables, FindsLineInEachCopyOfItsFunction) {
    Records("C FILE 1 {\n/x/a.c\n0 10 0020 0022\n0 11 0023 0025\n0 11 0027 0028\n0 20 0040 0041\n}\n"
            "C FILE 1 {\n/x/a.c\n0 10 0030 0032\n0 11 0033 0035\n}\n");
    EXPECT_EQ(Correlation.GetAddressesOfLine("/x/a.c", 0x11), (std::set<uint32_t>{0x23, 0x33}));
    EXPECT_EQ(Correlation.FindAddress(0x20)->Copy, Correlation.FindAddress(0x40)->Copy)
        << "the copy between them does not separate the functions of a file";
}

TEST_F(DebugTables, AcceptsTabsAndWindowsPaths) {
    const QByteArray path = WithBackslashes(Folder.filePath("FILE")).toUtf8();
    EXPECT_EQ(Records("main 0x006A " + path + "\nC\tFILE 1{\n" + path + "\n\t0\t00000010 0020\t0022\n}\n"),
              "10 20-22 0 0");
    EXPECT_EQ(Correlation.GetMainAddress(), 0x6A);
    EXPECT_EQ(Correlation.GetFileNameAt(0), Folder.filePath("file")) << "the spelling on disk is used";
}

TEST_F(DebugTables, SurvivesDamagedSourceLines) {
    TScriptedDialogs dialogs;
    EXPECT_EQ(Records("0 1 2 3\n"), ""); // the last line is ignored, because it normally closes a block
    EXPECT_EQ(Correlation.GetMainAddress(), 0);
    EXPECT_EQ(Records("C FILE 99999999 {\n/x/a.c\n"), "");
    EXPECT_TRUE(dialogs.Said.isEmpty());
    EXPECT_EQ(Records("C FILE 1 {\n/x/a.c\n0 1 2 xyz\n1 2 3 4\n0 3 4 5\n}\n"), "1 2-0 0 0");
    EXPECT_EQ(dialogs.Said.value(0), "catch in TSCDObject::LoadFromFile");
    EXPECT_EQ(Records("C FILE 1 {\n/x/a.c\n0 1 7FFFFFFF FFFFFFFF\n}\n"), "1 FFFF-FFFF 0 0");
}
