#include "ide/texts/Multilanguage.h"
#include "tests/Printers.h"

#include <QRegularExpression>
#include <QStringDecoder>
#include <QStringEncoder>

static QString MakeLibrary(quint32 language, int index) {
    return GetLangMakeLibraryDialog(language, index, "C");
}

static const TLanguageCategory Menus[] = {GetLangFileMenu,    GetLangEditMenu,   GetLangViewMenu,
                                          GetLangProjectMenu, GetLangBuildMenu,  GetLangDebugMenu,
                                          GetLangToolsMenu,   GetLangWindowMenu, GetLangHelpMenu};
static const TLanguageCategory Others[] = {GetLangPanelCaption,
                                           GetLangPopupMenu,
                                           GetLangMessage,
                                           GetLangImportantMessage,
                                           GetLangNewProjectDialog,
                                           GetLangNewLibraryDialog,
                                           GetLangChipChoice,
                                           GetLangInterruptDialog,
                                           GetLangFindDialog,
                                           GetLangFindReplaceDialog,
                                           GetLangGotoDialog,
                                           GetLangRemoveFromProjectDialog,
                                           GetLangOptionsDialog,
                                           GetLangAboutDialog,
                                           GetLangProjectSettingsDialog,
                                           GetLangProjectSettingsPages,
                                           MakeLibrary,
                                           GetLangSelectDataDialog,
                                           GetLangSmallDialogs,
                                           GetLangPackageRequestForm};
static const TLanguageCategory Hints[] = {GetLangFileToolbarHint, GetLangEditToolbarHint,
                                          GetLangProjectToolbarHint, GetLangBuildToolbarHint,
                                          GetLangDebugToolbarHint};

// Returns true if the code page contains all characters of the text. Since the code pages for Simplified and
// Traditional Chinese contain different characters, this check finds texts in the wrong language.
static bool FitsCodePage(const QString &text, const char *codePage) {
    return QString(QStringDecoder(codePage)(QByteArray(QStringEncoder(codePage)(text)))) == text;
}

static bool HasEntry(TLanguageCategory category, int i) {
    return !(category(0, i) + category(1, i) + category(2, i)).isEmpty();
}

template <int Count> static void ExpectComplete(const TLanguageCategory (&categories)[Count]) {
    for (const TLanguageCategory category : categories) {
        EXPECT_TRUE(HasEntry(category, 0));
        for (int i = 0; HasEntry(category, i); ++i) {
            SCOPED_TRACE(category(0, i).toStdString());
            EXPECT_FALSE(category(0, i).isEmpty());
            EXPECT_FALSE(category(1, i).isEmpty());
            EXPECT_FALSE(category(2, i).isEmpty());
            for (const char *placeholder : {"%1", "%2"})
                for (const quint32 chinese : {1, 2})
                    EXPECT_EQ(category(chinese, i).contains(placeholder),
                              category(0, i).contains(placeholder));
            EXPECT_TRUE(FitsCodePage(category(1, i), "GB2312"));
            EXPECT_TRUE(FitsCodePage(category(2, i), "Big5"));
            EXPECT_EQ(category(3, i), "");
            EXPECT_EQ(category(~0u, i), "");
        }
        EXPECT_EQ(category(0, -1), "");
    }
}

TEST(Multilanguage, EveryEntryExistsInEveryLanguage) {
    ExpectComplete(Menus);
    ExpectComplete(Others);
    ExpectComplete(Hints);
}

TEST(Multilanguage, ChineseMenusHaveTheEnglishAccelerators) {
    static const QRegularExpression inWords("&(.)"), afterWords(R"([^(]\(&(.)\)$)");
    for (const TLanguageCategory menu : Menus) {
        for (int i = 0; HasEntry(menu, i); ++i) {
            const QString letter = inWords.match(menu(0, i)).captured(1).toUpper();
            for (const quint32 chinese : {1, 2})
                EXPECT_EQ(afterWords.match(menu(chinese, i)).captured(1), letter)
                    << menu(chinese, i).toStdString();
        }
    }
}

TEST(Multilanguage, HintsHaveNoAccelerators) {
    for (const TLanguageCategory hints : Hints)
        for (int i = 0; HasEntry(hints, i); ++i)
            for (const quint32 language : {0, 1, 2})
                EXPECT_FALSE(hints(language, i).contains('&'));
    EXPECT_EQ(GetLangFileToolbarHint(0, 2), "New File");
    EXPECT_EQ(GetLangDebugToolbarHint(0, 12), "Insert / Remove Break Point");
    EXPECT_EQ(GetLangEditToolbarHint(1, 11), "查找上一个");
}

TEST(Multilanguage, IndexesReturnTheExpectedTexts) {
    EXPECT_EQ(GetLangMessage(0, txNotice), "Notice");
    EXPECT_EQ(GetLangMessage(0, txReplace) + "abc' ?", "Are You Sure You Want To Replace 'abc' ?");
    EXPECT_EQ(GetLangMessage(0, txFileNotFound), "File Not Found!");
    EXPECT_EQ(GetLangMessage(0, txMustRebuild), "The Source Code Must Be Rebuild!");
    EXPECT_EQ(GetLangFileMenu(2, 0), "檔案(&F)");
    EXPECT_EQ(GetLangPopupMenu(1, 0), "关闭(&C)");
    EXPECT_EQ(GetLangFindDialog(0, 3), " Options ");
    EXPECT_TRUE(GetLangImportantMessage(0, 0).startsWith("Important Notice : \n\nBecause"));
}

TEST(Multilanguage, LibraryDialogTitleDependsOnCompiler) {
    EXPECT_EQ(GetLangMakeLibraryDialog(0, 0, "PICC"), "Link *.obj to *.lib or *.p1 to lpp");
    for (const char *other : {"picc", "C", ""})
        EXPECT_EQ(GetLangMakeLibraryDialog(0, 0, other), "Link *.o to *.lib");
    EXPECT_EQ(GetLangMakeLibraryDialog(0, 4, "PICC"), "Add");
    EXPECT_EQ(GetLangMakeLibraryDialog(3, 0, "PICC"), "");
}
