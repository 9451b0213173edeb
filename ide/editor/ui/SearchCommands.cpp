#include "ide/editor/ui/SearchCommands.h"

#include "ide/editor/TextSearch.h"
#include "ide/editor/ui/Editor.h"
#include "ide/editor/ui/FindAndReplaceWindow.h"
#include "ide/editor/ui/FindWindow.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/ConfirmWindow.h"
#include "ide/texts/ui/Messages.h"

#include <QCheckBox>
#include <QDir>
#include <QLineEdit>
#include <QRadioButton>

void TSearchCommands::BindCommands() {
    using T = TSearchCommands;
    TForm_MainWindow &w = m_Window;
    w.Bind(w.MainMenu_EditFind, this, &T::MainMenu_EditFindClick);
    w.Bind(w.MainMenu_EditFindPrevious, this, &T::MainMenu_EditFindPreviousClick);
    w.Bind(w.MainMenu_EditFindNext, this, &T::MainMenu_EditFindNextClick);
    w.Bind(w.MainMenu_EditFindInProject, this, &T::MainMenu_EditFindInProjectClick);
    w.Bind(w.MainMenu_EditFindAndReplace, this, &T::MainMenu_EditFindAndReplaceClick);
    w.BindOpening(w.ListBox_SearchResult, &QListWidget::itemDoubleClicked, this,
                  &T::ListBox_SearchResultDblClick);
    TrackListRevisions();
}

using TChoices = std::initializer_list<std::pair<const QAbstractButton *, TSynSearchOption>>;
static TSynSearchOptions OptionsOf(TChoices choices) {
    TSynSearchOptions options;
    for (auto [button, option] : choices)
        options.setFlag(option, button->isChecked());
    return options;
}

void TSearchCommands::ShowEndMessage(TSynSearchOptions options) {
    ShowMessageWindow(options & ssoBackwards ? txBeginOfFile : txEndOfFile);
}

// ---- Find

void TSearchCommands::MainMenu_EditFindClick() {
    if (m_Window.Pages.GetEditor()) ShowFindWindow(Form_FindWindow->TabSheet_Find);
}
void TSearchCommands::MainMenu_EditFindInProjectClick() {
    ShowFindWindow(Form_FindWindow->TabSheet_FindInProject);
}

void TSearchCommands::ShowFindWindow(QWidget *page) {
    TForm_FindWindow &form = *Form_FindWindow;
    if (TEditor *editor = m_Window.Pages.GetEditor())
        for (TSearchBox *box : {form.ComboBox_FindTextToFind, form.ComboBox_FindInProjectTextToFind})
            box->setEditText(editor->GetSelectedOrCaretWord());
    form.PageControl_FindWindow->setCurrentWidget(page);
    if (form.ShowModal() != mrOk) return;
    if (form.PageControl_FindWindow->currentWidget() == form.TabSheet_Find)
        FindInActivePage();
    else
        FindInProjectFiles();
}

void TSearchCommands::FindInActivePage() {
    const TForm_FindWindow &form = *Form_FindWindow;
    FindText(OptionsOf({{form.CheckBox_FindCaseSensitive, ssoMatchCase},
                        {form.CheckBox_FindMatchWholeWord, ssoWholeWord},
                        {form.RadioButton_FindBackward, ssoBackwards},
                        {form.RadioButton_FindEntireScope, ssoEntireScope},
                        {form.RadioButton_FindSelectedText, ssoSelectedOnly}}));
}

// Returns the options for Find Next and Find Previous, which always start at the caret.
static TSynSearchOptions LastSearch() {
    return OptionsOf({{Form_FindWindow->CheckBox_FindCaseSensitive, ssoMatchCase},
                      {Form_FindWindow->CheckBox_FindMatchWholeWord, ssoWholeWord}});
}
void TSearchCommands::MainMenu_EditFindNextClick() { FindText(LastSearch()); }
void TSearchCommands::MainMenu_EditFindPreviousClick() { FindText(LastSearch() | ssoBackwards); }

// Selects the next hit in the active page. If there is no further hit, continues from the other end of the
// page. If the page contains no hit at all, shows a message.
void TSearchCommands::FindText(TSynSearchOptions options) {
    TEditor *editor = m_Window.Pages.GetEditor();
    const QString text = Form_FindWindow->ComboBox_FindTextToFind->currentText();
    if (!editor || text.isEmpty()) return;
    if (!editor->Search(text, options) && !editor->Search(text, options | ssoEntireScope))
        ShowEndMessage(options);
}

// ---- Find in project

static QStringList SourcesOf(const TProjectManager &project) {
    QStringList paths;
    for (const TDataList *group : {&project.m_CFiles, &project.m_AsmFiles, &project.m_HeaderFiles,
                                   &project.m_IncludeFiles, &project.m_TxtFiles})
        for (const QString &entry : *group)
            paths << project.AbsolutePath(entry);
    return paths;
}

