#pragma once

// The values of some bits in a configuration word, such as On(14) + Off(9) if bit 14 is 1 and bit 9 is 0.
// AreIn() checks whether a word has these values, and PutInto() changes the word accordingly.
struct TBits {
    int Mask = 0, Value = 0;

    constexpr bool AreIn(int word) const { return (word & Mask) == Value; }
    constexpr int PutInto(int word) const { return (word & ~Mask) | Value; }
    constexpr TBits operator+(TBits other) const { return {Mask | other.Mask, Value | other.Value}; }
};
constexpr TBits On(int bit) { return {1 << bit, 1 << bit}; }
constexpr TBits Off(int bit) { return {1 << bit, 0}; }
