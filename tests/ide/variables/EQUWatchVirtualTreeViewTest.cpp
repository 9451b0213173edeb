#include "ide/variables/EQUWatchVirtualTreeView.h"
#include "ide/variables/Variable.h"
#include "ide/variables/WatchValue.h"
#include "platform/Files.h"
#include "platform/NodeTree.h"
#include "platform/Numbers.h"
#include "tests/Printers.h"
#include "tests/TreeText.h"

#include <QDir>
#include <QTemporaryDir>

namespace {

class EQUWatch : public testing::Test {
protected:
    EQUWatch() {
        m_View.SetVirtualStringTree(&m_Tree);
        for (const char *folder : {"DEBUGFILE/src", "src/DEBUGFILE"})
            QDir(m_Folder.path()).mkpath(folder);
    }

    static QString Equ(const char *name, const char *address, const char *plane) {
        return QString::asprintf("%5d %-24s %s %6d %6d %-6s\n", 1, name, address, 0, 0, plane);
    }
    static QString Ram(int size, const char *name, const char *address, const char *plane) {
        return QString::asprintf("%5d %-24s %s %-10s\n", size, name, address, plane);
    }
    // Writes the tables of main.asm, and the ".ram" table of other.inc. Returns all symbols.
    TEQUWatchVirtualTreeView::TSymbols Write(const QString &equ, const QString &ram,
                                             const QString &other = {}) {
        // Some assemblers write the tables to a folder next to the source file.
        for (const auto &[name, symbols] : {std::pair("DEBUGFILE/src/main.equ", equ),
                                            {"src/DEBUGFILE/main.ram", ram},
                                            {"DEBUGFILE/other.ram", other}})
            EXPECT_TRUE(WriteFile(m_Folder.filePath(name), "header\n======\n" + symbols.toLatin1()));
        return TEQUWatchVirtualTreeView::ReadSymbols(m_Folder.path(), {"src\\MAIN.asm"}, {"other.inc"});
    }

    QTemporaryDir m_Folder;
    TNodeTree m_Tree;
    TEQUWatchVirtualTreeView m_View;
};

} // namespace

TEST_F(EQUWatch, ShowsTheSymbolsOfItsPlane) {
    const auto symbols =
        Write(Equ("count", "0010h", "FP0") + Equ("port", "0005h", "RP") + Equ("count", "0011h", "FP0") +
                  Equ("upper", "00A0h", "FP1") + "short 1 0012h\n",
              Ram(2, "total", "0020h", "FP0") + Ram(1, "count", "0022h", "FP0"));
    m_View.LoadSymbols(symbols, 0);
    m_View.ShowSelectedSymbols({});
    EXPECT_EQ(TreeText(m_Tree),
              QStringList({"1|count|0010h|11111111|FF|255", "2|total|0020h|1111111111111111|FFFF|65535",
                           "1|count|0022h|11111111|FF|255"}));

    std::vector<uint8_t> image(0x22);
    image[0x20] = 0x34;
    image[0x21] = 0x12;
    m_View.SetRamData(image);
    m_View.UpdateValues();
    EXPECT_EQ(TreeText(m_Tree)[1], "2|total|0020h|0001001000110100|1234|4660");
    EXPECT_EQ(TreeText(m_Tree)[2], "1|count|0022h|11111111|FF|--"); // the address is outside of the image
    EXPECT_EQ(m_Tree.OnPaintText(*m_Tree.First(), 4), Qt::red);
    m_View.UpdateValues();
    EXPECT_FALSE(m_Tree.OnPaintText(*m_Tree.First(), 4));

    m_View.SetFPlaneBank01Range(0, 0x80, 0, 0x80);
    m_View.LoadSymbols(symbols, 1);
    m_View.ShowSelectedSymbols({});
    EXPECT_EQ(TreeText(m_Tree), QStringList("1|upper|0020h|11111111|FF|255"));
    m_View.SetFPlaneBank01Range(0, 0x80, 0x20, 0x80); // the address 0xA0 includes the bank's start
    m_View.LoadSymbols(symbols, 1);
    EXPECT_EQ(m_View.ValuesOf("upper"), QStringList(HexText(image[0x20], 2)));
}

