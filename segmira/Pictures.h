#pragma once

#include <QByteArray>
#include <QPoint>
#include <QSize>

#include <optional>
#include <vector>

// The picture of a component.
struct TPicture {
    enum TKind : uint8_t { FromPattern = 1, FromFile = 2 }; // FromFile: also for pictures from the clipboard
    TKind Kind = FromPattern;
    uint8_t Reserved = 0;
    QSize Size;
    QByteArray Bitmap; // the content of a .bmp file; for the kind FromPattern, see PatternBitmap()

    bool IsDot(QPoint position) const; // only call this for the kind FromPattern
    // Returns the file size that is stored in the header of the .bmp file, or 0 if the header is incomplete.
    static int StoredLength(const QByteArray &bitmap);
};

// The pictures of a panel. Their numbers start at 1. They are stored in the panel's .LBF file.
class TPictures {
public:
    // Adds a picture if it does not exist yet, and returns its number. Returns 0 if the bitmap is not the
    // content of a .bmp file, or if there are too many pictures.
    int Add(TPicture::TKind kind, const QByteArray &bitmap);
    const TPicture *Find(int number) const; // null if the number does not exist
    bool IsEmpty() const { return m_Pictures.empty(); }

    QByteArray ToBytes() const;
    // Returns no value if the content is damaged.
    static std::optional<TPictures> FromBytes(const QByteArray &content);

private:
    std::vector<TPicture> m_Pictures;
};
