#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

// Returns whether the text contains the name of one of the models. A variant such as "Corvo11A" counts as its
// model, but "Corvo111" is another model. The text is a chip's name, often followed by the version of the
// IDE: "Corvo11v2.0.1".
bool ContainsModel(std::string_view text, std::initializer_list<std::string_view> models);

inline bool IsCorvo61Group(std::string_view text) {
    return ContainsModel(text, {"Corvo61", "Corvo62", "Corvo63", "Corvo64", "Corvo65", "Corvo66"});
}

inline bool IsBrant17GroupOrJolo02(std::string_view text) {
    return ContainsModel(text, {"Brant17", "Brant18", "Jolo02"});
}

// The last four words of the ROM have measured values, which the checksum leaves out.
inline bool HasValuesInLastWords(std::string_view text) { return ContainsModel(text, {"Corvo21"}); }

// The checksum has 14 bits, whatever the chip's type.
inline bool HasShortSum(std::string_view text) { return ContainsModel(text, {"Corvo24", "Corvo27"}); }

// ctDorsa and ctCorvo have check bits in every code word. They and ctBrant have checksums of 16 bits, all
// others of 14 bits.
enum TChipType { ctNone = -1, ctKelp = 0, ctDorsa = 1, ctCorvo = 2, ctBrant = 3 };
TChipType ChipTypeOf(std::string_view chipName, int icType);

// IC types of the 32-word and of the 16-word library layouts.
bool HasLibraryLayout32(int icType);
bool HasLibraryLayout16(int icType);

// Rules for single IC types: the code is followed by four blank words, or by zeros; or it must end with
// return instructions, in place of which the device ID is written.
inline bool HasBlankWordsAfterCode(int icType) { return icType == 0x2778; }
inline bool HasZerosAfterCode(int icType) { return icType == 0x27091; }
inline bool EndsWithReturns(int icType) { return icType == 0x2729; }

// Variants of the device ID.
inline bool StartsWithSum(int icType, std::string_view text) {
    return icType == 0x2847 || icType == 0x2848 || IsCorvo61Group(text);
}
inline bool HasWideLibrary16(int icType) { return icType == 0x2826 || icType == 0x2835; }
inline bool HasLibraryOfBrant08(int icType, std::string_view text) {
    return icType == 0x2851 || icType == 0x2862 || ContainsModel(text, {"Brant08", "Jolo02"});
}
inline bool HasNewerLibrary32(int icType) { return icType >= 0x2859; }

// Whether the model itself, the text before the version mark, is Corvo111 or Corvo112.
bool IsCorvo111Or112(std::string_view chipText);
