#pragma once

#include <QByteArray>
#include <QString>

#include <vector>

// A pattern: a small picture that the user can place on the panel as often as he likes.
struct Patmap {
    // One byte for each pixel, row by row. Empty if the size is not valid or if some rows are missing.
    QByteArray Bits;
    int Width = 0, Height = 0, Depth = 8;

    // Returns the colour of a pixel as 0xRRGGBB. Pixels with the value 0 are not drawn.
    static unsigned ColorOf(char pixel);
};

// The patterns of one pattern file. Pattern numbers start at 1.
class CPatStore {
public:
    // Returns 0 if the file has been read. Otherwise returns an error code and keeps the old patterns, and
    // GetErrorText() returns the reason.
    int LoadPatFile(const QString &fileName);
    const QString &GetErrorText() const { return m_ErrorText; }

    int GetPatCount() const { return int(m_Patterns.size()); }
    bool GetPattern(int number, Patmap &pattern) const; // returns false if the number does not exist

private:
    QString m_ErrorText;
    std::vector<Patmap> m_Patterns;
};
