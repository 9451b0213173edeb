#include "ide/editor/SearchCommands.h"

#include "ide/editor/Editor.h"
#include "ide/editor/FindAndReplaceWindow.h"
#include "ide/editor/FindWindow.h"
#include "ide/editor/TextSearch.h"
#include "ide/project/ProjectManager.h"
#include "ide/shell/MainWindow.h"
#include "ide/texts/ConfirmWindow.h"
#include "ide/texts/Messages.h"
#include "ide/texts/Multilanguage.h"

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
    BindPlaces();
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

// ---- find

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

// The last search of the Find page again, from the caret on.
static TSynSearchOptions LastSearch() {
    return OptionsOf({{Form_FindWindow->CheckBox_FindCaseSensitive, ssoMatchCase},
                      {Form_FindWindow->CheckBox_FindMatchWholeWord, ssoWholeWord}});
}
void TSearchCommands::MainMenu_EditFindNextClick() { FindText(LastSearch()); }
void TSearchCommands::MainMenu_EditFindPreviousClick() { FindText(LastSearch() | ssoBackwards); }

// Starts over once at the other end of the page.
void TSearchCommands::FindText(TSynSearchOptions options) {
    TEditor *editor = m_Window.Pages.GetEditor();
    const QString text = Form_FindWindow->ComboBox_FindTextToFind->currentText();
    if (!editor || text.isEmpty()) return;
    if (!editor->Search(text, options) && !editor->Search(text, options | ssoEntireScope))
        ShowEndMessage(options);
}

// ---- find in project

static QStringList SourcesOf(const TProjectManager &project) {
    QStringList paths;
    for (const TDataList *group : {&project.m_CFiles, &project.m_AsmFiles, &project.m_HeaderFiles,
                                   &project.m_IncludeFiles, &project.m_TxtFiles})
        for (const QString &entry : *group)
            paths << project.FullPath(entry);
    return paths;
}