void TSearchCommands::FindInProjectFiles() {
    const TForm_FindWindow &form = *Form_FindWindow;
    const TTextSearch search{form.ComboBox_FindInProjectTextToFind->currentText(),
                             form.CheckBox_FindInProjectCaseSensitive->isChecked(),
                             form.CheckBox_FindInProjectMatchWholeWord->isChecked()};
    if (!m_Window.Current.Project || search.Wanted.isEmpty()) return;

    const auto pageText = [this](const QString &path) {
        const TEditor *page = m_Window.Pages.FindEditor(path);
        return page ? std::optional(page->Text()) : std::nullopt;
    };
    auto hits = std::make_unique<TSearchResultAndOutput>();
    if (form.RadioButton_FindInProjectOpenFiles->isChecked()) {
        for (TEditor *editor : m_Window.Pages.Editors())
            search.FindInText(editor->Text(), editor->GetFileName(),
                              QDir::toNativeSeparators(editor->GetFileName()), *hits);
    } else if (QString missing = search.FindInFiles(SourcesOf(*m_Window.Current.Project), *hits, pageText);
               !missing.isEmpty()) {
        return ShowFileNotFoundMessage(missing);
    }
    m_pSearchResultAndOutput = std::move(hits);

    QStringList lines;
    for (const auto &item : m_pSearchResultAndOutput->Items())
        lines << item.Text;
    m_Window.ListBox_SearchResult->clear();
    m_Window.ListBox_SearchResult->addItems(lines);
    m_Window.ShowPage(m_Window.Panel_OS, m_Window.PageControl_OS, m_Window.TabSheet_SearchResult);
}

// ---- Find and replace

void TSearchCommands::MainMenu_EditFindAndReplaceClick() {
    TForm_FindAndReplaceWindow &form = *Form_FindAndReplaceWindow;
    QString lastText;
    while (TEditor *editor = m_Window.Pages.GetEditor()) {
        if (QString word = editor->GetSelectedOrCaretWord(); !word.isEmpty())
            form.ComboBox_FindAndReplaceTextToFind->setEditText(word);
        const int command = form.ShowModal();
        const QString text = form.ComboBox_FindAndReplaceTextToFind->currentText();
        if (command == mrCancel || text.isEmpty()) return;
        TSynSearchOptions options = OptionsOf({{form.CheckBox_FindAndReplaceCaseSensitive, ssoMatchCase},
                                               {form.CheckBox_FindAndReplaceWholeWord, ssoWholeWord},
                                               {form.CheckBox_FindAndReplacePromptOnReplace, ssoPrompt},
                                               {form.RadioButton_FindAndReplaceBackward, ssoBackwards},
                                               {form.RadioButton_FindAndReplaceEntireScope, ssoEntireScope}});
        if (command == form.ReplaceAll) return ReplaceAll(*editor, options);

        // The option "Entire scope" only applies to the first search for a text. Further searches for the
        // same text start at the caret.
        if (text.compare(lastText, Qt::CaseInsensitive) == 0) options.setFlag(ssoEntireScope, false);
        lastText = text;
        const TSynSearchOptions selected = ssoSelectedOnly | ssoEntireScope | (options & ssoBackwards);
        if (command == form.Replace && editor->GetSelText() == text && editor->Search(text, selected)) {
            options.setFlag(ssoEntireScope, false);
            // Also pass the hits after the selected one, because the user can answer the question with "All".
            QList<TSynHit> hits =
                editor->FindHits(text, selected) + editor->FindHits(text, options | ssoReplaceAll);
            AskAndReplace(*editor, hits, options, mrYes);
        }
        if (!editor->Search(text, options)) return ShowEndMessage(options);
    }
}

void TSearchCommands::ReplaceAll(TEditor &editor, TSynSearchOptions options) {
    const TForm_FindAndReplaceWindow &form = *Form_FindAndReplaceWindow;
    if (form.RadioButton_FindAndReplaceSelectedText->isChecked()) {
        // After a replacement, this option is still chosen, but nothing is selected any more. The next
        // replacement must not change the rest of the page.
        if (!editor.CanCopy()) return ShowEndMessage(options);
        options |= ssoSelectedOnly | ssoEntireScope;
    }
    QList<TSynHit> hits =
        editor.FindHits(form.ComboBox_FindAndReplaceTextToFind->currentText(), options | ssoReplaceAll);
    while (!hits.isEmpty())
        if (!AskAndReplace(editor, hits, options, mrAll)) return;
    if (options & ssoPrompt) ShowEndMessage(options);
}

// Replaces the first hit or all hits, and removes them from "hits". With the option ssoPrompt, asks the user
// what to do. Without this option, uses the parameter "answer". mrYes replaces the first hit, mrNo skips it,
// and mrAll replaces all hits. If the answer is mrCancel, returns false.
bool TSearchCommands::AskAndReplace(TEditor &editor, QList<TSynHit> &hits, TSynSearchOptions options,
                                    int answer) {
    const TForm_FindAndReplaceWindow &form = *Form_FindAndReplaceWindow;
    editor.SelectHit(hits.front());
    if (options & ssoPrompt) {
        const int row = editor.CaretY() - editor.TopLine();
        if (row * editor.LineHeight() > editor.height() / 4)
            editor.SetTopLine(editor.CaretY() - 3); // otherwise, the question could cover the hit
        answer = Ask(*Form_ConfirmWindow, GetLangMessage(g_iLanguage, txNotice),
                     GetLangMessage(g_iLanguage, txReplace) +
                         form.ComboBox_FindAndReplaceTextToFind->currentText() + "' ?");
    }
    QList<TSynHit> taken;
    if (answer == mrAll)
        taken.swap(hits);
    else
        taken << hits.takeFirst();
    if (answer == mrYes || answer == mrAll)
        editor.ReplaceHits(taken, form.Edit_FindAndReplaceTextToReplace->text());
    if (answer == mrNo) editor.selectAll(false); // otherwise, the next key would replace the selected hit
    return answer != mrCancel;
}
