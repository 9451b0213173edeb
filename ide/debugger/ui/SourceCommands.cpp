#include "ide/debugger/ui/SourceCommands.h"

#include "ide/debugger/DebuggerManager.h"
#include "ide/debugger/ui/DebugTarget.h"
#include "ide/debugger/ui/DebuggerObject.h"
#include "ide/editor/ui/Editor.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/texts/ui/Messages.h"
#include "platform/Paths.h"
#include "platform/controls/SynGeneralSyn.h"

#include <QApplication>
#include <QFileInfo>
#include <QScopedValueRollback>

TSourceCommands::TSourceCommands(TForm_MainWindow &window) : m_Window(window) {}
TSourceCommands::~TSourceCommands() = default;

void TSourceCommands::BindCommands() {
    using T = TSourceCommands;
    TForm_MainWindow &w = m_Window;
    w.Bind(w.MainMenu_DebugInsertRemoveBreakPoint, this, &T::MainMenu_DebugInsertRemoveBreakPointClick);
    w.Bind(w.MainMenu_DebugRemoveAllBreakPoint, this, &T::MainMenu_DebugRemoveAllBreakPointClick);
    w.Bind(w.Timer_SearchSourceCode, &QTimer::timeout, this, &T::Timer_SearchSourceCodeTimer);
    m_pHintTimer = new TTimer(&w, 1000);
    m_pHintTimer->setObjectName("HintTimer");
    w.Bind(m_pHintTimer, &QTimer::timeout, this, &T::HintTimerTimer);
    w.SynEdit_ProgramMemory->SetLineNumbers(false); // each line begins with its address instead
    w.SynEdit_ProgramMemory->SetBackground(clBlack);
    w.SynEdit_ProgramMemory->SetFontColor(clWhite);
}

// ---- Lines and breakpoints in the editors

void TSourceCommands::UpdateBreakpoint(bool isBuilt) {
    TDebuggerManager *manager = m_Window.Debugger.get();
    if (isBuilt) m_Window.Pages.ReloadBuildProducts(); // before LoadDebugFiles() sets the executable lines
    m_DebuggerObjects.clear();
    if (!manager) return m_Window.SynEdit_ProgramMemory->SetText({});
    // If the first build after the project was opened fails, do not load the tables of the last successful
    // build: their line numbers do not take into account the edits since then.
    const bool hasTables = manager->GetLSTObject().GetCount() > 0;
    if (isBuilt && (hasTables || m_Window.LastBuild.Messages.Errors == 0))
        manager->LoadDebugFiles(m_Window.Brand.IsOwnBrand);
    for (TEditor *editor : m_Window.Pages.Editors())
        AttachEditor(*editor);
    ShowProgramMemory();
}

void TSourceCommands::ShowProgramMemory() {
    TDebuggerManager &manager = *m_Window.Debugger;
    TSynEdit &view = *m_Window.SynEdit_ProgramMemory;
    view.SetHighlighter(manager.IsSingleAsmFile() ? m_Window.SynGeneralSyn_mainWindow : nullptr);
    view.SetText(manager.GetProgramMemoryText());
    TDebuggerObject &object = AddDebuggerObject(view, manager.ProgramMemoryLines());
    QObject::connect(&view, &TSynEdit::GutterClicked, &object, [this](int line) {
        RunGuarded("TDebuggerManager::ToggleBreakpoint", [&] { ToggleProgramMemoryBreakpoint(line); });
    });
}

TDebuggerObject *TSourceCommands::FindDebuggerObject(const TSynEdit &editor) const {
    for (const auto &object : m_DebuggerObjects)
        if (object->Editor() == &editor) return object.get();
    return nullptr;
}

TDebuggerObject &TSourceCommands::AddDebuggerObject(TSynEdit &editor, std::shared_ptr<TDebuggerLines> lines) {
    std::erase_if(m_DebuggerObjects, [&](const auto &object) { return object->Editor() == &editor; });
    auto &object =
        *m_DebuggerObjects.emplace_back(std::make_unique<TDebuggerObject>(editor, std::move(lines)));
    object.OnLinesChanged = [this] {
        if (m_Window.Debugger) m_Window.Debugger->ShowBreakpointsInProgramMemory();
        m_Window.SynEdit_ProgramMemory->Invalidate();
    };
    return object;
}

void TSourceCommands::AttachEditor(TEditor &editor) {
    TDebuggerManager *manager = m_Window.Debugger.get();
    if (!manager) return;
    const TDebuggerObject *known = FindDebuggerObject(editor);
    if (known) manager->RenameFile(known->Lines(), editor.GetFileName());
    const auto lines = manager->LinesOf(editor.GetFileName());
    if (known && known->Lines() == lines) return;
    TDebuggerObject &object = AddDebuggerObject(editor, lines);
    QObject::connect(&editor, &TSynEdit::GutterClicked, &object, [this, &editor](int line) {
        RunGuarded("TDebuggerManager::ToggleBreakpoint",
                   [&] { ToggleBreakpoint(editor.GetFileName(), line); });
    });
    QObject::connect(&editor, &TSynEdit::MouseMoved, &object, [this] { EditorMouseMove(); });
}

