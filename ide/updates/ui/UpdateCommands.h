#pragma once

#include <QString>

#include <memory>

class TForm_MainWindow;
class TNewVersionCheck;

// Newer versions of the IDE, and of the data that came with it.
class TUpdateCommands {
public:
    explicit TUpdateCommands(TForm_MainWindow &window);
    ~TUpdateCommands();
    void BindCommands();

    void MainMenu_HelpUpdateNewVersionCheckClick();
    void Timer_WebCheckTimer(); // nothing switches this timer on
    void CheckWebDataUpdate();

private:
    void ShowNewVersion(const QString &version);
    bool AskForUpdate();

    TForm_MainWindow &m_Window;
    const QString m_SettingsFile;
    std::unique_ptr<TNewVersionCheck> m_NewVersionCheck;
};
