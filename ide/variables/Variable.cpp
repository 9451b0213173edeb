#include "ide/variables/Variable.h"

#include "ide/texts/Multilanguage.h"
#include "platform/Files.h"
#include "platform/NodeTree.h"
#include "platform/Paths.h"

#include <QStringDecoder>

#include <algorithm>

using TData = DBG_WATCH_TREEDATA;

enum { ValueColumn = 1, AddressColumn, TypeColumn };

// Returns the value in decimal, or unchanged if it is not a number.
static QString DecimalText(const TData &data) {
    if (data.Type.IsComposite() || data.Type.IsPointer() || data.Type.IsArray()) return data.Value;
    const QString digits = data.Value.section(' ', 0, 0), character = data.Value.section(' ', 1);
    bool isNumber = false;
    const quint64 value = digits.toULongLong(&isNumber, data.BitCount ? 2 : 16);
    // Negative if the variable has more than 64 bits, which only happens if the table is damaged.
    const int unused = 64 - (data.BitCount ? 1 : 4) * int(digits.size());
    if (!isNumber || unused < 0) return data.Value;
    const QString number = data.BitCount || !data.Type.IsSigned()
                               ? QString::number(value)
                               : QString::number(qint64(value << unused) >> unused);
    return character.isEmpty() ? number : number + "  " + character;
}

static QString PlaneText(const TData &data) {
    if (data.Location.Space == TMemoryLocation::F) return "FPlane";
    if (data.Location.Space == TMemoryLocation::R) return "RPlane";
    return "";
}

TVariable::TVariable(TNodeTree &tree) : m_Tree(tree) {
    const auto valueText = [this](const TData &data) {
        return m_bHexDisplay ? data.Value : DecimalText(data);
    };
    tree.SetColumns<TData>({{"Var name", &TData::Name},
                            {"Hex Value", valueText},
                            {"Addr/PC Range", &TData::AddressText},
                            {"Data Type", &TData::TypeText},
                            {"Bank no.", &TData::BankText},
                            {"Plane", PlaneText},
                            {"File Name", &TData::File}});
    tree.OnPaintText = [](const TVirtualNode &node, int column) -> std::optional<Qt::GlobalColor> {
        const auto &data = node.Data<TData>();
        if (column == ValueColumn && data.Value != data.PreviousValue) return Qt::red;
        if ((column == AddressColumn || column == TypeColumn) && data.IsGlobal && data.Type.IsConst)
            return Qt::blue;
        if (column == AddressColumn && data.BankText.contains(',')) return Qt::red;
        return {};
    };
    tree.OnHeaderClick = [this](int column) { TreeHeaderClick(column); };
}

void TVariable::TreeHeaderClick(int column) {
    if (column != ValueColumn) return;
    m_bHexDisplay = !m_bHexDisplay;
    m_Tree.SetCaption(ValueColumn, m_bHexDisplay ? "Hex Value" : "Dec Value");
    m_Tree.Invalidate();
}

void TVariable::SetPlanes(const TFPlane &fPlane, std::span<const uint8_t> fImage,
                          std::span<const uint8_t> rImage) {
    m_FPlane = fPlane;
    m_FImage = fImage;
    m_RImage = rImage;
}

void TVariable::Clear() { m_Tree.Clear(); }
bool TVariable::IsLoaded() const { return m_Tree.Count() > 0; }

// ---- The tree

static TVirtualNode *AddTitle(TNodeTree &tree, TVirtualNode *parent, const QString &name) {
    TData data;
    data.Name = name;
    return tree.Add(parent, std::move(data));
}

bool TVariable::LoadFromFile(const QString &path, const TLSTObject &listing) {
    Clear();
    CCfnVarTable table;
    if (!table.LoadFromFile(path)) return false;
    m_Listing = listing;
    m_nRows = 0;
    m_FPlane.BitsAtBank1 = table.GetBitAtBank1Size();
    m_Encodings.clear();
    for (const auto *blocks : {&table.m_Globals, &table.m_Autos})
        for (const TCfnBlock &block : *blocks)
            if (block.Function.isEmpty()) FindEncoding(block.File);

    TVirtualNode *root = AddTitle(m_Tree, nullptr, path);
    TVirtualNode *globals = AddTitle(m_Tree, root, "Global Var"), *autos = AddTitle(m_Tree, root, "Auto Var");
    for (const TCfnBlock &block : table.m_Globals)
        AddBlock(globals, block, true);
    for (TCfnBlock &block : table.m_Autos) {
        if (m_bIsPiccTable && block.LastPC > 0) --block.LastPC;
        AddBlock(autos, block, false);
        block.Variables.clear();
    }
    m_Functions = std::move(table.m_Autos);
    for (TVirtualNode *node = root; node; node = node->Next())
        Update(*node, true);
    m_Tree.FullExpand();
    return true;
}

