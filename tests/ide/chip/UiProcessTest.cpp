#include "ide/chip/UiProcess.h"
#include "ide/chip/EncipheredXml.h"
#include "platform/Files.h"
#include "tests/Printers.h"
#include "tests/ScriptedDialogs.h"

#include <QTemporaryDir>

// These tests need their own program folder, because LoadUi() replaces the chip list.
struct UiProcess : testing::Test {
    QTemporaryDir Folder;
    TScriptedDialogs Dialogs;
    TUiProcess Ui;
    QByteArray OwnList = Installed("chiplist.ini");

    UiProcess() {
        qputenv("ZENTRA_HOME", Folder.path().toUtf8());
        for (const char *name : {"ChipFiles.ini", "ui.xml", "ui_Tavrin.xml", "ChipMapping.xml",
                                 "chiplist.ini", "chiplist_Tavrin.ini"})
            EXPECT_TRUE(WriteFile(Folder.filePath(name), Installed(name)));
    }
    static QByteArray Installed(const QString &name) { return *ReadFile(PROGRAM_FOLDER "/" + name); }
    QByteArray ChipList() const { return *ReadFile(Folder.filePath("chiplist.ini")); }
    bool LoadPlainUi(const QByteArray &xml) {
        QByteArray password = ChipFilePassword(Folder.filePath("ChipFiles.ini"));
        return WriteFile(Folder.filePath("x.xml"), EncipherXml(xml, password)) &&
               Ui.LoadUi(Folder.filePath("x.xml"));
    }
};

TEST_F(UiProcess, ReadsTheMakersOwnDefinition) {
    EXPECT_TRUE(Ui.LoadUi(Folder.filePath("ui.xml")));
    EXPECT_TRUE(Ui.IsOwnBrand && Ui.SupportEnglish && Ui.SupportZhCn && Ui.SupportZhTw && Ui.SupportCProject);
    EXPECT_EQ(Ui.ApTitle, "Zentra_IDE");
    EXPECT_EQ(ChipList(), OwnList);
    EXPECT_EQ(Ui.GetMappedChip("Corvo01"), "");
    EXPECT_EQ(Ui.EffectiveChipName("Corvo01"), "Corvo01");
}

TEST_F(UiProcess, ReadsAnotherBrandsDefinition) {
    EXPECT_TRUE(Ui.LoadUi(Folder.filePath("ui_Tavrin.xml")));
    EXPECT_TRUE(Ui.LoadChipMap(Folder.filePath("ChipMapping.xml")));
    EXPECT_EQ(Ui.ID, "Tavrin");
    EXPECT_FALSE(Ui.IsOwnBrand);
    EXPECT_TRUE(Ui.SupportEnglish && Ui.SupportCProject);
    EXPECT_FALSE(Ui.SupportZhCn || Ui.SupportZhTw);
    EXPECT_EQ(Ui.SeriesNames, QStringList({"TV Display", "TV Flash"}));
    EXPECT_EQ(Ui.SeriesMap["TV Flash"], "Brant Series");
    EXPECT_EQ(ChipList(), Installed("chiplist_Tavrin.ini"));
    EXPECT_EQ(Ui.EffectiveChipName("TV8L20"), "Corvo01");
    EXPECT_EQ(Ui.EffectiveChipName("tv8l20"), "tv8l20");
}

TEST_F(UiProcess, ReadsTheBrandsChipListIfItCannotBeInstalled) {
    QFile::remove(Folder.filePath("chiplist.ini"));
    ASSERT_TRUE(QDir(Folder.path()).mkpath("chiplist.ini/x")); // a folder cannot be replaced with a file
    EXPECT_TRUE(Ui.LoadUi(Folder.filePath("ui_Tavrin.xml")));
    EXPECT_EQ(ReadFile(TUiProcess::ChipListPath()), Installed("chiplist_Tavrin.ini"));
    EXPECT_TRUE(Ui.LoadUi(Folder.filePath("ui.xml")));
}

TEST_F(UiProcess, OffersOnlyWhatTheDefinitionLists) {
    EXPECT_TRUE(
        LoadPlainUi("<UI><ID name='velmor'/><SeriesMapping><S SrcSeries=' b ' DesSeries=' 1 '/>"
                    "<S SrcSeries='A' DesSeries='2'/></SeriesMapping><ChipListName name='none'/></UI>"));
    EXPECT_FALSE(Ui.IsOwnBrand || Ui.SupportEnglish || Ui.SupportZhCn || Ui.SupportZhTw ||
                 Ui.SupportCProject);
    EXPECT_EQ(Ui.SeriesNames, QStringList({" b ", "A"}));
    EXPECT_EQ(Ui.SeriesMap["b"], "1");
    EXPECT_EQ(ChipList(), OwnList) << "the old chip list stays if the new one is missing";
    EXPECT_TRUE(LoadPlainUi("<UI><ChipListName name=''/></UI>"));
    EXPECT_EQ(ReadFile(TUiProcess::ChipListPath()), OwnList);
}

TEST_F(UiProcess, KeepsItsDefaultsWithoutAReadableFile) {
    EXPECT_FALSE(Ui.LoadUi(Folder.filePath("none.xml")) || Ui.LoadChipMap(Folder.filePath("none.xml")));
    EXPECT_TRUE(Ui.IsOwnBrand && Ui.SupportEnglish && Ui.SupportCProject);
    EXPECT_EQ(Dialogs.Said.size(), 0);

    QString plain = Folder.filePath("chiplist.ini");
    EXPECT_FALSE(Ui.LoadUi(plain) || Ui.LoadChipMap(plain));
    EXPECT_EQ(Dialogs.Said, QStringList({"catch in TUiProcess::LoadUi", "catch in TUiProcess::LoadChipMap"}));
    EXPECT_EQ(Ui.ID, "Velmor");
}
