#pragma once

#include <QString>

#include <cstdint>
#include <vector>

// One segment of the LCD: the COM and SEG lines that drive it, its position on the panel and its picture.
// Several instances of Pixmira exchange items through the clipboard as plain bytes, so the layout of this
// structure must not change.
struct _LCD {
    std::int8_t Com = 0, Seg = 0;
    std::uint8_t Unused[2] = {};
    std::int32_t X = 0, Y = 0;
    std::uint32_t Number = 0; // the number of items before this one was placed; 0 in a dot matrix
    std::int32_t Width = 0, Height = 0;
    char Image[4096] = {};     // one byte for each pixel, row by row; 1 and '1' are dark
    std::uint8_t Select = 0;   // 2 if the item is selected, otherwise 0
    std::uint8_t DrawRect = 0; // 1 if the item has a frame, which is the case while it is selected
    std::uint8_t UnusedEnd[2] = {};

    bool IsDark(int column, int row) const {
        const char pixel = Image[row * Width + column];
        return pixel == 1 || pixel == '1';
    }
    bool HasValidSize() const; // also true for 0 x 0, the size of items without a picture
    // Copies a picture of Width x Height pixels. If it has more pixels than Image can store, the lower rows
    // are cut off and Height becomes smaller.
    void SetImage(const QByteArray &pixels);
};
static_assert(sizeof(_LCD) == 4124);

// The items of the open panel. Item numbers start at 1.
class CLcdStore {
public:
    // Reads a panel from its .lcd file and the picture file next to it. If "chip" is neither "" nor "0", the
    // panel must be for this chip. Returns 0 if the panel has been read. GetErrorText() then returns a
    // warning if the two files were not saved together. If the panel cannot be read, returns an error code
    // and keeps the old items, and GetErrorText() returns the reason.
    int LoadLcdFile(const QString &fileName, const QString &chip);
    // Writes the .lcd file and the picture file. Old files are only replaced after both new files have
    // been written completely. Returns 1 if this succeeds. Otherwise returns 0, and GetErrorText() returns
    // the reason.
    int Save(const QString &fileName);
    const QString &GetErrorText() const { return m_ErrorText; }
    // Returns true if another program has changed the panel's files since this object loaded or saved them.
    bool HasChanged(const QString &fileName) const;

    int GetCount() const { return int(m_Items.size()); }
    const std::vector<_LCD> &Items() const { return m_Items; }
    _LCD GetLcdData(int number) const; // returns an empty item if the number does not exist
    std::vector<_LCD> GetSelect() const;

    bool Add(const _LCD &item); // returns false if the item's size is invalid or the panel is full
    int Delete(int number);     // returns 1, or 0 if the number does not exist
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
    enum TImageResult { Unreadable, DoNotMatch, Added };
    static TImageResult LoadLCDXml2AddImage(const QByteArray &content, bool isNewer,
                                            std::vector<_LCD> &items);
    QByteArray LcdText() const;
    QByteArray LcdXml() const;
    bool Exists(int number) const { return number >= 1 && number <= GetCount(); }

    QString m_ErrorText, m_ChipName;
    QByteArray m_OnDisk; // the content of both files when they were last loaded or saved
    std::vector<_LCD> m_Items;
};
