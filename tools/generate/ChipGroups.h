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

// Types 1 and 2 carry check bits in every code word; types 1 to 3 have checksums of 16 bits, others of 14.
int ChipTypeOf(std::string_view chipName, int icType);

// IC types of the 32-word and of the 16-word library layouts.
bool HasLibraryLayout32(int icType);
bool HasLibraryLayout16(int icType);

// Whether the model itself, the text before the version mark, is Corvo111 or Corvo112.
bool IsCorvo111Or112(std::string_view chipText);
