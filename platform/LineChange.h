#pragma once

#include <vector>

// Lines that come into a text or go from it. Each change has a number of its own, which it keeps when it is
// undone or done again: what went with it comes back with it.
struct TLineChange {
    int First; // of those lines, from 1
    int Count; // below 0: they go
    int Number = NewNumber();

    TLineChange Undone() const { return {First, -Count, Number}; }
    bool operator==(const TLineChange &) const = default;

private:
    static int NewNumber() {
        static int last = 0;
        return ++last;
    }
};
using TLineChanges = std::vector<TLineChange>;
