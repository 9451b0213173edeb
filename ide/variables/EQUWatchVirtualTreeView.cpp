#include "ide/variables/EQUWatchVirtualTreeView.h"

#include "ide/chip/BinFile.h"
#include "ide/project/BuildPaths.h"
#include "platform/Files.h"
#include "platform/NodeTree.h"
#include "platform/Numbers.h"

#include <QRegularExpression>

#include <algorithm>
#include <utility>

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
    // Qt would treat a title as HTML if it contained the name of a source file such as "<b>.asm".
    m_pTree->OnHint = [this](const TVirtualNode &node) {
        return TitleOf(node.Data<TSymbol>()).replace('<', "&lt;");
    };
}

void TEQUWatchVirtualTreeView::SetFPlaneBank01Range(int start0, int size0, int start1, int size1) {
    m_FPlane.Banks[0] = {start0, size0};
    m_FPlane.Banks[1] = {start1, size1};
}

void TEQUWatchVirtualTreeView::SetFPlaneBank23Range(int start2, int size2, int start3, int size3) {
    m_FPlane.Banks[2] = {start2, size2};
    m_FPlane.Banks[3] = {start3, size3};
}

// Returns the path of the symbol table for a source file, or "" if there is none. Some assemblers do not
// write it to the project's folder DEBUGFILE, but to a folder DEBUGFILE next to the source file.
static QString FindSymbolFile(TFileSearch &products, const QString &projectFolder, const QString &source,
                              const QString &extension) {
    const QString nextToSource = GetDebugFilePath(JoinPath(projectFolder, source));
    for (const QString &stem : {OutputStem(projectFolder, source), WithExtension(nextToSource, {})})
        if (const QString found = products.FindLatest(stem + extension); !found.isEmpty()) return found;
    return {};
}

// Returns the number in a text such as "0012h", or 0 if it does not contain one.
static int AddressOf(const QString &text) {
    return text.left(text.indexOf('h', 0, Qt::CaseInsensitive)).toInt(nullptr, 16);
}

// Returns the fields of each line after the two header lines. Lines with fewer than "shortest" characters
// (including the line break) are omitted, because they do not contain a symbol.
static QList<QStringList> ReadTable(const QString &path, int shortest) {
    static const QRegularExpression blanks("[ \t]+");
    QList<QStringList> table;
    const QString text = QString::fromLatin1(ReadFile(path).value_or(QByteArray()));
    for (const QString &line : text.split('\n').mid(2)) {
        const QString content = line.endsWith('\r') ? line.chopped(1) : line;
        if (content.size() + 1 >= shortest) table << content.split(blanks, Qt::SkipEmptyParts);
    }
    return table;
}

static constexpr int LargestPlane = 512; // bytes

// Converts a line of a symbol table. Tables with the extension ".equ" contain names for addresses. Tables
// with the extension ".ram" contain the symbols for which RAM is reserved.
static TSymbol SymbolOf(const QStringList &fields, bool isReserved) {
    TSymbol symbol;
    symbol.IsReserved = isReserved;
    symbol.SymbolName = fields.value(1);
    symbol.AddressText = fields.value(2);
    symbol.ByteAddress = AddressOf(symbol.AddressText);
    symbol.Plane = fields.value(isReserved ? 3 : 5, "FP0");
    if (isReserved) {
        symbol.ByteSize = std::clamp(fields.value(0).toInt(), 0, LargestPlane);
    } else {
        symbol.Extra1 = fields.value(3).toInt();
        symbol.Extra2 = fields.value(4).toInt();
    }
    return symbol;
}

TEQUWatchVirtualTreeView::TSymbols TEQUWatchVirtualTreeView::ReadSymbols(const QString &projectFolder,
                                                                         const QStringList &sources,
                                                                         const QStringList &includes) {
    TSymbols symbols;
    TFileSearch products;
    const auto read = [&](const QString &file, const QString &path, bool isReserved) {
        const QString name = ProductName(file);
        for (const QStringList &fields : ReadTable(path, isReserved ? 45 : 50)) {
            symbols.push_back(SymbolOf(fields, isReserved));
            symbols.back().Source = name;
        }
    };
    for (const bool isReserved : {false, true}) {
        const QString extension = isReserved ? ".ram" : ".equ";
        for (const QString &source : sources)
            read(source, FindSymbolFile(products, projectFolder, source, extension), isReserved);
        // A table next to an include file is not used, because it may belong to a source file with the same
        // name in another project.
        for (const QString &include : includes)
            read(include, products.FindLatest(OutputStem(projectFolder, include) + extension), isReserved);
    }
    return symbols;
}

