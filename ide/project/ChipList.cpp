#include "ide/project/ChipList.h"

#include "ide/texts/Multilanguage.h"
#include "ide/texts/Notice.h"
#include "platform/Dialogs.h"
#include "platform/Files.h"
#include "platform/Text.h"
#include "platform/Xml.h"

#include <algorithm>

// The first node of the file is the XML declaration, and the second node is the root element with all chips.
// The first three child nodes of a chip are its name, description and remark, whatever their tags are.
bool TChipList::Read(const QString &path) {
    auto document = ReadXml(ReadFile(path).value_or(QByteArray()));
    if (!document) return false;
    QDomElement entry = document->childNodes().at(1).firstChildElement();
    for (; !entry.isNull(); entry = entry.nextSiblingElement()) {
        auto field = [fields = entry.childNodes()](int index) {
            QDomNode node = fields.at(index);
            return node.isElement() ? node.toElement().text() : node.nodeValue();
        };
        m_ChipList.push_back({field(0), field(1), field(2)});
    }
    return !m_ChipList.empty();
}

bool TChipList::LoadChipListFile() {
    m_ChipList.clear();
    if (!Read(TUiProcess::ChipListPath())) {
        ShowMessageBox({}, "catch in TForm_NewProjectWindow::LoadChipListFile");
        ShowNotice(GetLangMessage(g_iLanguage, txCannotLoadChipList));
        return false;
    }
    QString remarks;
    for (const _ChipList &chip : m_ChipList)
        if (!chip.Remark.isEmpty()) remarks += chip.Remark + "\n";
    if (!remarks.isEmpty()) ShowMessageBox({}, remarks);
    return true;
}

bool TChipList::IsChipInList(const QString &chip) {
    if (m_ChipList.empty() && !TUiProcess::ChipListPath().isEmpty()) LoadChipListFile();
    return std::any_of(m_ChipList.begin(), m_ChipList.end(),
                       [&](const _ChipList &listed) { return listed.Name == chip; });
}

QString TChipList::FindChipNameInText(const QString &text) {
    if (TUiProcess::ChipListPath().isEmpty()) return {};
    LoadChipListFile();
    QString longest;
    for (const _ChipList &chip : m_ChipList)
        if (chip.Name.size() > longest.size() && text.contains(chip.Name)) longest = chip.Name;
    return longest;
}

// Returns the text that all chip names in the category contain, such as "Corvo", or "" if the category
// contains all chips. Another brand sells the chips under other names. For its categories, the result is the
// text in the original names.
static QString FamilyOf(const QString &category, const TUiProcess &ui) {
    QString text = Trimmed(category);
    if (!ui.IsOwnBrand) {
        auto series = ui.SeriesMap.find(text);
        text = series == ui.SeriesMap.end() ? QString() : series->second;
    }
    for (const char *family : {"Dorsa", "Brant", "Corvo", "Holt"})
        if (text.contains(family)) return family;
    return text.contains("Jolo") || text.contains("Mivo") ? text.left(4) : QString();
}

QStringList TChipList::Search(const QString &category, const QString &text, const TUiProcess &ui) const {
    const QString family = FamilyOf(category, ui), wanted = Trimmed(text), prefix = Trimmed(category).left(4);
    const auto isInFamily = [&](const _ChipList &chip) {
        return ui.EffectiveChipName(chip.Name).contains(family);
    };
    // Another brand may divide the Jolo or Mivo chips into several categories. The chip names then usually
    // contain the first four letters of their category. If no name does, each of these categories shows the
    // whole family.
    const auto hasPrefix = [&](const _ChipList &chip) {
        return isInFamily(chip) && chip.Name.contains(prefix);
    };
    const bool isByPrefix = !ui.IsOwnBrand && (family == "Jolo" || family == "Mivo") &&
                            std::ranges::any_of(m_ChipList, hasPrefix);
    const auto isInCategory = [&](const _ChipList &chip) {
        return isByPrefix ? hasPrefix(chip) : isInFamily(chip);
    };
    QStringList names;
    for (const _ChipList &chip : m_ChipList)
        if (!chip.Name.isEmpty() && isInCategory(chip) && chip.Name.contains(wanted, Qt::CaseInsensitive))
            names << chip.Name;
    names.sort(Qt::CaseInsensitive);
    return names;
}

QStringList TChipList::DescriptionOf(const QString &name) const {
    auto chip = std::find_if(m_ChipList.begin(), m_ChipList.end(),
                             [&](const _ChipList &listed) { return listed.Name == name; });
    if (chip == m_ChipList.end()) return {};
    QStringList lines = chip->Description.split(';', Qt::SkipEmptyParts);
    if (lines.isEmpty()) return {};

    // The first part is the name of the emulator board. It may be followed by "||" and the first line of
    // the description.
    QString board = lines.takeFirst();
    if (qsizetype end = board.indexOf("||"); end >= 0) {
        lines.prepend(board.mid(end + 2));
        board = "EVBoard :" + board.left(end);
    } else {
        board = Trimmed("EVBoard : " + board);
    }
    std::transform(lines.begin(), lines.end(), lines.begin(), Trimmed);
    lines.prepend(board);
    return lines;
}