TEST_F(EQUWatch, SplitsLinearAddressesIntoBanks) {
    const auto symbols = Write(Equ("a", "007Fh", "FP0") + Equ("b", "0080h", "FP0") + Equ("d", "01FFh", "FP0"),
                               Ram(1, "c", "0120h", "FP0"));
    m_View.SetFPlaneBank01Range(0, 0x80, 0, 0x80);
    m_View.SetFPlaneBank23Range(0, 0x80, 0, 0x80);
    const char *expected[] = {"1|a|007Fh|11111111|FF|255", "1|b|0000h|11111111|FF|255",
                              "1|c|0020h|11111111|FF|255", "1|d|007fh|11111111|FF|255"};
    for (int bank = 0; bank < 4; ++bank) {
        m_View.LoadSymbolsWithBanks(symbols, bank);
        m_View.ShowSelectedSymbols({});
        EXPECT_EQ(TreeText(m_Tree), QStringList(expected[bank]));
    }
}

TEST_F(EQUWatch, WatchedNamesSurviveAFailedBuild) {
    const QString all = Equ("a", "0010h", "FP0") + Equ("b", "0011h", "FP0") + Equ("c", "0012h", "FP0");
    m_View.LoadSymbols(Write(all, ""), 0);
    m_View.ShowSelectedSymbols({"c", "a"});
    m_View.LoadSymbols({}, 0);
    m_View.SyncWatchedSymbols();
    EXPECT_EQ(m_Tree.Count(), 0);
    EXPECT_EQ(m_View.GetWatchedNames(), QStringList({"c", "a"}));
    m_View.LoadSymbols(Write(all, ""), 0);
    m_View.SyncWatchedSymbols();
    EXPECT_EQ(m_Tree.Count(), 2);
}

TEST_F(EQUWatch, NewSymbolsAppearIfAllAreShown) {
    m_View.LoadSymbols(Write(Equ("a", "0010h", "FP0"), ""), 0);
    m_View.ShowSelectedSymbols({});
    const auto more = Write(Equ("a", "0010h", "FP0") + Equ("b", "0011h", "FP0"), "");
    for (int i = 0; i < 2; ++i) {
        m_View.LoadSymbols(more, 0);
        m_View.SyncWatchedSymbols();
        EXPECT_EQ(m_View.GetWatchedNames(), QStringList({"a", "b"}));
        m_Tree.Clear(); // if the user deletes all rows, they appear again after the next build
    }
}

TEST_F(EQUWatch, ARowKeepsItsSymbolDespiteEqualNames) {
    const auto build = [&](const char *main, const char *other) {
        const auto count = [](const char *address) {
            return *address ? Ram(1, "count", address, "FP0") : "";
        };
        m_View.LoadSymbols(Write(Equ("a", "0010h", "FP0"), count(main), count(other)), 0);
    };
    build("", "0021h");
    m_View.ShowSelectedSymbols({"count"});
    const struct {
        const char *Main, *Other, *Shown; // addresses; "" if there is no symbol
    } builds[] = {
        {"0021h", "0022h", "0022h"}, {"0021h", "", ""},      {"0021h", "0022h", "0022h"},
        {"", "0022h", "0022h"},      {"0021h", "", "0021h"}, // the definition has moved to the other source
    };
    for (const auto &[main, other, shown] : builds) {
        build(main, other);
        m_View.SyncWatchedSymbols();
        EXPECT_EQ(m_Tree.Count() ? m_Tree.First()->Data<STRUCT_EQU_WATCH_DATA>().AddressText : "", shown);
        EXPECT_EQ(m_View.GetWatchedNames(), QStringList("count"));
    }
}

TEST_F(EQUWatch, SymbolsWithEqualNamesAreChosenSeparately) {
    m_View.LoadSymbols(Write(Equ("a", "0010h", "FP0") + Equ("count", "0011h", "FP0"),
                             Ram(1, "count", "0021h", "FP0"), Ram(1, "count", "0022h", "FP0")),
                       0);
    const QStringList titles{"a", "count (src/MAIN.asm, 0011h)", "count (src/MAIN.asm, 0021h)",
                             "count (other.inc, 0022h)"};
    EXPECT_EQ(m_View.DefinedTitles(), titles);
    m_View.ShowSelectedSymbols({"count", "count"}); // a project only stores the names
    EXPECT_EQ(m_View.WatchedTitles(), titles.mid(1, 2));
    m_View.ShowSelectedSymbols({titles[3], titles[2], titles[0]});
    EXPECT_EQ(m_View.WatchedTitles(), QStringList({titles[3], titles[2], titles[0]}));
    EXPECT_EQ(m_Tree.data(m_Tree.IndexOf(m_Tree.First()), Qt::ToolTipRole), titles[3]);
}

