#pragma once

#include <QString>

#include <cstdint>
#include <vector>

// One segment of the LCD: the lines that drive it, its place on the panel and its picture. Copies of the
// editor exchange it through the clipboard just as it lies in memory.
struct _LCD {
    std::int8_t Com = 0, Seg = 0;
    std::uint8_t Unused[2] = {};
    std::int32_t X = 0, Y = 0;
    std::uint32_t Number = 0; // its place in the list when it was placed
    std::int32_t Width = 0, Height = 0;
    char Image[4096] = {};     // row after row; 1 and "1" are dark
    std::uint8_t Select = 0;   // 0 or 2
    std::uint8_t DrawRect = 0; // 1 when a frame is drawn around it, as around all that are selected
    std::uint8_t UnusedEnd[2] = {};

    bool IsDark(int column, int row) const {
        const char pixel = Image[row * Width + column];
        return pixel == 1 || pixel == '1';
    }
    bool HasValidSize() const; // an item without a picture has the size 0
    // Copies a picture of Width x Height pixels. If it has more pixels than Image can store, the lower rows
    // are cut off and Height becomes smaller.
    void SetImage(const QByteArray &pixels);
};
static_assert(sizeof(_LCD) == 4124);

// The items of the open panel. Their numbers count from 1.
class CLcdStore {
public:
    // 0, or the reason for which nothing was read; GetErrorText tells it, and the items are as before. With a
    // chip only panels for that chip are taken. A text beside 0: the panel was read, but its two files were
    // not saved together.
    int LoadLcdFile(const QString &fileName, const QString &chip);
    // The panel and the file beside it that holds the pictures: both or none. 1, or 0 with an error text.
    int Save(const QString &fileName);
    const QString &GetErrorText() const { return m_ErrorText; }
    bool HasChanged(const QString &fileName) const; // by somebody else, since it was read or saved

    int GetCount() const { return int(m_Items.size()); }
    const std::vector<_LCD> &Items() const { return m_Items; }
    _LCD GetLcdData(int number) const; // one without size when there is none of that number
    std::vector<_LCD> GetSelect() const;

    bool Add(const _LCD &item); // false when its size is impossible or the panel is full
    int Delete(int number);     // 1 when there was one
    void DeleteSelected();
    void Clear() { m_Items.clear(); }

    void SetLcdComSeg(int number, int com, int seg);
    void SetLcdPosition(int number, int x, int y);
    void SetLcdSelect(int number, bool selected);
    void ClearSelection();

    const QString &GetChipName() const { return m_ChipName; }
    void SetChipName(const QString &name) { m_ChipName = name; }

private:
    int Refuse(int reason, const QString &text);
    enum TPictures { Unreadable, OfAnotherPanel, Added };
    static TPictures LoadLCDXml2AddImage(const QByteArray &content, bool isNewer, std::vector<_LCD> &items);
    QByteArray LcdText() const;
    QByteArray LcdXml() const;
    bool Exists(int number) const { return number >= 1 && number <= GetCount(); }

    QString m_ErrorText, m_ChipName;
    QByteArray m_OnDisk; // the content of both files
    std::vector<_LCD> m_Items;
};
