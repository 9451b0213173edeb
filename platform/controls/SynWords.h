#pragma once

#include <QString>

#include <bitset>

// A set of characters below U+0100. Other characters are never in a set, so the functions below skip them.
using TCharSet = std::bitset<256>;
inline bool IsInSet(QChar c, const TCharSet &set) { return c.unicode() < set.size() && set[c.unicode()]; }

// Fills the sets that are used to find the C expression under the mouse, independently of the highlighter:
// "identifier" receives letters, digits and "_", "white" all other characters.
void PrepareIdentChars2(TCharSet &identifier, TCharSet &white);

// Search a line for a character in the set. The first function returns the first position at or after
// "start", the second one the last position at or before "start". Positions start at 1; 0 if there is no such
// character. "." and "->" are skipped, because they connect the parts of an expression.
int StrScanForCharInSet2(const QString &line, int start, const TCharSet &set);
int StrRScanForCharInSet2(const QString &line, int start, const TCharSet &set);
