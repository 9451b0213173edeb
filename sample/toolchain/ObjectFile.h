#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

// A number, or one that is known only when the linker has given every part its place: then it counts from
// the start of a segment of this object, or from a label of another object.
struct TValue {
    std::int64_t number = 0;
    int segment = -1;
    std::string label = {};
    enum TPart { Whole, LowByte, HighByte } part = Whole; // "high(label + offset) + number"
    std::int64_t offset = 0;

    bool operator==(const TValue &) const = default;
    bool IsNumber() const { return segment < 0 && label.empty(); }
    std::int64_t CountedFrom(std::int64_t start) const {
        const std::int64_t address = start + offset;
        return number + (part == Whole ? address : address >> (part == HighByte ? 8 : 0) & 0xFF);
    }
};

struct TFixup {
    int operand = 0; // 1 or 2; 0 is a whole data word
    TValue value;
};

struct TWord {
    std::uint16_t code = 0;
    int file = 0;
    int line = 0;     // 0: the compiler's own, which belongs to no line
    std::string text; // the source line, as the listing shows it
    std::vector<TFixup> fixups;
};

struct TSegment {
    bool isData = false;                       // RAM, which has a size only
    std::optional<std::uint32_t> address = {}; // without one the linker finds a place
    std::uint32_t size = 0;
    std::vector<TWord> words = {};
    bool isTable = false; // holds no function, so no CALL must reach it
};

struct TSymbol {
    std::string name;
    TValue value;
    int size = 0;           // bytes of a RAM variable
    std::string plane;      // of a register defined by ".equ": "FP0" or "RP"
    std::string place = {}; // "main.c(12)"; of labels in C, only those that other sources may use have one
};

// What the assembler hands to the linker; a text file, one item a line.
struct TObject {
    std::vector<std::string> files; // the source, then what it includes
    std::vector<TSegment> segments;
    std::vector<TSymbol> labels;
    std::vector<TSymbol> registers;
    // Lines of the debugger's variable table, of a C source. The linker puts the address in the place of
    // "<label>".
    std::vector<std::string> variables;
};

std::string WriteObject(const TObject &object);
std::optional<TObject> ReadObject(std::string_view text);

// A library: whole object files, each under its file name.
struct TMember {
    std::string name;
    std::string content;
};
std::string WriteLibrary(const std::vector<TMember> &members);
std::optional<std::vector<TMember>> ReadLibrary(std::string_view text);
