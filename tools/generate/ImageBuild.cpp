#include "tools/generate/ImageBuild.h"

#include "tools/common/Checksum.h"
#include "tools/common/Files.h"
#include "tools/common/Paths.h"
#include "tools/common/Text.h"
#include "tools/generate/ChipGroups.h"
#include "tools/generate/DeviceId.h"
#include "tools/generate/ExitCodes.h"
#include "tools/generate/Reports.h"
#include "tools/generate/RomImage.h"

#include <algorithm>
#include <filesystem>

namespace {

using TWords = std::vector<std::uint16_t>;

constexpr std::size_t StampWords = 16, AddressedWords = 0x10000;
constexpr std::string_view BuilderTag = "2A61F0";

// Returns the path of the output files without an extension. If the input file is in the folder DEBUGFILE,
// like all files of the linker, the output files are written to the parent folder of DEBUGFILE.
std::string OutputBase(const std::string &inputPath) {
    std::string folder = FolderOf(inputPath);
    if (FileNameOf(folder) == "DEBUGFILE") folder = FolderOf(folder);
    return JoinPath(folder, BareNameOf(inputPath));
}

// Returns the build stamp, which is written to the end of the HEX file. It begins with a word for its
// checksum, which SetStampChecksum() fills in later. A text with the version of the IDE and the time follows.
// If this text would be too long, the stamp only contains zeros.
TWords MakeStamp(const std::string &ideVersion, std::string_view time) {
    std::string text = std::string(ideVersion).append(BuilderTag).append(time);
    if (text.size() >= 30) text.clear();
    text.resize(30);
    return WordsOf(std::string(2, '\0') + text);
}

class TImageBuild {
public:
    TImageBuild(const TImageOptions &options, std::string_view time, std::ostream &messages)
        : m_Options(options), m_Messages(messages), m_OutputBase(OutputBase(options.InputPath)),
          m_Stamp(MakeStamp(options.IdeVersion, time)) {
        m_Image.ChipText = options.ChipName + options.IdeVersion;
        m_Image.Config = options.Config();
    }

    int FromCodeFile(bool hasBlankCode) {
        if (!ReadInput({".obj", ".hex", ".mtp", ".otp", ".rom", ".mess", ".err"})) return CDS_OPENERROR;
        // RomSize is in words, but a complete code file can be shorter than the ROM, because some chips store
        // the device ID in the last words of the ROM. So only files with less than half of the ROM are
        // rejected.
        if (m_Input.size() < 4 || static_cast<std::int64_t>(m_Input.size()) - 4 < m_Options.RomSize)
            return INPUT_TOO_SHORT;
        if (WordsOf(m_Input).size() < 2u + WordsOf(m_Input)[0])
            return INPUT_TOO_SHORT; // the code file is incomplete
        if (!HasRoomForId()) return NO_MEMORY;

        const int usedWords = ReadCode(hasBlankCode);
        if (m_Options.DeviceIdLength == 6 || m_Options.DeviceIdLength == 8) RemoveLastReturns();
        m_CodeWords = m_Image.Words.size();
        m_ChipType = ChipTypeOf(m_Options.ChipName, m_Options.IcType);
        AppendZeros();
        AddCheckBits(m_Image.Words, m_Options.RomSize, m_ChipType);
        AppendDeviceId(ComputeCodeChecksums(usedWords));

        const std::string &chip = m_Image.ChipText;
        return WriteImages(!IsCorvo61Group(chip) && !IsBrant17GroupOrJolo02(chip));
    }

    int FromRawImage() {
        if (!ReadInput({".obj", ".hex", ".mtp", ".otp", ".rom", ".mess"})) return CDS_OPENERROR;
        if (static_cast<std::int64_t>(m_Input.size()) < m_Options.RomSize || m_Input.size() % 2 != 0)
            return INPUT_TOO_SHORT;
        if (!HasRoomForId()) return NO_MEMORY;

        m_IsRawImage = true;
        m_Image.Words = WordsOf(m_Input);
        m_CodeWords = m_Image.Words.size();
        AppendZeros();
        AppendDeviceId(ComputeRawImageChecksums());
        return WriteImages(true);
    }

private:
    // Reads the input file. Also deletes the output files of an earlier build, so that they are not mistaken
    // for new ones if this build fails.
    bool ReadInput(std::initializer_list<std::string_view> outputs) {
        auto input = ReadWholeFile(m_Options.InputPath);
        std::error_code ignored;
        for (std::string_view extension : outputs)
            if (const std::string path = PathOf(extension); path != m_Options.InputPath)
                std::filesystem::remove(path, ignored);
        if (!input) {
            m_Messages << "Open Error : " << m_Options.InputPath << '\n';
            return false;
        }
        m_Input = std::move(*input);
        return true;
    }

