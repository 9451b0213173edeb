#include "ide/production/HexConversion.h"

#include "ide/chip/BinFile.h"
#include "platform/Numbers.h"
#include "platform/Paths.h"
#include "tools/common/HexRecord.h"

#include <cstdint>
#include <vector>

namespace {

constexpr int KeptBits = 0x3C00, IdBits = 0x3FF; // masks for the word that identifies the chip
const QString EndRecord = QString::fromLatin1(HexEndRecord.data(), HexEndRecord.size());

int HexField(const QString &line, int start, int length) {
    const QString field = line.mid(start, length);
    return field.size() == length && IsHexString(field) ? field.toInt(nullptr, 16) : -1;
}
int AddressOf(const QString &line) { return HexField(line, 3, 4); }
int WordOf(const QString &line) {
    const int low = HexField(line, 9, 2), high = HexField(line, 11, 2);
    return low < 0 || high < 0 ? -1 : high << 8 | low;
}
QString Record(int address, int word) {
    return QString::fromStdString(HexWordRecord(std::uint16_t(address), std::uint16_t(word)));
}

class TConversion {
public:
    TConversion(const TChipRevision &revision, const QStringList &lines)
        : m_Revision(revision), m_In(lines) {}

    TConvertedHex ChangeRecords() {
        bool isChanged = false;
        for (const QString &line : m_In) {
            if (AddressOf(line) != m_Revision.ConfigAddress ||
                (isChanged && m_Revision.Kind == TChipRevision::FirstRecord)) {
                m_Out << line;
                continue;
            }
            if (!IsOwnId(WordOf(line))) return {};
            m_Out << Record(m_Revision.ConfigAddress, NewId(WordOf(line)));
            isChanged = true;
        }
        return {isChanged ? m_Out : QStringList()};
    }

    TConvertedHex ChangeBlock(const QString &stamp) {
        constexpr int first = 0x3FC;
        int next = first; // the expected address of the next configuration word
        bool hasSumFirst = false;
        for (const QString &line : m_In) {
            const int address = AddressOf(line), word = WordOf(line);
            if (line == EndRecord) {
                m_Out << line;
                break;
            }
            if (address > first + 3) {
                AddStamp(address, stamp);
                break;
            }
            if (address < first) {
                Copy(line);
                continue;
            }
            if (address != next++ || word < 0) return {};
            switch (address - first) {
            case 0:
                hasSumFirst = !(word & 0x1000);
                Add(address, word | 0x2200);
                break;
            case 1:
                m_Out << Record(address, hasSumFirst ? Sum() | 0x3000 : 0x3FFF);
                break;
            case 2:
                if (!IsOwnId(word)) return {};
                m_Out << Record(address, NewId(word));
                break;
            case 3:
                m_Out << Record(address, hasSumFirst ? 0x3FFF : Sum());
                break;
            }
        }
        return {next == first + 4 ? m_Out : QStringList()};
    }

    TConvertedHex MoveBlock(const QString &stamp) {
        constexpr int source = 0xFFC, target = 0x7FC;
        for (qsizetype i = 0; i < m_In.size() && m_In[i] != EndRecord; ++i) {
            const int address = AddressOf(m_In[i]), word = WordOf(m_In[i]);
            if (address < target) {
                Copy(m_In[i]);
            } else if (address < target + 4) {
                if (word != 0 && word != 0x3FFF) return {{}, true};
            } else if (address == source) {
                const QString id = m_In.value(i + 2);
                if (word < 0 || AddressOf(id) != source + 2 || !IsOwnId(WordOf(id))) return {};
                Add(target, word & ~0x1000);
                m_Out << Record(target + 1, 0x3FFF) << Record(target + 2, NewId(WordOf(id)))
                      << Record(target + 3, Sum());
                AddStamp(target + 4, stamp);
                return {m_Out};
            }
        }
        return {};
    }

private:
    bool IsOwnId(int word) const { return word >= 0 && (word & IdBits) == m_Revision.OldId; }
    int NewId(int word) const { return (word & KeptBits) | m_Revision.NewId; }

    void Copy(const QString &line) {
        m_Out << line;
        m_Words.push_back(std::uint16_t(WordOf(line)));
    }
    void Add(int address, int word) {
        m_Out << Record(address, word);
        m_Words.push_back(std::uint16_t(word));
    }
    int Sum() const { return TBinFile::Crc16Of14BitWords(m_Words.data(), int(m_Words.size())); }

    // Adds a stamp of 16 words and the end-of-file record. The first word of the stamp is a checksum of the
    // program and the stamp, calculated while this word is 0.
    void AddStamp(int address, const QString &text) {
        const qsizetype sumIndex = m_Out.size();
        Add(address, 0);
        for (int i = 0; i < 15; ++i)
            Add(address + 1 + i,
                i * 2 + 1 < text.size() ? text[i * 2].unicode() | text[i * 2 + 1].unicode() << 8 : 0);
        m_Out[sumIndex] = Record(address, Sum());
        m_Out << EndRecord;
    }

    const TChipRevision &m_Revision;
    const QStringList &m_In;
    QStringList m_Out;
    std::vector<std::uint16_t> m_Words; // input for the checksums
};

} // namespace

QString TChipRevision::OutputPath(const QString &source) const {
    return WithExtension(source, QString("_%1.hex").arg(To));
}

TConvertedHex ConvertHex(const TChipRevision &revision, const QStringList &lines, const QString &version,
                         const QString &time) {
    if (!lines.contains(EndRecord, Qt::CaseInsensitive)) return {}; // the file is incomplete
    const QString stamp = version.left(6).leftJustified(6) + "704216" + time;
    TConversion conversion(revision, lines);
    switch (revision.Kind) {
    case TChipRevision::Block:
        return conversion.ChangeBlock(stamp);
    case TChipRevision::MovedBlock:
        return conversion.MoveBlock(stamp);
    default:
        return conversion.ChangeRecords();
    }
}
