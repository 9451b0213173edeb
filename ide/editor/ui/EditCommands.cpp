#include "ide/editor/ui/EditCommands.h"

#include "ide/editor/ui/Editor.h"
#include "ide/editor/ui/GotoWindow.h"
#include "ide/settings/ui/OptionsWindow.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/texts/Multilanguage.h"
#include "ide/texts/ui/Messages.h"
#include "platform/Numbers.h"
#include "platform/Paths.h"

#include <QAbstractItemView>
#include <QKeyEvent>
#include <QLineEdit>

#include <algorithm>

// An event filter for lists and views. While one of them has the keyboard focus, the shortcuts for Copy, Cut,
// Paste and Select All must not trigger the Edit menu, whose commands act on the active editor page.
class TClipboardKeys : public QObject {
public:
    using QObject::QObject;
    bool eventFilter(QObject *, QEvent *event) override {
        if (event->type() != QEvent::ShortcutOverride) return false;
        const auto *key = static_cast<QKeyEvent *>(event);
        const auto keys = {QKeySequence::Copy, QKeySequence::Cut, QKeySequence::Paste,
                           QKeySequence::SelectAll};
        if (std::ranges::none_of(keys, [key](auto meaning) { return key->matches(meaning); })) return false;
        event->accept();
        return true;
    }
};

void TEditCommands::BindCommands() {
    using T = TEditCommands;
    TForm_MainWindow &w = m_Window;
    const std::tuple<QAction *, QAction *, void (TEditCommands::*)()> Items[] = {
        {w.MainMenu_EditUndo, w.PopupMenu_EditUndo, &T::MainMenu_EditUndoClick},
        {w.MainMenu_EditRedo, w.PopupMenu_EditRedo, &T::MainMenu_EditRedoClick},
        {w.MainMenu_EditCopy, w.PopupMenu_EditCopy, &T::MainMenu_EditCopyClick},
        {w.MainMenu_EditCut, w.PopupMenu_EditCut, &T::MainMenu_EditCutClick},
        {w.MainMenu_EditPaste, w.PopupMenu_EditPaste, &T::MainMenu_EditPasteClick},
        {w.MainMenu_EditDelete, w.PopupMenu_EditDelete, &T::MainMenu_EditDeleteClick},
        {w.MainMenu_EditSelectAll, w.PopupMenu_EditSelectAll, &T::MainMenu_EditSelectAllClick},
        {w.MainMenu_EditGoTo, nullptr, &T::MainMenu_EditGoToClick},
    };
    for (auto [item, popupItem, handler] : Items) {
        w.Bind(item, this, handler);
        if (popupItem) w.Bind(popupItem, this, handler);
    }
    auto *keys = new TClipboardKeys(&w);
    for (auto *list : w.findChildren<QAbstractItemView *>())
        list->installEventFilter(keys);
    w.SynEdit_ProgramMemory->installEventFilter(keys);
    w.Bind(w.Timer_ReloadFile, &TTimer::timeout, this, &T::Timer_ReloadFileTimer);
}

void TEditCommands::MainMenu_EditUndoClick() {
    if (TEditor *editor = m_Window.Pages.GetEditor()) editor->Undo();
}
void TEditCommands::MainMenu_EditRedoClick() {
    if (TEditor *editor = m_Window.Pages.GetEditor()) editor->Redo();
}
void TEditCommands::MainMenu_EditCopyClick() {
    if (TEditor *editor = m_Window.Pages.GetEditor()) editor->CopyToClipboard();
}
void TEditCommands::MainMenu_EditCutClick() {
    if (TEditor *editor = m_Window.Pages.GetEditor()) editor->CutToClipboard();
}
void TEditCommands::MainMenu_EditPasteClick() {
    if (TEditor *editor = m_Window.Pages.GetEditor()) editor->PasteFromClipboard();
}
void TEditCommands::MainMenu_EditDeleteClick() {
    if (TEditor *editor = m_Window.Pages.GetEditor()) editor->ClearSelection();
}
void TEditCommands::MainMenu_EditSelectAllClick() {
    if (TEditor *editor = m_Window.Pages.GetEditor()) editor->SelectAll();
}

void TEditCommands::MainMenu_EditGoToClick() {
    TEditor *editor = m_Window.Pages.GetEditor();
    if (!editor || Form_GotoWindow->ShowModal() != mrOk) return;
    const QString text = Form_GotoWindow->Edit_Goto->text();
    bool fits = false;
    const int line = text.toInt(&fits);
    if (!fits || !IsDecimalString(text)) return ShowMessageWindow(txKeyInNumber);
    editor->GotoLine(line);
    editor->setFocus();
}

void TEditCommands::SetEditorHighlighter(TEditor *editor) {
    const QString extension = ExtensionOf(editor->GetFileName()).toUpper();
    const bool hasOwnColors = m_Window.Settings.m_bUseUserDefineEditorStyle;
    TForm_OptionsWindow &options = *Form_OptionsWindow;
    if (extension == ".ASM" || extension == ".AS" || extension == ".INC")
        editor->SetHighlighter(hasOwnColors ? &options.SynGeneralSyn_EditorKeywordForASM
                                            : m_Window.SynGeneralSyn_mainWindow);
    else if (extension == ".C" || extension == ".H")
        editor->SetHighlighter(hasOwnColors ? &options.SynCppSyn_EditorKeywordForC
                                            : m_Window.SynCppSyn_mainWindow);
}
