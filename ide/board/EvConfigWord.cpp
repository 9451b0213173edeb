#include "ide/board/EvConfigWord.h"

#include "ide/chip/ChipFamily.h"
#include "ide/chip/ChipProperty.h"
#include "ide/project/ProjectManager.h"
#include "platform/Dialogs.h"
#include "platform/Files.h"
#include "platform/Numbers.h"
#include "platform/Paths.h"
#include "platform/Xml.h"

#include <QDir>

#include <algorithm>

namespace {

struct EVCfgNode {
    QString Name;
    int StartBit = 0, Length = 0;
};

// Bits that the word does not have are left out.
class TWord {
public:
    void Put(int start, int count, int value) {
        for (int i = 0; i < std::min(count, 16); ++i)
            if (start + i >= 0 && start + i < 16)
                m_Bits = (m_Bits & ~(1 << (start + i))) | (value >> i & 1) << (start + i);
    }
    int Value() const { return m_Bits; }

private:
    int m_Bits = 0;
};

int Refuse(const QString &text, const QString &path) {
    ShowMessageBox("Error", text.arg(QDir::toNativeSeparators(path)));
    return -1;
}

bool ReadEntries(const QDomElement &list, std::vector<EVCfgNode> &entries) {
    EVCfgNode node; // an entry without a number has that of the one before it
    for (auto entry = list.firstChildElement(); !entry.isNull(); entry = entry.nextSiblingElement()) {
        node.Name.clear();
        for (auto item = entry.firstChildElement(); !item.isNull(); item = item.nextSiblingElement()) {
            const QString text = item.text().trimmed();
            if (item.tagName() == "Name") node.Name = text;
            if (item.tagName() == "StartBit" && !ReadInto(node.StartBit, text)) return false;
            if (item.tagName() == "Length" && !ReadInto(node.Length, text)) return false;
        }
        entries.push_back(node);
    }
    return true;
}

// "5" or "13~5" of the project's word.
void CopyBits(TWord &word, int start, const QString &selection, int configValue) {
    const QStringList ends = selection.split('~');
    int high = -1, low = -1;
    if (!ReadInto(high, ends.first()) || !ReadInto(low, ends.last()) || low < 0) return;
    word.Put(start, std::min(high, 15) - low + 1, configValue >> std::min(low, 16));
}

void Apply(const EVCfgNode &node, TWord &word, const TProjectManager &project, const TConfigObject &chip) {
    const int size = std::clamp(chip.SYSCFGSize, 0, 16);
    if (node.Name == "IRCF") {
        const int bits = std::clamp(chip.IRCF_BitNumber, 0, 16), count = std::clamp(node.Length, 0, bits);
        const int trim = std::max(project.m_BestIrcfValue, 0) & ((1 << bits) - 1);
        word.Put(node.StartBit, count, trim >> (bits - count)); // its highest bits
    } else if (node.Name == "LSIZE" || node.Name == "LPROT") {
        word.Put(node.StartBit, node.Length, 0);
    } else if (node.Name.contains("CFG:")) {
        CopyBits(word, node.StartBit, node.Name.mid(4), project.m_ConfigValue & ((1 << size) - 1));
    } else if (node.Name == "IAPSIZE") {
        word.Put(node.StartBit, node.Length, project.m_DataROMSize);
    }
}

} // namespace

int GetEVConfigValue(const TProjectManager &project, const TChipProperty &chip, const QString &mappedChip) {
    const QString wanted = ProgramFolder() + "ChipList/EVCfg_" + mappedChip + ".xml", path = FindFile(wanted);
    if (path.isEmpty()) return Refuse("[Error] File %1 not exist!", wanted);
    const auto document = ReadXml(ReadFile(path).value_or(QByteArray()));
    std::vector<EVCfgNode> entries;
    bool isGood = document.has_value();
    const QDomElement root = isGood ? document->documentElement() : QDomElement();
    for (auto item = root.firstChildElement(); isGood && !item.isNull(); item = item.nextSiblingElement()) {
        if (item.tagName() == "Chip" && item.text().trimmed().compare(mappedChip, Qt::CaseInsensitive) != 0)
            return Refuse("[Error] Chip name does not match in file:%1 !", path);
        if (item.tagName() == "CFG") isGood = ReadEntries(item, entries);
    }
    if (!isGood) return Refuse("[Error] Load File %1 fail!", path);
    TWord word;
    for (const EVCfgNode &node : entries)
        Apply(node, word, project, *chip.Config);
    return word.Value();
}

// The second kind of boards carries other chips than those it emulates.
static int WordForStandIn(int word, const QString &chip, int chipId) {
    static const QStringList chips{"Corvo22", "Corvo27", "Corvo24", "Corvo26", "Corvo31",
                                   "Corvo32", "Corvo33", "Corvo34", "Corvo35", "Corvo36",
                                   "Corvo28", "Corvo29", "Corvo30", "Corvo23"};
    if (chip == "Corvo20") return (word & 0x3BFF) | 0x4000;
    if (!chips.contains(chip)) return word;
    if (chipId == 0x81) return ((word | 0x0500) & 0x3DFF) | 0x4000;
    if (chipId != 0xA2) return word;
    return (chip == "Corvo22" ? (word | 0x0400) & 0x3DFF : word | 0x0400) | 0x4000;
}

static int WordOfCase(const TProjectManager &project, const TChipProperty &chip, const QString &name,
                      int chipId) {
    const auto isOneOf = [&](const QStringList &names) { return names.contains(name); };
    const int word = project.m_ConfigValue;
    switch (chip.Config->EvChangeCFGCase) {
    case 1:
        return !(word & 0x0C00) && chipId == chip.Config->SubEVBoardID ? word | 0x0800 : word;
    case 2:
        return WordForStandIn(word, name, chipId);
    case 3:
        return isOneOf({"Corvo42", "Corvo39", "Corvo43", "Corvo44"}) && project.m_TrimConfigValue != -1
                   ? project.m_TrimConfigValue
                   : word;
    case 4: {
        const int own = GetEVConfigValue(project, chip, name);
        return own == -1 ? word : own;
    }
    case 5: {
        const bool isInverted =
            name.contains("Brant15") || name.contains("Brant14") || name.contains("Brant13");
        return (isInverted ? word ^ 0xBFA0 : word) & 0xBFFF;
    }
    case 6:
    case 10:
        return isOneOf({"Corvo96", "Corvo97", "Corvo98", "Corvo99"}) ? word & 0xBFFF : word;
    default:
        return word;
    }
}

int EvConfigWord(const TProjectManager &project, const TChipProperty &chip, const QString &mappedChip,
                 int chipId) {
    const int word = WordOfCase(project, chip, mappedChip, chipId);
    return (IsCorvo62Line(mappedChip) ? word ^ 0x1200 : word) & 0xFFFF;
}
