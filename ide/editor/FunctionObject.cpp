#include "ide/editor/FunctionObject.h"

#include "ide/texts/Multilanguage.h"
#include "platform/Files.h"
#include "platform/Paths.h"
#include "platform/Text.h"

static const QStringList TypeWords{"int",    "int*",    "char", "char*", "float", "float*",
                                   "double", "double*", "long", "long*", "void"};

TFunctionObject::TFunctionObject(const QString &projectFolder, const QStringList &cFiles) {
    for (const QString &name : cFiles)
        LoadFromFile(FindFile(JoinPath(projectFolder, name)));
}

void TFunctionObject::LoadFromFile(const QString &path) {
    int number = 0;
    for (const QString &untrimmed : ReadLines(path, g_iLanguage).value_or(QStringList())) {
        ++number;
        QString line = TrimmedLeft(untrimmed);
        QString type = line.section(' ', 0, 0), rest = line.mid(type.size());
        qsizetype opening = rest.count('(');
        if (TypeWords.contains(type) && opening > 0 && opening == rest.count(')'))
            m_Items.push_back({type + " " + rest, path, number});
    }
}
