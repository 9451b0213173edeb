#pragma once

#include <QDomElement>
#include <QString>

#include <array>
#include <cstdint>
#include <vector>

class TRegisterObject;

// One register or one bit field of a register.
struct _RegNode {
    QString Name;               // location, one space, name: "03.2 ZFLAG", "0C.0~3 PWMDIV", "05 PORTA"
    uint16_t OldValue = 0xFFFF; // before the last update
    uint16_t Value = 0;
    QString HexText, ValueText;
    QString BinText; // "" for a 16-bit register: its digits would push the others out of view
    int Address = 0; // of the byte in the plane's image; the low byte of a 16-bit register
    int BitStart = 0, BitCount = 0;
    int Mask = 0; // 256 and more: a 16-bit register, whose high byte follows
    QString ExtraText;

    int ByteCount() const { return Mask > 0xFF && Mask < 0x10000 ? 2 : 1; }
};

// Whoever shows a plane's registers. The register tree is one; the plane does not own it.
class TRegisterView {
public:
    virtual ~TRegisterView() = default;
    virtual void BuildTree(const TRegisterObject &plane) = 0; // rows from plane.Registers
    // New values of every register; rows of whole bytes take theirs from the image.
    virtual void SyncTree(const TRegisterObject &plane, const uint8_t *image, int size) = 0;
    virtual void RefreshAddressNodes(const TRegisterObject &plane) = 0; // whole bytes from plane.ValueImage
    virtual void ShowColumn(int column, bool show) = 0;                 // 1 binary, 2 hexadecimal, 3 value
};

// A plane of the chip's data memory and the registers in it.
class TRegisterObject {
public:
    std::vector<_RegNode> Registers;
    int Size = 0;                             // addresses from here on are not present
    int StartAddress = 0;                     // addresses below are not present
    int ReservedStart = 0, ReservedCount = 0; // one more range that is not present
    std::array<uint8_t, 256> ValueImage;      // as last shown by the view
    TRegisterView *View = nullptr;

    TRegisterObject() { ValueImage.fill(0xFF); }

    // Planes: 0 FPlane1, 1 FPlane2, 2 RPlane, 3 EEPROM, 10 FPlane3, 11 FPlane4.
    // 1 read; 0 the chip has no such plane, or its description is damaged (a message says so); -1 no file.
    int LoadFromFile(const QString &path, int plane);
    int LoadFromRoot(const QDomElement &root, int plane); // the same from a description that is already read

    void ResetValues();
    void UpdateFromImage(const uint8_t *image, int size); // registers beyond the image keep their values
    int MergeBitField(int address, int newValue, int mask) const; // the byte to write for an edited field

    // Where a new register belongs: true at the end, false before the one at index.
    bool FindByLocation(const QString &name, int &index) const;

    void AttachView(TRegisterView *view);
    void RefreshAddressNodes() const;
    void ShowBinaryColumn(bool show) const;
    void ShowHexColumn(bool show) const;
    void ShowValueColumn(bool show) const;

private:
    bool ReadPlane(const QDomElement &plane);
    void SyncView(const uint8_t *image, int size);
    void ShowColumn(int column, bool show) const;
};
