#include "ide/debugger/DebugState.h"
#include "ide/debugger/DebuggerManager.h"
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

// The first and the last line of the function or declaration around a line.
static std::pair<int, int> DefinitionAround(const QString &text, int line) {
    static const QRegularExpression marks(
        R"(/\*.*?(\*/|$)|//[^\n]*|"(\\.|[^"\\\n])*"|'(\\.|[^'\\\n])*'|[;{}])",
        QRegularExpression::DotMatchesEverythingOption);
    int first = 1, last = 1, depth = 0;
    qsizetype counted = 0;
    for (auto match = marks.globalMatch(text); match.hasNext();) {
        const QRegularExpressionMatch mark = match.next();
        const QStringView found = mark.capturedView();
        if (found == u"{") ++depth;
        if (found == u"}") --depth;
        if (depth > 0 || (found != u";" && found != u"}")) continue;
        depth = 0;
        last += int(QStringView(text).mid(counted, mark.capturedStart() - counted).count(u'\n'));
        counted = mark.capturedStart();
        if (last >= line) return {std::min(first, last), last};
        first = last + 1;
    }
    return {first, INT_MAX};
}

// Declarations have no code: in a function, the lines below them do. -1 outside of functions.
int TSourceCommands::AddressNear(const TEditor &editor, int line) const {
    const auto [first, last] = DefinitionAround(editor.text(), line);
    TDebuggerManager &debugger = *m_Window.Debugger;
    int nearest = 0;
    for (const TDebuggerLines::TMark &mark : debugger.LinesOf(editor.GetFileName())->Marks())
        if (mark.BuiltLine && first <= mark.Line && mark.Line <= last && nearest < line) nearest = mark.Line;
    const TStopList addresses = debugger.AddressesOfLine(editor.GetFileName(), nearest);
    return addresses.empty() ? -1 : int(addresses[0]);
}

void TSourceCommands::ShowVariableHint(const TEditor &editor) {
    const QPoint mouse = QCursor::pos();
    const TBufferCoord place = editor.PixelsToRowColumn(editor.viewport()->mapFromGlobal(mouse));
    const TBufferCoord start = ExpressionStart(editor, place), end = editor.FullWordEndEx(place);
    const QString line = editor.LineText(place.Line);
    const QString expression =
        place.Char <= line.size() ? line.mid(start.Char - 1, end.Char - start.Char) : QString();
    const QString value =
        m_Window.Variables->ValueHint(expression, {editor.GetFileName(), AddressNear(editor, place.Line)});
    const QRect area(editor.RowColumnToPixels(start),
                     editor.RowColumnToPixels(end) + QPoint(0, editor.LineHeight()));
    QToolTip::showText(mouse, PlainHint(value), editor.viewport(),
                       area); // without a text it hides the one before
}
