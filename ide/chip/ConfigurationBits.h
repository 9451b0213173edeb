#pragma once

// Some bits of a configuration word and their values, as a condition (AreIn) or as a change (PutInto). For
// example, On(14) + Off(9) means that bit 14 is 1 and bit 9 is 0.
struct TBits {
    int Mask = 0, Value = 0;

    constexpr bool AreIn(int word) const { return (word & Mask) == Value; }
    constexpr int PutInto(int word) const { return (word & ~Mask) | Value; }
    constexpr TBits operator+(TBits other) const { return {Mask | other.Mask, Value | other.Value}; }
};
constexpr TBits On(int bit) { return {1 << bit, 1 << bit}; }
constexpr TBits Off(int bit) { return {1 << bit, 0}; }
