#include "segmira/Pictures.h"

#include "segmira/Patterns.h"

#include <QtEndian>

#include <limits>

namespace {

constexpr int BitmapHead = 54;
constexpr size_t MaxPictures = std::numeric_limits<int16_t>::max();

// The header of a picture in the .LBF file. The bitmap follows it.
struct TEntry {
    quint8 Kind, Reserved;
    quint16_le Number, Width, Height;
    quint32_le Length;
};
static_assert(sizeof(TEntry) == 12);

int Number(const QByteArray &bitmap, int offset) {
    return qFromLittleEndian<qint32>(bitmap.constData() + offset);
}

// Reads the size from the header of a .bmp file. A negative height means that the first row is the top one.
QSize SizeOfBitmap(const QByteArray &bitmap) {
    return {Number(bitmap, 18) & 0xFFFF, int(std::abs(qint64(Number(bitmap, 22))) & 0xFFFF)};
}

// Returns false if the bitmap is too short for its size. Only checks pictures of the kind FromPattern,
// because IsDot() reads their pixels directly.
bool IsComplete(const TPicture &picture) {
    const qsizetype bits = qsizetype(PatternBitmapRow(picture.Size.width())) * picture.Size.height();
    return picture.Kind != TPicture::FromPattern || picture.Bitmap.size() >= PatternBitmapHead + bits;
}

} // namespace

bool TPicture::IsDot(QPoint offset) const {
    const int byte = PatternBitmapHead + offset.y() * PatternBitmapRow(Size.width()) + offset.x() / 8;
    return !(Bitmap[byte] & 0x80 >> offset.x() % 8);
}

int TPicture::StoredLength(const QByteArray &bitmap) { return bitmap.size() < 6 ? 0 : Number(bitmap, 2); }

int TPictures::Add(TPicture::TKind kind, const QByteArray &bitmap) {
    if (bitmap.size() < BitmapHead || !bitmap.startsWith("BM") ||
        TPicture::StoredLength(bitmap) != bitmap.size())
        return 0;
    for (size_t i = 0; i < m_Pictures.size(); ++i)
        if (m_Pictures[i].Kind == kind && m_Pictures[i].Bitmap == bitmap) return int(i + 1);
    const TPicture picture{kind, 0, SizeOfBitmap(bitmap), bitmap};
    if (m_Pictures.size() == MaxPictures || !IsComplete(picture)) return 0;
    m_Pictures.push_back(picture);
    return int(m_Pictures.size());
}

const TPicture *TPictures::Find(int number) const {
    return number > 0 && size_t(number) <= m_Pictures.size() ? &m_Pictures[number - 1] : nullptr;
}

QByteArray TPictures::ToBytes() const {
    const quint16_le count(m_Pictures.size());
    QByteArray content(reinterpret_cast<const char *>(&count), sizeof count);
    for (size_t i = 0; i < m_Pictures.size(); ++i) {
        const TPicture &picture = m_Pictures[i];
        const TEntry entry{picture.Kind,
                           picture.Reserved,
                           quint16_le(i + 1),
                           quint16_le(picture.Size.width()),
                           quint16_le(picture.Size.height()),
                           quint32_le(picture.Bitmap.size())};
        content.append(reinterpret_cast<const char *>(&entry), sizeof entry);
        content += picture.Bitmap;
    }
    return content;
}

std::optional<TPictures> TPictures::FromBytes(const QByteArray &content) {
    quint16_le count;
    if (content.size() < qsizetype(sizeof count)) return {};
    std::memcpy(&count, content.data(), sizeof count);
    TPictures pictures;
    qsizetype offset = sizeof count;
    for (int number = 1; number <= count; ++number) {
        TEntry entry;
        if (content.size() - offset < qsizetype(sizeof entry)) return {};
        std::memcpy(&entry, content.data() + offset, sizeof entry);
        offset += sizeof entry;
        const bool isKnown = entry.Kind == TPicture::FromPattern || entry.Kind == TPicture::FromFile;
        if (!isKnown || entry.Number != number || entry.Length > content.size() - offset) return {};
        pictures.m_Pictures.push_back({TPicture::TKind(entry.Kind), entry.Reserved,
                                       QSize(entry.Width, entry.Height), content.mid(offset, entry.Length)});
        if (!IsComplete(pictures.m_Pictures.back())) return {};
        offset += entry.Length;
    }
    return pictures;
}
