#include <gtest/gtest.h>

#include "tests/symbridge/Conversion.h"

TEST(Symbridge, WritesTheVariableTable) {
    Conversion program = SampleProgram();
    program.Run();
    EXPECT_EQ(program.Errors, std::vector<std::string>());
    EXPECT_EQ(program.Cfn, "*GLOBAL_FILE:C:\\work\\main.c\n"
                           "rx struct 7 2A 0 {\n"
                           "\tlen BYTE 1 0\n"
                           "\tbuf char[3] 3 1\n"
                           "\tS2 struct 3 4 1 {\n"
                           "\t\tmode BYTE 1 0:0~2\n"
                           "\t\tready BYTE 1 0:3~3\n"
                           "\t\ttotal UINT 2 1\n"
                           "\t\t}\n"
                           "\t}\n"
                           "count UINT 2 @32:FPLANE\n"
                           "flag bit 1 @3.3:FPLANE\n"
                           "text const char[6] 6 200\n"
                           "*GLOBAL_FILE:C:\\work\\Tools.c\n"
                           "last long 4 7A\n"
                           "*AUTO_FILE:C:\\work\\main.c\n"
                           "@main 7E8 7F2 {\n"
                           "i int 2 33\n"
                           "next char* 1 FFFFFFFF\n"
                           "}\n"
                           "*AUTO_FILE:C:\\work\\Tools.c\n"
                           "@Send 12344 12348 {\n"
                           "}\n");
}

// Both sources have a static variable and a static function with the same names. The third symbol of each
// name belongs to a library and must be ignored. The variable "i" occurs in two blocks of its function. It
// gets no address, because nothing shows which address belongs to which block.
TEST(Symbridge, DistinguishesStaticSymbolsWithTheSameName) {
    Conversion program;
    const std::string source = "[v _count `uc 0 0 1\n[v _update `(v 0 0 0\n{\n[v update@i `c 0 0 1\n"
                               "[v update@i `uc 0 0 1\n[v update@n `uc 0 0 1\n}\n";
    program.Sdb = "\"1 main.c\n" + source + "\"2 Tools.c\n" + source;
    for (const int i : {1, 2, 3})
        program.Sym += Format("_count 2%d 0 BANK0\n_update %d0 0 CODE\n__end_of_update %d8 0 CODE\n"
                              "update@i 3%d 0 BANK0\nupdate@i 4%d 0 BANK0\nupdate@n 5%d 0 BANK0\n",
                              i, i, i, i, i, i);
    program.Lst = "1 ;; ******** function _update ********\n2 ;Tools.c: 7: count++;\n3 20 0008 x\n"
                  "4 28 __end_of_update:\n5 ;; ******** function _update ********\n"
                  "6 ;; 8 in file main.c\n7 ;main.c: 8: count++;\n8 10 0008 x\n9 18 __end_of_update:\n";
    program.Run();
    EXPECT_EQ(program.Cfn,
              "*GLOBAL_FILE:C:\\work\\main.c\ncount BYTE 1 @33:FPLANE\n"
              "*GLOBAL_FILE:C:\\work\\Tools.c\ncount BYTE 1 @34:FPLANE\n"
              "*AUTO_FILE:C:\\work\\main.c\n@update 10 18 {\ni BYTE 1 FFFFFFFF\nn BYTE 1 51\n}\n"
              "*AUTO_FILE:C:\\work\\Tools.c\n@update 20 28 {\ni BYTE 1 FFFFFFFF\nn BYTE 1 52\n}\n");
    EXPECT_EQ(program.Scd, "C FILE 1 {\nC:\\work\\Tools.c\n0 00000007 0020 0020\n}\n"
                           "C FILE 1 {\nC:\\work\\main.c\n0 00000008 0010 0010\n}\n");
}

TEST(Symbridge, FindsAddressesOfSymbolsWithSpecialNames) {
    Conversion program;
    program.Sdb = R"("1 main.c
[v _count `uc  1 a 1 0 ]
[v _add `(v  1 a 0 0 ]
{
[v add@step `uc  1 a 1 wreg ]
[v add@step `uc  1 a 1 3 ]
}
[v i1_add `(v  1 a 0 0 ]
{
[v i1_add@step `uc  1 a 1 wreg ]
}
"2 Tools.c
[v my_tools@count `c  1 a 1 0 ]
)";
    program.Sym = "my_tools@count 21\n_count 20\n_add 10\n__end_of_add 11\nadd@step 30\n"
                  "i1_add 12\n__end_ofi1_add 13\ni1_add@step 31\n";
    program.Lst = "1 ;; ****** function _add ******\n2 ;main.c: 7: count += step;\n3 0010 0008 \treturn\n"
                  "4 0011 \t__end_of_add:\n"
                  "1 ;; ****** function i1_add ******\n2 ;main.c: 7: count += step;\n3 0012 0008 \treturn\n"
                  "4 0013 \t__end_ofi1_add:\n";
    program.Run();
    EXPECT_EQ(program.Cfn, "*GLOBAL_FILE:C:\\work\\main.c\ncount BYTE 1 @32:FPLANE\n"
                           "*GLOBAL_FILE:C:\\work\\Tools.c\ncount char 1 @33:FPLANE\n"
                           "*AUTO_FILE:C:\\work\\main.c\n@add 10 11 {\nstep BYTE 1 30\n}\n"
                           "@i1_add 12 13 {\nstep BYTE 1 31\n}\n"
                           "*AUTO_FILE:C:\\work\\Tools.c\n");
    EXPECT_EQ(program.Scd, "C FILE 1 {\nC:\\work\\main.c\n0 00000007 0010 0010\n}\n"
                           "C FILE 1 {\nC:\\work\\main.c\n0 00000007 0012 0012\n}\n");
}

TEST(Symbridge, WritesTheSourceCorrelation) {
    Conversion program = SampleProgram();
    program.Run();
    EXPECT_EQ(program.Scd, "main 07E8 C:\\work\\main.c\n"
                           "LST FILE 1 {\n"
                           "/main.lst\n"
                           "0 00000016 0010 0010\n"
                           "0 0000001A 0013 0013\n"
                           "}\n"
                           "ASM FILE 1 {\n"
                           "/startup.as\n"
                           "0 00000005 0000 0001\n"
                           "0 00000017 0004 0004\n"
                           "}\n"
                           "C FILE 1 {\n"
                           "C:\\work\\Tools.c\n"
                           "0 0000012A 12344 12344\n"
                           "0 0000012C 12345 12347\n"
                           "}\n"
                           "C FILE 1 {\n"
                           "C:\\work\\main.c\n"
                           "0 00000005 07E8 07E8\n"
                           "0 00000007 07EA 07EC\n"
                           "0 00000009 07E9 07E9\n"
                           "0 00000009 07ED 07ED\n"
                           "}\n");
}
