#pragma once

#include <vector>

// Lines that were inserted into a text or deleted from it. Each change has a unique number, which stays the
// same when the change is undone or redone. With this number, the breakpoints and bookmarks of deleted lines
// are found again when the deletion is undone.
struct TLineChange {
    int First; // the first inserted or deleted line; line numbers start at 1
    int Count; // number of lines; negative if they were deleted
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
