#include "tools/generate/ChipGroups.h"

#include "tools/common/Disassembly.h"
#include "tools/common/Files.h"
#include "tools/common/Text.h"

#include <gtest/gtest.h>

// What RowOf() must return for each chip model: the name of the model, the number of its TChipType, and the
// names of all other rules that apply to it.
static const std::string ExpectedTable = R"(
Brant01   3  paged words
Brant02   3  paged words
Brant03   3  paged words
Brant04   3  paged words
Brant05   3  paged words
Brant06   3  paged words
Brant07   3  paged words
Brant08   3  Brant08 library, paged words
Brant09   3  paged words
Brant10   3  paged words
Brant11   3  paged words
Brant12   3  paged words
Brant13   3  paged words
Brant14   3  paged words
Brant15   3  paged words
Brant17   3  Brant17 group, paged words
Brant18   3  Brant17 group, paged words
Corvo01  -1
Corvo02  -1
Corvo03  -1
Corvo04  -1
Corvo05  -1
Corvo07  -1
Corvo08  -1
Corvo09  -1
Corvo10   2
Corvo11   2
Corvo12   2
Corvo13   2
Corvo15  -1
Corvo16  -1
Corvo18  -1
Corvo20  -1
Corvo21  -1  sum without last words
Corvo22  -1
Corvo23  -1
Corvo24   2  short sum
Corvo25  -1
Corvo26  -1
Corvo27   2  short sum
Corvo28  -1
Corvo29  -1
Corvo30  -1
Corvo31  -1
Corvo32  -1
Corvo33  -1
Corvo34  -1
Corvo35  -1
Corvo36  -1
Corvo39  -1
Corvo42  -1
Corvo43  -1
Corvo44  -1
Corvo47  -1
Corvo53  -1
Corvo61  -1  Corvo61 group
Corvo62  -1  Corvo61 group
Corvo63   2  Corvo61 group
Corvo64   2  Corvo61 group
Corvo65   2  Corvo61 group
Corvo66   2  Corvo61 group
Corvo67  -1
Corvo68  -1
Corvo70  -1
Corvo71  -1
Corvo72  -1
Corvo73  -1
Corvo74  -1
Corvo75  -1
Corvo76  -1
Corvo77  -1
Corvo78  -1
Corvo86  -1
Corvo87  -1
Corvo88  -1
Corvo89  -1
Corvo90  -1
Corvo92  -1
Corvo93  -1
Corvo94  -1
Corvo95  -1
Corvo96  -1
Corvo97  -1
Corvo98  -1
Corvo99  -1
Corvo111 -1  bit 8
Corvo112 -1  bit 8
Corvo114 -1
Corvo116 -1
Corvo117 -1
Corvo118 -1
Corvo119 -1
Corvo120 -1
Corvo121 -1
Corvo122 -1
Corvo123 -1
Dorsa01   1
Dorsa02   1
Dorsa03  -1  paged words
Dorsa04   1
Dorsa05   1
Evron01  -1
Evron04  -1
Evron09  -1
Holt04   -1
Holt05   -1
Holt07   -1
Jolo01   -1
Jolo02    3  Brant17 group, Brant08 library
Kelp01   -1
Kelp02   -1
Kelp03    0
)";

static std::string RowOf(const std::string &model) {
    const std::string chipText = model + "v2.0.1";
    const std::pair<bool, const char *> rules[] = {
        {IsCorvo61Group(chipText), "Corvo61 group"},
        {IsBrant17GroupOrJolo02(chipText), "Brant17 group"},
        {IsCorvo111Or112(chipText), "bit 8"},
        {HasSumWithoutLastWords(chipText), "sum without last words"},
        {HasShortSum(chipText), "short sum"},
        {HasLibraryOfBrant08(0, chipText), "Brant08 library"},
        {HasPagedWords(model), "paged words"}};
    std::string row = Format("%-9s%2d", model.c_str(), ChipTypeOf(model, 0));
    const char *separator = "  ";
    for (const auto &[applies, rule] : rules) {
        if (!applies) continue;
        row.append(separator).append(rule);
        separator = ", ";
    }
    return row + "\n";
}

TEST(ChipGroups, EachModelHasItsRules) {
    std::string table = "\n";
    for (std::string_view line : LinesOf(ExpectedTable))
        if (!line.empty()) table += RowOf(std::string(TakeWord(line)));
    EXPECT_EQ(table, ExpectedTable);
}
