#include "ide/debugger/DebugState.h"
#include "ide/debugger/SourceCommands.h"
#include "ide/editor/Editor.h"
#include "ide/shell/MainWindow.h"
#include "ide/variables/VariableCommands.h"
#include "platform/Paths.h"

#include <QApplication>
#include <QCursor>
#include <QToolTip>

static bool IsCSource(const TEditor *editor) {
    return editor && ExtensionOf(editor->GetFileName()).toUpper() == ".C";
}

// Values are those of the last stop, so there are none before the first one, and none during a run.
static bool HasValues() { return TargetState.LastCommand != dsStopped && !TargetState.IsRunning(); }

void TSourceCommands::EditorMouseMove() { m_pHintTimer->SetEnabled(HasValues()); }

void TSourceCommands::HintTimerTimer() {
    const TEditor *editor = m_Window.Pages.GetEditor();
    const bool isMouseOnText = editor && editor->IsMouseEnter() && !QApplication::activePopupWidget();
    if (HasValues() && IsCSource(editor) && isMouseOnText) return ShowVariableHint(*editor);
    m_pHintTimer->SetEnabled(false);
    QToolTip::hideText();
}

void TSourceCommands::ShowVariableHint(const TEditor &editor) {
    const QPoint mouse = QCursor::pos();
    const TBufferCoord place = editor.PixelsToRowColumn(editor.viewport()->mapFromGlobal(mouse));
    const bool isOnText = place.Char <= editor.LineText(place.Line).size();
    const QString word = isOnText ? editor.GetFullWordAtRowCol(place) : QString();
    const bool hasValue = !word.isEmpty() && word != "0";
    const QString value = hasValue ? m_Window.Variables->ValueHint(word, m_nExecutionAddress) : QString();
    const QRect area(editor.RowColumnToPixels(editor.FullWordStartEx(place)),
                     editor.RowColumnToPixels(editor.FullWordEndEx(place)) + QPoint(0, editor.LineHeight()));
    QToolTip::showText(mouse, value, editor.viewport(), area); // without a text it hides the one before
}