void TSearchCommands::FindInProjectFiles() {
    const TForm_FindWindow &form = *Form_FindWindow;
    const TTextSearch search{form.ComboBox_FindInProjectTextToFind->currentText(),
                             form.CheckBox_FindInProjectCaseSensitive->isChecked(),
                             form.CheckBox_FindInProjectMatchWholeWord->isChecked()};
    if (!m_Window.Open.Project || search.Wanted.isEmpty()) return;

    auto hits = std::make_unique<TSearchResultAndOutput>();
    if (form.RadioButton_FindInProjectOpenFiles->isChecked()) {
        for (TEditor *editor : m_Window.Pages.Editors())
            search.FindInText(editor->Text(), editor->GetFileName(),
                              QDir::toNativeSeparators(editor->GetFileName()), *hits);
    } else if (QString missing = search.FindInFiles(SourcesOf(*m_Window.Open.Project), *hits);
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

// ---- find and replace

// A search that goes on behind the last hit or behind the text that took its place. Only its first step may
// begin at the end of the page.
struct TReplaceRun {
    TEditor &Editor;
    QString Text = Form_FindAndReplaceWindow->ComboBox_FindAndReplaceTextToFind->currentText();
    QString Replacement = Form_FindAndReplaceWindow->Edit_FindAndReplaceTextToReplace->text();
    TSynSearchOptions Options =
        OptionsOf({{Form_FindAndReplaceWindow->CheckBox_FindAndReplaceCaseSensitive, ssoMatchCase},
                   {Form_FindAndReplaceWindow->CheckBox_FindAndReplaceWholeWord, ssoWholeWord},
                   {Form_FindAndReplaceWindow->CheckBox_FindAndReplacePromptOnReplace, ssoPrompt},
                   {Form_FindAndReplaceWindow->RadioButton_FindAndReplaceBackward, ssoBackwards},
                   {Form_FindAndReplaceWindow->RadioButton_FindAndReplaceEntireScope, ssoEntireScope}});

    // The selection in which the search stays, the next part last: a column has one in each line. Both ends
    // are distances from where the search ends, which no replacement before them changes.
    std::vector<std::pair<long, long>> Parts{};
    long Place(long distance) const { return Options & ssoBackwards ? distance : Editor.length() - distance; }

    void StayInSelection() {
        Options |= ssoSelectedOnly | ssoEntireScope;
        for (long i = 0; i < Editor.SendScintilla(TEditor::SCI_GETSELECTIONS); ++i)
            Parts.push_back(std::minmax({Place(Editor.SendScintilla(TEditor::SCI_GETSELECTIONNSTART, i)),
                                         Place(Editor.SendScintilla(TEditor::SCI_GETSELECTIONNEND, i))}));
        std::ranges::sort(Parts);
    }
    // Selects what is left of the next part, from the caret on. False: nothing is.
    bool SelectRest() {
        const long caret = Place(Editor.SendScintilla(TEditor::SCI_GETCURRENTPOS));
        for (; !Parts.empty(); Parts.pop_back())
            if (const auto [end, begin] = Parts.back(); end < std::min(begin, caret)) {
                Editor.SendScintilla(TEditor::SCI_SETSEL, Place(end), Place(std::min(begin, caret)));
                return true;
            }
        Editor.selectAll(false); // a key would replace it
        return false;
    }
    bool FindNext(TSynSearchOptions more = {}) {
        int hits = 0;
        if (Options & ssoEntireScope || !(Options & ssoSelectedOnly))
            hits = Editor.SearchReplace(Text, Replacement, Options | more);
        else
            while (SelectRest() && !(hits = Editor.SearchReplace(Text, Replacement, Options | more)))
                Parts.pop_back();
        Options.setFlag(ssoEntireScope, false);
        return hits > 0;
    }
    void ReplaceHit() {
        int line, index, lastLine, lastIndex;
        Editor.getSelection(&line, &index, &lastLine, &lastIndex);
        Editor.SetSelText(Replacement);
        if (Options & ssoBackwards) Editor.setCursorPosition(line, index);
        Options.setFlag(ssoEntireScope, false);
    }
    void ReplaceRest() { // in one step of Undo
        Editor.beginUndoAction();
        ReplaceHit();
        while (FindNext(ssoReplaceAll)) {
        }
        Editor.endUndoAction();
    }
};

void TSearchCommands::MainMenu_EditFindAndReplaceClick() {
    TForm_FindAndReplaceWindow &form = *Form_FindAndReplaceWindow;
    QString lastText;
    while (TEditor *editor = m_Window.Pages.GetEditor()) {
        if (QString word = editor->GetSelectedOrCaretWord(); !word.isEmpty())
            form.ComboBox_FindAndReplaceTextToFind->setEditText(word);
        const int command = form.ShowModal();
        TReplaceRun run{*editor};
        if (command == mrCancel || run.Text.isEmpty()) return;
        if (command == form.ReplaceAll) return ReplaceAll(run);

        const bool goesOn = run.Text.compare(lastText, Qt::CaseInsensitive) == 0;
        if (goesOn) run.Options.setFlag(ssoEntireScope, false);
        lastText = run.Text;
        if (command == form.Replace && editor->GetSelText() == run.Text) AskAndReplace(run);
        if (!run.FindNext()) return ShowEndMessage(run.Options);
    }
}

void TSearchCommands::ReplaceAll(TReplaceRun &run) {
    if (Form_FindAndReplaceWindow->RadioButton_FindAndReplaceSelectedText->isChecked() &&
        run.Editor.SelLength() > 0)
        run.StayInSelection();
    if (run.Options & ssoPrompt) {
        if (!(run.Options & ssoSelectedOnly)) // begins at the caret, not behind the selection
            run.Editor.SendScintilla(TEditor::SCI_SETEMPTYSELECTION,
                                     run.Editor.SendScintilla(TEditor::SCI_GETCURRENTPOS));
        while (run.FindNext())
            if (!AskAndReplace(run)) return;
        return ShowEndMessage(run.Options);
    }
    run.Editor.Replace(run.Text, run.Replacement, run.Options | ssoReplaceAll);
}

// The selected hit, if the user agrees. False: nothing more is to be replaced.
bool TSearchCommands::AskAndReplace(TReplaceRun &run) {
    int answer = mrYes;
    if (run.Options & ssoPrompt)
        answer = Ask(*Form_ConfirmWindow, GetLangMessage(g_iLanguage, txNotice),
                     GetLangMessage(g_iLanguage, txReplace) + run.Text + "' ?");
    if (answer == mrYes) run.ReplaceHit();
    if (answer == mrAll) run.ReplaceRest();
    return answer != mrCancel;
}
