#pragma once

#include <initializer_list>
#include <string>
#include <string_view>

// Returns whether the text contains the name of one of the models. The text is the name of a chip, often
// followed by the version of the IDE: "Corvo11v2.0.1". A variant such as "Corvo11A" is treated like its model
// "Corvo11", but "Corvo111" is another model.
bool ContainsModel(std::string_view text, std::initializer_list<std::string_view> models);

inline bool IsCorvo61Group(std::string_view text) {
    return ContainsModel(text, {"Corvo61", "Corvo62", "Corvo63", "Corvo64", "Corvo65", "Corvo66"});
}

inline bool IsBrant17GroupOrJolo02(std::string_view text) {
    return ContainsModel(text, {"Brant17", "Brant18", "Jolo02"});
}

// Returns whether the checksum leaves out the last four words of the ROM.
inline bool HasSumWithoutLastWords(std::string_view text) { return ContainsModel(text, {"Corvo21"}); }

// Returns whether the checksum has 14 bits although the chip's type has 16-bit checksums.
inline bool HasShortSum(std::string_view text) { return ContainsModel(text, {"Corvo24", "Corvo27"}); }

// Chips of the types ctDorsa and ctCorvo have check bits in every program word (see WithCheckBits). Chips of
// these types and of ctBrant have 16-bit checksums, unless HasShortSum() is true. All other chips have
// 14-bit checksums.
enum TChipType { ctNone = -1, ctKelp = 0, ctDorsa = 1, ctCorvo = 2, ctBrant = 3 };
TChipType ChipTypeOf(std::string_view chipName, int icType);

// Some layouts of the device ID contain a marker word for the chip's library, and are called library layouts.
// These functions return whether an IC type has a library layout for device IDs of 32 words or of 16 words.
bool HasLibraryLayout32(int icType);
bool HasLibraryLayout16(int icType);

// Rules for single IC types. If HasBlankWordsAfterCode() is true, the image contains four blank words after
// the code. If HasZerosAfterCode() is true, it contains a block of zeros there. If EndsWithReturns() is true,
// the code must end with return instructions, which the device ID replaces.
inline bool HasBlankWordsAfterCode(int icType) { return icType == 0x2778; }
inline bool HasZerosAfterCode(int icType) { return icType == 0x27091; }
inline bool EndsWithReturns(int icType) { return icType == 0x2729; }

// Variants of the device ID. If StartsWithSum() is true, an ID of four words begins with the checksum. The
// other functions choose between the library layouts.
inline bool StartsWithSum(int icType, std::string_view text) {
    return icType == 0x2847 || icType == 0x2848 || IsCorvo61Group(text);
}
inline bool HasWideLibrary16(int icType) { return icType == 0x2826 || icType == 0x2835; }
inline bool HasLibraryOfBrant08(int icType, std::string_view text) {
    return icType == 0x2851 || icType == 0x2862 || ContainsModel(text, {"Brant08", "Jolo02"});
}
inline bool HasNewerLibrary32(int icType) { return icType >= 0x2859; }

// Returns whether the chip is a Corvo111 or Corvo112. Unlike ContainsModel(), this does not include variants
// such as "Corvo111A". chipText is the name of the chip and the version of the IDE: "Corvo111v2.0.1".
bool IsCorvo111Or112(std::string_view chipText);
