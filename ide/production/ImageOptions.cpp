#include "ide/production/ImageOptions.h"

#include "ide/chip/BinFile.h"
#include "ide/chip/ConfigObject.h"
#include "ide/chip/HexFile.h"
#include "platform/Dialogs.h"
#include "platform/Numbers.h"
#include "platform/Paths.h"
#include "tools/generate/DeviceId.h"
#include "tools/generate/ImageBuild.h"

#include <algorithm>
#include <vector>

bool HasLongDeviceId(const TConfigObject &chip) {
    return chip.DeviceIDLength == 16 || chip.DeviceIDLength == 32;
}

static std::vector<std::uint16_t> WordsOf(const THexFile &image) {
    std::vector<std::uint16_t> words;
    for (qsizetype i = 0; i + 1 < image.Stream.size(); i += 2)
        words.push_back(quint8(image.Stream[i]) | quint8(image.Stream[i + 1]) << 8);
    return words;
}

static TImageOptions OptionsOf(const TConfigObject &chip, const QString &mappedChip) {
    TImageOptions options;
    options.ChipName = mappedChip.toStdString();
    options.IcType = chip.ICType;
    options.DeviceIdLength = chip.DeviceIDLength;
    options.IdNumber = chip.IDNumber;
    options.ProductId = chip.ProductID;
    options.ObjectDefault = chip.ObjectDefault;
    options.LibInforAddress = chip.LibraryInforAddr;
    return options;
}

std::optional<int> ConfigOfOwnBuild(const THexFile &image, const TConfigObject &chip,
                                    const QString &mappedChip) {
    return ConfigInHexFile(OptionsOf(chip, mappedChip), WordsOf(image));
}

bool HoldsConfig(const TConfigObject &chip, const QString &mappedChip) {
    return MakeDeviceId(OptionsOf(chip, mappedChip), mappedChip.toStdString(), 0, false).ConfigIndex >= 0;
}

// The device ID and the build stamp at the end of the HEX file contain the checksum. If the checksum from the
// ".obj" file is not among these words, the ".obj" file belongs to another build. Only 12 bits are compared,
// because the device ID may use the other bits as flags.
QString CheckSumOfHexFile(const QString &path, const TConfigObject &chip) {
    const QString sum = TBinFile::CheckSumOfImage(FindFile(WithExtension(path, ".obj")));
    THexFile program;
    if (sum.isEmpty() || chip.DeviceIDLength < 1 || !program.Open(path, true)) return sum;
    constexpr int stampWords = 16;
    std::vector<std::uint16_t> words = WordsOf(program);
    words.erase(words.begin(),
                words.end() - std::min<qsizetype>(words.size(), chip.DeviceIDLength + stampWords));
    const auto isSum = [&](int word) { return ((word ^ sum.toInt(nullptr, 16)) & 0xFFF) == 0; };
    return std::ranges::any_of(words, isSum) ? sum : QString();
}

// Returns the configuration word of an image that another tool has created. For chips with a long device ID,
// this is the first word after the ROM. For all other chips, it is the first of the last four words.
static std::optional<int> ConfigOfOtherImage(const THexFile &image, const TConfigObject &chip,
                                             const QString &mappedChip) {
    const std::vector<std::uint16_t> words = WordsOf(image);
    const bool isLong = HasLongDeviceId(chip);
    const int configIndex = isLong                    ? chip.RomSize
                            : mappedChip == "Corvo75" ? 2 * chip.RomSize - 4
                                                      : chip.RomSize - 4;
    const int idIndex = configIndex + (isLong ? 10 : 2);
    if (configIndex < 0 || idIndex >= int(words.size()) ||
        (words[idIndex] & 0x3FF) != ReadNumber(chip.IDNumberText).value_or(-1))
        return {};
    return words[configIndex];
}

std::optional<int> ConfigOfHexFile(const QString &path, const TConfigObject &chip,
                                   const QString &mappedChip) {
    THexFile image;
    if (!image.Open(path, true)) return {};
    auto config = ConfigOfOwnBuild(image, chip, mappedChip);
    if (!config) config = ConfigOfOtherImage(image, chip, mappedChip);
    if (!config) ShowMessageBox({}, "IC ID number is not match in hex file");
    return config;
}

// Returns the value of the last field that has one of these names, or -1 if there is none. If a field has
// several bits, returns 1 for all values except 0.
static int FieldValue(const TConfigObject &chip, int configValue, const QStringList &names) {
    int value = -1;
    for (const _CfgNode &field : chip.ConfigBits)
        if (names.contains(field.Name)) value = std::min(field.ValueIn(configValue), 1);
    return value;
}

int ProtectField(const TConfigObject &chip, int configValue) {
    return FieldValue(chip, configValue, {"PROTECT", "Code Proteciion Selection", "nPROTECT", "PROTECTn"});
}
int ReuseField(const TConfigObject &chip, int configValue) {
    return FieldValue(chip, configValue, {"nReuse", "REUSEn", "nREUSE", "REUSE"});
}
