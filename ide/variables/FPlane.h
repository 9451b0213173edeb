#pragma once

#include <array>
#include <vector>

// Where the bytes of the F-plane lie. Its banks stand one behind the other in one image; an index in that
// image is how everybody names a byte. Pointers and assembler symbols hold such an index. The C compiler's
// variable table counts in its own way: behind a bank's last byte comes the next bank's start, because the
// bytes below it are the same in all banks.
class TFPlane {
public:
    struct TBank {
        int Start = 0, Size = 0;
    };
    struct TPart { // of an object, inside one bank
        int Bank = 0, First = 0, Last = 0;
    };

    std::array<TBank, 4> Banks;
    int BitsAtBank1 = 0; // bytes that the linker keeps for bits where bank 1 starts

    int Size() const { return Begin(4); }
    int Begin(int bank) const; // its first byte in the image
    int BankOf(int index) const;
    int AddressInBank(int index) const { return index - Begin(BankOf(index)); }

    int IndexOfTableAddress(int address) const;
    // The byte that lies so many bytes behind another one of the same object.
    int Advance(int index, int bytes) const;
    std::vector<TPart> Parts(int index, int size) const; // of an object; none outside the image
};
