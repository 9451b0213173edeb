#pragma once

#include <QByteArray>
#include <QString>

#include <vector>

// A small picture from which items are placed.
struct Patmap {
    QByteArray Bits; // a byte for each pixel, row after row; empty when the file did not hold all rows
    int Width = 0, Height = 0, Depth = 8;

    // As numbers 0xRRGGBB; a pixel of 0 is not drawn.
    static unsigned ColorOf(char pixel);
};

// The patterns of one pattern file. Their numbers count from 1.
class CPatStore {
public:
    // 0, or the reason for which nothing was read; GetErrorText tells it, and the patterns are as before.
    int LoadPatFile(const QString &fileName);
    const QString &GetErrorText() const { return m_ErrorText; }

    int GetPatCount() const { return int(m_Patterns.size()); }
    bool GetPattern(int number, Patmap &pattern) const; // false when there is none of that number

private:
    QString m_ErrorText;
    std::vector<Patmap> m_Patterns;
};
