#include "ide/editor/FunctionObject.h"

#include "ide/texts/Multilanguage.h"
#include "platform/Files.h"
#include "platform/Paths.h"
#include "platform/Text.h"

static const QStringList TypeWords{"int",    "int*",    "char", "char*", "float", "float*",
                                   "double", "double*", "long", "long*", "void"};

TFunctionObject::TFunctionObject(const QStringList &cFiles, const TTypedLines &typed) {
    for (const QString &name : cFiles) {
        const QString path = FindFile(name);
        std::optional<QStringList> lines = typed ? typed(path) : std::nullopt;
        if (!lines) lines = ReadLines(path, g_iLanguage);
        if (lines) Append(path, *lines);
    }
}

void TFunctionObject::Append(const QString &path, const QStringList &lines) {
    int number = 0;
    for (const QString &untrimmed : lines) {
        ++number;
        if (!untrimmed.contains('(')) continue;
        QString line = TrimmedLeft(untrimmed);
        QString type = line.section(' ', 0, 0), rest = line.mid(type.size());
        if (TypeWords.contains(type) && rest.count('(') == rest.count(')'))
            m_Items.push_back({type + " " + rest, path, number});
    }
}
