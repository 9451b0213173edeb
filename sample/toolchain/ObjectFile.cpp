#include "sample/toolchain/ObjectFile.h"

#include <algorithm>

#include "tools/common/Files.h"
#include "tools/common/Numbers.h"
#include "tools/common/Text.h"

namespace {

constexpr std::string_view FixupKeys[] = {"fix", "low", "high"}; // one for each TValue::TPart
constexpr std::string_view ObjectHead = "FENNASM OBJECT 1", LibraryHead = "FENNLIB LIBRARY 1\n";

// Returns "12" for a number, "12 #0" for an address in segment 0, or "12 name" for the address name + 12.
std::string ValueText(const TValue &value) {
    const std::string number = std::to_string(value.number);
    if (value.segment >= 0) return number + " #" + std::to_string(value.segment);
    return value.label.empty() ? number : number + " " + value.label;
}

// Returns "fix 1 12 name" if operand 1 is name + 12, or "high 1 12 name 3" if it is high(name + 12) + 3.
std::string FixupText(const TFixup &fixup) {
    TValue start = fixup.value;
    std::string more;
    if (start.part != TValue::Whole) {
        more = " " + std::to_string(start.number);
        start.number = start.offset;
    }
    return std::string(FixupKeys[start.part]) + Format(" %d ", fixup.operand) + ValueText(start) + more +
           "\n";
}

// Reads the fields of a line, one after the other. Good() returns false if a field was missing or invalid.
class TFields {
public:
    explicit TFields(std::string_view line) : m_Rest(line) {}

    std::string Word() { return std::string(TakeWord(m_Rest)); }
    std::string Rest() { return std::string(Trimmed(m_Rest)); }

    int Number(int low, int high) {
        const auto number = ReadNumber(TakeWord(m_Rest));
        if (!number || *number < low || *number > high) m_Good = false;
        return m_Good ? *number : 0;
    }

    TValue Value() {
        TValue value{Number(-0x7FFFFFFF, 0x7FFFFFFF)};
        value.label = Word();
        if (value.label.starts_with('#')) {
            value.segment = TFields(std::string_view(value.label).substr(1)).Number(0, 0xFFFF);
            value.label.clear();
        }
        return value;
    }

    bool Good() const { return m_Good; }

private:
    std::string_view m_Rest;
    bool m_Good = true;
};

bool ReadItem(std::string_view line, TObject &object) {
    TFields fields(line);
    const std::string key = fields.Word();
    auto &segments = object.segments;
    if (key == "file") {
        object.files.push_back(fields.Rest());
    } else if (key == "code" || key == "data" || key == "table") {
        TSegment segment;
        segment.isData = key == "data";
        segment.isTable = key == "table";
        segment.size = static_cast<std::uint32_t>(fields.Number(0, 0xFFFF));
        if (!fields.Rest().empty()) segment.address = static_cast<std::uint32_t>(fields.Number(0, 0xFFFF));
        segments.push_back(segment);
    } else if (key == "word") {
        if (segments.empty() || segments.back().isData) return false;
        TWord word;
        word.code = static_cast<std::uint16_t>(fields.Number(0, 0xFFFF));
        word.file = fields.Number(0, static_cast<int>(object.files.size()) - 1);
        word.line = fields.Number(0, 0x7FFFFFFF);
        word.text = fields.Rest();
        segments.back().words.push_back(word);
    } else if (const auto part = std::find(std::begin(FixupKeys), std::end(FixupKeys), key);
               part != std::end(FixupKeys)) {
        if (segments.empty() || segments.back().words.empty()) return false;
        const int operand = fields.Number(0, 2);
        TValue value = fields.Value();
        value.part = static_cast<TValue::TPart>(part - std::begin(FixupKeys));
        if (value.part != TValue::Whole) {
            value.offset = value.number;
            value.number = fields.Rest().empty() ? 0 : fields.Number(-0x7FFFFFFF, 0x7FFFFFFF);
        }
        segments.back().words.back().fixups.push_back({operand, value});
    } else if (key == "label") {
        TSymbol label{fields.Word(), {}, fields.Number(0, 0xFFFF), {}};
        label.value = fields.Value();
        object.labels.push_back(label);
    } else if (key == "place") {
        if (object.labels.empty()) return false;
        object.labels.back().location = fields.Rest();
    } else if (key == "register") {
        TSymbol symbol{fields.Word(), {}, 1, fields.Word()};
        symbol.value = fields.Value();
        object.registers.push_back(symbol);
    } else if (key == "variable") {
        object.variables.push_back(fields.Rest());
    } else {
        return false;
    }
    return fields.Good();
}

// Returns false if a value refers to a segment that does not exist. Call this after reading the whole file,
// because values may refer to segments that follow later.
bool SegmentsExist(const TObject &object) {
    auto exists = [&](const TValue &value) {
        return value.segment < static_cast<int>(object.segments.size());
    };
    for (const TSegment &segment : object.segments)
        for (const TWord &word : segment.words)
            for (const TFixup &fixup : word.fixups)
                if (!exists(fixup.value)) return false;
    return std::all_of(object.labels.begin(), object.labels.end(),
                       [&](const TSymbol &label) { return exists(label.value); });
}

} // namespace

std::string WriteObject(const TObject &object) {
    std::string text = std::string(ObjectHead) + "\n";
    for (const std::string &file : object.files)
        text += "file " + file + "\n";
    for (const TSegment &segment : object.segments) {
        text += Format("%s %u", segment.isData ? "data" : segment.isTable ? "table" : "code", segment.size);
        text += segment.address ? Format(" %u\n", *segment.address) : "\n";
        for (const TWord &word : segment.words) {
            text += Format("word $%04X %d %d ", word.code, word.file, word.line) + word.text + "\n";
            for (const TFixup &fixup : word.fixups)
                text += FixupText(fixup);
        }
    }
    for (const TSymbol &label : object.labels) {
        text += "label " + label.name + Format(" %d ", label.size) + ValueText(label.value) + "\n";
        if (!label.location.empty()) text += "place " + label.location + "\n";
    }
    for (const TSymbol &symbol : object.registers)
        text += "register " + symbol.name + " " + symbol.plane + " " + ValueText(symbol.value) + "\n";
    for (const std::string &line : object.variables)
        text += "variable " + line + "\n";
    return text;
}

std::optional<TObject> ReadObject(std::string_view text) {
    const auto lines = LinesOf(text);
    if (lines.empty() || lines.front() != ObjectHead) return {};
    TObject object;
    const bool good = std::all_of(lines.begin() + 1, lines.end(),
                                  [&](std::string_view line) { return ReadItem(line, object); });
    if (!good || object.files.empty() || !SegmentsExist(object)) return {};
    return object;
}

std::string WriteLibrary(const std::vector<TMember> &members) {
    std::string text(LibraryHead);
    for (const TMember &member : members)
        text += std::to_string(member.content.size()) + " " + member.name + "\n" + member.content;
    return text;
}

std::optional<std::vector<TMember>> ReadLibrary(std::string_view text) {
    if (!text.starts_with(LibraryHead)) return {};
    text.remove_prefix(LibraryHead.size());
    std::vector<TMember> members;
    while (!text.empty()) {
        std::string_view head = text.substr(0, text.find('\n'));
        text.remove_prefix(std::min(head.size() + 1, text.size()));
        const auto size = ReadDigits(TakeWord(head), 10);
        if (!size || *size > text.size()) return {};
        members.push_back({std::string(Trimmed(head)), std::string(text.substr(0, *size))});
        text.remove_prefix(*size);
    }
    return members;
}
