#pragma once

class TForm_MainWindow;

// The window itself: language, layout, settings, tool bars.
class TShellCommands {
public:
    explicit TShellCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

    void ApplyLanguage(unsigned language);
    void MainMenu_ToolsLanguageEnglishClick() { SwitchLanguage(0); }
    void MainMenu_ToolsLanguageSimplifiedChineseClick() { SwitchLanguage(1); }
    void MainMenu_ToolsLanguageTraditionalChineseClick() { SwitchLanguage(2); }

private:
    void SwitchLanguage(unsigned language);

    TForm_MainWindow &m_Window;
};
