#pragma once

#include <vector>

// Lines that were inserted into a text or deleted from it. Each change has its own number, and keeps it when
// it is undone or repeated. So if a deletion is undone, the breakpoints and bookmarks of the deleted lines
// can be restored.
struct TLineChange {
    int First; // the first inserted or deleted line, from 1
    int Count; // how many lines; negative if they were deleted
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
