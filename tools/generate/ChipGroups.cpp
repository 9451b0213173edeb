#include "tools/generate/ChipGroups.h"

#include "tools/common/Text.h"

#include <algorithm>

bool ContainsModel(std::string_view text, std::initializer_list<std::string_view> models) {
    return std::ranges::any_of(models, [text](std::string_view model) {
        const std::size_t start = text.find(model);
        if (start == text.npos) return false;
        const std::string_view rest = text.substr(start + model.size());
        return rest.empty() || rest[0] < '0' || rest[0] > '9';
    });
}

TChipType ChipTypeOf(std::string_view chipName, int icType) {
    if (ContainsModel(chipName, {"Kelp03"})) return ctKelp;
    if (ContainsModel(chipName, {"Dorsa01", "Dorsa02", "Dorsa04", "Dorsa05"})) return ctDorsa;
    if (icType == 0xA828 || icType == 0xA829 ||
        ContainsModel(chipName, {"Corvo10", "Corvo11", "Corvo12", "Corvo13", "Corvo24", "Corvo27", "Corvo63",
                                 "Corvo64", "Corvo65", "Corvo66"}))
        return ctCorvo;
    if (Contains(chipName, "Brant") || ContainsModel(chipName, {"Jolo02"})) return ctBrant;
    return ctNone;
}

bool HasLibraryLayout32(int icType) {
    return (icType >= 0x2800 && icType <= 0x2899) || (icType >= 0x28000 && icType <= 0x28999);
}

bool HasLibraryLayout16(int icType) {
    return HasLibraryLayout32(icType) || (icType >= 0xA800 && icType <= 0xA899);
}

bool IsCorvo111Or112(std::string_view chipText) {
    const std::string text = Lowered(chipText);
    auto isMark = [&text](std::size_t i) {
        return text[i] == 'v' && i + 1 < text.size() && text[i + 1] >= '0' && text[i + 1] <= '9';
    };
    std::size_t end = 0;
    while (end < text.size() && !isMark(end))
        ++end;
    const std::string model = text.substr(0, end);
    return model == "corvo111" || model == "corvo112";
}
