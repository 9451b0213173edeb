#include "ide/variables/EQUWatchVirtualTreeView.h"

#include "ide/chip/BinFile.h"
#include "ide/project/BuildPaths.h"
#include "platform/Files.h"
#include "platform/NodeTree.h"
#include "platform/Numbers.h"

#include <QRegularExpression>

#include <algorithm>

using TSymbol = STRUCT_EQU_WATCH_DATA;

static bool IsRed(const TSymbol &symbol) { return symbol.HexValue != symbol.PrevHexValue; }

static std::optional<Qt::GlobalColor> PaintNodeText(const TVirtualNode &node, int column) {
    if (column >= TEQUWatchVirtualTreeView::BinColumn && IsRed(node.Data<TSymbol>())) return Qt::red;
    return {};
}

void TEQUWatchVirtualTreeView::SetVirtualStringTree(TNodeTree *tree) {
    m_pTree = tree;
    m_pTree->SetColumns<TSymbol>({{"Space", &TSymbol::SpaceText},
                                  {"Var Name", &TSymbol::SymbolName},
                                  {"Address", &TSymbol::AddressText},
                                  {"Bin", &TSymbol::BinText},
                                  {"Hex", &TSymbol::HexValue},
                                  {"Value", &TSymbol::ValueText}});
    m_pTree->OnPaintText = PaintNodeText;
}

void TEQUWatchVirtualTreeView::SetFPlaneBank01Range(int start0, int size0, int start1, int size1) {
    m_FPlane.Banks[0] = {start0, size0};
    m_FPlane.Banks[1] = {start1, size1};
}

void TEQUWatchVirtualTreeView::SetFPlaneBank23Range(int start2, int size2, int start3, int size3) {
    m_FPlane.Banks[2] = {start2, size2};
    m_FPlane.Banks[3] = {start3, size3};
}

// Some assemblers leave it beside the source, not among the project's build products.
static QStringList FindSymbolFile(TFileSearch &products, const QString &projectFolder, const QString &source,
                                  const QString &extension) {
    const QString beside = GetDebugFilePath(JoinPath(projectFolder, source));
    for (const QString &stem : {OutputStem(projectFolder, source), WithExtension(beside, {})})
        if (const QString found = products.FindLatest(stem + extension); !found.isEmpty()) return {found};
    return {};
}

TEQUWatchVirtualTreeView::TSymbolFiles TEQUWatchVirtualTreeView::FindSymbolFiles(const QString &projectFolder,
                                                                                 const QStringList &sources) {
    TSymbolFiles files;
    TFileSearch products;
    for (const QString &source : sources) {
        files.Equ << FindSymbolFile(products, projectFolder, source, ".equ");
        files.Ram << FindSymbolFile(products, projectFolder, source, ".ram");
    }
    return files;
}

// "0012h" is 18; what is no such number is 0.
static int AddressOf(const QString &text) {
    return text.section(QRegularExpression("[hH]"), 0, 0).toInt(nullptr, 16);
}

static void SetValue(TSymbol &symbol, const QString &hex) {
    symbol.HexValue = hex;
    symbol.BinText = TBinFile::HexStrToBinStr(hex, "0");
    bool fits = false;
    const qint64 value = hex.toLongLong(&fits, 16);
    symbol.ValueText = QString::number(fits ? value : -1);
}

// The lines below the two header lines, each split into its fields. Shorter lines hold no symbol.
static QList<QStringList> ReadTable(const QString &path, int shortest) {
    QList<QStringList> table;
    const QString text = QString::fromLatin1(ReadFile(path).value_or(QByteArray()));
    for (const QString &line : text.split('\n').mid(2)) {
        const QString content = line.endsWith('\r') ? line.chopped(1) : line;
        if (content.size() + 1 >= shortest)
            table << content.split(QRegularExpression("[ \t]+"), Qt::SkipEmptyParts);
    }
    return table;
}

static constexpr int LargestPlane = 512; // bytes

