#pragma once

#include <QString>

#include <memory>

class TForm_MainWindow;
class TNewVersionCheck;

// Searches for newer versions of the IDE and its data.
class TUpdateCommands {
public:
    explicit TUpdateCommands(TForm_MainWindow &window);
    ~TUpdateCommands();
    void BindCommands();

    void MainMenu_HelpUpdateNewVersionCheckClick();
    // Calls CheckWebDataUpdate(). At present, nothing starts this timer.
    void Timer_WebCheckTimer();
    // Checks for newer data. If newer data exists and the question is due (see UpdateQuery.h), asks the user
    // whether to update. If he agrees, searches for a newer version of the IDE.
    void CheckWebDataUpdate();

private:
    void ShowNewVersion(const QString &version);
    bool AskForUpdate();

    TForm_MainWindow &m_Window;
    const QString m_SettingsFile;
    std::unique_ptr<TNewVersionCheck> m_NewVersionCheck;
};