void TVariable::FindEncoding(const QString &source) {
    if (m_Encodings.contains(source)) return;
    const QByteArray content = ReadFile(FindFile(source)).value_or("");
    const bool isAscii = std::ranges::all_of(content, [](char c) { return uchar(c) < 0x80; });
    if (!isAscii) m_Encodings[source] = DecodeText(content, g_iLanguage).Encoding;
}

QString TVariable::SourceAt(int pc) const {
    for (const TCfnBlock &block : m_Functions)
        if (!block.Function.isEmpty() && block.FirstPC <= pc && pc <= block.LastPC) return block.File;
    return {};
}

void TVariable::AddBlock(TVirtualNode *parent, const TCfnBlock &block, bool isGlobal) {
    if (block.Variables.empty()) return;
    TData data;
    data.Name = block.Function.isEmpty() ? block.File : block.Function;
    if (!block.Function.isEmpty()) {
        data.File = block.File;
        data.AddressText = QString::asprintf("PC: %04x~%04x", block.FirstPC, block.LastPC);
    }
    TVirtualNode *node = m_Tree.Add(parent, std::move(data));
    for (const TCfnVariable &variable : block.Variables)
        AddVariable(node, variable, block, isGlobal);
}

void TVariable::AddVariable(TVirtualNode *parent, const TCfnVariable &variable, const TCfnBlock &block,
                            bool isGlobal) {
    TVirtualNode *node = AddNamed(parent, variable, block.File, false);
    auto &data = node->Data<TData>();
    data.IsVariable = true;
    data.IsGlobal = isGlobal;
    // If the variable's file only contains ASCII characters, the encoding of another file is used, because
    // the variable can contain text from that file.
    data.Encoding = m_Encodings.value(block.File, m_Encodings.isEmpty() ? QByteArray() : m_Encodings.first());
    data.FirstPC = block.FirstPC;
    data.LastPC = block.LastPC;
    // For constants other than "const_t", the table contains the address of the previous word.
    if (variable.MemoryClass == 0)
        data.Location = {TMemoryLocation::Rom, variable.Address + (data.Type.IsWholeWord ? 0 : 1)};
    else if (variable.Plane == 'R')
        data.Location = {TMemoryLocation::R, variable.Address};
    else
        data.Location = {TMemoryLocation::F, m_FPlane.IndexOfTableAddress(variable.Address)};
    AddContents(node, variable, variable.Name);
}

// Returns the type of a variable. An array parameter of a function is a pointer, but the table contains
// "int[]" or "int[1]" with a size of 1 byte. This function changes such a type to "int*", also in "text".
//
// Two types look similar, but are real arrays: "int*[1]" contains a pointer of 1 byte, and the size of
// "const_t[1]" is 1 because it is counted in words.
TVariableType TVariable::TypeOf(QString &text, int size) const {
    TVariableType type(text);
    const auto isSingle = [](int extent) { return extent <= 1; };
    if (type.IsArray() && size == 1 && std::ranges::all_of(type.Dimensions, isSingle) &&
        (type.Dimensions.last() == 0 ||
         (type.Size(m_nDoubleSize) > 1 && !type.IsWholeWord && !type.Pointers))) {
        text = text.section('[', 0, 0) + QString(type.Pointers + 1, '*');
        return TVariableType(text);
    }
    return type;
}

// Adds a row for a variable or a member. isConst is true for the members of a constant structure.
TVirtualNode *TVariable::AddNamed(TVirtualNode *parent, const TCfnVariable &variable, const QString &file,
                                  bool isConst) {
    TData data;
    data.Name = variable.Name;
    data.File = file;
    data.TypeText = (isConst && !variable.Type.contains("const") ? "const " : "") + variable.Type;
    data.Type = TypeOf(data.TypeText, variable.Size);
    data.Offset = variable.Offset;
    data.Size = variable.Size;
    if (!variable.Bits.isEmpty() || data.Type.IsBit()) {
        data.LowBit = std::clamp(variable.Bits.section('~', 0, 0).toInt(), 0, 63);
        data.BitCount = std::clamp(variable.Bits.section('~', -1).toInt(), data.LowBit, 63) - data.LowBit + 1;
    }
    ++m_nRows;
    return m_Tree.Add(parent, std::move(data));
}

