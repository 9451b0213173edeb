#pragma once

// Some bits of a configuration word with the values that they have, or get. For example,
// On(14) + Off(9) stands for a word with bit 14 set and bit 9 clear.
struct TBits {
    int Mask = 0, Value = 0;

    constexpr bool AreIn(int word) const { return (word & Mask) == Value; }
    constexpr int PutInto(int word) const { return (word & ~Mask) | Value; }
    constexpr TBits operator+(TBits other) const { return {Mask | other.Mask, Value | other.Value}; }
};
constexpr TBits On(int bit) { return {1 << bit, 1 << bit}; }
constexpr TBits Off(int bit) { return {1 << bit, 0}; }