TEST_F(EQUWatch, AnOlderListOfAllNamesMeansAllSymbols) {
    const auto build = [&](const char *added) {
        const QString names = Equ("count", "0010h", "FP0") + Equ("a", "0011h", "FP0") + added;
        m_View.LoadSymbols(Write(names, "", Ram(1, "count", "0022h", "FP0")), 0);
        m_View.SyncWatchedSymbols();
    };
    const QByteArray added = Equ("b", "0012h", "FP0").toLatin1();
    for (const bool isBuilt : {false, true}) { // true: the project had been built before it was opened
        if (isBuilt)
            build("");
        else
            m_View.LoadSymbols({}, 0);
        m_View.ShowSelectedSymbols({"count", "a"});
        build("");
        build(added);
        EXPECT_EQ(m_View.GetWatchedNames(), QStringList({"count", "a", "b", "count"}));
    }
    m_Tree.Delete(m_Tree.First());
    build(added);
    EXPECT_EQ(m_View.GetWatchedNames(), QStringList({"a", "b", "count"}));
}

TEST_F(EQUWatch, TablesNextToIncludeFilesAreIgnored) {
    Write("", Ram(1, "count", "0010h", "FP0")); // writes the table next to the source
    const auto read = [&](const QStringList &sources, const QStringList &includes) {
        return TEQUWatchVirtualTreeView::ReadSymbols(m_Folder.path(), sources, includes).size();
    };
    EXPECT_EQ(read({"src/main.asm"}, {}), 1u);
    EXPECT_EQ(read({}, {"src/main.inc"}), 0u);
}

TEST_F(EQUWatch, AWatchFindsSymbolsInAllPlanes) {
    const auto symbols = Write(
        Equ("low", "0010h", "FP0") + Equ("high", "00A0h", "FP0") + Equ("port", "0011h", "RP"),
        Ram(2, "total", "0012h", "FP0") + Ram(1, "_low", "0017h", "FP0") + Ram(1, "_ring", "0018h", "FP0"),
        Ram(1, "total", "0014h", "FP0") + Ram(1, "count", "0015h", "FP0") + Ram(1, "low", "0016h", "FP0"));
    std::array<uint8_t, 0x80> image{};
    for (size_t i = 0; i < image.size(); ++i)
        image[i] = uint8_t(i);
    std::array<TNodeTree, 5> trees;
    std::array<TEQUWatchVirtualTreeView, 5> views;
    for (int i = 0; i < 5; ++i) {
        views[i].SetVirtualStringTree(&trees[i]);
        views[i].SetFPlaneBank01Range(0, 0x80, 0x20, 0x80);
        views[i].SetFPlaneBank23Range(0x20, 0x80, 0x20, 0x80);
        views[i].SetRamData(image);
        if (i < 4)
            views[i].LoadSymbolsWithBanks(symbols, i);
        else
            views[i].LoadSymbols(symbols, 2);
    }
    views[0].ShowSelectedSymbols({"total", "count"});
    TNodeTree tree;
    const TVariable variables(tree);
    const std::pair<const char *, const char *> cases[] = {
        {"count", "[ 0x15 ]"},        {"total", "[ 0x1312 ][ 0x14 ]"},
        {"high", "[ FPlane: 0x20 ]"}, {"low", "[ FPlane: 0x10 ][ FPlane: 0x16 ]"},
        {"port", "[ RPlane: 0x11 ]"}, {"nobody", "none"},
        {"ring", "[ FPlane: 0x18 ]"},
    };
    for (const auto &[name, value] : cases)
        for (TWatchKind kind : {TWatchKind::Undecided, TWatchKind::Symbol, TWatchKind::CExpression})
            EXPECT_EQ(WatchValue(name, kind, 0, variables, views).value_or("none"), value) << name;
}

TEST(EQUWatchEdit, AcceptsOnlyValuesOfTheSymbolsSize) {
    STRUCT_EQU_WATCH_DATA symbol;
    symbol.ByteSize = 2;
    symbol.HexValue = "00FF";
    const struct {
        int Column;
        const char *Text, *Bytes; // "" if the text is invalid or does not change the value
    } cases[] = {
        {4, "1234", "3412"},
        {4, "123", ""},
        {4, "00ff", ""},
        {4, "12g4", ""},
        {3, "0001001000110100", "3412"},
        {3, "00010010", ""},
        {5, "4660", "3412"},
        {5, "65536", ""},
        {5, "-1", ""},
        {5, "99999999999999999999", ""},
        {5, "255", ""},
    };
    for (const auto &[column, text, bytes] : cases)
        EXPECT_EQ(TEQUWatchVirtualTreeView::EditedBytes(symbol, column, text).value_or("").toHex(), bytes)
            << text;
}
