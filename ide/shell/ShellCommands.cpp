#include "ide/shell/ShellCommands.h"

#include "ide/chip/Multilanguage.h"
#include "ide/shell/MainWindow.h"

void TShellCommands::BindCommands() {
    m_Window.Bind(m_Window.MainMenu_ToolsLanguageEnglish,
                  &TForm_MainWindow::MainMenu_ToolsLanguageEnglishClick);
    m_Window.Bind(m_Window.MainMenu_ToolsLanguageSimplifiedChinese,
                  &TForm_MainWindow::MainMenu_ToolsLanguageSimplifiedChineseClick);
    m_Window.Bind(m_Window.MainMenu_ToolsLanguageTraditionalChinese,
                  &TForm_MainWindow::MainMenu_ToolsLanguageTraditionalChineseClick);
}

void TShellCommands::ApplyLanguage(unsigned language) { m_Window.SetControlTexts(language); }

void TShellCommands::SwitchLanguage(unsigned language) {
    ApplyLanguage(language);
    g_iLanguage = language;
}
