#pragma once

#include <QDomElement>
#include <QString>

#include <array>
#include <cstdint>
#include <vector>

class TRegisterObject;

// A register, or a bit field in a register.
struct _RegNode {
    QString Name;               // includes the address and bits: "03.2 ZFLAG", "0C.0~3 PWMDIV", "05 PORTA"
    uint16_t OldValue = 0xFFFF; // the value before the last update
    uint16_t Value = 0;
    QString HexText, ValueText;
    QString BinText; // "" for 16-bit registers, whose binary values would be too long for the screen
    int Address = 0; // address in the plane; for a 16-bit register, the address of its low byte
    int BitStart = 0, BitCount = 0;
    int Mask = 0; // if above 0xFF, this is a 16-bit register with its high byte at the next address
    QString ExtraText;

    int ByteCount() const { return Mask > 0xFF && Mask < 0x10000 ? 2 : 1; }
};

// Interface for a view that shows the registers of a plane, such as the register tree.
class TRegisterView {
public:
    virtual ~TRegisterView() = default;
    virtual void BuildTree(const TRegisterObject &plane) = 0; // creates the rows for plane.Registers
    // Shows the new values of plane.Registers. If several registers share an address, their parent row shows
    // the whole byte from "image".
    virtual void SyncTree(const TRegisterObject &plane, const uint8_t *image, int size) = 0;
    // Updates the parent rows, which show whole bytes, from plane.ValueImage.
    virtual void RefreshAddressNodes(const TRegisterObject &plane) = 0;
    virtual void ShowColumn(int column, bool show) = 0; // 1 for binary, 2 for hexadecimal, 3 for the value
};

// A plane of the chip's data memory and the registers in it.
class TRegisterObject {
public:
    std::vector<_RegNode> Registers;
    int Size = 0;                             // the last address of the plane, plus 1
    int StartAddress = 0;                     // the first address of the plane
    int ReservedStart = 0, ReservedCount = 0; // a range of addresses that do not exist
    std::array<uint8_t, 256> ValueImage;      // the bytes that the view shows
    TRegisterView *View = nullptr;            // not owned

    TRegisterObject() { ValueImage.fill(0xFF); }

    // Reads a plane from the chip's description. "plane" is 0 for FPlane1, 1 for FPlane2, 2 for RPlane, 3 for
    // EEPROM, 10 for FPlane3, and 11 for FPlane4. Returns 1 for success, 0 if the chip does not have this
    // plane, or -1 if there is no file. If the description is damaged, shows a message and returns 0.
    int LoadFromFile(const QString &path, int plane);
    int LoadFromRoot(const QDomElement &root, int plane); // like LoadFromFile(), for a parsed description

    void ResetValues();
    void UpdateFromImage(const uint8_t *image, int size); // registers outside of the image keep their values
    // Returns the byte at this address, with the bits in "mask" taken from newValue.
    int MergeBitField(int address, int newValue, int mask) const;

    // Finds the position in Registers for a new register with this name. Returns true if the register has to
    // be appended, or false if it has to be inserted before the register at "index".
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
