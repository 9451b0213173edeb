// Part of TSourceCommands: the hint with the value of the C variable under the mouse.

#include "ide/debugger/DebugState.h"
#include "ide/debugger/DebuggerManager.h"
#include "ide/debugger/ui/DebugTarget.h"
#include "ide/debugger/ui/SourceCommands.h"
#include "ide/editor/ui/Editor.h"
#include "ide/shell/ui/MainWindow.h"
#include "ide/variables/ui/VariableCommands.h"
#include "platform/Paths.h"
#include "platform/controls/PlainToolTip.h"

#include <QApplication>
#include <QCursor>
#include <QRegularExpression>
#include <QToolTip>

static bool IsCSource(const TEditor *editor) {
    return editor && ExtensionOf(editor->GetFileName()).toUpper() == ".C";
}

// Values are read when the program stops, so there are none before the first run or during a run.
static bool HasValues() { return TargetState.LastCommand != dsStopped && !TargetState.IsRunning(); }

void TSourceCommands::EditorMouseMove() { m_pHintTimer->SetEnabled(HasValues()); }

void TSourceCommands::HintTimerTimer() {
    const TEditor *editor = m_Window.Pages.GetEditor();
    const bool isMouseOnText = editor && editor->IsMouseEnter() && !QApplication::activePopupWidget();
    if (HasValues() && IsCSource(editor) && isMouseOnText) return ShowVariableHint(*editor);
    m_pHintTimer->SetEnabled(false);
    QToolTip::hideText();
}

// Returns the beginning of the expression that ends with the word at this position. If the mouse is on "x" in
// "table[2].x", returns the position of "table", because "x" alone could be another variable.
static TBufferCoord ExpressionStart(const TEditor &editor, const TBufferCoord &position) {
    static const QRegularExpression expression(
        R"(((\w+|(\(([^()]|(?3))*\)))((?3)|\s*(\[([^][]|(?6))*\]))*\s*(\.|->)\s*)*\w*$)");
    const QString before = editor.LineText(position.Line).left(position.Char - 1);
    return {int(expression.match(before).capturedStart()) + 1, position.Line};
}

// Replaces comments, strings and preprocessor directives with spaces, because braces inside them do not
// enclose blocks.
static QString BlankOutNonCode(QString text) {
    static const QRegularExpression nonCode(
        R"(/\*.*?(\*/|\z)|//[^\n]*|"(\\.|[^"\\\n])*+"|'(\\.|[^'\\\n])*+'|^[ \t]*#(\\.|[^\\\n])*+)",
        QRegularExpression::DotMatchesEverythingOption | QRegularExpression::MultilineOption);
    const QString source = text;
    for (auto match = nonCode.globalMatch(source); match.hasNext();) {
        const QRegularExpressionMatch other = match.next();
        for (qsizetype i = other.capturedStart(); i < other.capturedEnd(); ++i)
            if (source[i] != '\n') text[i] = ' ';
    }
    return text;
}

namespace {
struct TBlock {
    int First = 0, Last = 0; // the first line of the block's head, and the block's last line; 0: no block
    bool IsFunction = false;
};
} // namespace

// Returns the outermost block in braces that contains this position in the text. The block includes its head,
// such as "void main(void)". In old C code, the head of a function can also contain declarations of the
// parameters between ")" and "{".
//
// If "#if" selects one of two opening braces, one of them has no closing brace. The block of this opening
// brace ends at the next brace.
static TBlock BlockAround(const QString &text, qsizetype position) {
    static const QRegularExpression blocks(
        R"((?<![^;{}])\s*+([^;{}]*?(\)\s*(?:@\s*\w++\s*)?(\w[^(){}=]*;\s*)?)?)"
        R"(((\{([^{}]++|(?5))*+\})|\{(?=([^{}]*)))))");
    const auto lineOf = [&](qsizetype offset) {
        return int(QStringView(text).left(offset).count(u'\n')) + 1;
    };
    for (auto match = blocks.globalMatch(text); match.hasNext();) {
        const QRegularExpressionMatch block = match.next();
        const qsizetype first = block.capturedStart(1);
        const qsizetype end = std::max(block.capturedEnd(), block.capturedEnd(7));
        if (first <= position && position < end) return {lineOf(first), lineOf(end), block.hasCaptured(2)};
        if (first > position) break;
    }
    return {};
}

// Returns an executable line that has the same variables in scope as this position, or 0 if the block has no
// such line. Prefers lines outside of inner blocks, because an inner block may declare another variable with
// the same name.
static int LineInScope(const TDebuggerLines &lines, const QStringList &text, const TBufferCoord &position,
                       const TBlock &block) {
    int found = 0, depth = 0, lowest = INT_MAX;
    for (int line = position.Line; line <= block.Last && depth >= 0; ++line) {
        if (lines.BuiltLine(line) && depth < lowest) {
            found = line;
            lowest = depth;
        }
        const QString rest = text[line - 1].mid(line == position.Line ? position.Char - 1 : 0);
        depth += int(rest.count('{') - rest.count('}'));
    }
    // The position may be in the second line of a statement, and only the first line is executable.
    for (int line = position.Line; !found && line >= block.First; --line)
        if (lines.BuiltLine(line)) found = line;
    return found;
}

// Returns the address of code that has the same variables in scope as this position in the text; -1 outside
// of functions. Returns nothing if the program does not contain the function.
std::optional<int> TSourceCommands::AddressNear(const TEditor &editor, const TBufferCoord &position) const {
    const auto lines = m_Window.Debugger->LinesOf(editor.GetFileName());
    int line = position.Line;
    if (!lines->BuiltLine(line)) {
        const QString text = BlankOutNonCode(editor.Text().replace("\r\n", "\n").replace('\r', '\n'));
        const QStringList texts = text.split('\n');
        const qsizetype before = texts.first(line - 1).join('\n').size() + (line > 1);
        const TBlock block = BlockAround(text, before + position.Char - 1);
        line = block.Last ? LineInScope(*lines, texts, position, block) : 0;
        if (!line && !block.IsFunction) return -1;
    }
    const TStopList addresses = m_Window.Debugger->AddressesOfLine(editor.GetFileName(), line);
    if (addresses.empty()) return {};
    // If the program contains several copies of the function, use the one in which it has stopped.
    const TSCDObject &table = m_Window.Debugger->GetSCDObject();
    const SCD *stop = table.FindAddress(m_Window.Target->Registers.PC);
    for (const int address : addresses)
        if (const SCD *record = table.FindAddress(address); record && stop && record->Copy == stop->Copy)
            return address;
    return addresses[0];
}

void TSourceCommands::ShowVariableHint(const TEditor &editor) {
    const QPoint mouse = QCursor::pos();
    const TBufferCoord position = editor.PixelsToRowColumn(editor.viewport()->mapFromGlobal(mouse));
    const TBufferCoord start = ExpressionStart(editor, position), end = editor.FullWordEndEx(position);
    const QString line = editor.LineText(position.Line);
    const QString expression =
        position.Char <= line.size() ? line.mid(start.Char - 1, end.Char - start.Char) : QString();
    const std::optional<int> address = AddressNear(editor, position);
    const QString value =
        address ? m_Window.Variables->ValueHint(expression, {editor.GetFileName(), *address}) : QString();
    const QRect area(editor.RowColumnToPixels(start),
                     editor.RowColumnToPixels(end) + QPoint(0, editor.LineHeight()));
    // An empty text hides the old hint.
    QToolTip::showText(mouse, PlainToolTip(value), editor.viewport(), area);
}
