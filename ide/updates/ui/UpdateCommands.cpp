#include "ide/updates/ui/UpdateCommands.h"

#include "ide/shell/ui/MainWindow.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/Messages.h"
#include "ide/texts/ui/YesNoWindow.h"
#include "ide/updates/UpdateQuery.h"
#include "ide/updates/VersionList.h"
#include "ide/updates/ui/NewVersionCheck.h"
#include "netfresh/Netfresh.h"
#include "platform/FileVersion.h"
#include "platform/IniFile.h"
#include "platform/Paths.h"

#include <QCoreApplication>
#include <QLibrary>

TUpdateCommands::TUpdateCommands(TForm_MainWindow &window)
    : m_Window(window), m_SettingsFile(SettingsPath("default.ini")),
      m_NewVersionCheck(std::make_unique<TNewVersionCheck>(
          m_SettingsFile, [this](const QString &version) { ShowNewVersion(version); },
          [this](const QString &line) { m_Window.ShowOutputLine(line); })) {}
TUpdateCommands::~TUpdateCommands() = default;

void TUpdateCommands::BindCommands() {
    using T = TUpdateCommands;
    m_Window.Bind(m_Window.MainMenu_HelpUpdateNewVersionCheck, this,
                  &T::MainMenu_HelpUpdateNewVersionCheckClick);
    m_Window.Bind(m_Window.Timer_WebCheck, &QTimer::timeout, this, &T::Timer_WebCheckTimer);
}

// ---- newer versions of the IDE

static QString OwnVersion() {
    return VersionText(FileVersionOf(QCoreApplication::applicationFilePath()).value_or(TFileVersion()));
}

void TUpdateCommands::MainMenu_HelpUpdateNewVersionCheckClick() { m_NewVersionCheck->Start(OwnVersion(), 0); }

void TUpdateCommands::ShowNewVersion(const QString &version) {
    WhileAsking([&] {
        return TDialogs::Current().ShowMessageBox(
            {.Caption = "New Version Update Notice! ",
             .Text = QString(" The current official website has a new software version.(v%1)").arg(version),
             .KeyHint = GetLangMessage(g_iLanguage, txPauseBeforeKeys)});
    });
}

// ---- newer data

void TUpdateCommands::Timer_WebCheckTimer() {
    m_Window.Timer_WebCheck->SetEnabled(false);
    CheckWebDataUpdate();
}

void TUpdateCommands::CheckWebDataUpdate() {
    const auto items = ReadVersionList(ProgramFolder() + "VersionList.ini");
    if (!items) {
        ShowMessageBox({}, "catch in TForm_MainWindow::LoadUpdateVerListIniFile");
        return ShowMessageWindow(txCannotLoadChipList);
    }
    if (items->isEmpty()) return;
    QLibrary library(ProgramFolder() + "Netfresh"); // loaded only now, so that the IDE also starts without it
    const auto check =
        reinterpret_cast<decltype(&CallWebCheckNewVersion)>(library.resolve("CallWebCheckNewVersion"));
    if (!check) return ShowMessageWindow(QString("can not find file Netfresh.dll"));

    const QString site = TIniFile(ProgramFolder() + "WebSites.ini").ReadString("Maker", "Site");
    const bool isNewer = check(UpdateRequest(items->first(), site), &m_Window, nullptr, nullptr, nullptr,
                               nullptr, nullptr, nullptr) == nfNewer;
    const TUpdateQueryState query = ReadUpdateQueryState(m_SettingsFile, QDate::currentDate());
    if (isNewer && query.IsDue && !query.IsSuppressed && AskForUpdate())
        MainMenu_HelpUpdateNewVersionCheckClick();
}

bool TUpdateCommands::AskForUpdate() {
    Form_YesNoWindow->ShowSkipCheckBox(true);
    const int answer = AskWithDefaultNo("Web site has newer version data, do you want to update it?",
                                        "Notice! Update IDE data");
    if (!WriteUpdateQueryNoShow(m_SettingsFile, Form_YesNoWindow->IsSkipChecked()))
        m_Window.ReportWriteError(m_SettingsFile);
    Form_YesNoWindow->ShowSkipCheckBox(false);
    return answer == mrYes;
}