// Only a damaged table leads to more rows than RowLimit. If structures contain pointers to each other, the
// rows below these pointers could continue almost without end. Therefore, no members are added to pointers
// after OpenPointerLimit rows.
static constexpr int RowLimit = 200'000, OpenPointerLimit = 50'000;

// Adds the members, the elements or the pointer's target below a node. "path" is the node's C expression,
// such as "(*p[0])".
void TVariable::AddContents(TVirtualNode *node, const TCfnVariable &variable, const QString &path) {
    const TData &data = node->Data<TData>();
    const TVariableType &type = data.Type;
    if (type.IsArray()) {
        AddElements(node, variable, path);
    } else if (type.IsComposite() && type.Pointers <= 1) {
        if (type.Pointers && m_nRows > OpenPointerLimit) return;
        for (const TCfnVariable &member : variable.Members)
            AddContents(AddNamed(node, member, data.File, type.IsConst), member, member.Name);
    } else if (type.IsPointer() && !type.IsVoidPointer()) {
        if (type.IsCharacter() && type.Pointers == 1 && path == variable.Name)
            return; // the row of the pointer shows the whole string
        TData target;
        target.Name = path.startsWith('(') ? "(*" + path.mid(1) : "(*" + path + ")";
        target.Type = type.Target();
        target.TypeText = target.Type.Tag();
        // A pointer of one byte points to RAM. If its type contains "const" and the variable itself is not a
        // constant, the "const" may belong to a second pointer to which the first one points. In this case,
        // the size of the second pointer is unknown.
        const bool isUnclear = variable.MemoryClass != 0 && variable.Type.contains("const") &&
                               data.Size == 1 && !path.startsWith('(');
        target.Size = !target.Type.IsPointer() ? std::max(target.Type.Size(m_nDoubleSize), 1) : !isUnclear;
        const QString name = target.Name;
        AddContents(m_Tree.Add(node, std::move(target)), variable, name);
    }
}

// Returns a name such as "[1][2]". The base is 16 for the elements of arrays of structures, otherwise 10.
static QString ElementName(const QList<int> &dimensions, int element, int base) {
    QString name;
    for (auto extent = dimensions.rbegin(); extent != dimensions.rend(); ++extent) {
        name.prepend('[' + QString::number(element % *extent, base).toUpper() + ']');
        element /= *extent;
    }
    return name;
}

void TVariable::AddElements(TVirtualNode *node, const TCfnVariable &variable, const QString &path) {
    const TData &array = node->Data<TData>();
    const TVariableType type = array.Type.Element();
    QList<int> dimensions = array.Type.Dimensions;
    int count = 1;
    for (int extent : dimensions)
        count = int(std::min<qint64>(qint64(count) * std::max(extent, 1), std::max(array.Size, 1)));
    const int unit = type.Pointers ? 1 : type.Size(m_nDoubleSize);
    for (int &extent : dimensions) {
        if (extent) continue;
        extent = unit ? std::max(array.Size / unit / count, 1) : 1;
        count *= extent;
    }
    // Some compilers write fewer dimensions than the array has: "int[2]" for an int[2][3] of 12 bytes.
    const int missing = type.IsKnownNumber() ? array.Size / unit / count : 1;
    if (missing > 1) {
        dimensions << missing;
        count *= missing;
    }

    const int size = array.Size / count;
    for (int i = 0; size && i < count && m_nRows < RowLimit; ++i, ++m_nRows) {
        TData element;
        element.Name = ElementName(dimensions, i, type.IsComposite() ? 16 : 10);
        element.Type = type;
        if (!type.IsComposite() || type.Pointers) element.TypeText = type.Tag();
        if (type.IsComposite() && !type.Pointers) element.File = array.File;
        element.Offset = i * size;
        element.Size = size;
        const QString name = path + element.Name;
        AddContents(m_Tree.Add(node, std::move(element)), variable, name);
    }
}

// ---- The values

void TVariable::UpdateDataText() {
    for (TVirtualNode *node = m_Tree.First(); node; node = node->Next())
        Update(*node, false);
    m_Tree.Invalidate();
}

TMemoryLocation TVariable::Advance(const TMemoryLocation &location, int bytes) const {
    if (location.Address < 0) return location; // an unknown location stays unknown
    if (location.Space == TMemoryLocation::F)
        return {location.Space, m_FPlane.Advance(location.Address, bytes)};
    return {location.Space, location.Address + bytes};
}