    bool HasRoomForId() const {
        return m_Options.DeviceIdLength <= static_cast<std::int32_t>(AddressedWords);
    }

    // Copies the code into the image. The code file contains the number of its words, the number of words in
    // use, and then the words. Returns the number of words in use.
    int ReadCode(bool hasBlankCode) {
        TWords words = WordsOf(m_Input);
        const std::size_t count = words[0];
        const int usedWords = words[1];
        words.erase(words.begin(), words.begin() + 2);
        words.resize(count);
        if (hasBlankCode) std::fill(words.begin(), words.end(), m_Options.BlankWord() != 0 ? 0x3FFF : 0);
        if (HasBlankWordsAfterCode(m_Options.IcType)) words.insert(words.end(), 4, 0x3FFF);
        m_Image.Words = std::move(words);
        return usedWords;
    }

    // If the code of this chip must end with return instructions, removes them, because the device ID
    // replaces them. If a removed word is a different instruction, writes a warning to the ".err" file.
    void RemoveLastReturns() {
        TWords &words = m_Image.Words;
        std::string warnings;
        if (EndsWithReturns(m_Options.IcType))
            for (int left = m_Options.DeviceIdLength == 6 ? 2 : 4; left > 0 && !words.empty(); --left) {
                if ((words.back() >> 8 & 0x3F) != 0x18)
                    warnings += Format("Warning : Please check data in address 0x%04zX\n", words.size() - 1);
                words.pop_back();
            }
        WriteReport(".err", warnings);
    }

    void AppendZeros() {
        if (HasZerosAfterCode(m_Options.IcType)) m_Image.Words.insert(m_Image.Words.end(), 4088 / 2, 0);
    }

    // Returns the checksum of the image, and sets the checksum of the build stamp. Both checksums include the
    // configuration word and the code without its data blocks. For a second program, they include the words
    // up to ReuseMaxAddress, unless the program is longer.
    std::uint16_t ComputeCodeChecksums(int usedWords) {
        const TImageOptions &o = m_Options;
        const std::string &chip = m_Image.ChipText;
        std::int64_t count = static_cast<std::int64_t>(m_Image.Words.size());
        if (o.IsReuseActive() && o.ReuseMaxAddress >= usedWords - 1) count = o.ReuseMaxAddress + 1;
        if (HasSumWithoutLastWords(chip)) count -= 4;
        count -= static_cast<std::int64_t>(o.DataRom) * o.DataRomStepRange;

        const bool isWide = m_ChipType >= ctDorsa;
        std::uint16_t config = o.Config() & (isWide ? 0xDFFF : 0x1FFF);
        if (o.HasShortId() || IsCorvo61Group(chip) || IsBrant17GroupOrJolo02(chip))
            config = o.Config() | 0x2000;
        if (IsCorvo111Or112(chip)) config |= 0x100;

        TWords covered = FirstWords(count);
        covered.push_back(config);
        const std::uint16_t mask = isWide && !HasShortSum(chip) ? 0xFFFF : 0x3FFF;
        SetStampChecksum(covered, mask);
        return ComputeImageChecksum(covered, mask);
    }

    // Returns the checksum of the image, and sets the checksum of the build stamp. A raw image ends with its
    // configuration word and two other words. Only the checksum of the stamp includes these three words.
    std::uint16_t ComputeRawImageChecksums() {
        TWords covered =
            FirstWords(m_Options.IsReuseActive() ? m_Options.ReuseMaxAddress + 1
                                                 : static_cast<std::int64_t>(m_Image.Words.size()));
        const std::size_t codeWords = covered.size() - std::min<std::size_t>(covered.size(), 3);
        const std::uint16_t sum = ComputeImageChecksum({covered.data(), codeWords}, 0x3FFF);
        if (covered.size() >= 3) {
            std::uint16_t &config = covered[codeWords];
            if (m_Options.HasShortId()) config = m_Options.Config() | 0x2000;
            if (IsCorvo111Or112(m_Image.ChipText)) config |= 0x100;
        }
        covered.push_back(0);
        SetStampChecksum(covered, 0x3FFF);
        return sum;
    }

    // Returns the first words of the image. If the image is shorter, the missing words are 0.
    TWords FirstWords(std::int64_t count) const {
        TWords words = m_Image.Words;
        words.resize(static_cast<std::size_t>(std::clamp<std::int64_t>(count, 0, AddressedWords)));
        return words;
    }

    void SetStampChecksum(TWords covered, std::uint16_t mask) {
        if (m_Stamp[1] == 0) return;
        covered.insert(covered.end(), m_Stamp.begin(), m_Stamp.end());
        m_Stamp[0] = ComputeImageChecksum(covered, mask);
    }

