#include "ide/board/EvConfigWord.h"

#include "ide/chip/ChipFamily.h"
#include "ide/chip/ChipProperty.h"
#include "ide/chip/ConfigurationBits.h"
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

// A configuration word with 16 bits. Put() ignores bits that would be outside of the word.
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
    EVCfgNode node; // an entry without StartBit or Length takes the value from the previous entry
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

// Copies the selected bits of the project's configuration word to "word", beginning at bit "start". The
// selection is a single bit, such as "5", or a range of bits, such as "13~5".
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
        word.Put(node.StartBit, count, trim >> (bits - count)); // uses the highest bits of the trim value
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

namespace {

// For these chips, the rules depend on the emulation chip of the board.
const QStringList ChipsWithStandIn{"Corvo22", "Corvo23", "Corvo24", "Corvo26", "Corvo27",
                                   "Corvo28", "Corvo29", "Corvo30", "Corvo31", "Corvo32",
                                   "Corvo33", "Corvo34", "Corvo35", "Corvo36"};

// A rule that changes bits of the configuration word. It applies if EvChangeCFGCase in the chip's description
// has one of the values in Cases.
struct TRule {
    std::vector<int> Cases;
    int EmulationChip = 0;  // 0: any emulation chip
    QStringList Chips = {}; // mapped chips; empty: any chip
    TBits Set;

    bool Applies(int specialCase, int emulationChip, const QString &chip) const {
        return std::ranges::count(Cases, specialCase) && (!EmulationChip || EmulationChip == emulationChip) &&
               (Chips.isEmpty() || Chips.contains(chip));
    }
};

const std::vector<TRule> Rules = {
    {.Cases = {2},
     .EmulationChip = 0x81,
     .Chips = ChipsWithStandIn,
     .Set = Off(15) + On(14) + On(10) + Off(9) + On(8)},
    {.Cases = {2}, .EmulationChip = 0xA2, .Chips = ChipsWithStandIn, .Set = On(14) + On(10)},
    {.Cases = {2}, .EmulationChip = 0xA2, .Chips = {"Corvo22"}, .Set = Off(15) + Off(9)},
    {.Cases = {2}, .Chips = {"Corvo20"}, .Set = Off(15) + On(14) + Off(10)},
    {.Cases = {5}, .Set = Off(14)},
    {.Cases = {6, 10}, .Chips = {"Corvo96", "Corvo97", "Corvo98", "Corvo99"}, .Set = Off(14)},
};

// Returns the bits that have the opposite meaning on the emulation chip.
int InvertedBits(int specialCase, const QString &chip) {
    if (specialCase == 5 && ContainsAny(chip, {"Brant13", "Brant14", "Brant15"})) return 0xBFA0;
    return IsCorvo62Line(chip) ? 0x1200 : 0;
}

// Returns the word to which the rules are applied. For most chips, this is the project's word.
int WordBeforeRules(const TProjectManager &project, const TChipProperty &chip, const QString &mappedChip,
                    int emulationChip) {
    // These chips have a second word, which contains the oscillator trim.
    static const QStringList withSecondWord{"Corvo39", "Corvo42", "Corvo43", "Corvo44"};
    const int word = project.m_ConfigValue;
    int other = -1;
    switch (chip.Config->EvChangeCFGCase) {
    case 1: // on the emulation chip SubEVBoardID, bits 10 and 11 must not both be 0
        if (emulationChip == chip.Config->SubEVBoardID && (Off(11) + Off(10)).AreIn(word))
            other = On(11).PutInto(word);
        break;
    case 3: // uses the second word, if the project has one
        if (withSecondWord.contains(mappedChip)) other = project.m_TrimConfigValue;
        break;
    case 4: // the bits are arranged differently on the emulation chip
        other = GetEVConfigValue(project, chip, mappedChip);
        break;
    }
    return other == -1 ? word : other;
}

} // namespace

int EvConfigWord(const TProjectManager &project, const TChipProperty &chip, const QString &mappedChip,
                 int chipId) {
    const int specialCase = chip.Config->EvChangeCFGCase;
    int word = WordBeforeRules(project, chip, mappedChip, chipId) ^ InvertedBits(specialCase, mappedChip);
    for (const TRule &rule : Rules)
        if (rule.Applies(specialCase, chipId, mappedChip)) word = rule.Set.PutInto(word);
    return word & 0xFFFF;
}