// Updates the location and the value of a row. The parent row must already be up to date. isFirst is true for
// new rows, which have no previous value.
void TVariable::Update(TVirtualNode &node, bool isFirst) {
    auto &data = node.Data<TData>();
    const TMemoryLocation oldLocation = data.Location;
    if (!data.IsVariable) {
        if (!node.Parent()) return;
        const auto &parent = node.Parent()->Data<TData>();
        if (parent.Location.Space == TMemoryLocation::Nowhere) return; // the row is a title
        data.Location = Advance(parent.Contents, data.Offset);
        data.IsGlobal = parent.IsGlobal;
        data.Encoding = parent.Encoding;
    }
    if (isFirst || data.Location != oldLocation) ShowLocation(data);
    data.PreviousValue = data.Value;
    // The value of a constant never changes, but the target of a constant pointer can.
    if (isFirst || data.Location != oldLocation || data.Location.Space != TMemoryLocation::Rom ||
        data.Type.IsPointer())
        data.Value = ValueText(data);
    if (isFirst) data.PreviousValue = data.Value;
}

static QString RangeText(int first, int last) { return QString::asprintf("%04x~%04x", first, last); }

void TVariable::ShowLocation(TData &data) const {
    const int address = data.Location.Address, last = address + data.Size - 1;
    data.BankText.clear();
    data.AddressText.clear();
    if (address < 0) return;
    if (data.Location.Space == TMemoryLocation::Rom) {
        data.AddressText = "PC: " + RangeText(address, last);
        return;
    }
    const bool isF = data.Location.Space == TMemoryLocation::F;
    const int highBit = data.LowBit + data.BitCount - 1;
    QStringList ranges, banks;
    if (isF)
        for (const auto &part : m_FPlane.Parts(address, data.BitCount ? highBit / 8 + 1 : data.Size)) {
            ranges << RangeText(part.First, part.Last);
            banks << QString("Bnk%1").arg(part.Bank);
        }
    data.AddressText = isF ? ranges.join(", ") : RangeText(address, last);
    data.BankText = banks.join(',');
    if (!data.BitCount) return;
    const bool isOneByte = data.LowBit / 8 == highBit / 8;
    const int skipped = isOneByte ? data.LowBit / 8 : 0;
    const TMemoryLocation byte = Advance(data.Location, skipped);
    const QString bits = data.BitCount > 1 ? QString("%1~%2").arg(highBit - 8 * skipped) : "%2";
    data.AddressText = QString::asprintf("%04x.", isF ? m_FPlane.AddressInBank(byte.Address) : byte.Address) +
                       bits.arg(data.LowBit - 8 * skipped);
}

bool TVariable::Read(TMemoryLocation location, int size, TBytes &bytes) const {
    if (location.Space == TMemoryLocation::Rom) { // each word contains one byte of the constant
        const QByteArray words =
            QByteArray::fromHex(m_Listing.GetConstValue(location.Address, size, {}).toLatin1());
        std::reverse_copy(words.begin(), words.end(), bytes.begin());
        return words.size() == size;
    }
    const auto image = location.Space == TMemoryLocation::F ? m_FImage : m_RImage;
    for (int i = 0; i < size; ++i) {
        const int address = Advance(location, i).Address;
        if (address < 0 || address >= int(image.size())) return false;
        bytes[i] = image[address];
    }
    return true;
}

// Returns the bytes as hexadecimal digits, starting with the last byte.
static QString HexOf(const uint8_t *bytes, int size) {
    static const char digits[] = "0123456789ABCDEF";
    QString text(2 * size, Qt::Uninitialized);
    for (int i = 0; i < size; ++i) {
        text[2 * i] = QLatin1Char(digits[bytes[size - 1 - i] >> 4]);
        text[2 * i + 1] = QLatin1Char(digits[bytes[size - 1 - i] & 15]);
    }
    return text;
}

static TEncodedText Decode(const QByteArray &bytes, const QByteArray &encoding) {
    QStringDecoder decoder(encoding.startsWith("UTF-8") ? "UTF-8" : encoding.constData());
    const QString text = decoder(bytes);
    if (!decoder.isValid() || decoder.hasError()) return DecodeText(bytes, g_iLanguage);
    return {text, encoding};
}