    void AppendDeviceId(std::uint16_t checksum) {
        const TDeviceId id = MakeDeviceId(m_Options, m_Image.ChipText, checksum, m_IsRawImage);
        m_Image.Words.insert(m_Image.Words.end(), id.Words.begin(), id.Words.end());
        m_Image.Checksum = id.Checksum;
    }

    // Writes all output files: the image (".obj"), the image for programming devices, the reports and the HEX
    // file. The image for programming devices is an ".mtp" file for chips that can be programmed several
    // times, and an ".otp" file for all other chips.
    int WriteImages(bool canBeMtp) {
        if (!Write(".obj", m_Image.Bytes())) return OBJ_CREATERROR;

        const TImageOptions &o = m_Options;
        const bool isMtp = canBeMtp && o.DeviceIdLength > 0 && !o.HasShortId();
        TRomImage image = m_Image;
        if (!isMtp && o.IsReuseActive())
            image = CopyImageForReuse(std::move(image),
                                      o.ReuseMaxAddress + (m_ChipType == ctBrant ? 0 : o.DeviceIdLength),
                                      o.DeviceIdLength);

        const TRomUsage usage =
            FindRomUsage(image.Words, o.DeviceIdLength, static_cast<int>(m_CodeWords), o.BlankWord());
        const TWords hexWords = WordsForHex(image.Words);
        TWords listed = image.Words;
        if (m_ChipType == ctDorsa) AddCheckBits(listed, o.RomSize, m_ChipType);
        if (isMtp) {
            image.Words = listed;
            const bool hasLibraryId = o.DeviceIdLength == 16 || o.DeviceIdLength == 32;
            if (!m_IsRawImage && hasLibraryId && HasLibraryLayout16(o.IcType))
                PatchIrcfWord(image, o.RomSize, o.Ircf);
        }

        if (!Write(isMtp ? ".mtp" : ".otp", image.Bytes())) return MTP_COPYERROR;
        WriteReport(".rom", RomListing(listed, usage.Listed));
        WriteReport(".mess", usage.Report);
        if (hexWords.size() > AddressedWords || !Write(".hex", HexFile(hexWords))) return HEX_OPENERROR;
        return IMAGES_BUILT;
    }

    TWords WordsForHex(TWords words) const {
        words.insert(words.end(), m_Stamp.begin(), m_Stamp.end());
        AddCheckBits(words, static_cast<int>(m_CodeWords), m_ChipType);
        return words;
    }

    std::string PathOf(std::string_view extension) const { return m_OutputBase + std::string(extension); }
    bool Write(std::string_view extension, std::string_view content) const {
        return WriteWholeFile(PathOf(extension), content);
    }
    // Writes a report. If this fails, the build continues, because the images do not need the report.
    void WriteReport(std::string_view extension, std::string_view content) const {
        if (!Write(extension, content)) m_Messages << "Write Error : " << PathOf(extension) << '\n';
    }

    const TImageOptions &m_Options;
    std::ostream &m_Messages;
    std::string m_OutputBase;
    std::string m_Input;
    TRomImage m_Image;
    TWords m_Stamp;
    std::size_t m_CodeWords = 0;
    TChipType m_ChipType = ctNone; // always ctNone for raw images, which get no check bits
    bool m_IsRawImage = false;
};

} // namespace

int BuildImages(const TImageOptions &options, bool hasBlankCode, std::string_view time,
                std::ostream &messages) {
    return TImageBuild(options, time, messages).FromCodeFile(hasBlankCode);
}

int BuildImagesFromBin(const TImageOptions &options, std::string_view time, std::ostream &messages) {
    TImageOptions rawOptions = options;
    // Clears the options that only apply to the linker's code files.
    rawOptions.Ircf = rawOptions.DataRom = rawOptions.DataRomStepRange = rawOptions.LibInforAddress = 0;
    rawOptions.DataRomAddr.clear();
    return TImageBuild(rawOptions, time, messages).FromRawImage();
}

std::optional<std::uint16_t> ConfigInHexFile(const TImageOptions &chip,
                                             std::span<const std::uint16_t> words) {
    const TDeviceId expected = MakeDeviceId(chip, chip.ChipName, 0, false);
    const std::size_t length = expected.Words.size();
    if (expected.ConfigIndex < 0 || words.size() < length + StampWords) return {};
    const auto found = words.last(length + StampWords); // the device ID and the stamp
    const auto isEqual = [&](std::size_t index) {
        return index < length && ((expected.Words[index] ^ found[index]) & 0x3FF) == 0;
    };
    if (!std::ranges::all_of(expected.IdIndexes, isEqual)) return {};
    return found[static_cast<std::size_t>(expected.ConfigIndex)];
}
