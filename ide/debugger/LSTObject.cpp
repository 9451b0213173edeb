#include "ide/debugger/LSTObject.h"

#include "ide/debugger/DebugFile.h"
#include "ide/texts/Multilanguage.h"

#include <QRegularExpression>

#include <algorithm>

static constexpr int MnemonicSize = 19;

// Splits a line at spaces and commas. Returns at most "most" words, without the characters ":" and "@".
static QStringList Tokens(QStringView line, int most) {
    const auto isGap = [](QChar c) { return c == ' ' || c == ','; };
    QStringList tokens;
    tokens.reserve(most);
    for (auto begin = line.begin(); begin != line.end() && tokens.size() < most;) {
        const auto end = std::find_if(begin, line.end(), isGap);
        const QString token = QString(begin, end - begin).remove(':').remove('@');
        if (!token.isEmpty()) tokens << token;
        begin = std::find_if_not(end, line.end(), isGap);
    }
    return tokens;
}

// Reads an address and the program word at this address. Returns nothing if they are not hexadecimal numbers,
// because a listing also contains headings and empty lines.
static std::optional<LST> ReadWord(const QString &address, const QString &word) {
    if (!IsHexString(address) || !IsHexString(word) || ReadHex(address) >= ProgramSpace) return {};
    LST record;
    record.uiProgramCount = ReadHex(address);
    record.uiOPCode = ReadHex(word);
    return record;
}

static LST NoWord(uint32_t address) {
    LST record;
    record.uiProgramCount = address;
    record.uiOPCode = LST::Unprogrammed;
    return record;
}

// Reads a line such as "00001A: 1A05  BTFSC   0x5,0x3".
static std::optional<LST> ReadDisassembledWord(QStringView line) {
    if (!line.left(line.indexOf(' ')).endsWith(':')) return {};
    const QStringList tokens = Tokens(line, 5);
    auto record = ReadWord(tokens.value(0), tokens.value(1));
    if (!record) return {};
    record->strOPCodeName = tokens.value(2).left(MnemonicSize);
    if (tokens.size() > 3) record->uiSubCode = ReadNumber(tokens[3]).value_or(0);
    if (tokens.size() > 4 && !tokens[4].contains('['))
        record->uiParameter = ReadNumber(tokens[4]).value_or(0);
    return record;
}

void TLSTObject::LoadFromFile(const QString &path) {
    m_Records.clear();
    const auto lines = ReadLines(path, g_iLanguage);
    if (!lines) return;
    static const QRegularExpression head("^-{15} ROM Code -{15}\\s*$",
                                         QRegularExpression::CaseInsensitiveOption);
    const int begin = lines->indexOf(head) + 1;
    for (int i = begin; i < lines->size(); ++i) {
        auto record = ReadDisassembledWord(QStringView(lines->at(i)).trimmed());
        if (!record) continue;
        record->uiListLine = i - begin + 1;
        while (m_Records.size() <= record->uiProgramCount)
            m_Records.push_back(NoWord(m_Records.size()));
        m_Records[record->uiProgramCount] = *record;
    }
    while (!m_Records.empty() && m_Records.back().uiOPCode == LST::Unprogrammed)
        m_Records.pop_back();

    TTableCopy copy("uiProgramCount\tuiOPCode\tstrOPCodeName\tuiSubCode\tuiParameter");
    for (const LST &record : m_Records)
        copy.AddRow("%08X, %08X, %s, %08X, %08X", record.uiProgramCount, record.uiOPCode,
                    qUtf8Printable(record.strOPCodeName), record.uiSubCode, record.uiParameter);
    copy.SaveNextTo(path, "zzz.txt");
}

// Reads a line of an assembler's listing, such as "000006r 1  0186  |     clrf PBD": the address, the section
// and the program word. "r" means that the linker can still move the code.
static std::optional<LST> ReadAsmWord(QStringView line) {
    constexpr int wordColumn = 11;
    const QStringList tokens = Tokens(line, 3);
    const QString word = tokens.value(2);
    if (line.size() <= wordColumn || !word.startsWith(line[wordColumn])) return {};
    return ReadWord(tokens[0].endsWith('r') ? tokens[0].chopped(1) : tokens[0], word);
}

static std::vector<LST> ReadAsmWords(const QStringList &lines) {
    std::vector<LST> records;
    for (int i = 0; i < lines.size(); ++i)
        if (const auto record = ReadAsmWord(QStringView(lines[i]).trimmed())) {
            records.push_back(*record);
            records.back().uiListLine = i + 1;
        }
    return records;
}

