#include "ide/debugger/SCDObject.h"

#include "ide/debugger/DebugFile.h"
#include "ide/texts/Multilanguage.h"
#include "platform/Dialogs.h"

#include <QRegularExpression>

bool SCD::IsInC() const { return QStringList{".C", ".H"}.contains(ExtensionOf(strFullName).toUpper()); }

static QStringList Words(const QString &line) { return line.simplified().split(' ', Qt::SkipEmptyParts); }

// If the first line contains the address of main(), returns it. Example: "main 0012 /home/me/main.c".
static std::optional<uint32_t> ReadEntry(const QStringList &lines) {
    if (lines.size() < 2 || !lines[0].contains("main", Qt::CaseInsensitive)) return {};
    return ReadHex(Words(lines[0]).value(1));
}

// If the line begins a block, for example "C FILE 2 {", returns the number of file names that follow.
static std::optional<int> ReadBlockHead(const QString &line) {
    static const QRegularExpression head(R"(^\s*(ASM|C|LST)\s+FILE\b\s*(\d*))",
                                         QRegularExpression::CaseInsensitiveOption);
    const auto match = head.match(line);
    return match.hasMatch() ? std::optional(match.captured(2).toInt()) : std::nullopt;
}

void TSCDObject::LoadFromFile(const QString &path) {
    const auto lines = ReadLines(path, g_iLanguage);
    if (!lines) return;
    Clear();
    const auto entry = ReadEntry(*lines);
    m_MainAddress = entry.value_or(0);
    const bool isWhole = ReadRecords(*lines, entry ? 1 : 0);
    NumberSections();
    if (!isWhole) return;

    TTableCopy copy("uiLine\tuiFirstAddress\tuiLastAddress\tstrFullName\tuiRepeatPCCount\tuiPreviousLine");
    for (const SCD &record : m_Records)
        copy.AddRow("%08X, %08X, %08X, %s, %08X, %08X", record.uiLine, record.uiFirstAddress,
                    record.uiLastAddress, qUtf8Printable(record.strFullName), record.uiRepeatPCCount,
                    record.uiPreviousLine);
    copy.SaveNextTo(path, "ooo.txt");
}

// Ignores the last line, which only closes the last block. If a record refers to a file that its block does
// not list, shows a message and returns false.
bool TSCDObject::ReadRecords(const QStringList &lines, int from) {
    QStringList files;
    int block = 0;
    for (int i = from; i < lines.size() - 1; ++i) {
        if (const auto count = ReadBlockHead(lines[i])) {
            ++block;
            files = lines.mid(i + 1, *count);
            i += files.size();
            std::ranges::transform(files, files.begin(), AsOnDisk);
            continue;
        }
        const QStringList words = Words(lines[i]);
        if (words.isEmpty() || words[0].startsWith('}') || words[0].startsWith("@@@@@")) continue;
        SCD record;
        record.uiFileIndex = ReadNumber(words[0]).value_or(0);
        if (record.uiFileIndex < 0 || record.uiFileIndex >= files.size()) {
            ShowMessageBox({}, "catch in TSCDObject::LoadFromFile");
            ShowMessageBox({}, "The debug information is damaged. Please rebuild the project.");
            return false;
        }
        record.strFullName = files[record.uiFileIndex];
        record.Copy.Block = block;
        record.uiLine = ReadHex(words.value(1));
        record.uiFirstAddress = ReadAddress(words.value(2));
        record.uiLastAddress = ReadAddress(words.value(3));
        Add(record);
    }
    return true;
}

// If the previous record has a single address and the new record begins at the same address, the new record
// replaces the previous one.
void TSCDObject::Add(SCD record) {
    if (!m_Records.empty()) {
        const SCD &last = m_Records.back();
        record.uiPreviousLine = last.uiLine;
        if (last.uiFirstAddress == last.uiLastAddress && record.uiFirstAddress == last.uiFirstAddress) {
            record.uiRepeatPCCount = last.uiRepeatPCCount + 1;
            m_Records.pop_back();
        }
    }
    m_Records.push_back(record);
}

// Sets TCopy::Section of each record.
void TSCDObject::NumberSections() {
    std::vector<SCD *> records;
    for (SCD &record : m_Records)
        records.push_back(&record);
    std::stable_sort(records.begin(), records.end(),
                     [](const SCD *a, const SCD *b) { return a->uiFirstAddress < b->uiFirstAddress; });
    for (size_t i = 1; i < records.size(); ++i)
        records[i]->Copy.Section =
            records[i - 1]->Copy.Section + (records[i]->strFullName != records[i - 1]->strFullName);
}

static bool ContainsAddress(const SCD &record, uint32_t address) {
    return record.uiFirstAddress <= address && address <= record.uiLastAddress;
}

const SCD *TSCDObject::FindAddress(uint32_t address) const {
    for (const SCD &record : m_Records)
        if (ContainsAddress(record, address)) return &record;
    return nullptr;
}

int TSCDObject::GetLineOfAddress(uint32_t address, QString &fileName) const {
    const SCD *record = FindAddress(address);
    if (!record) return -1;
    fileName = record->strFullName;
    return record->uiLine;
}

int TSCDObject::GetLineOfAddressInFile(uint32_t address, const QString &fileName) const {
    for (const SCD &record : m_Records)
        if (ContainsAddress(record, address) && SameFile(record.strFullName, fileName)) return record.uiLine;
    return -1;
}

int TSCDObject::GetLineRangeOfAddress(uint32_t address, QString &fileName, int &first, int &last) const {
    static const SCD none{{}, 0, -1};
    const SCD *record = FindAddress(address);
    if (!record) record = &none;
    fileName = record->strFullName;
    first = record->uiFirstAddress;
    last = record->uiLastAddress;
    return record->uiLine;
}

bool TSCDObject::IsJumpToMain(uint32_t address) const {
    const SCD *record = address == 0 && m_MainAddress > 0 ? FindAddress(0) : nullptr;
    return record && record->IsInC();
}

std::set<uint32_t> TSCDObject::GetAddressesOfLine(const QString &fileName, int line) const {
    std::set<uint32_t> addresses;
    std::set<SCD::TCopy> copies;
    for (const SCD &record : m_Records)
        if (record.uiLine == line && SameFile(record.strFullName, fileName) &&
            copies.insert(record.Copy).second)
            addresses.insert(IsJumpToMain(record.uiFirstAddress) ? m_MainAddress : record.uiFirstAddress);
    return addresses;
}

int TSCDObject::GetRecordCountOfLine(const QString &fileName, int line, int &first, int &last,
                                     std::optional<SCD::TCopy> copy) const {
    int count = 0;
    for (const SCD &record : m_Records) {
        if (record.uiLine != line || !SameFile(record.strFullName, fileName)) continue;
        if (record.Copy != copy.value_or(record.Copy)) continue;
        ++count;
        if (record.uiLastAddress <= uint32_t(last)) continue;
        first = record.uiFirstAddress;
        last = record.uiLastAddress;
    }
    return count;
}
