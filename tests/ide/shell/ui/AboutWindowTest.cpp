#include "ide/shell/ui/AboutWindow.h"
#include "ide/chip/UiProcess.h"
#include "platform/Files.h"
#include "tests/Printers.h"
#include "tests/ProgramFile.h"

#include <QDir>
#include <QLabel>
#include <QTemporaryDir>

TEST(AboutWindow, ShowsTheToolVersionsAndTheBrand) {
    QTemporaryDir home;
    qputenv("ZENTRA_HOME", home.path().toUtf8());
    ASSERT_TRUE(QDir(home.path()).mkpath("Library/CHIPLIB"));
    ASSERT_TRUE(WriteFile(home.filePath("Library/CHIPLIB/Fenncc.exe"), ProgramFile()));
    ASSERT_TRUE(WriteFile(home.filePath("Library/CHIPLIB/Fennlink.exe"), ProgramFile()));
    ASSERT_TRUE(WriteFile(home.filePath("Library/CHIPLIB/Fennasm"), "no version"));
    ASSERT_TRUE(WriteFile(home.filePath("WebSites.ini"), "[Maker]\nSite=https://maker.example/?a&b\n"));

    TForm_AboutWindow window;
    EXPECT_TRUE(window.Label_FennasmProductNameAndVersion->isHidden());
    EXPECT_EQ(window.Label_FennccProductNameAndVersion->text(), "fenncc.exe Version : 2.3.05");
    EXPECT_EQ(window.Label_FennlinkProductNameAndVersion->text(), "fennlink.exe Version : 2.3.5");

    TUiProcess ui;
    window.SetBrand(ui);
    EXPECT_TRUE(window.Label_IDEProductNameAndVersion->text().startsWith("Zentra_IDE Version : "));
    EXPECT_EQ(window.Label_Velmor->text(), "Velmor technology inc.");
    EXPECT_TRUE(window.Label_VelmorSite->text().contains("\"https://maker.example/?a&amp;b\""));
    EXPECT_FALSE(window.Label_VelmorSite->isHidden());

    ui.ID = "Tavrin";
    ui.IsOwnBrand = false;
    window.SetBrand(ui);
    EXPECT_EQ(window.Label_Velmor->text(), "Tavrin technology inc.");
    EXPECT_TRUE(window.Label_VelmorSite->isHidden());
    qunsetenv("ZENTRA_HOME");
}