// Returns the text that the bytes contain. Zero bytes and characters that cannot be printed are omitted.
static QString TextOf(const QByteArray &bytes, const QByteArray &encoding) {
    QString text;
    for (const QByteArray &part : bytes.split('\0')) {
        const TEncodedText decoded = Decode(part, encoding);
        // If the IDE's language is Chinese, bytes that look like Western letters are numbers or parts of
        // Chinese characters.
        const bool isWestern = decoded.Encoding == "windows-1252" || decoded.Encoding == "ISO-8859-1";
        const bool isText = g_iLanguage == 0 || !isWestern;
        for (QChar character : decoded.Text)
            if ((character.isPrint() || character.isSurrogate()) && (isText || character < QChar(0x80)))
                text += character;
    }
    return text;
}

static QString BitsText(const uint8_t *bytes, int low, int count) {
    QString text;
    for (int bit = low + count - 1; bit >= low; --bit)
        text += QLatin1Char(bytes[bit / 8] >> bit % 8 & 1 ? '1' : '0');
    return text;
}

QString TVariable::ValueText(TData &data) const {
    data.Contents = data.Location;
    const TVariableType &type = data.Type;
    if (type.IsComposite() && !type.IsPointer()) return {};
    if (type.IsArray() && (!type.IsCharacter() || type.Pointers)) return {};

    TBytes bytes;
    const bool isConstant = data.Location.Space == TMemoryLocation::Rom;
    const int size = data.BitCount ? (data.LowBit + data.BitCount - 1) / 8 + 1
                                   : std::clamp(data.Size, 0, int(bytes.size()));
    if (isConstant && type.IsWholeWord && !type.IsPointer())
        return m_Listing.GetConstValue(data.Location.Address, size, "const_t");
    if (!size || !Read(data.Location, size, bytes)) {
        if (type.IsPointer()) data.Contents = {data.Location.Space, -1};
        if (isConstant) return "";
        return m_FImage.empty() ? "???" : "?";
    }
    if (data.BitCount) return BitsText(bytes.data(), data.LowBit, data.BitCount);
    if (type.IsPointer()) return PointerText(data, bytes);
    if (!type.IsCharacter()) return HexOf(bytes.data(), size);
    if (!type.IsArray())
        return HexOf(bytes.data(), 1) + " '" + TextOf(QByteArray(1, char(bytes[0])), data.Encoding) + "'";
    const QString text = TextAt(data.Encoding, data.Location, data.Size, false);
    return isConstant ? '"' + text + '"' : text;
}

// A pointer of one byte points to RAM, even if it is a constant itself. A pointer of two bytes points to the
// program memory if it is declared as a pointer to constants, or if its highest bit is set. The external
// compiler sets this bit because its pointers can point to both memories.
QString TVariable::PointerText(TData &data, const TBytes &bytes) const {
    constexpr int programBit = 0x8000;
    const int value = data.Size > 1 ? bytes[0] | bytes[1] << 8 : bytes[0];
    const bool toProgram = data.Size > 1 && (data.Type.IsConst || value & programBit);
    const int target = toProgram ? value & ~programBit : bytes[0];
    TMemoryLocation::TSpace space = TMemoryLocation::F;
    if (toProgram)
        space = TMemoryLocation::Rom;
    else if (data.Location.Space == TMemoryLocation::R)
        space = TMemoryLocation::R;
    data.Contents = {space, target};
    QString text = HexOf(bytes.data(), toProgram ? std::min(data.Size, 64) : 1);
    if (data.Contents.Space == TMemoryLocation::F)
        text += QString::asprintf(" (Bank%d:%02X)", m_FPlane.BankOf(target), m_FPlane.AddressInBank(target));
    if (data.Type.IsCharacter() && data.Type.Pointers == 1)
        if (const QString string = TextAt(data.Encoding, data.Contents, INT_MAX, true); !string.isEmpty())
            text += " \"" + string + "\"";
    return text;
}

// Returns the beginning of the text at a location. If endsWithZero is true, a zero byte ends the text. All
// bytes are decoded before the text is shortened. Otherwise, a character could be cut in half, and the whole
// text would seem to have another encoding.
QString TVariable::TextAt(const QByteArray &encoding, TMemoryLocation location, int size,
                          bool endsWithZero) const {
    static constexpr int Limit = 64;
    QByteArray text;
    TBytes byte;
    while (text.size() < size && Read(Advance(location, int(text.size())), 1, byte) &&
           (byte[0] || !endsWithZero))
        text += char(byte[0]);
    return TextOf(text, encoding).left(Limit);
}

QString TVariable::HexAt(TMemoryLocation location, int size) const {
    TBytes bytes;
    return size && Read(location, size, bytes) ? HexOf(bytes.data(), size) : "?";
}