static std::vector<LST> InAddressOrder(std::vector<LST> records) {
    std::stable_sort(records.begin(), records.end(),
                     [](const LST &a, const LST &b) { return a.uiProgramCount < b.uiProgramCount; });
    std::vector<LST> table;
    for (const LST &record : records) {
        while (!table.empty() && table.back().uiProgramCount + 1 < record.uiProgramCount)
            table.push_back(NoWord(table.back().uiProgramCount + 1));
        table.push_back(record);
    }
    return table;
}

void TLSTObject::LoadFromAsmListFile(const QString &path, bool isOwnBrand) {
    const auto lines = ReadLines(path, g_iLanguage);
    if (!lines) return;
    m_AsmLines = lines->mid(isOwnBrand ? 0 : 1);
    const std::vector<LST> records = ReadAsmWords(*m_AsmLines);
    m_Records = InAddressOrder(records);

    const char *const titles = "uiProgramCount\tuiOPCode\tline#";
    TTableCopy inverse(titles), copy(titles);
    std::for_each(records.rbegin(), records.rend(), [&](const LST &record) {
        inverse.AddRow("%08X, %08X, %04d", record.uiProgramCount, record.uiOPCode, record.uiListLine);
    });
    inverse.SaveNextTo(path, "DEBUG_asmlist_InverseLST.txt");
    for (size_t i = 0; i < m_Records.size(); ++i)
        copy.AddRow("[%zx] %08X, %08X, %04d", i, m_Records[i].uiProgramCount, m_Records[i].uiOPCode,
                    m_Records[i].uiListLine);
    copy.SaveNextTo(path, "DEBUG_asmlist.txt");
}

LST TLSTObject::GetRecord(uint32_t index) const {
    if (const LST *record = At(index)) return *record;
    return {0, 0, {}, 0, 0, 0};
}

int TLSTObject::GetProgramCount(uint32_t index) const { return At(index) ? At(index)->uiProgramCount : -1; }
int TLSTObject::GetOPCode(uint32_t index) const { return At(index) ? At(index)->uiOPCode : -1; }
int TLSTObject::GetSubCode(uint32_t index) const { return At(index) ? At(index)->uiSubCode : -1; }
int TLSTObject::GetParameter(uint32_t index) const { return At(index) ? At(index)->uiParameter : -1; }
QString TLSTObject::GetOPCodeName(uint32_t index) const {
    return At(index) ? At(index)->strOPCodeName : QString();
}

int TLSTObject::GetListLineAt(uint32_t index) const {
    if (m_Records.empty()) return 0;
    return At(index) ? At(index)->uiListLine : -1;
}

bool TLSTObject::IsProgrammed(uint32_t index) const {
    return At(index) && At(index)->uiOPCode != LST::Unprogrammed;
}

int TLSTObject::GetAddressOfListLine(int line) const {
    for (const LST &record : m_Records)
        if (record.uiListLine == line) return record.uiProgramCount;
    return -1;
}

const LST *TLSTObject::OfAddress(uint32_t address) const {
    if (const LST *record = At(address); record && record->uiProgramCount == address) return record;
    for (const LST &record : m_Records)
        if (record.uiProgramCount == address) return &record;
    return nullptr;
}

int TLSTObject::GetListLineOfAddress(uint32_t address) const {
    if (m_Records.empty()) return 0;
    const LST *record = OfAddress(address);
    return record ? record->uiListLine : -1;
}

QString TLSTObject::GetText() const {
    QString text;
    for (const LST &record : m_Records) {
        text += QString::asprintf("%06X:\t%04X\t%s\t", record.uiProgramCount, record.uiOPCode,
                                  qPrintable(record.strOPCodeName));
        if (record.uiSubCode != -1) text += QString::asprintf("0x%02X", record.uiSubCode);
        if (record.uiParameter != -1) text += QString::asprintf(", %X", record.uiParameter);
        text += "\r\n";
    }
    return text;
}

QString TLSTObject::GetListingText() const {
    if (!m_AsmLines) return "0";
    return m_AsmLines->isEmpty() ? QString() : m_AsmLines->join("\r\n") + "\r\n";
}

QString TLSTObject::GetConstValue(uint32_t address, int words, const QString &type) const {
    const LST *record = OfAddress(address);
    if (!record) return {};
    const int digits = type.contains("const_t") ? 4 : 2;
    QString value;
    for (; words > 0 && record != m_Records.data() + m_Records.size(); --words, ++record)
        value.prepend(QString::asprintf("%04X", record->uiOPCode).right(digits));
    return value;
}