void TEQUWatchVirtualTreeView::LoadFiles(const TSymbolFiles &files, const TPlacement &place) {
    m_bShowedAll = GetWatchedNames() == GetDefinedNames();
    m_Symbols.clear();
    const auto add = [&](TSymbol symbol, const QStringList &fields, int planeField, bool isRam) {
        symbol.SymbolName = fields.value(1);
        symbol.AddressText = fields.value(2);
        symbol.ByteAddress = AddressOf(symbol.AddressText);
        if (!place(symbol, fields.value(planeField, "FP0"))) return;
        // A RAM variable may share its name with a defined address elsewhere.
        const bool known = std::any_of(m_Symbols.begin(), m_Symbols.end(), [&](const TSymbol &other) {
            return other.SymbolName == symbol.SymbolName &&
                   (!isRam || other.ByteAddress == symbol.ByteAddress);
        });
        if (known) return;
        symbol.SpaceText = QString::number(symbol.ByteSize);
        SetValue(symbol, QString("FF").repeated(symbol.ByteSize));
        symbol.PrevHexValue = symbol.HexValue;
        m_Symbols.push_back(symbol);
    };
    for (const QString &path : files.Equ)
        for (const QStringList &fields : ReadTable(path, 50)) {
            TSymbol symbol;
            symbol.Extra1 = fields.value(3).toInt();
            symbol.Extra2 = fields.value(4).toInt();
            add(symbol, fields, 5, false);
        }
    for (const QString &path : files.Ram)
        for (const QStringList &fields : ReadTable(path, 45)) {
            TSymbol symbol;
            symbol.ByteSize = std::clamp(fields.value(0).toInt(), 0, LargestPlane);
            add(symbol, fields, 3, true);
        }
}

// From an address over all banks to one inside its bank.
void TEQUWatchVirtualTreeView::MoveToBank(TSymbol &symbol) const {
    symbol.ByteAddress = m_FPlane.AddressInBank(symbol.ByteAddress);
    symbol.AddressText = QString("%1h").arg(symbol.ByteAddress, 4, 16, QChar('0'));
}

void TEQUWatchVirtualTreeView::LoadSymbols(const TSymbolFiles &files, int plane) {
    static const QStringList planes{"FP0", "FP1", "RP"};
    LoadFiles(files, [&](TSymbol &symbol, const QString &name) {
        if (name != planes.value(plane)) return false;
        if (plane == 1) MoveToBank(symbol);
        return true;
    });
}

void TEQUWatchVirtualTreeView::LoadSymbolsWithBanks(const TSymbolFiles &files, int bank) {
    LoadFiles(files, [&](TSymbol &symbol, const QString &name) {
        const int address = symbol.ByteAddress;
        if (name != "FP0" || address >= m_FPlane.Size() || m_FPlane.BankOf(address) != bank) return false;
        if (bank) MoveToBank(symbol);
        return true;
    });
}

const TSymbol *TEQUWatchVirtualTreeView::Find(const QString &name) const {
    const auto found = std::find_if(m_Symbols.begin(), m_Symbols.end(),
                                    [&](const TSymbol &symbol) { return symbol.SymbolName == name; });
    return found == m_Symbols.end() ? nullptr : &*found;
}

void TEQUWatchVirtualTreeView::ShowSelectedSymbols(const QStringList &names) {
    if (!m_pTree) return;
    m_pTree->Clear();
    m_MissingNames.clear();
    if (names.isEmpty())
        for (const TSymbol &symbol : m_Symbols)
            m_pTree->Add(nullptr, symbol);
    for (const QString &name : names)
        if (const TSymbol *symbol = Find(name))
            m_pTree->Add(nullptr, *symbol);
        else
            m_MissingNames << name;
}

// Who sees all also sees those that are new.
void TEQUWatchVirtualTreeView::SyncWatchedSymbols() {
    ShowSelectedSymbols(m_bShowedAll ? QStringList() : GetWatchedNames());
}

