#include "ide/variables/FPlane.h"

#include <algorithm>

int TFPlane::Begin(int bank) const {
    int begin = 0;
    for (int i = 0; i < bank; ++i)
        begin += Banks[i].Size;
    return begin;
}

int TFPlane::BankOf(int index) const {
    int bank = 3;
    while (bank > 0 && (!Banks[bank].Size || index < Begin(bank)))
        --bank;
    return bank;
}

int TFPlane::IndexOfTableAddress(int address) const {
    // For chips with two banks, some compilers start the second bank at the table address 0x100, whatever the
    // size of the first bank is.
    if (!Banks[2].Size && !Banks[3].Size && Banks[0].Size && address >= 0x100 && address >= Size())
        address = Banks[0].Size + (address - 0x100) % Banks[0].Size;
    const int bank = BankOf(address);
    return bank ? address + Banks[bank].Start : address;
}

int TFPlane::Advance(int index, int bytes) const {
    for (int bank = BankOf(index); bank < 3 && Banks[bank + 1].Size; ++bank) {
        const int end = Begin(bank + 1);
        if (index + bytes < end) break;
        bytes -= end - index;
        index = end + Banks[bank + 1].Start + (bank == 0 ? BitsAtBank1 : 0);
    }
    return index + bytes;
}

std::vector<TFPlane::TPart> TFPlane::Parts(int index, int size) const {
    std::vector<TPart> parts;
    while (size > 0 && index >= 0 && index < Size()) {
        const int bank = BankOf(index), first = AddressInBank(index);
        const int bytes = std::min(size, Banks[bank].Size - first);
        parts.push_back({bank, first, first + bytes - 1});
        index = Advance(index, bytes);
        size -= bytes;
    }
    return parts;
}
