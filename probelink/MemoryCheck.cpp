#include "probelink/MemoryCheck.h"

#include <cstdio>
#include <vector>

namespace {

class TReport {
public:
    TReport(bool isWanted, const char *name, const char *head)
        : m_File(isWanted ? std::fopen(name, "w") : nullptr) {
        if (m_File) std::fputs(head, m_File);
    }
    ~TReport() {
        if (m_File) std::fclose(m_File);
    }
    TReport(const TReport &) = delete;

    // Writes a line to the report. Returns true if both values are equal.
    bool Compare(const char *format, unsigned address, unsigned written, unsigned read) {
        if (m_File) std::fprintf(m_File, format, address, written, read, written == read ? 'Y' : 'N');
        return written == read;
    }
    void End(const char *line) {
        if (m_File) std::fputs(line, m_File);
    }

private:
    std::FILE *m_File;
};

bool TestRom(TBoard &board, size_t words, bool writeReport) {
    std::vector<uint8_t> saved(words * 2), pattern, read(words * 2);
    if (!board.ReadRom(saved.data(), saved.size())) return false; // never overwrite memory without a backup
    while (pattern.size() < saved.size())
        pattern.insert(pattern.end(), {0x55, 0x2A});
    bool isGood = board.WriteRom(pattern.data(), pattern.size()) && board.ReadRom(read.data(), read.size());

    TReport report(writeReport, "ROMver.dat", "Addr  WriV  ReaV  Pass\n====  ====  ====  ====\n");
    const auto word = [](const std::vector<uint8_t> &bytes, size_t i) {
        return bytes[2 * i + 1] << 8 | bytes[2 * i];
    };
    for (size_t i = 0; i < words; ++i)
        isGood = report.Compare("%04X  %04X  %04X   %c\n", i, word(pattern, i), word(read, i)) && isGood;
    isGood = board.WriteRom(saved.data(), saved.size()) && isGood;
    report.End("========  end  =======\n");
    return isGood;
}

struct TRange {
    int Start, End;
};

// Returns the address ranges that contain no registers. Larger chips have registers at the addresses 128
// to 159.
std::vector<TRange> GeneralMemory(const IceChipState &chip) {
    if (chip.DataRamEnd <= 128) return {{chip.DataRamStart, chip.DataRamEnd}};
    return {{chip.DataRamStart, 128}, {160, chip.DataRamEnd}};
}

bool TestRam(TBoard &board, const IceChipState &chip, bool writeReport) {
    TReport report(writeReport, "RAMver.dat", "Addr  WV  RV  Pass\n====  ==  ==  ====\n");
    bool isGood = true;
    for (const TRange &range : GeneralMemory(chip)) {
        const int size = range.End - range.Start;
        if (size <= 0) continue;
        std::vector<uint8_t> saved(size), pattern(size), read(size);
        for (int i = 0; i < size; ++i)
            pattern[i] = i % 2 ? 0xAA : 0x55;
        if (!board.ReadBytes(TBoardMemory::FPlane, range.Start, size, saved.data())) return false;
        isGood = board.WriteBytes(TBoardMemory::FPlane, range.Start, size, pattern.data()) && isGood;
        isGood = board.ReadBytes(TBoardMemory::FPlane, range.Start, size, read.data()) && isGood;
        isGood = board.WriteBytes(TBoardMemory::FPlane, range.Start, size, saved.data()) && isGood;
        for (int i = 0; i < size; ++i)
            isGood =
                report.Compare("%04X  %02X  %02X   %c\n", range.Start + i, pattern[i], read[i]) && isGood;
    }
    report.End("****   end    ****\n");
    return isGood;
}

} // namespace

int CheckMemory(TBoard &romBoard, TBoard &ramBoard, const IceChipState &chip, bool writeReports) {
    const bool isRomGood = TestRom(romBoard, chip.ResetAddress + 1, writeReports);
    const bool isRamGood = TestRam(ramBoard, chip, writeReports);
    return int(isRomGood) + int(isRamGood) - 2;
}
