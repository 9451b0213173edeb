#include "ide/build/AsmSyntax.h"

#include "platform/Files.h"
#include "platform/Paths.h"
#include "platform/Text.h"

#include <QRegularExpression>

int TAsmSyntax::CountEquKeywords(const QString &line) {
    static const char *const forms[] = {" .EQU ",   " EQU ",   "\t.EQU\t",   "\tEQU\t",
                                        " .EQUAL ", " EQUAL ", "\t.EQUAL\t", "\tEQUAL\t"};
    return int(
        std::ranges::count_if(forms, [&](const char *form) { return line.contains(QLatin1String(form)); }));
}

// Returns the statement that begins in lines[index], without its comments. If a block comment ends on a later
// line, moves "index" to that line and appends the text after the comment to the statement.
static QString StatementAt(const QStringList &lines, qsizetype &index) {
    QString text = lines[index];
    for (;;) {
        const qsizetype comment = text.indexOf(';'), block = text.indexOf("/*");
        if (comment >= 0 && (block < 0 || comment < block)) return Trimmed(text.left(comment));
        if (block < 0) return Trimmed(text);
        const QString before = text.left(block);
        QString after = text.mid(block + 2);
        qsizetype end = after.indexOf("*/");
        while (end < 0 && index + 1 < lines.size()) {
            after = lines[++index];
            end = after.indexOf("*/");
        }
        text = before + (end < 0 ? QString() : after.mid(end + 2));
    }
}

// Returns the file name in an .INCLUDE statement; "" for any other statement.
static QString IncludeIn(const QString &statement) {
    static const QRegularExpression include(R"re(\.INCLUDE\s*(?:"([^"]*)|([^\s"]+)))re",
                                            QRegularExpression::CaseInsensitiveOption);
    const auto match = include.match(statement);
    return match.hasMatch() ? WithSlashes(match.captured(match.lastCapturedIndex())) : QString();
}

void TAsmSyntax::CheckFile(const QString &path, QStringList &errors) {
    if (path.isEmpty() || m_Checked.contains(path)) return;
    m_Checked << path;
    const QStringList lines = ReadLines(path, 0).value_or(QStringList());
    for (qsizetype i = 0; i < lines.size(); ++i) {
        const QString statement = StatementAt(lines, i);
        if (CountEquKeywords(statement.toUpper()) > 1)
            errors << QString("%1(%2): Error #42: Syntax error").arg(path).arg(i + 1);
        else if (const QString name = IncludeIn(statement); !name.isEmpty())
            CheckFile(m_Search.Find(name, FolderOf(path)), errors);
    }
}

QStringList TAsmSyntax::CheckAsmSyntax(const QString &path) {
    QStringList errors;
    CheckFile(path, errors);
    return errors;
}
