#include "tools/generate/DeviceId.h"

#include "tools/common/Numbers.h"
#include "tools/generate/ChipGroups.h"

#include <algorithm>

namespace {

using TWord = std::uint16_t;

constexpr TWord ReuseMark = 0x3000; // bits that are set in the checksum of a second program

// A simple layout of the device ID: its number of words, and the indexes of its values. The checksum of a
// second program (see TImageOptions::IsReuseActive) is at the index ReuseSum, any other checksum is at the
// index Sum.
struct TLayout {
    int Length, Config, Id, Product, ReuseSum, Sum;
};
constexpr TLayout FourWords = {4, 0, 2, 2, 1, 3};
constexpr TLayout ShortLayouts[] = {{5, 1, 2, 3, 0, 4}, {6, 2, 4, 4, 3, 5}, {8, 4, 6, 6, 5, 7}};
constexpr TLayout PlainLayouts[] = {{16, 0, 10, 10, 9, 8}, {31, 15, 25, 25, 24, 23}, {32, 0, 10, 10, 9, 8}};

class TDeviceIdWriter {
public:
    TDeviceIdWriter(const TImageOptions &options, std::string_view chipText, TWord checksum)
        : m_Options(options), m_ChipText(chipText), m_Checksum(checksum),
          m_Words(static_cast<std::size_t>(std::max(options.DeviceIdLength, 4))) {}

    TDeviceId Write(bool isRawImage) {
        const int length = std::max(m_Options.DeviceIdLength, 0);
        if (length > 0) WriteLayout(isRawImage);
        m_Words.resize(static_cast<std::size_t>(length));
        if (m_ConfigIndex >= length) m_ConfigIndex = -1;
        return {std::move(m_Words), m_Checksum, m_ConfigIndex, std::move(m_IdIndexes)};
    }

private:
    void WriteLayout(bool isRawImage) {
        const int length = m_Options.DeviceIdLength, icType = m_Options.IcType;
        for (const TLayout &layout : ShortLayouts)
            if (layout.Length == length) return WriteShort(layout);
        if (length == 16 && HasLibraryLayout16(icType)) return WriteLibrary16();
        if (length == 32 && HasLibraryLayout32(icType) && !isRawImage) return WriteLibrary32();
        for (const TLayout &layout : PlainLayouts)
            if (layout.Length == length) return WritePlain(layout);
        if (!isRawImage && StartsWithSum(icType, m_ChipText)) return WriteChecksumFirst();
        WriteShort(FourWords);
    }

    void WriteShort(const TLayout &layout) {
        Fill(m_Options.BlankWord(), layout.Length);
        const bool hasIds = m_Options.BlankWord() == 0x3FFF;
        if (hasIds) {
            PutConfig(layout.Config);
            m_Words[layout.Product] = LowWord(m_Options.ProductId);
            PutId(layout.Id, layout.Id == layout.Product ? m_Options.ProductId | m_Options.IdNumber
                                                         : m_Options.IdNumber);
        }
        const bool isReused = hasIds && m_Options.IsReuseActive();
        if (isReused && layout.Length != 5) m_Checksum |= ReuseMark;
        m_Words[isReused ? layout.ReuseSum : layout.Sum] = m_Checksum;
    }

    void WritePlain(const TLayout &layout) {
        Fill(m_Options.BlankWord(), layout.Length);
        PutConfig(layout.Config);
        PutId(layout.Id, m_Options.ProductId | m_Options.IdNumber);
        if (m_Options.IsReuseActive())
            m_Words[layout.ReuseSum] = (m_Checksum & 0x0FFF) | ReuseMark;
        else
            m_Words[layout.Sum] = m_Checksum;
    }

    void WriteChecksumFirst() {
        Fill(m_Options.BlankWord(), 4);
        m_Words[0] = m_Checksum;
        PutId(1, HasIdInIcType() ? m_Options.IcType : m_Options.IdNumber | 0xF000);
        m_Words[2] = 0xFFFF;
        PutConfig(3);
    }

    void WriteLibrary16() {
        const int icType = m_Options.IcType;
        if (IsBrant17GroupOrJolo02(m_ChipText)) return WriteLibraryOfBrant17();
        const bool isWide = HasWideLibrary16(icType);
        WriteLibraryWords(isWide ? m_Options.BlankWord() : 0x3FFF);
        if (!m_Options.IsReuseActive())
            m_Words[6] = m_Checksum;
        else
            m_Words[7] = isWide ? m_Checksum : m_Checksum & 0x3FFF;
    }

