#pragma once

#include <QString>

#include <bitset>

// Characters from U+0100 on belong to no set: the scans pass them over.
using TCharSet = std::bitset<256>;
inline bool IsInSet(QChar c, const TCharSet &set) { return c.unicode() < set.size() && set[c.unicode()]; }

// What a C expression under the mouse is made of, whatever the highlighter calls a word.
void PrepareIdentChars2(TCharSet &identifier, TCharSet &white);

// The first position at or after (the last at or before) start, counting from 1, whose character is in the
// set; 0 when there is none. "." and "->" join words, so they never count.
int StrScanForCharInSet2(const QString &line, int start, const TCharSet &set);
int StrRScanForCharInSet2(const QString &line, int start, const TCharSet &set);
