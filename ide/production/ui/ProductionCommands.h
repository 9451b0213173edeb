#pragma once

#include <QString>

#include <optional>

class TConfigObject;
class TForm_MainWindow;
struct TConversionCommand;

// Commands for finished programs: requests and orders to the factory, and conversions for newer chips.
class TProductionCommands {
public:
    explicit TProductionCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

    void MainMenu_ProgramRequestFormClick();    // for the open project's last build
    void MainMenu_ProgramRequestFormHexClick(); // for any HEX file
    void MainMenu_ToolsQTPCreaterClick();

    // ---- ConvertCommands.cpp
    void MainMenu_ToolsCorvo94ConvertToCorvo95Click();
    void MainMenu_ToolsCorvo95ConvertToCorvo96Click();
    void MainMenu_ToolsCorvo95ConvertToCorvo98Click();
    void MainMenu_ToolsCorvo67ConvertToCorvo68Click();
    void MainMenu_ToolsCorvo75ConvertToCorvo76Click();
    void Corvo03ConverttoCorvo04Click();

private:
    // If the program is outdated, asks the user whether to build it again. Returns true if the program is up
    // to date, or if the user wants to continue with the old file.
    bool ConfirmOrder(const QString &hexFile);
    // Returns the configuration word that a HEX file was built with. If the file is not for this chip, shows
    // a message and returns nothing.
    std::optional<int> ConfigOf(const QString &hexFile, const QString &chipName, const TConfigObject &chip);
    void FillRequestFormConfig(const TConfigObject &chip, int configValue);
    void ShowRequestForm(const QString &chip, const QString &hexFile, const QString &checkSum);
    void ConvertHexFile(const TConversionCommand &command);

    TForm_MainWindow &m_Window;
};