static void SetValue(TSymbol &symbol, const QString &hex) {
    symbol.HexValue = hex;
    symbol.BinText = TBinFile::HexStrToBinStr(hex, "0");
    bool fits = false;
    const qint64 value = hex.toLongLong(&fits, 16);
    symbol.ValueText = QString::number(fits ? value : -1);
}

// Returns true if both are the same symbol, even if a build has changed its address.
static bool IsSame(const TSymbol &one, const TSymbol &other) {
    return one.SymbolName == other.SymbolName && one.Source == other.Source &&
           one.IsReserved == other.IsReserved;
}

// Returns true if the view already contains the symbol. The same symbol can be in the tables of all source
// files that include its file, and in both the ".equ" table and the ".ram" table of one source file.
bool TEQUWatchVirtualTreeView::Contains(const TSymbol &symbol) const {
    constexpr int limit = 1000; // no chip has enough memory for more symbols with the same name
    if (m_Indices.value(symbol.SymbolName).size() >= limit) return true;
    return std::ranges::any_of(m_Indices.value(symbol.SymbolName), [&](int index) {
        const TSymbol &other = m_Symbols[index];
        return other.ByteAddress == symbol.ByteAddress || (!symbol.IsReserved && IsSame(other, symbol));
    });
}

void TEQUWatchVirtualTreeView::Load(const TSymbols &symbols, const TFilter &accept) {
    m_bShowedAll = ShowsAll();
    const TSymbols earlier = std::exchange(m_Symbols, {});
    const auto earlierIndices = std::exchange(m_Indices, {});
    for (TSymbol symbol : symbols) {
        if (!accept(symbol) || Contains(symbol)) continue;
        symbol.IsNew = std::ranges::none_of(earlierIndices.value(symbol.SymbolName),
                                            [&](int index) { return IsSame(earlier[index], symbol); });
        symbol.SpaceText = QString::number(symbol.ByteSize);
        SetValue(symbol, QString("FF").repeated(symbol.ByteSize));
        symbol.PrevHexValue = symbol.HexValue;
        m_Indices[symbol.SymbolName] << int(m_Symbols.size());
        m_Symbols.push_back(symbol);
    }
}

// Replaces the symbol's address in the whole F-plane with its address in the bank.
void TEQUWatchVirtualTreeView::MoveToBank(TSymbol &symbol) const {
    symbol.ByteAddress = m_FPlane.AddressInBank(symbol.ByteAddress);
    symbol.AddressText = QString("%1h").arg(symbol.ByteAddress, 4, 16, QChar('0'));
}

void TEQUWatchVirtualTreeView::LoadSymbols(const TSymbols &symbols, int plane) {
    static const QStringList planes{"FP0", "FP1", "RP"};
    Load(symbols, [&](TSymbol &symbol) {
        if (symbol.Plane != planes.value(plane)) return false;
        if (plane == 1) MoveToBank(symbol);
        return true;
    });
}

void TEQUWatchVirtualTreeView::LoadSymbolsWithBanks(const TSymbols &symbols, int bank) {
    Load(symbols, [&](TSymbol &symbol) {
        const int address = symbol.ByteAddress;
        if (symbol.Plane != "FP0" || address >= m_FPlane.Size() || m_FPlane.BankOf(address) != bank)
            return false;
        if (bank) MoveToBank(symbol);
        return true;
    });
}

TEQUWatchVirtualTreeView::TSymbols TEQUWatchVirtualTreeView::Watched() const {
    TSymbols symbols;
    for (TVirtualNode *node = m_pTree ? m_pTree->First() : nullptr; node; node = node->Next())
        symbols.push_back(node->Data<TSymbol>());
    symbols.insert(symbols.end(), m_Missing.begin(), m_Missing.end());
    return symbols;
}

// If the symbol's source file no longer defines it, the user may have moved the definition to another file.
// Therefore the function also returns a symbol of another file if it is the only new symbol with this name.
// Symbols that existed before the build are different variables.
int TEQUWatchVirtualTreeView::Find(const TSymbol &wanted, const std::vector<bool> &isTaken) const {
    int own = -1;
    QList<int> moved;
    for (int index : m_Indices.value(wanted.SymbolName)) {
        const TSymbol &symbol = m_Symbols[index];
        if (isTaken[index]) continue;
        if (wanted.Source.isEmpty()) return index;
        if (IsSame(symbol, wanted) && (own < 0 || symbol.ByteAddress == wanted.ByteAddress))
            own = index;
        else if (symbol.IsNew)
            moved << index;
    }
    return own < 0 && moved.size() == 1 ? moved.first() : own;
}

