#pragma once

#include <QByteArray>
#include <QPoint>
#include <QSize>

#include <optional>
#include <vector>

// A picture of a component, with the content of its bitmap file.
struct TPicture {
    enum TKind : uint8_t { FromPattern = 1, FromFile = 2 };
    TKind Kind = FromPattern;
    uint8_t Reserved = 0;
    QSize Size;
    QByteArray Bitmap;

    bool IsDot(QPoint place) const;                    // of one that was made from a pattern
    static int StoredLength(const QByteArray &bitmap); // as the bitmap says it
};

// The pictures of a panel, numbered from 1. They are kept in the panel's .LBF file. Copies share the bitmaps.
class TPictures {
public:
    // The number of the picture, which may be there already; 0 when it is no bitmap file.
    int Add(TPicture::TKind kind, const QByteArray &bitmap);
    const TPicture *Find(int number) const;
    bool IsEmpty() const { return m_Pictures.empty(); }

    QByteArray ToBytes() const;
    static std::optional<TPictures> FromBytes(const QByteArray &content); // nothing when it is damaged

private:
    std::vector<TPicture> m_Pictures;
};
