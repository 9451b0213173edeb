#include "ide/board/TrimCalibration.h"

#include "ide/board/IceBoard.h"
#include "ide/chip/ChipFamily.h"
#include "platform/Numbers.h"

#include <algorithm>
#include <cstdlib>

// F-plane addresses of the calibration register on banked chips.
constexpr int DorsaCalibration = 0x18F, BrantCalibration = 0x10F;

static QString Word(int value) { return "0x" + HexText(value & 0xFFFF, 4); }

TTrimCalibration::TTrimCalibration(TIceBoard &board, const TConfigObject &chip, const QString &mappedChip,
                                   int chipSeries, int frequency)
    : m_Board(board), m_Chip(chip), m_MappedChip(mappedChip), m_ChipSeries(chipSeries),
      m_Frequency(frequency), m_IsBanked(chipSeries == csBrant || chipSeries == csDorsa) {}

bool TTrimCalibration::Fail(const QString &error) {
    Error = error;
    return false;
}

// ---- The trim values to try, and the desired frequency

TTrimCalibration::TRange TTrimCalibration::Range() const {
    const auto count = [](int bits) { return bits >= 5 && bits <= 8 ? 1 << bits : 0x20; };
    if (m_Chip.HasRegisterCalIRCF)
        return {0, count(m_Chip.CalIrcf2Reg.HighBit - m_Chip.CalIrcf2Reg.LowBit + 1)};
    if (m_Chip.CtrTrimSIRCBit == 0 && m_Chip.TrimIRCFMethod != tmRunOnce)
        return {0x100, 0x100 + count(m_Chip.IRCF_BitNumber)};
    return {0, 0x20};
}

std::optional<int> TTrimCalibration::Target() {
    if (m_Chip.HasIRCFSelection && m_Frequency >= 0 && m_Frequency < int(m_Chip.IRCFSelections.size()))
        return m_Chip.IRCFSelections[m_Frequency].Data;
    const int id = m_Board.ChipId(), own = m_Chip.EVBoardID;
    if (id == own || (id == ecOld && own == ecOldUpdated) || (id == ecOldUpdated && own == ecOld))
        return m_Chip.IRCF;
    if (m_Chip.SubEVBoardID && id == m_Chip.SubEVBoardID) return m_Chip.SubIRCF;
    return {};
}

// ---- Trying one value

bool TTrimCalibration::WriteWord(int value, const char *error, const char *difference) {
    if (m_Board.WriteConfig(uint16_t(value))) return true;
    const bool isSame = m_Board.ReadConfig() == value;
    return Fail(isSame ? QString(error) : QString(difference) + "\n" + error);
}

bool TTrimCalibration::TryWord(int value) {
    if (!WriteWord(value, "Fail to write Trim IRC !",
                   "Return Configration Value does not match what we write !"))
        return false;
    const int method = m_Chip.TrimIRCFMethod;
    if (method == tmRunOnce || method == tmRestart || HasSpecialTrimMethod(m_MappedChip)) {
        m_Board.ResetOrFail();
        m_Board.StartFreeRun();
    }
    if (const auto frequency = Measure(Word(value))) m_Measurements.push_back({value, *frequency});
    if (method == tmResetAfter) m_Board.ResetOrFail();
    return true;
}

void TTrimCalibration::TryRegister(int value) {
    const TCalIrcf2Reg &reg = m_Chip.CalIrcf2Reg;
    const int trim = value << reg.LowBit, method = m_Chip.TrimIRCFMethod;
    if (reg.Plane == "R" && m_IsBanked) { // banked chips have this register in the F-plane's second half
        m_Board.Stop();
        m_Board.WriteMemory(TMemorySpace::FPlane,
                            m_ChipSeries == csDorsa ? DorsaCalibration : BrantCalibration, uint8_t(trim));
        m_Board.Wait(20);
    } else if (m_Board.WriteCalibration(uint8_t(trim)) != uint8_t(trim)) {
        return; // the register has another value, so a measurement would be wrong
    }
    if (method == tmRestart || method == tmSecondWord) m_Board.StartFreeRun();
    if (const auto frequency = Measure(Word(uint8_t(trim)))) m_Measurements.push_back({trim, *frequency});
    if (method == tmRestart && !m_IsBanked) m_Board.ResetOrFail();
}

