#include "ide/debugger/DebugState.h"
#include "ide/debugger/SourceCommands.h"
#include "ide/editor/Editor.h"
#include "ide/shell/MainWindow.h"
#include "ide/variables/VariableCommands.h"
#include "platform/Paths.h"
#include "platform/controls/PlainHint.h"

#include <QApplication>
#include <QCursor>
#include <QRegularExpression>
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

// Where the expression begins that leads to a place: with the mouse on "x" that of "table[2].x", for the name
// alone would mean some variable.
static TBufferCoord ExpressionStart(const TEditor &editor, const TBufferCoord &place) {
    static const QRegularExpression expression(
        R"(((\w+|(\(([^()]|(?3))*\)))((?3)|\s*(\[([^][]|(?6))*\]))*\s*(\.|->)\s*)*\w*$)");
    const QString before = editor.LineText(place.Line).left(place.Char - 1);
    return {int(expression.match(before).capturedStart()) + 1, place.Line};
}

void TSourceCommands::ShowVariableHint(const TEditor &editor) {
    const QPoint mouse = QCursor::pos();
    const TBufferCoord place = editor.PixelsToRowColumn(editor.viewport()->mapFromGlobal(mouse));
    const TBufferCoord start = ExpressionStart(editor, place), end = editor.FullWordEndEx(place);
    const QString line = editor.LineText(place.Line);
    const QString expression =
        place.Char <= line.size() ? line.mid(start.Char - 1, end.Char - start.Char) : QString();
    const QString value = m_Window.Variables->ValueHint(expression, m_nExecutionAddress);
    const QRect area(editor.RowColumnToPixels(start),
                     editor.RowColumnToPixels(end) + QPoint(0, editor.LineHeight()));
    QToolTip::showText(mouse, PlainHint(value), editor.viewport(),
                       area); // without a text it hides the one before
}
