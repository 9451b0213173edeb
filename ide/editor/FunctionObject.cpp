#include "ide/editor/FunctionObject.h"

#include "ide/texts/Multilanguage.h"
#include "platform/Files.h"
#include "platform/Paths.h"
#include "platform/Text.h"

#include <algorithm>

static const QStringList TypeWords{"int",    "int*",    "char", "char*", "float", "float*",
                                   "double", "double*", "long", "long*", "void"};

TFunctionObject::TFunctionObject(const QStringList &cFiles) {
    for (const QString &name : cFiles) {
        m_Sources << AsOnDisk(name);
        const std::vector<_ITEM> items = FunctionsIn(
            m_Sources.size() - 1, ReadLines(m_Sources.last(), g_iLanguage).value_or(QStringList()));
        m_Items.insert(m_Items.end(), items.begin(), items.end());
    }
}

bool TFunctionObject::Update(const QString &path, const QStringList &lines) {
    const auto source = std::ranges::find_if(m_Sources, [&](const QString &s) { return SameFile(s, path); });
    if (source == m_Sources.end()) return false;
    const qsizetype number = source - m_Sources.begin();
    const std::vector<_ITEM> items = FunctionsIn(number, lines);
    const auto old = std::ranges::equal_range(m_Items, number, {}, &_ITEM::Source);
    if (std::ranges::equal(old, items)) return false;
    m_Items.insert(m_Items.erase(old.begin(), old.end()), items.begin(), items.end());
    return true;
}

std::vector<TFunctionObject::_ITEM> TFunctionObject::FunctionsIn(qsizetype source,
                                                                 const QStringList &lines) const {
    std::vector<_ITEM> items;
    int number = 0;
    for (const QString &untrimmed : lines) {
        ++number;
        if (!untrimmed.contains('(')) continue;
        QString line = TrimmedLeft(untrimmed);
        QString type = line.section(' ', 0, 0);
        QString rest = line.mid(type.size());
        if (TypeWords.contains(type) && rest.count('(') == rest.count(')'))
            items.push_back({type + " " + rest, m_Sources[source], number, source});
    }
    return items;
}
