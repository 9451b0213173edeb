// Part of TVariable: the report of the RAM usage.
#include "ide/variables/Variable.h"
#include "platform/Files.h"
#include "platform/NodeTree.h"

#include <algorithm>

static constexpr int BytesPerRow = 8;

static QStringList MapOf(const std::vector<bool> &used, int bank) {
    QStringList lines;
    if (bank)
        lines << ""
              << ""
              << "";
    lines << QString("=== Fplane Bank%1 ===").arg(bank) << "     0 1 2 3 4 5 6 7" << QString(20, '-');
    for (int row = 0; row < int(used.size()) / BytesPerRow; ++row) {
        QString line = QString::asprintf("%02X| ", row * BytesPerRow);
        for (int i = 0; i < BytesPerRow; ++i)
            line += used[row * BytesPerRow + i] ? " V" : " -";
        lines << line;
    }
    return lines;
}

static QStringList SummaryOf(const std::vector<bool> &used, int bank) {
    const int size = int(used.size()), taken = int(std::ranges::count(used, true)), rest = size - taken;
    const char *blank = bank ? "" : " ";
    return {QString::asprintf("FPlane Bank%d Used:%s%d Bytes (0x%04X) Usage: %d%%", bank, blank, taken, taken,
                              taken * 100 / size),
            QString::asprintf("FPlane Bank%d Remains:%s%d Bytes (0x%04X)", bank, blank, rest, rest)};
}

QStringList TVariable::ReportFPlaneUsage(int linkStart, const QString &path) const {
    if (!IsLoaded()) return {};
    std::array<std::vector<bool>, 4> used;
    for (int bank = 0; bank < 4; ++bank) {
        const auto &[start, size] = m_FPlane.Banks[bank];
        used[bank].resize(size);
        const int reserved = std::clamp(bank ? std::min(linkStart, start) : linkStart, 0, size);
        std::fill_n(used[bank].begin(), reserved, true);
    }
    for (const TVirtualNode *node = m_Tree.First(); node; node = node->Next()) {
        const auto &data = node->Data<DBG_WATCH_TREEDATA>();
        if (!data.IsVariable || data.Location.Space != TMemoryLocation::F) continue;
        const int bytes = data.BitCount ? (data.LowBit + data.BitCount - 1) / 8 + 1 : data.Size;
        for (const auto &part : m_FPlane.Parts(data.Location.Address, bytes))
            std::fill(used[part.Bank].begin() + part.First, used[part.Bank].begin() + part.Last + 1, true);
    }

    const QString line(84, '-');
    QStringList summary{QString::asprintf("FPlane size: %d (0x%04X)", m_FPlane.Size(), m_FPlane.Size())}, map;
    for (int bank = 0; bank < 4; ++bank) {
        if (used[bank].empty()) continue;
        summary << line << SummaryOf(used[bank], bank);
        map << MapOf(used[bank], bank);
    }
    if (WriteFile(path, (map.join("\r\n") + "\r\n").toLatin1()))
        summary << line << "Detail memory occupied information please check file:" + path;
    return summary;
}