std::optional<uint16_t> TTrimCalibration::Measure(const QString &key) {
    const auto frequency = m_Board.MeasureOscillator();
    m_Unanswered = frequency ? 0 : m_Unanswered + 1;
    // Give up soon, because each failed measurement blocks the windows for seconds.
    if (m_Unanswered == 3) throw TTargetError{"Fail to Get Trim Value !"};
    if (frequency && OnMeasured) OnMeasured(key, Word(*frequency));
    if (m_Board.WhileBusy) m_Board.WhileBusy();
    return frequency;
}

// ---- The search

bool TTrimCalibration::FindBestTrim() {
    const auto target = Target();
    if (!target) return Fail("ID from ICE Board does not match project's!");
    const TRange range = Range();
    if (m_Chip.HasRegisterCalIRCF || HasSpecialTrimMethod(m_MappedChip)) m_Board.ResetOrFail();
    for (int value = range.First; value < range.End; ++value)
        if (m_Chip.HasRegisterCalIRCF)
            TryRegister(value);
        else if (!TryWord(value))
            return false;
    if (m_Measurements.empty()) return Fail("Fail to Get Trim Value !");

    const auto distance = [&](const TMeasurement &one) { return std::abs(one.Frequency - *target); };
    Best = std::ranges::min_element(m_Measurements, {}, distance)->Key; // the lowest of equally good values
    BestOffset = Best - range.First;
    for (size_t i = 1; i < m_Measurements.size(); ++i)
        Log += Word(m_Measurements[i].Key) + " = " + Word(m_Measurements[i].Frequency) + "\n";
    return true;
}

void TTrimCalibration::StoreBestTrim() {
    const int wanted = uint8_t(Best), held = m_Board.WriteCalibration(uint8_t(wanted));
    if (held != wanted && m_Chip.CalIrcf2Reg.Plane == "F")
        Error = QString("Write sysCFG fail:\n[3] write=%1, read=%2\n").arg(wanted).arg(held);
}

// ---- The slow oscillator

bool TTrimCalibration::HasSlowOscillator() const { return m_Chip.SIRC > 0; }

// Returns the bit numbers in a list such as "4,5,6". These bits of the configuration word contain the trim of
// the slow oscillator. FindBestSlowTrim() uses the first one for the lowest bit of the trim.
static std::vector<int> BitsOf(const QString &list) {
    std::vector<int> bits;
    for (const QString &text : list.split(','))
        if (int bit = -1; ReadInto(bit, text.trimmed()) && bit >= 0 && bit < 16) bits.push_back(bit);
    return bits;
}

int TTrimCalibration::WithSlowTrim(int configValue) const {
    for (int bit : BitsOf(m_Chip.SIRCDataBit))
        configValue = (configValue & ~(1 << bit)) | (BestSlow & 1 << bit);
    return configValue;
}

bool TTrimCalibration::FindBestSlowTrim() {
    const std::vector<int> bits = BitsOf(m_Chip.SIRCDataBit);
    const int control = m_Chip.CtrTrimSIRCBit < 16 ? 1 << m_Chip.CtrTrimSIRCBit : 0;
    std::optional<int> least;
    for (int step = 0; step < 32; ++step) {
        int word = control;
        for (size_t i = 0; i < bits.size(); ++i)
            word |= (step >> i & 1) << bits[i];
        if (!WriteWord(word, "Fail to write Trim SIRC !",
                       "Return SIRC Configration Value does not match what we write !"))
            return false;
        const auto frequency = Measure("S_" + Word(word));
        const int distance = std::abs(frequency.value_or(0) - m_Chip.SIRC);
        if (!frequency || (least && distance >= *least)) continue;
        least = distance;
        BestSlow = word;
    }
    return least || Fail("Fail to Get Trim SIRC Value !");
}
