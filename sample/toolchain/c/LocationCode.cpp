// Part of TExpressionCode: access to memory locations.
#include "sample/toolchain/c/ExpressionCode.h"

#include <algorithm>

#include "tools/common/Text.h"

namespace fenncc {

static constexpr int PointerBank = 0x80;          // RAM from this address on is accessed through pointers
static const std::string UpperBanks = "STATUS,7"; // selects the upper two RAM banks for pointers
static const TValue TablePointer{false, "DPL", 0, 2, false};

TValueLocation TExpressionCode::LocationOf(const TVariable &variable) {
    TValueLocation location;
    location.registers = {false, variable.address ? "" : variable.label, variable.address.value_or(0), 0,
                          false};
    location.space = variable.memory == TVariable::Rom      ? TValueLocation::Rom
                     : variable.memory == TVariable::RPlane ? TValueLocation::RPlane
                                                            : TValueLocation::Direct;
    location.bit = variable.bit;
    location.width = variable.type->kind == TType::Bit;
    return OfType(location, *variable.type);
}

TValueLocation TExpressionCode::OfType(TValueLocation location, const TType &type) {
    location.registers.size = type.Size();
    location.registers.isSigned = type.isSigned;
    const bool isFar =
        !location.pointer && location.registers.label.empty() && location.registers.number >= PointerBank;
    if (location.space == TValueLocation::Direct && isFar) location.space = TValueLocation::Pointed;
    return location;
}

TValueLocation TExpressionCode::LocationOf(TExpressionRef e) {
    if (e.kind == TKind::Variable) return LocationOf(*e.variable);
    TValueLocation location;
    if (e.kind == TKind::Member) {
        location = LocationOf(*e.left);
        if (location.pointer)
            location.offset += e.member->offset;
        else
            location.registers.number += e.member->offset;
        location.bit = e.member->bit;
        location.width = e.member->width;
    } else if (e.left->kind == TKind::Number) { // the address is known
        location.registers = ValueOf(*e.left, 2);
        location.registers.isLiteral = false;
        location.space = e.type->IsInRom() ? TValueLocation::Rom : TValueLocation::Direct;
    } else {
        location.pointer = e.left;
        location.space = e.type->IsInRom() ? TValueLocation::Rom : TValueLocation::Pointed;
    }
    return OfType(location, *e.type);
}

// Sets the pointer register to the first byte of the location: FSR for the RAM, DPL and DPH for the ROM.
void TExpressionCode::Point(const TValueLocation &location) {
    const TValue &target = location.space == TValueLocation::Rom ? TablePointer : Fsr;
    if (location.pointer) {
        ComputeInto(*location.pointer, target);
        if (location.offset) Add(target, Literal(location.offset, target.size), false);
    } else {
        TValue address = location.registers;
        address.isLiteral = true;
        Copy(address, target);
    }
}

void TExpressionCode::NextByte(const TValueLocation &location) {
    if (location.space == TValueLocation::Pointed) return Emit("incf", "FSR,F");
    Emit("incf", "DPL,F");
    Emit("btfsc", Zero);
    Emit("incf", "DPH,F");
}

// These functions copy a byte of the location to W or from W. If the location is accessed through a pointer,
// select the byte with Point() or NextByte() first.
void TExpressionCode::LoadByte(const TValueLocation &location, int index) {
    const bool isUpper = location.space == TValueLocation::Pointed && location.IsInUpperBanks();
    if (isUpper) Emit("bsf", UpperBanks);
    if (location.space == TValueLocation::RPlane)
        Emit("movrw", location.registers.Text(index));
    else if (location.space == TValueLocation::Rom)
        Emit("tabrl");
    else if (location.space == TValueLocation::Direct)
        Emit("movfw", location.registers.Text(index));
    else
        Emit(isUpper ? "movxw" : "movfw", "INDF");
    if (isUpper) Emit("bcf", UpperBanks);
}

void TExpressionCode::StoreByte(const TValueLocation &location, int index) {
    const bool isUpper = location.space == TValueLocation::Pointed && location.IsInUpperBanks();
    if (isUpper) Emit("bsf", UpperBanks);
    if (location.space == TValueLocation::RPlane)
        Emit("movwr", location.registers.Text(index));
    else if (location.space == TValueLocation::Direct)
        Emit("movwf", location.registers.Text(index));
    else
        Emit(isUpper ? "movwx" : "movwf", "INDF");
    if (isUpper) Emit("bcf", UpperBanks);
}

void TExpressionCode::Read(const TValueLocation &location, const TValue &target) {
    // A value in the ROM cannot be read directly into the table pointer, because the table pointer is needed
    // until the last byte has been read.
    if (location.space == TValueLocation::Rom && target.IsSame(TablePointer)) {
        const TValue copy = Temporary(target.size);
        Read(location, copy);
        return Copy(copy, target);
    }
    TValue bytes = location.registers;
    if (location.width > 0) bytes.size = (location.bit + location.width + 7) / 8, bytes.isSigned = false;
    const int size = std::min(bytes.size, target.size);
    if (location.space == TValueLocation::Direct && location.width == 1) {
        Emit("clrf", target.Text());
        Emit("btfsc", bytes.Text() + Format(",%d", location.bit));
        Emit("incf", target.Text() + ",F");
        return Copy({false, target.label, target.number, 1, false}, target);
    }
    if (location.space == TValueLocation::Direct) {
        Copy(bytes, target);
    } else {
        if (location.space != TValueLocation::RPlane) Point(location);
        for (int i = 0; i < size; ++i) {
            if (i > 0 && location.space != TValueLocation::RPlane) NextByte(location);
            LoadByte(location, i);
            Emit("movwf", target.Text(i));
        }
        Copy({false, target.label, target.number, size, bytes.isSigned}, target);
    }
    if (location.width == 0) return;
    const TValue field{false, target.label, target.number, size, false};
    if (location.bit > 0) Shift(field, Literal(location.bit, 1), true);
    if (location.width % 8) Combine("&", field, Literal((1 << location.width) - 1, size));
}

void TExpressionCode::Write(const TValueLocation &location, const TValue &value) {
    if (location.width > 0) return WriteBits(location, value);
    if (location.space == TValueLocation::Direct) return Copy(value, location.registers);
    if (location.space == TValueLocation::Pointed) Point(location);
    for (int i = 0; i < location.registers.size; ++i) {
        if (i > 0 && location.space == TValueLocation::Pointed) NextByte(location);
        Load(value.Byte(i));
        StoreByte(location, i);
    }
}

// Writes a bit or bit field. The other bits of the byte do not change, and no bit gets an intermediate value.
void TExpressionCode::WriteBits(const TValueLocation &location, const TValue &value) {
    if (location.space == TValueLocation::Pointed) Point(location);
    const bool isPointed = location.space == TValueLocation::Pointed;
    const bool hasBits =
        location.space != TValueLocation::RPlane && !(isPointed && location.IsInUpperBanks());
    const TByte first = value.Byte(0);
    if (location.width == 1 && hasBits) {
        const std::string bit =
            (isPointed ? "INDF" : location.registers.Text()) + Format(",%d", location.bit);
        if (first.isLiteral) return Emit(first.number & 1 ? "bsf" : "bcf", bit);
        Emit("btfsc", first.text + ",0");
        Emit("bsf", bit);
        Emit("btfss", first.text + ",0");
        return Emit("bcf", bit);
    }
    int width = location.width;
    for (int i = 0; width > 0; ++i, width -= 8) {
        const unsigned mask = ((1u << std::min(width, 8)) - 1) << location.bit;
        const TValue field = Temporary(1);
        Load(value.Byte(i));
        Emit("movwf", field.Text());
        if (location.bit > 0) Shift(field, Literal(location.bit, 1), false);
        Combine("&", field, Literal(mask, 1));
        LoadByte(location, i);
        Emit("andlw", Format("0x%02X", ~mask & 0xFF));
        Emit("iorwf", field.Text() + ",W");
        StoreByte(location, i);
        if (isPointed && width > 8) NextByte(location);
    }
}

} // namespace fenncc
