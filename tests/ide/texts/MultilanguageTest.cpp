#include "ide/texts/Multilanguage.h"
#include "tests/Printers.h"

#include <QRegularExpression>
#include <QStringDecoder>
#include <QStringEncoder>

static QString MakeLibrary(quint32 language, int index) {
    return GetLangMakeLibraryDialog(language, index, "C");
}

struct TCategory {
    TLanguageCategory Text;
    int Count;
};
static const TCategory Menus[] = {{GetLangFileMenu, 21},   {GetLangEditMenu, 16},  {GetLangViewMenu, 20},
                                  {GetLangProjectMenu, 6}, {GetLangBuildMenu, 10}, {GetLangDebugMenu, 17},
                                  {GetLangToolsMenu, 16},  {GetLangWindowMenu, 1}, {GetLangHelpMenu, 6}};
static const TCategory Others[] = {{GetLangPanelCaption, 17},
                                   {GetLangPopupMenu, 19},
                                   {GetLangMessage, 48},
                                   {GetLangImportantMessage, 5},
                                   {GetLangNewProjectDialog, 15},
                                   {GetLangNewLibraryDialog, 15},
                                   {GetLangChipChoice, 4},
                                   {GetLangInterruptDialog, 14},
                                   {GetLangFindDialog, 21},
                                   {GetLangFindReplaceDialog, 20},
                                   {GetLangGotoDialog, 4},
                                   {GetLangRemoveFromProjectDialog, 4},
                                   {GetLangOptionsDialog, 38},
                                   {GetLangAboutDialog, 1},
                                   {GetLangProjectSettingsDialog, 21},
                                   {GetLangProjectSettingsPages, 11},
                                   {MakeLibrary, 6},
                                   {GetLangSelectDataDialog, 12},
                                   {GetLangSmallDialogs, 12},
                                   {GetLangPackageRequestForm, 33}};
static const TCategory Hints[] = {{GetLangFileToolbarHint, 21},
                                  {GetLangEditToolbarHint, 16},
                                  {GetLangProjectToolbarHint, 6},
                                  {GetLangBuildToolbarHint, 10},
                                  {GetLangDebugToolbarHint, 17}};

// Text that the code page of its language can hold is not in the other Chinese script by mistake.
static bool FitsCodePage(const QString &text, const char *codePage) {
    return QString(QStringDecoder(codePage)(QByteArray(QStringEncoder(codePage)(text)))) == text;
}

template <int Count> static void ExpectComplete(const TCategory (&categories)[Count]) {
    for (const TCategory &category : categories) {
        for (int i = 0; i < category.Count; ++i) {
            SCOPED_TRACE(category.Text(0, i).toStdString());
            EXPECT_FALSE(category.Text(0, i).isEmpty());
            EXPECT_FALSE(category.Text(1, i).isEmpty());
            EXPECT_FALSE(category.Text(2, i).isEmpty());
            EXPECT_TRUE(FitsCodePage(category.Text(1, i), "GB2312"));
            EXPECT_TRUE(FitsCodePage(category.Text(2, i), "Big5"));
            EXPECT_EQ(category.Text(3, i), "");
            EXPECT_EQ(category.Text(~0u, i), "");
        }
        EXPECT_EQ(category.Text(0, category.Count), "");
        EXPECT_EQ(category.Text(0, -1), "");
    }
}

TEST(Multilanguage, EveryEntryExistsInEveryLanguage) {
    ExpectComplete(Menus);
    ExpectComplete(Others);
    ExpectComplete(Hints);
}

TEST(Multilanguage, ChineseMenusHaveTheEnglishAccelerators) {
    static const QRegularExpression inWords("&(.)"), behindWords(R"([^(]\(&(.)\)$)");
    for (const TCategory &menu : Menus) {
        for (int i = 0; i < menu.Count; ++i) {
            const QString letter = inWords.match(menu.Text(0, i)).captured(1).toUpper();
            for (const quint32 chinese : {1, 2})
                EXPECT_EQ(behindWords.match(menu.Text(chinese, i)).captured(1), letter)
                    << menu.Text(chinese, i).toStdString();
        }
    }
}

TEST(Multilanguage, HintsArePlainNames) {
    for (const TCategory &hints : Hints)
        for (int i = 0; i < hints.Count; ++i)
            for (const quint32 language : {0, 1, 2})
                EXPECT_FALSE(hints.Text(language, i).contains('&'));
    EXPECT_EQ(GetLangFileToolbarHint(0, 2), "New File");
    EXPECT_EQ(GetLangDebugToolbarHint(0, 12), "Insert / Remove Break Point");
    EXPECT_EQ(GetLangEditToolbarHint(1, 11), "查找上一个");
}

TEST(Multilanguage, EntriesKeepTheirPlaces) {
    EXPECT_EQ(GetLangMessage(0, txNotice), "Notice");
    EXPECT_EQ(GetLangMessage(0, txReplace) + "abc' ?", "Are You Sure You Want To Replace 'abc' ?");
    EXPECT_EQ(GetLangMessage(0, txFileNotFound), "File Not Found!");
    EXPECT_EQ(GetLangMessage(0, txMustRebuild), "The Source Code Must Be Rebuild!");
    EXPECT_EQ(GetLangFileMenu(2, 0), "檔案(&F)");
    EXPECT_EQ(GetLangPopupMenu(1, 0), "关闭(&C)");
    EXPECT_EQ(GetLangFindDialog(0, 3), " Options ");
    EXPECT_TRUE(GetLangImportantMessage(0, 0).startsWith("Important Notice : \n\nBecause"));
}

TEST(Multilanguage, LibraryDialogNamesTheCompilersFiles) {
    EXPECT_EQ(GetLangMakeLibraryDialog(0, 0, "PICC"), "Link *.obj to *.lib or *.p1 to lpp");
    for (const char *other : {"picc", "C", ""})
        EXPECT_EQ(GetLangMakeLibraryDialog(0, 0, other), "Link *.o to *.lib");
    EXPECT_EQ(GetLangMakeLibraryDialog(0, 4, "PICC"), "Add");
    EXPECT_EQ(GetLangMakeLibraryDialog(3, 0, "PICC"), "");
}
