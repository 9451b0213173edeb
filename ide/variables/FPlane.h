#pragma once

#include <array>
#include <vector>

// The layout of the F-plane, the part of the chip's RAM that contains the registers and most variables.
//
// Its banks are stored one after another in one image. A byte is identified by its index in this image.
// Pointers in the program contain this index, and so do the symbol tables of the assembler.
//
// Only the C compiler's variable table numbers the bytes differently. In all banks except the first, it
// counts from the bank's Start, because the bytes below Start are the same in all banks. For example, if each
// bank has 0x80 bytes, the table address 0x80 is the byte at the Start of bank 1, and 0x100 is the byte at
// the Start of bank 2.
class TFPlane {
public:
    struct TBank { // Start is the address of the first byte that is not the same in all banks
        int Start = 0, Size = 0;
    };
    struct TPart { // the part of a variable that is in one bank; First and Last are addresses in this bank
        int Bank = 0, First = 0, Last = 0;
    };

    std::array<TBank, 4> Banks;
    int BitsAtBank1 = 0; // bytes at the Start of bank 1 that the linker reserves for bit variables

    int Size() const { return Begin(4); }
    int Begin(int bank) const; // the index of the bank's first byte
    int BankOf(int index) const;
    int AddressInBank(int index) const { return index - Begin(BankOf(index)); }

    int IndexOfTableAddress(int address) const;
    // Returns the index of the byte that is "bytes" after the byte at "index" in the same variable. This can
    // be more than index + bytes, because a variable that reaches the end of a bank continues at the Start of
    // the next bank. In bank 1, it continues after the bit variables.
    int Advance(int index, int bytes) const;
    // Returns the parts of the variable that starts at this index. Omits bytes outside of the image.
    std::vector<TPart> Parts(int index, int size) const;
};
