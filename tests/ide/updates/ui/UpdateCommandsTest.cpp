#include "ide/updates/ui/UpdateCommands.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/YesNoWindow.h"
#include "platform/IniFile.h"
#include "platform/WebRequest.h"
#include "platform/controls/QuietWait.h"
#include "tests/WebServer.h"
#include "tests/ide/IdeTest.h"

#include <QCheckBox>
#include <QTest>

namespace {

using TPage = TWebServer::TPage;

const char NewerIde[] = "<a href=\"x\">Zentra_IDEVersionV203Build06.exe</a>";

class UpdateCommands : public IdeTest {
protected:
    UpdateCommands() {
        g_iWebTimeLimit = 10'000; // enough for a busy machine
        g_iWebTextLimit = 10'000;
        UseSites(Server.Address("page"));
    }

    void UseSites(const QString &productPage) const {
        ASSERT_TRUE(WriteFile(Home.filePath("WebSites.ini"),
                              QString("[Maker]\nSite=https://maker.example/\nProductPage=%1\n"
                                      "[Updates]\nService=%2\n")
                                  .arg(productPage, Server.Address("service"))
                                  .toUtf8()));
    }
    QString Stored(const char *key, const char *section = "Zentra_IDE") const {
        return TIniFile(Home.filePath("default.ini")).ReadString(section, key);
    }
    void CheckForNewVersion() const {
        Window->MainMenu_HelpUpdateNewVersionCheck->trigger();
        EXPECT_TRUE(QTest::qWaitFor([&] { return Stored("WebFunc") != "InternetOpenUrl"; }));
    }
    QString LastLine() const {
        return Window->ListBox_Output->item(Window->ListBox_Output->count() - 1)->text();
    }

    TWebServer Server;
};

TEST_F(UpdateCommands, ShowsTheNewerVersion) {
    Server.Pages["page"] = {NewerIde, 200, TPage::Chunked};
    Dialogs.Answer("new software version.(v203.06)", mrOk);
    CheckForNewVersion();
    EXPECT_TRUE(Dialogs.Finished());
    EXPECT_EQ(Stored("webVersion"), "203.06");
    EXPECT_EQ(Stored("uploadDate"), QDate::currentDate().toString("yyyyMMdd"));
}

// If a check finds no newer version, the output list shows the reason. The settings file contains the last
// step and the date of the check, even if the check has failed.
TEST_F(UpdateCommands, ReportsWhyNoNewerVersionWasFound) {
    const struct {
        TPage Page;
        QString Host, LastStep, Line;
    } cases[] = {
        {{"<a>Zentra_IDEVersionV0.9Build9.exe</a>"}, "localhost", "Catch OK", "no newer version than 1.0"},
        {{"Welcome"}, "localhost", "Catch OK", "does not contain a version number"},
        // The server's certificate is only valid for "localhost".
        {{NewerIde}, "127.0.0.1", "InternetOpenUrl fail", "host name did not match"},
        {{NewerIde, 404}, "localhost", "InternetOpenUrl fail", "server replied"},
        {{{}, 200, TPage::NeverComes}, "localhost", "InternetOpenUrl fail", "does not answer"},
        {{QByteArray(20'000, ' ')}, "localhost", "InternetReadFile fail", "too long"},
        {{NewerIde, 200, TPage::WithoutLength}, "localhost", "HttpQueryInfo fail", "complete"},
        {{QByteArray(NewerIde).repeated(9), 200, TPage::BreaksOff},
         "localhost",
         "InternetReadFile fail",
         "closed"}};
    for (const auto &[page, host, lastStep, line] : cases) {
        g_iWebTimeLimit = page.Way == TPage::NeverComes ? 400 : 10'000;
        Server.Pages["page"] = page;
        UseSites(Server.Address("page", host));
        CheckForNewVersion();
        EXPECT_EQ(Stored("WebFunc"), lastStep);
        EXPECT_TRUE(LastLine().contains(line)) << LastLine().toStdString();
        EXPECT_EQ(Stored("uploadDate"), QDate::currentDate().toString("yyyyMMdd"));
    }
    UseSites(Server.Address("page").replace("https", "http"));
    CheckForNewVersion();
    EXPECT_TRUE(LastLine().contains("must begin with \"https://\"")) << LastLine().toStdString();
    EXPECT_EQ(Dialogs.Said, QStringList());

    Server.Pages["page"] = {{}, 200, TPage::NeverComes};
    Window->MainMenu_HelpUpdateNewVersionCheck->trigger(); // the program ends while the check is running
}

TEST_F(UpdateCommands, AnswerDuringABuildIsHandledAfterwards) {
    UseSites("no address"); // the check fails immediately
    Window->MainMenu_HelpUpdateNewVersionCheck->trigger();
    PaintWindows(); // a build calls this function while a tool is running
    EXPECT_EQ(Stored("WebFunc"), "InternetOpenUrl");
    EXPECT_TRUE(QTest::qWaitFor([&] { return Stored("WebFunc") == "InternetOpenUrl fail"; }));
}

TEST_F(UpdateCommands, AsksAboutNewerDataOnlyIfDue) {
    ASSERT_TRUE(WriteFile(Home.filePath("VersionList.ini"),
                          "<List><Item><a>chips</a><a>Chips</a><a>1.0</a><a>1</a></Item></List>"));
    Dialogs.Answer("can not find file Netfresh.dll", mrOk);
    Window->Updates->Timer_WebCheckTimer();
    ASSERT_TRUE(QFile::link(PROGRAM_FOLDER "/libNetfresh.so", Home.filePath("libNetfresh.so")));

    Server.Pages["page"] = {NewerIde};
    Server.Pages["service"] = {"<E><Body><IsNewVersion>true</IsNewVersion></Body></E>"};
    Window->Updates->Timer_WebCheckTimer(); // stores today's date, but does not ask yet
    EXPECT_TRUE(Server.Received.contains("&lt;progid&gt;Chips&lt;/progid&gt;"));
    EXPECT_EQ(Dialogs.Said.size(), 1);

    auto monthAgo = [&] {
        TIniFile settings(Home.filePath("default.ini"));
        settings.WriteString("UpdateQuery", "UpdateDate",
                             QDate::currentDate().addDays(-45).toString(Qt::ISODate));
        EXPECT_TRUE(settings.Save());
    };
    monthAgo();
    Dialogs.Answer("Web site has newer version data", mrYes);
    Dialogs.Answer("v203.06", mrOk);
    Window->Updates->Timer_WebCheckTimer();
    EXPECT_TRUE(QTest::qWaitFor([&] { return Stored("webVersion") == "203.06"; }));
    EXPECT_TRUE(Form_YesNoWindow->ck_Skip->isHidden());

    Form_YesNoWindow->ck_Skip->setChecked(true);
    Dialogs.Answer("Web site has newer version data", mrNo);
    Window->Updates->Timer_WebCheckTimer();
    EXPECT_EQ(Stored("NoShow", "UpdateQuery"), "TRUE");
    Window->Updates->Timer_WebCheckTimer();
    EXPECT_TRUE(Dialogs.Finished());

    Dialogs.Answer("catch in TForm_MainWindow::LoadUpdateVerListIniFile", mrOk);
    Dialogs.Answer("Fail To Load Chip List File!", mrOk);
    ASSERT_TRUE(WriteFile(Home.filePath("VersionList.ini"), "no list"));
    Window->Updates->Timer_WebCheckTimer();
    EXPECT_TRUE(Dialogs.Finished());
}

} // namespace