    void WriteLibrary32() {
        const int icType = m_Options.IcType;
        if (HasLibraryOfBrant08(icType, m_ChipText)) {
            GetDeviceIDValue20();
            if (m_Options.LibInforAddress != 0) m_Words[11] = 0x01FF;
            m_Words[8] = m_Words[9] = 0;
        } else if (HasNewerLibrary32(icType)) {
            GetDeviceIDValue20();
            m_Words[5] = 7;
            std::fill(m_Words.begin() + 8, m_Words.begin() + 16, TWord{0});
        } else {
            WriteLibraryWords(0x3FFF);
            m_Words[6] = m_Checksum;
        }
    }

    void WriteLibraryWords(TWord fill) {
        Fill(fill, m_Options.DeviceIdLength);
        m_Words[m_Options.LibInforAddress != 0 ? 11 : 0] = 0x01FF;
        PutConfig(1);
        PutId(2, HasIdInIcType() ? m_Options.IcType : ShortId());
        PutId(3, (fill & 0xFFF0) | HighId());
        m_Words[5] = LowWord(m_Options.ProductId);
        if (m_Options.DataRom != 0 || m_Options.DataRomAddr != "0_0") m_Words[10] = DataRomWord();
    }

    void WriteLibraryOfBrant17() {
        Fill(m_Options.BlankWord(), 16);
        m_Words[m_Options.LibInforAddress != 0 ? 11 : 0] = 0xFFFF;
        PutConfig(1);
        PutId(2, HasIdInIcType() ? (m_Options.IdNumber & 0x0FFF) | 0xA000 : m_Options.IdNumber | 0xF000);
        m_Words[3] = 0xFFFF;
        m_Words[m_Options.IsReuseActive() ? 6 : 5] = m_Checksum;
    }

    // Writes the words that the newer 32-word layouts have in common.
    void GetDeviceIDValue20() {
        Fill(0xFFFF, 32);
        if (m_Options.LibInforAddress == 0) m_Words[0] = 0;
        PutConfig(1);
        PutId(2, ShortId());
        PutId(3, HighId());
        m_Words[4] = 0;
        m_Words[6] = m_Checksum;
    }

    // Returns a word that contains DataRom, the number of data blocks in the ROM. DataRomAddr selects the
    // bits in which this number is stored: "8_11" for bits 8 to 11.
    TWord DataRomWord() const {
        const std::string_view field = m_Options.DataRomAddr;
        const auto split = std::min(field.find('_'), field.size());
        const int shift = ReadNumber(field.substr(0, split)).value_or(0);
        const int highestBit = split < field.size() ? ReadNumber(field.substr(split + 1)).value_or(0) : 0;
        if (shift < 0 || shift > 15 || highestBit < 0) return 0;
        return LowWord(static_cast<std::uint32_t>(m_Options.DataRom) << shift &
                       ((2u << std::min(highestBit, 15)) - 1));
    }

    void PutConfig(int index) {
        m_Words[index] = m_Options.Config();
        m_ConfigIndex = index;
    }
    void PutId(int index, int id) {
        m_Words[index] = LowWord(id);
        m_IdIndexes.push_back(index);
    }

    template <class Number> static TWord LowWord(Number value) { return static_cast<TWord>(value); }
    void Fill(TWord word, int count) { std::fill_n(m_Words.begin(), count, word); }
    bool HasIdInIcType() const { return (m_Options.IcType & 0xF000) == 0xA000; }
    TWord ShortId() const { return LowWord((m_Options.IdNumber & 0x30FF) | 0x0800); }
    TWord HighId() const { return LowWord(m_Options.IdNumber >> 8 & 0xF); }

    const TImageOptions &m_Options;
    std::string_view m_ChipText;
    TWord m_Checksum;
    std::vector<TWord> m_Words;
    int m_ConfigIndex = -1;
    std::vector<int> m_IdIndexes;
};

} // namespace

TDeviceId MakeDeviceId(const TImageOptions &options, std::string_view chipText, std::uint16_t checksum,
                       bool isRawImage) {
    return TDeviceIdWriter(options, chipText, checksum).Write(isRawImage);
}
