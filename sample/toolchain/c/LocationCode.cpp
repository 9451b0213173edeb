// Part of TExpressionCode: access to memory locations.
#include "sample/toolchain/c/ExpressionCode.h"

#include <algorithm>

#include "tools/common/Text.h"

namespace fenncc {

static constexpr int PointerBank = 0x80;          // from here on, RAM is accessed through pointers
static const std::string UpperBanks = "STATUS,7"; // selects the upper two RAM banks for pointers
static const TValue TablePointer{false, "DPL", 0, 2, false};

TValueLocation TExpressionCode::LocationOf(const TVariable &variable) {
    TValueLocation place;
    place.registers = {false, variable.address ? "" : variable.label, variable.address.value_or(0), 0, false};
    place.space = variable.place == TVariable::Rom      ? TValueLocation::Rom
                  : variable.place == TVariable::RPlane ? TValueLocation::RPlane
                                                        : TValueLocation::Direct;
    place.bit = variable.bit;
    place.width = variable.type->kind == TType::Bit;
    return OfType(place, *variable.type);
}

TValueLocation TExpressionCode::OfType(TValueLocation place, const TType &type) {
    place.registers.size = type.Size();
    place.registers.isSigned = type.isSigned;
    const bool isFar =
        !place.pointer && place.registers.label.empty() && place.registers.number >= PointerBank;
    if (place.space == TValueLocation::Direct && isFar) place.space = TValueLocation::Pointed;
    return place;
}

TValueLocation TExpressionCode::LocationOf(TExpressionRef e) {
    if (e.kind == TKind::Variable) return LocationOf(*e.variable);
    TValueLocation place;
    if (e.kind == TKind::Member) {
        place = LocationOf(*e.left);
        (place.pointer ? place.offset : place.registers.number) += e.member->offset;
        place.bit = e.member->bit;
        place.width = e.member->width;
    } else if (e.left->kind == TKind::Number) { // a known address
        place.registers = ValueOf(*e.left, 2);
        place.registers.isLiteral = false;
        place.space = e.type->IsInRom() ? TValueLocation::Rom : TValueLocation::Direct;
    } else {
        place.pointer = e.left;
        place.space = e.type->IsInRom() ? TValueLocation::Rom : TValueLocation::Pointed;
    }
    return OfType(place, *e.type);
}

// Sets FSR to the first byte of the location, or DPL and DPH if it is in the ROM.
void TExpressionCode::Point(const TValueLocation &place) {
    const TValue &target = place.space == TValueLocation::Rom ? TablePointer : Fsr;
    if (place.pointer) {
        Into(*place.pointer, target);
        if (place.offset) Add(target, Literal(place.offset, target.size), false);
    } else {
        TValue address = place.registers;
        address.isLiteral = true;
        Copy(address, target);
    }
}

void TExpressionCode::NextByte(const TValueLocation &place) {
    if (place.space == TValueLocation::Pointed) return Emit("incf", "FSR,F");
    Emit("incf", "DPL,F");
    Emit("btfsc", Zero);
    Emit("incf", "DPH,F");
}

// These functions copy a byte of the location to W or from W. If it is accessed through a pointer, Point()
// and NextByte() must have selected the byte before.
void TExpressionCode::LoadByte(const TValueLocation &place, int index) {
    const bool isUpper = place.space == TValueLocation::Pointed && place.IsInUpperBanks();
    if (isUpper) Emit("bsf", UpperBanks);
    if (place.space == TValueLocation::RPlane)
        Emit("movrw", place.registers.Text(index));
    else if (place.space == TValueLocation::Rom)
        Emit("tabrl");
    else if (place.space == TValueLocation::Direct)
        Emit("movfw", place.registers.Text(index));
    else
        Emit(isUpper ? "movxw" : "movfw", "INDF");
    if (isUpper) Emit("bcf", UpperBanks);
}

void TExpressionCode::StoreByte(const TValueLocation &place, int index) {
    const bool isUpper = place.space == TValueLocation::Pointed && place.IsInUpperBanks();
    if (isUpper) Emit("bsf", UpperBanks);
    if (place.space == TValueLocation::RPlane)
        Emit("movwr", place.registers.Text(index));
    else if (place.space == TValueLocation::Direct)
        Emit("movwf", place.registers.Text(index));
    else
        Emit(isUpper ? "movwx" : "movwf", "INDF");
    if (isUpper) Emit("bcf", UpperBanks);
}

void TExpressionCode::Read(const TValueLocation &place, const TValue &target) {
    // The table pointer cannot be its own target: it is needed until the last byte has been read.
    if (place.space == TValueLocation::Rom && target.IsSame(TablePointer)) {
        const TValue copy = Temporary(target.size);
        Read(place, copy);
        return Copy(copy, target);
    }
    TValue bytes = place.registers;
    if (place.width > 0) bytes.size = (place.bit + place.width + 7) / 8, bytes.isSigned = false;
    const int size = std::min(bytes.size, target.size);
    if (place.space == TValueLocation::Direct && place.width == 1) {
        Emit("clrf", target.Text());
        Emit("btfsc", bytes.Text() + Format(",%d", place.bit));
        Emit("incf", target.Text() + ",F");
        return Copy({false, target.label, target.number, 1, false}, target);
    }
    if (place.space == TValueLocation::Direct) {
        Copy(bytes, target);
    } else {
        if (place.space != TValueLocation::RPlane) Point(place);
        for (int i = 0; i < size; ++i) {
            if (i > 0 && place.space != TValueLocation::RPlane) NextByte(place);
            LoadByte(place, i);
            Emit("movwf", target.Text(i));
        }
        Copy({false, target.label, target.number, size, bytes.isSigned}, target);
    }
    if (place.width == 0) return;
    const TValue field{false, target.label, target.number, size, false};
    if (place.bit > 0) Shift(field, Literal(place.bit, 1), true);
    if (place.width % 8) Combine("&", field, Literal((1 << place.width) - 1, size));
}

void TExpressionCode::Write(const TValueLocation &place, const TValue &value) {
    if (place.width > 0) return WriteBits(place, value);
    if (place.space == TValueLocation::Direct) return Copy(value, place.registers);
    if (place.space == TValueLocation::Pointed) Point(place);
    for (int i = 0; i < place.registers.size; ++i) {
        if (i > 0 && place.space == TValueLocation::Pointed) NextByte(place);
        Load(value.Byte(i));
        StoreByte(place, i);
    }
}

// Writes a bit or bit field. The other bits of the byte do not change, and no bit gets an intermediate value.
void TExpressionCode::WriteBits(const TValueLocation &place, const TValue &value) {
    if (place.space == TValueLocation::Pointed) Point(place);
    const bool isPointed = place.space == TValueLocation::Pointed;
    const bool hasBits = place.space != TValueLocation::RPlane && !(isPointed && place.IsInUpperBanks());
    const TByte first = value.Byte(0);
    if (place.width == 1 && hasBits) {
        const std::string bit = (isPointed ? "INDF" : place.registers.Text()) + Format(",%d", place.bit);
        if (first.isLiteral) return Emit(first.number & 1 ? "bsf" : "bcf", bit);
        Emit("btfsc", first.text + ",0");
        Emit("bsf", bit);
        Emit("btfss", first.text + ",0");
        return Emit("bcf", bit);
    }
    int width = place.width;
    for (int i = 0; width > 0; ++i, width -= 8) {
        const unsigned mask = ((1u << std::min(width, 8)) - 1) << place.bit;
        const TValue field = Temporary(1);
        Load(value.Byte(i));
        Emit("movwf", field.Text());
        if (place.bit > 0) Shift(field, Literal(place.bit, 1), false);
        Combine("&", field, Literal(mask, 1));
        LoadByte(place, i);
        Emit("andlw", Format("0x%02X", ~mask & 0xFF));
        Emit("iorwf", field.Text() + ",W");
        StoreByte(place, i);
        if (isPointed && width > 8) NextByte(place);
    }
}

} // namespace fenncc