QString TEQUWatchVirtualTreeView::HexValueOf(const TSymbol &symbol) const {
    QString hex;
    const int size = int(m_RamData.size());
    if (symbol.ByteAddress < 0) return hex;
    for (int i = symbol.ByteAddress; i < std::min(symbol.ByteAddress + symbol.ByteSize, size); ++i)
        hex.prepend(HexText(m_RamData[i], 2));
    return hex;
}

void TEQUWatchVirtualTreeView::UpdateValues() {
    if (!m_pTree || m_RamData.empty()) return;
    for (TVirtualNode *node = m_pTree->First(); node; node = node->Next()) {
        auto &symbol = node->Data<TSymbol>();
        const QString hex = HexValueOf(symbol);
        if (hex.isEmpty()) {
            symbol.ValueText = "--";
            m_pTree->Invalidate(*node);
            continue;
        }
        const bool wasRed = IsRed(symbol);
        symbol.PrevHexValue = symbol.HexValue;
        if (hex == symbol.HexValue && !wasRed) continue;
        SetValue(symbol, hex);
        m_pTree->Invalidate(*node);
    }
}

std::optional<int> TEQUWatchVirtualTreeView::GetSymbolAddress(const QString &name) const {
    const TSymbol *symbol = Find(name);
    return symbol ? std::optional(symbol->ByteAddress) : std::nullopt;
}

QStringList TEQUWatchVirtualTreeView::ShownValues(const QString &name) const {
    QStringList values;
    for (TVirtualNode *node = m_pTree ? m_pTree->First() : nullptr; node; node = node->Next())
        if (const auto &symbol = node->Data<TSymbol>(); symbol.SymbolName == name)
            values << HexValueOf(symbol);
    return values;
}

std::optional<QString> TEQUWatchVirtualTreeView::DefinedValue(const QString &name) const {
    const TSymbol *symbol = Find(name);
    return symbol ? std::optional(HexValueOf(*symbol)) : std::nullopt;
}

QStringList TEQUWatchVirtualTreeView::GetDefinedNames() const {
    QStringList names;
    for (const TSymbol &symbol : m_Symbols)
        names << symbol.SymbolName;
    return names;
}

QStringList TEQUWatchVirtualTreeView::GetWatchedNames() const {
    QStringList names;
    for (TVirtualNode *node = m_pTree ? m_pTree->First() : nullptr; node; node = node->Next())
        names << node->Data<TSymbol>().SymbolName;
    return names + m_MissingNames;
}

std::optional<int> TEQUWatchVirtualTreeView::EditLimit(const TSymbol &symbol, int column) {
    if (column == BinColumn) return symbol.ByteSize * 8;
    if (column == HexColumn) return symbol.ByteSize * 2;
    return {};
}

static QString HexOfText(int column, const QString &text, int digits) {
    if (column == TEQUWatchVirtualTreeView::BinColumn && text.size() == digits * 4)
        return TBinFile::BinStrToHexStr(text, "");
    if (column == TEQUWatchVirtualTreeView::HexColumn && text.size() == digits && IsHexString(text))
        return text;
    if (column == TEQUWatchVirtualTreeView::ValueColumn && IsDecimalString(text)) {
        bool fits = false;
        const qint64 value = text.toLongLong(&fits);
        const QString hex = QString("%1").arg(value, digits, 16, QChar('0'));
        if (fits && hex.size() == digits) return hex;
    }
    return {};
}

std::optional<QByteArray> TEQUWatchVirtualTreeView::EditedBytes(const TSymbol &symbol, int column,
                                                                const QString &text) {
    const QString hex = HexOfText(column, text, symbol.ByteSize * 2);
    if (hex.isEmpty() || hex.compare(symbol.HexValue, Qt::CaseInsensitive) == 0) return {};
    QByteArray bytes = QByteArray::fromHex(hex.toLatin1());
    std::reverse(bytes.begin(), bytes.end()); // the lowest byte lies at the symbol's address
    return bytes;
}
