#include "tests/symbridge/Conversion.h"

#include <algorithm>

namespace {

std::string GlobalsOf(const std::string &sdb, const std::string &sym) {
    Conversion program;
    program.Sdb = sdb;
    program.Sym = sym;
    program.Run();
    EXPECT_EQ(program.Errors, std::vector<std::string>());
    return program.Cfn;
}

} // namespace

TEST(SymbridgeTypes, ConvertsTypeCodes) {
    const std::pair<const char *, const char *> cases[] = {
        {"`uc", "BYTE"},
        {"`us", "unsigned short"},
        {"`um", "USHORT long"},
        {"`ul", "unsigned long"},
        {"`VEi", "int"},
        {"`ci", "char"}, // an unknown type: the result is the first entry of TypeNames that occurs in it
        {"`YDVECi", "const int"},
        {"`DCm", "const short long"},
        {"`DCum", "const USHORT long"},
        {"`uc*", "BYTE*"},
        {"`P**l", "long**"},
        {"`[2][3][4]i", "int[2][3][4]"},
        {"`DC[4]*c", "const char[4]*"},
        {"`Vuc", "BYTE"},
        {"`[2]VEui", "UINT[2]"},
        {"`*.25DCuc", "BYTE*"}, // no "const": the pointer's value shows whether it points to a constant
        {"`DC[2]*.4DCc", "const char[2]*"},
        {"`*.dDCv", "void*"},
        {"`[4]*.cDCuc", "BYTE[4]"}, // one-byte pointers to the program memory: they contain no addresses
        {"`VX[2]ui", "UINT[2]"},
        {"`*.ui", "UINT*"}, // a pointer without a memory
        {"`VE12", "UINT"},  // a volatile enumeration
        {"`[4]VEE12", "BYTE[4]"},
        {"`?", "void"},
        {"`[4", "void[4]"},
        {"", "void"},
    };
    for (const auto &[code, type] : cases) {
        const std::string line = std::string("[v _v ") + code + " 0 0 4\n";
        EXPECT_EQ(GlobalsOf("\"1 main.c\n" + line, "_v 10 0 CODE\n"),
                  "*GLOBAL_FILE:C:\\work\\main.c\nv " + std::string(type) + (*code ? " 4" : " 0") +
                      " 10\n*AUTO_FILE:C:\\work\\main.c\n")
            << code;
    }
}

TEST(SymbridgeTypes, WritesAddressesOfEachMemory) {
    const std::pair<const char *, const char *> cases[] = {
        {"b 1B 0 CODE", "bit 1 @3.3"},         {"b 18 3 BITS", "bit 1 @3.3:FPLANE"},
        {"b 18 -1 BITS", "bit 1 @3.0:FPLANE"}, {"i 20 0 CODE", "int 2 20"},
        {"i 20", "int 2 @32:FPLANE"},          {"DCi 20 0 CODE", "const int 2 20"},
        {"DCi 20 0 X", "const int 2 1F"},      {"DC*c 20 0 X", "const char* 2 @32:FPLANE"},
    };
    for (const auto &[symbol, expected] : cases) {
        const std::string text = symbol, code = text.substr(0, text.find(' '));
        const std::string cfn = GlobalsOf("\"1 main.c\n[v _send_offset `" + code + " 0 0 2\n",
                                          "_send_offset" + text.substr(code.size()) + "\n");
        EXPECT_TRUE(Contains(cfn, "\nsend_offset " + std::string(expected) + "\n")) << symbol << "\n" << cfn;
    }
}

