#include "tools/dasm/Disassembler.h"

#include "tools/common/CoeTable.h"
#include "tools/common/Disassembly.h"
#include "tools/common/Files.h"
#include "tools/common/HexRecord.h"
#include "tools/common/Paths.h"
#include "tools/common/Text.h"

#include <algorithm>

namespace {

using TWords = std::vector<std::uint16_t>;

// HEX files may always contain this number of words, even if the ROM is smaller.
constexpr int SmallestHexRom = 0x2000;

enum TExitCode { NO_SOURCE = -2, NO_TABLE = -3, NO_TARGET = -4, BAD_HEX = -5 };

bool IsHexFile(const std::vector<std::string_view> &lines) {
    THexRecord record;
    return std::any_of(lines.begin(), lines.end(), [&record](std::string_view line) {
        return ReadHexRecord(line, record) == THexError::None;
    });
}

std::optional<TWords> ReadHexWords(const std::vector<std::string_view> &lines, int romSize,
                                   std::ostream &messages) {
    const std::size_t limit = std::clamp(romSize, SmallestHexRom, 0x10000);
    TWords words;
    for (std::size_t line = 0; line < lines.size(); ++line) {
        THexRecord record;
        const THexError error = ReadHexRecord(lines[line], record);
        if (error == THexError::StartSymbol) continue; // a comment or an empty line
        if (error != THexError::None || LeavesFirst64K(record)) return {};
        if (record.Type == 1) break;
        if (record.Type != 0) continue;
        if (record.Data.size() % 2 != 0) return {}; // the last word is incomplete

        const std::size_t end = record.Address + record.Data.size() / 2;
        if (end > limit) {
            messages << Format("Warning : Address ( %04zX ) can't great than %04zX in line %zu\n"
                               "The data will be skip.\n",
                               end - 1, limit - 1, line + 1);
            continue;
        }
        words.resize(std::max(words.size(), end));
        const TWords data = WordsOf({reinterpret_cast<const char *>(record.Data.data()), record.Data.size()});
        std::copy(data.begin(), data.end(), words.begin() + record.Address);
    }
    return words;
}

// Returns the path of the chip's instruction table, or "" if there is none. Searches the folder of the
// disassembler and its subfolder Library/CHIPLIB.
std::string FindTable(const std::string &toolFolder, const std::string &chip) {
    const std::string path = FindInFolder(toolFolder, chip + ".COE");
    return path.empty() ? FindInFolder(JoinPath(toolFolder, "Library/CHIPLIB"), chip + ".COE") : path;
}

std::string SourceText(const std::string &chip, const TWords &words, const std::vector<TListedWord> &lines,
                       bool hasLabels) {
    std::string text = "\n;.CHIP  " + chip + "\n\n\torg 0h\n\n";
    text.reserve(text.size() + lines.size() * 32);
    for (std::size_t i = 0; i < lines.size(); ++i) {
        const TListedWord &line = lines[i];
        if (!line.known && (i == 0 || lines[i - 1].known)) text += Format("_L%zx:\n", i);
        if (line.known && line.isTarget && hasLabels) text += Format("_L%zX:\n", i);
        text += '\t' + line.text;
        if (line.text.size() < 16) text.append(16 - line.text.size(), ' ');
        text += line.known ? "\t\t; " : "\t; ";
        AppendHex(text, i, 4);
        text += ", ";
        AppendHex(text, words[i], 4, LowerHexDigits);
        text += '\n';
    }
    return text;
}

std::string ListingText(const TWords &words, const std::vector<TListedWord> &lines) {
    std::string text(ListingHead);
    for (std::size_t i = 0; i < lines.size(); ++i)
        text += ListingLine(i, words[i], lines[i].text);
    return text;
}

} // namespace

std::optional<TWords> ReadImage(std::string_view bytes, const TDasmOptions &options, std::ostream &messages) {
    auto lines = LinesOf(bytes);
    std::ranges::transform(lines, lines.begin(), Trimmed);
    std::optional<TWords> words;
    if (IsHexFile(lines))
        words = ReadHexWords(lines, options.RomSize.value_or(0), messages);
    else
        words = WordsOf(bytes.substr(std::min<std::size_t>(options.HeaderLength, bytes.size())));
    if (!words || words->empty()) return {};

    if (options.RomSize) {
        const int size = *options.RomSize;
        if (size > 0 && static_cast<std::size_t>(size) <= words->size())
            words->resize(size);
        else
            messages << Format("Warning : ROM size %d is ignored: the image has %zu words\n", size,
                               words->size());
    }
    return words;
}

int DisassembleFile(const TDasmOptions &options, const std::string &toolFolder, std::ostream &messages) {
    const auto bytes = ReadWholeFile(options.SourcePath);
    if (!bytes) {
        messages << "ERROR: File \"" << options.SourcePath << "\" Open Fail !\n";
        return NO_SOURCE;
    }
    const std::string tablePath = FindTable(toolFolder, options.Chip);
    const auto table = ReadCoeFile(tablePath);
    if (!table) {
        messages << "Can not find Chip " << options.Chip << " in instruction table\n";
        return NO_TABLE;
    }
    const auto words = ReadImage(*bytes, options, messages);
    if (!words) {
        messages << "Hex to OBJ failure !\n";
        return BAD_HEX;
    }

    const std::string chip = BareNameOf(tablePath); // spelled as in the file name of the table
    const auto lines = Disassemble(
        *words, *table, {HasPagedWords(chip), options.HasLabels, options.HasCNumbers ? "0x" : "$"});
    auto write = [&messages](const std::string &path, const std::string &text) {
        const bool isWritten = WriteWholeFile(path, text);
        if (!isWritten) messages << "ERROR: Target file \"" << path << "\" open failure !\n";
        return isWritten;
    };
    if (!write(options.OutputPath, SourceText(chip, *words, lines, options.HasLabels))) return NO_TARGET;
    if (!options.ListingPath.empty() && !write(options.ListingPath, ListingText(*words, lines)))
        return NO_TARGET;
    messages << "OK.\n\nOutput File : " << options.OutputPath << "\n";
    return 0;
}
