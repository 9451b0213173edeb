#include "ide/chip/RegisterObject.h"

#include "ide/chip/BinFile.h"
#include "ide/chip/EncipheredXml.h"
#include "platform/Dialogs.h"
#include "platform/Numbers.h"
#include "platform/Paths.h"
#include "platform/Text.h"

#include <algorithm>
#include <map>

static const std::map<int, QString> PlaneElements = {
    {0, "FPlane1"}, {1, "FPlane2"}, {2, "RPlane"}, {3, "EEPROM"}, {10, "FPlane3"}, {11, "FPlane4"},
};

// The address and the bits in the name of a register, such as "80" and "0" to "3" for "80.0~3 NAME".
struct TLocation {
    QString Address, FirstBit = "0", LastBit = "0";

    explicit TLocation(const QString &name) {
        QString location = name.left(std::max<qsizetype>(name.indexOf(' '), 0));
        Address = location.section('.', 0, 0);
        if (!location.contains('.')) return;
        QString bits = location.section('.', 1);
        FirstBit = bits.section('~', 0, 0);
        LastBit = bits.contains('~') ? bits.section('~', 1) : bits;
    }
};

// Reads a number. An empty text means 0. Returns false if the text is neither empty nor a number.
static bool ReadOptional(const QString &text, int &value) {
    auto number = Trimmed(text).isEmpty() ? 0 : ReadNumber(text);
    value = number.value_or(0);
    return number.has_value();
}

static bool ReadRegister(const QDomElement &entry, _RegNode &node) {
    QStringList fields;
    for (QDomElement child = entry.firstChildElement(); !child.isNull(); child = child.nextSiblingElement())
        fields << Trimmed(child.text());
    node.Name = fields.value(0);
    node.ExtraText = fields.value(5);
    return ReadOptional(fields.value(1), node.Address) && ReadOptional(fields.value(2), node.BitStart) &&
           ReadOptional(fields.value(3), node.BitCount) && ReadOptional(fields.value(4), node.Mask);
}

static void MakeTexts(_RegNode &node) {
    const int bits = node.ByteCount() * 8;
    node.HexText = HexText(node.Value, bits / 4);
    if (bits == 8) node.BinText = TBinFile::IntToBinStr(node.Value, bits).insert(4, ' ').prepend(' ');
    int field = 0;
    for (int bit = bits - 1; bit >= 0; --bit)
        if (bit >= node.BitStart && bit < qint64(node.BitStart) + node.BitCount)
            field = field * 2 + (node.Value >> bit & 1);
    node.ValueText = QString::number(field);
}

int TRegisterObject::LoadFromFile(const QString &path, int plane) {
    Size = StartAddress = 0;
    if (FindFile(path).isEmpty()) return -1;
    QDomDocument description = ReadEncipheredXml(path).value_or(QDomDocument());
    return LoadFromRoot(description.documentElement(), plane);
}

int TRegisterObject::LoadFromRoot(const QDomElement &root, int plane) {
    Size = StartAddress = 0;
    Registers.clear();
    auto name = PlaneElements.find(plane);
    QDomElement element = name == PlaneElements.end() ? QDomElement() : root.firstChildElement(name->second);
    if (!root.isNull() && element.isNull()) return 0;
    bool complete = ReadPlane(element);
    ResetValues();
    if (complete) return 1;
    ShowMessageBox({}, "catch in TRegisterObject::LoadFromFile");
    return 0;
}

bool TRegisterObject::ReadPlane(const QDomElement &plane) {
    // The first child is a header. It may contain a range of addresses that do not exist.
    QDomNode header = plane.firstChild();
    QDomElement reserved = header.firstChildElement();
    if (header.isNull() || !ReadOptional(plane.attribute("Size"), Size) ||
        !ReadOptional(plane.attribute("StartAddress"), StartAddress) ||
        !ReadOptional(reserved.attribute("Value"), ReservedCount) ||
        !ReadOptional(reserved.text(), ReservedStart))
        return false;
    for (int *number : {&Size, &StartAddress, &ReservedStart, &ReservedCount})
        *number = std::clamp(*number, 0, 0x10000); // no plane is larger, and the limit prevents overflows

    for (QDomElement entry = header.nextSiblingElement(); !entry.isNull();
         entry = entry.nextSiblingElement()) {
        _RegNode node;
        if (!ReadRegister(entry, node)) return false;
        int index = 0;
        bool append = FindByLocation(node.Name, index);
        Registers.insert(append ? Registers.end() : Registers.begin() + index, node);
    }
    return true;
}

bool TRegisterObject::FindByLocation(const QString &name, int &index) const {
    TLocation wanted(name);
    bool append = true;
    for (int i = int(Registers.size()) - 1; i >= 0; --i) {
        TLocation present(Registers[i].Name);
        if (present.Address == wanted.Address && wanted.FirstBit > present.LastBit) {
            index = i;
            append = false;
        } else if (present.Address < wanted.Address) {
            break;
        }
    }
    return append;
}

void TRegisterObject::ResetValues() {
    for (_RegNode &node : Registers) {
        node.OldValue = 0xFFFF;
        node.Value = uint16_t(node.Mask);
        MakeTexts(node);
    }
}

void TRegisterObject::UpdateFromImage(const uint8_t *image, int size) {
    for (_RegNode &node : Registers) {
        const int bytes = node.ByteCount();
        node.OldValue = node.Value;
        if (node.Address >= 0 && node.Address <= size - bytes) {
            int high = bytes == 2 ? image[node.Address + 1] : 0;
            node.Value = uint16_t((high << 8 | image[node.Address]) & node.Mask);
        }
        MakeTexts(node);
    }
    SyncView(image, size);
}

void TRegisterObject::SyncView(const uint8_t *image, int size) {
    if (!View || Registers.empty()) return;
    View->SyncTree(*this, image, size);
    std::copy_n(image, std::clamp(size, 0, int(ValueImage.size())), ValueImage.begin());
}

int TRegisterObject::MergeBitField(int address, int newValue, int mask) const {
    int old = address >= 0 && address < int(ValueImage.size()) ? ValueImage[address] : 0;
    return (old & ~mask) | (newValue & mask);
}

void TRegisterObject::AttachView(TRegisterView *view) {
    if (!view) return;
    View = view;
    ResetValues();
    View->BuildTree(*this);
    auto image = ValueImage;
    SyncView(image.data(), int(image.size()));
}

void TRegisterObject::RefreshAddressNodes() const {
    if (View) View->RefreshAddressNodes(*this);
}

void TRegisterObject::ShowBinaryColumn(bool show) const { ShowColumn(1, show); }
void TRegisterObject::ShowHexColumn(bool show) const { ShowColumn(2, show); }
void TRegisterObject::ShowValueColumn(bool show) const { ShowColumn(3, show); }
void TRegisterObject::ShowColumn(int column, bool show) const {
    if (View) View->ShowColumn(column, show);
}