TEST(SymbridgeTypes, WritesStructuresWithTheirMembers) {
    const std::string cfn =
        GlobalsOf(R"("1 main.c
[s node 0 3 `i 0 value 2 0 `*node 0 next 1 2 ]
[v _list `node 0 0 3
[v _fixed `DCPoint 0 0 4
[v _paths `[2]**path 0 0 2
[v _add `(v 0 0 0
{
[v add@at `Point 0 0 4
[v add@to `*node 0 0 1
}
"2 Tools.c
[s node 0 1 `uc 0 another 1 0 ]
[s Point 0 4 `um 0 x 3 0 `DCuc 0 y 1 3 ]
[u path 0 9 `[2]Point 0 ends 8 0 `**path 0 other 1 8 ]
[v _origin `Point 0 0 4
)",
                  "_list 20\n_fixed 30\n_paths 40\n_origin 50\n_add 10\n__end_of_add 1F\nadd@to 60\n");
    EXPECT_EQ(cfn, "*GLOBAL_FILE:C:\\work\\main.c\n"
                   "fixed const struct 4 2F 0 {\n"
                   "\tx USHORT long 3 0\n"
                   "\ty BYTE 1 3\n"
                   "\t}\n"
                   "list struct 3 20 0 {\n"
                   "\tvalue int 2 0\n"
                   "\tnext struct* 1 2\n"
                   "\t}\n"
                   "paths union[2]** 2 40 0 {\n"
                   "\tends struct[2] 8 0 1 {\n"
                   "\t\tx USHORT long 3 0\n"
                   "\t\ty BYTE 1 3\n"
                   "\t\t}\n"
                   "\tother union** 1 8\n"
                   "\t}\n"
                   "*GLOBAL_FILE:C:\\work\\Tools.c\n"
                   "origin struct 4 50 0 {\n"
                   "\tx USHORT long 3 0\n"
                   "\ty BYTE 1 3\n"
                   "\t}\n"
                   "*AUTO_FILE:C:\\work\\main.c\n"
                   "@add 10 1F {\n"
                   "at struct 4 FFFFFFFF 0 {\n"
                   "\tx USHORT long 3 0\n"
                   "\ty BYTE 1 3\n"
                   "\t}\n"
                   "to struct* 1 60 0 {\n"
                   "\tvalue int 2 0\n"
                   "\tnext struct* 1 2\n"
                   "\t}\n"
                   "}\n"
                   "*AUTO_FILE:C:\\work\\Tools.c\n");
}

TEST(SymbridgeTypes, FindsStructuresOfHeaders) {
    EXPECT_EQ(
        GlobalsOf(
            "[s S1 `S1 1 `uc 1 x 1 0 ]\n\"1 C:\\shared.h\n[s S2 `S2 2 `S1 1 at 1 0 `uc 1 on 1 1 1:0\n]\n"
            "[v _hidden `uc  1 a 1 0 ]\n\"2 main.c\n[v _v `VS2  1 a 2 0 ]\n",
            "_hidden 10\n_v 20\n"),
        "*GLOBAL_FILE:C:\\work\\main.c\nv struct 2 20 0 {\n\tat struct 1 0 1 {\n\t\tx BYTE 1 0\n\t\t}\n"
        "\ton BYTE 1 1:0~0\n\t}\n*AUTO_FILE:C:\\work\\main.c\n");
}

// The compiler lists each pointer in a structure with two bytes, even if it has only one in the program.
TEST(SymbridgeTypes, DetectsOneBytePointersByTheSizeOfAVariable) {
    const std::string structures = "\"1 main.c\n[s S1 `S1 4 `[2]*.4uc 1 p 4 0 ]\n"
                                   "[s S2 `S2 7 `*.4S2 1 next 2 0 `S1 1 in 4 2 `uc 1 last 1 6 ]\n";
    const std::pair<const char *, const char *> cases[] = {
        {"`[2]S2  1 a 14", "v struct[2] 14 20 0 {\n\tnext struct* 2 0\n\tin struct 4 2 1 {\n"
                           "\t\tp BYTE[2]* 4 0\n\t\t}\n\tlast BYTE 1 6\n\t}\n"},
        {"`[2]S2  1 a 8", "v struct[2] 8 20 0 {\n\tnext struct* 1 0\n\tin struct 2 1 1 {\n"
                          "\t\tp BYTE[2]* 2 0\n\t\t}\n\tlast BYTE 1 3\n\t}\n"},
    };
    for (const auto &[type, expected] : cases) {
        const std::string cfn = GlobalsOf(structures + "[v _v " + type + " 0 ]\n", "_v 20\n");
        EXPECT_TRUE(Contains(cfn, expected)) << cfn;
    }

    // The variable is in main.c, but Tools.c has its own copy of the structure.
    const std::string tools = "\"2 Tools.c\n" + structures.substr(structures.find('['));
    EXPECT_TRUE(
        Contains(GlobalsOf(structures + "[v _v `S2  1 a 4 0 ]\n" + tools + "[v _to `*.4S2  1 a 1 0 ]\n",
                           "_v 20\n_to 30\n"),
                 "to struct* 1 30 0 {\n\tnext struct* 1 0\n\tin struct 2 1 1 {\n"));
}

// S1 and S2, and also S4 and S5, differ only in the types of their members.
TEST(SymbridgeTypes, PointerSizeDoesNotApplyToSimilarStructures) {
    const std::string cfn = GlobalsOf(
        "\"1 main.c\n[s S1 `S1 3 `*.4uc 1 data 2 0 `uc 1 size 1 2 ]\n"
        "[s S2 `S2 3 `*.25DCuc 1 data 2 0 `uc 1 size 1 2 ]\n[s S3 `S3 3 `uc 1 mode 1 0 `*.4uc 1 title 2 1 ]\n"
        "[s S4 `S4 3 `S1 1 in 3 0 ]\n[s S5 `S5 3 `S3 1 in 3 0 ]\n"
        "[v _a `S4  1 a 2 0 ]\n[v _b `S5  1 a 2 0 ]\n[v _c `S2  1 a 3 0 ]\n",
        "_a 20\n_b 30\n_c 40\n");
    EXPECT_TRUE(Contains(cfn, "\t\tmode BYTE 1 0\n\t\ttitle BYTE* 1 1\n")) << cfn;
    EXPECT_TRUE(Contains(cfn, "c struct 3 40 0 {\n\tdata BYTE* 2 0\n\tsize BYTE 1 2\n")) << cfn;
}

// The "const" of a pointer belongs to the data that it points to. The name of the structure begins with "I",
// because the type code of an interrupt function also begins with "I".
TEST(SymbridgeTypes, PointersInAStructureKeepTheirConst) {
    EXPECT_TRUE(Contains(GlobalsOf("\"1 main.c\n[s Item 0 4 `DC*c 0 text 2 0 `DC*Item 0 next 2 2 ]\n"
                                   "[v _menu `Item 0 0 4\n",
                                   "_menu 20\n"),
                         "\nmenu struct 4 20 0 {\n\ttext const char* 2 0\n\tnext const struct* 2 2\n\t}\n"));
}

TEST(SymbridgeTypes, LimitsLinesIfStructuresPointToEachOther) {
    std::string sdb = "\"1 main.c\n[v _v `T0 0 0 14\n";
    for (int i = 0; i < 14; ++i) {
        sdb += Format("[s T%d 0 14", i);
        for (int j = 0; j < 14; ++j)
            sdb += Format(" `*T%d 0 m%d 1 %d", j, j, j);
        sdb += " ]\n";
    }
    const std::string cfn = GlobalsOf(sdb, "_v 10\n");
    EXPECT_LT(std::count(cfn.begin(), cfn.end(), '\n'), 2500);
    EXPECT_TRUE(Contains(cfn, "\n\tm13 struct* 1 D\n"));
}

TEST(SymbridgeTypes, WritesAtMostNineNestedStructures) {
    std::string sdb = "\"1 main.c\n[v _v `T1 0 0 1\n";
    for (int i = 1; i <= 12; ++i)
        sdb += Format("[s T%d 0 1 `T%d 0 m 1 0 ]\n", i, i + 1);
    const std::string cfn = GlobalsOf(sdb, "_v 10\n");
    EXPECT_EQ(std::count(cfn.begin(), cfn.end(), '{'), 9);
    EXPECT_EQ(std::count(cfn.begin(), cfn.end(), '}'), 9);
}