void TSourceCommands::DetachEditor(TEditor &editor, const TLineChanges &changes) {
    const TDebuggerObject *object = FindDebuggerObject(editor);
    if (!object) return;
    for (const TLineChange &change : changes)
        object->Lines()->MoveLines(change);
    if (!changes.empty()) object->OnLinesChanged();
    std::erase_if(m_DebuggerObjects, [&](const auto &object) { return object->Editor() == &editor; });
}

void TSourceCommands::Invalidate() {
    for (const auto &object : m_DebuggerObjects)
        if (object->Editor()) object->Editor()->Invalidate();
}

void TSourceCommands::SetHighlightLine(const QString &file, int line) {
    const TEditor *editor = m_Window.Pages.FindEditor(file);
    if (TDebuggerObject *object = editor ? FindDebuggerObject(*editor) : nullptr)
        object->SetHighlightLine(line);
}

// ---- Breakpoints

void TSourceCommands::MainMenu_DebugInsertRemoveBreakPointClick() {
    if (!m_Window.Debugger) return;
    const TEditor *editor = m_Window.Pages.GetEditor();
    if (m_Window.SynEdit_ProgramMemory->hasFocus())
        ToggleProgramMemoryBreakpoint(m_Window.SynEdit_ProgramMemory->CaretY());
    else if (editor)
        ToggleBreakpoint(editor->GetFileName(), editor->CaretY());
}

void TSourceCommands::MainMenu_DebugRemoveAllBreakPointClick() {
    if (!m_Window.Debugger) return;
    m_Window.Debugger->ClearAllBreakpoints();
    ShowChangedBreakpoints();
}

void TSourceCommands::RemoveBreakpoints(const QString &file) {
    if (!m_Window.Debugger) return;
    m_Window.Debugger->ClearBreakpoints(file);
    Invalidate();
}

void TSourceCommands::ToggleBreakpoint(const QString &file, int line) {
    if (!m_Window.Debugger->ToggleBreakpoint(file, line))
        ShowMessageWindow("Break Point Count Is Over What The Chip Can Set!");
    ShowChangedBreakpoints();
}

// A new breakpoint has no effect on a program that is already running. A message in the output list explains
// that the user has to pause the program and start it again.
void TSourceCommands::ShowChangedBreakpoints() {
    Invalidate();
    if (TargetState.IsRunning() && TargetState.LastCommand == dsGo)
        m_Window.ShowOutputLine("To use the changed breakpoints, choose Debug > Pause and then Debug > Go.");
}

// Sets or removes the breakpoint on the source line that belongs to this line of the program-memory view.
// Also opens the source file and moves the caret to the source line.
void TSourceCommands::ToggleProgramMemoryBreakpoint(int line) {
    TDebuggerManager &manager = *m_Window.Debugger;
    const auto shown = manager.GetAllBreakpoints();
    const auto location = manager.LocationOfProgramMemoryLine(line);
    TEditor *editor = location.Line > 0 ? ShowPageOf(location.File) : nullptr;
    if (!editor) return;
    editor->GotoLine(location.Line);
    // If the project does not list the file, the first call of LinesOf() restores its stored breakpoints. If
    // one of them is on this line, the line now has the breakpoint that the user wants to set.
    if (manager.GetAllBreakpoints() != shown &&
        manager.LinesOf(location.File)->IsBreakpointLine(location.Line))
        ShowChangedBreakpoints();
    else
        ToggleBreakpoint(location.File, location.Line);
}

// ---- The current line

// Opens the page of a file. If the keyboard focus is in another panel, it stays there, so that the user can
// continue to step from this panel or finish typing a value.
TEditor *TSourceCommands::ShowPageOf(const QString &file) {
    if (!m_Window.Pages.FindEditor(file) && !QFileInfo(FindFile(file)).isFile())
        return nullptr; // the source file is missing, for example because it belongs to a library
    const QWidget *focus = QApplication::focusWidget();
    if (!focus) focus = m_Window.focusWidget(); // another program has the keyboard focus
    const QScopedValueRollback keyboard(m_Window.Pages.TakesFocus,
                                        !focus || m_Window.PageControl_Edit->isAncestorOf(focus));
    return m_Window.Pages.OpenFileInPage(file);
}

void TSourceCommands::ShowExecutionLine(int address, bool open) {
    TDebuggerManager *manager = m_Window.Debugger.get();
    if (!manager) return;
    const auto location = manager->SetCurrentAddress(address);
    Invalidate();
    if (!open) return;
    if (const int line = manager->ProgramMemoryLineOf(address))
        m_Window.SynEdit_ProgramMemory->SetCaretXY({1, line});
    TEditor *editor = location.Line > 0 ? ShowPageOf(location.File) : nullptr;
    if (editor) editor->GotoLine(location.Line);
}

void TSourceCommands::ClearExecutionLine() { ShowExecutionLine(-1, false); }

// Called if a step or Run to Cursor has been running for several seconds. The user may be typing: if the next
// key closed the message, the rest of his text would be inserted where the program stops.
void TSourceCommands::Timer_SearchSourceCodeTimer() {
    if (QApplication::activeModalWidget()) return; // the warning would cover the dialog
    m_Window.Timer_SearchSourceCode->SetEnabled(false);
    ShowInterruptingMessage("Can not find the next source code, \nplease check program flow.\n"
                            "Changed to pause mode.");
    m_Window.Target->Pause();
}
