#include "ide/project/ChipList.h"
#include "platform/Files.h"
#include "tests/Printers.h"
#include "tests/ScriptedDialogs.h"

#include <QTemporaryDir>

namespace {

class ChipList : public testing::Test {
protected:
    void SetUp() override { qputenv("ZENTRA_HOME", m_Folder.path().toUtf8()); }
    void TearDown() override { qunsetenv("ZENTRA_HOME"); }
    void Write(const QByteArray &entries) {
        ASSERT_TRUE(
            WriteFile(m_Folder.filePath("Chiplist.ini"), "<?xml version=\"1.0\"?>\n<list>" + entries));
    }

    QTemporaryDir m_Folder;
    TScriptedDialogs m_Dialogs;
    TChipList m_List;
};

TEST_F(ChipList, ReadsElementsByPosition) {
    EXPECT_FALSE(m_List.IsChipInList("Corvo01"));
    EXPECT_EQ(m_List.FindChipNameInText("Corvo01"), "");
    EXPECT_TRUE(m_Dialogs.Said.isEmpty());

    Write("<!-- all --><c><n>Corvo01</n><d>EV1|| small ; with LCD;;</d><r>a</r><x>?</x></c>\n"
          "<c><n>Corvo011</n><d>EV2; plain </d><r>b</r></c><!-- more --><c><n>Brant02</n></c></list>");
    EXPECT_TRUE(m_List.IsChipInList("Corvo011"));
    EXPECT_FALSE(m_List.IsChipInList("corvo01"));
    EXPECT_EQ(m_List.m_ChipList.size(), 3u);
    EXPECT_EQ(m_List.DescriptionOf("Corvo01"), QStringList({"EVBoard :EV1", "small", "with LCD"}));
    EXPECT_EQ(m_List.DescriptionOf("Corvo011"), QStringList({"EVBoard : EV2", "plain"}));
    EXPECT_EQ(m_List.DescriptionOf("Brant02"), QStringList());
    EXPECT_EQ(m_List.FindChipNameInText("IC=Corvo0112,Brant02"), "Corvo011");
    EXPECT_EQ(m_Dialogs.Said, QStringList({"a\nb\n", "a\nb\n"}));
}

TEST_F(ChipList, DamagedFileShowsMessages) {
    for (const char *entries : {"<c><n>Corvo01</n>", "</list>"}) {
        Write(entries);
        m_Dialogs.Said.clear();
        EXPECT_FALSE(m_List.LoadChipListFile());
        EXPECT_EQ(m_Dialogs.Said, QStringList({"catch in TForm_NewProjectWindow::LoadChipListFile",
                                               "Fail To Load Chip List File!"}));
    }
}

TEST_F(ChipList, SearchFindsChipsOfACategory) {
    for (const char *name : {"Jolo01", "corvo7PA", "Corvo7PA1", "Brant15"})
        m_List.m_ChipList.push_back({name, {}, {}});
    TUiProcess ui;
    EXPECT_EQ(m_List.Search("Corvo Series ", "pa1 ", ui), QStringList("Corvo7PA1"));
    EXPECT_EQ(m_List.Search("All ", "corvo", ui), QStringList({"corvo7PA", "Corvo7PA1"}));
    EXPECT_EQ(m_List.Search("Jolo Series", "", ui), QStringList("Jolo01"));
    EXPECT_EQ(m_List.Search("Dorsa Series", "", ui), QStringList());
    EXPECT_EQ(m_List.Search("All ", "", ui).size(), 4);

    ui.IsOwnBrand = false;
    ui.SeriesMap["Lumo 8"] = "Brant Series";
    EXPECT_EQ(m_List.Search("Lumo 8 ", "", ui), QStringList("Brant15"));
    EXPECT_EQ(m_List.Search("ALL", "15", ui), QStringList("Brant15"));
    m_List.m_ChipList.push_back({"LM8", {}, {}});
    ui.ChipMap["LM8"] = "Brant02";
    EXPECT_EQ(m_List.Search("Lumo 8", "m8", ui), QStringList("LM8"));

    for (const char *name : {"LMA1", "LMB1"}) {
        m_List.m_ChipList.push_back({name, {}, {}});
        ui.ChipMap[name] = "Jolo01";
    }
    m_List.m_ChipList.push_back({"LMA1B", {}, {}}); // another family with the same first letters
    ui.ChipMap["LMA1B"] = "Brant02";
    for (const char *category : {"LMA1 Series", "LMB1 Series", "Lumo 9"})
        ui.SeriesMap[category] = "Jolo Series";
    EXPECT_EQ(m_List.Search("LMA1 Series", "", ui), QStringList("LMA1"));
    EXPECT_EQ(m_List.Search("LMB1 Series", "", ui), QStringList("LMB1"));
    EXPECT_EQ(m_List.Search("Lumo 9", "", ui), QStringList({"Jolo01", "LMA1", "LMB1"}));
}

} // namespace