void TEQUWatchVirtualTreeView::Show(const TSymbols &wanted) {
    if (!m_pTree) return;
    m_pTree->Clear();
    m_Missing.clear();
    std::vector<bool> isTaken(m_Symbols.size());
    for (const TSymbol &symbol : wanted)
        if (const int index = Find(symbol, isTaken); index >= 0) {
            isTaken[index] = true;
            m_pTree->Add(nullptr, m_Symbols[index]);
        } else {
            m_Missing.push_back(symbol);
        }
}

// Returns true if a project with this list shows all symbols. Then the list is empty. Older versions of the
// IDE stored the names of all symbols in their order instead.
bool TEQUWatchVirtualTreeView::AreAll(QStringList names) const {
    QStringList all;
    for (const TSymbol &symbol : m_Symbols)
        all << symbol.SymbolName;
    all.removeDuplicates();
    names.removeDuplicates();
    return names.isEmpty() || names == all;
}

void TEQUWatchVirtualTreeView::ShowSelectedSymbols(const QStringList &names) {
    if (AreAll(names)) return Show(m_Symbols);
    QHash<QString, const TSymbol *> titles;
    for (const TSymbols *symbols : {&m_Missing, &m_Symbols})
        for (const TSymbol &symbol : *symbols)
            titles[TitleOf(symbol)] = &symbol;
    TSymbols wanted;
    for (const QString &name : names) {
        TSymbol named;
        named.SymbolName = name;
        const TSymbol *symbol = titles.value(name);
        wanted.push_back(symbol ? *symbol : named);
    }
    Show(wanted);
}

// If all symbols were shown before the build, shows all symbols again, including new ones.
//
// If the project was opened before its first build, the rows only contain names, so this function now looks
// for their symbols. If the user has deleted all rows, all symbols appear again, because an empty list means
// all symbols.
void TEQUWatchVirtualTreeView::SyncWatchedSymbols() {
    if (m_bShowedAll) return Show(m_Symbols);
    const TSymbols watched = Watched();
    const bool isAsStored = std::ranges::all_of(watched, &QString::isEmpty, &TSymbol::Source);
    if (isAsStored)
        ShowSelectedSymbols(GetWatchedNames());
    else
        Show(watched);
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
            if (symbol.ValueText == "--") continue;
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
    const QList<int> indices = m_Indices.value(name);
    return indices.isEmpty() ? std::nullopt : std::optional(m_Symbols[indices.first()].ByteAddress);
}

bool TEQUWatchVirtualTreeView::IsShown(const QString &name) const {
    for (TVirtualNode *node = m_pTree ? m_pTree->First() : nullptr; node; node = node->Next())
        if (node->Data<TSymbol>().SymbolName == name) return true;
    return false;
}

QStringList TEQUWatchVirtualTreeView::ValuesOf(const QString &name) const {
    QStringList values;
    for (int index : m_Indices.value(name))
        values << HexValueOf(m_Symbols[index]);
    return values;
}

QStringList TEQUWatchVirtualTreeView::GetWatchedNames() const {
    QStringList names;
    for (const TSymbol &symbol : Watched())
        names << symbol.SymbolName;
    return names;
}

bool TEQUWatchVirtualTreeView::ShowsAll() const { return std::ranges::equal(Watched(), m_Symbols, IsSame); }

QString TEQUWatchVirtualTreeView::TitleOf(const TSymbol &symbol) const {
    const QList<int> indices = m_Indices.value(symbol.SymbolName);
    const bool isUnique = indices.size() == 1 && IsSame(m_Symbols[indices.first()], symbol);
    if (isUnique || symbol.Source.isEmpty()) return symbol.SymbolName;
    return symbol.SymbolName + " (" + QDir::toNativeSeparators(symbol.Source) + ", " + symbol.AddressText +
           ')';
}

QStringList TEQUWatchVirtualTreeView::TitlesOf(const TSymbols &symbols) const {
    QStringList titles;
    for (const TSymbol &symbol : symbols)
        titles << TitleOf(symbol);
    return titles;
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
    std::reverse(bytes.begin(), bytes.end()); // the lowest byte is stored at the symbol's address
    return bytes;
}
