#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// A number, or an address that is only known after linking. Such an address is relative to the start of a
// segment of this object ("segment"), or to a label of any object ("label").
struct TValue {
    std::int64_t number = 0;
    int segment = -1;
    std::string label = {};
    // LowByte and HighByte: only this byte of the address is used, as in "high(label + offset) + number".
    enum TPart { Whole, LowByte, HighByte } part = Whole;
    std::int64_t offset = 0;

    bool operator==(const TValue &) const = default;
    bool IsNumber() const { return segment < 0 && label.empty(); }
    // Returns the number that results if the segment or label begins at this address.
    std::int64_t ResolvedAt(std::int64_t start) const {
        const std::int64_t address = start + offset;
        return number + (part == Whole ? address : address >> (part == HighByte ? 8 : 0) & 0xFF);
    }
};

// An operand that the linker fills in.
struct TFixup {
    int operand = 0; // 1 or 2, or 0 if the value is a complete data word
    TValue value;
};

struct TWord {
    std::uint16_t code = 0;
    int file = 0;     // index in TObject::files
    int line = 0;     // 0 if no source line belongs to this word
    std::string text; // the source line, as the listing shows it
    std::vector<TFixup> fixups;
};

struct TSegment {
    bool isData = false;                       // true for RAM, which has a size but no words
    std::optional<std::uint32_t> address = {}; // fixed address; if empty, the linker chooses one
    std::uint32_t size = 0;
    std::vector<TWord> words = {};
    bool isTable = false; // contains only constants, which CALL does not have to reach
};

struct TSymbol {
    std::string name;
    TValue value;
    int size = 0;      // size of a RAM variable in bytes
    std::string plane; // "FP0" or "RP" if the name is used as a register address
    // The source location, such as "main.c(12)". C labels only have a location if other source files may use
    // them.
    std::string location = {};
};

// The assembler's output and the linker's input. The object file is a text file with one item per line.
struct TObject {
    std::vector<std::string> files; // the source file, then the files that it includes
    std::vector<TSegment> segments;
    std::vector<TSymbol> labels;
    std::vector<TSymbol> registers;
    // For C source files: lines of the debugger's variable table. The linker replaces "<label>" with its
    // address.
    std::vector<std::string> variables;
};

std::string WriteObject(const TObject &object);
std::optional<TObject> ReadObject(std::string_view text);

// A library consists of complete object files, each with its file name.
struct TMember {
    std::string name;
    std::string content;
};
std::string WriteLibrary(const std::vector<TMember> &members);
std::optional<std::vector<TMember>> ReadLibrary(std::string_view text);
