#include "tests/symbridge/Conversion.h"

namespace {

// The records of main.c for a listing whose function main has this body.
std::string RecordsOf(const std::string &body) {
    Conversion program;
    program.Sdb = "\"1 main.c\n[v _main `(v 0 0 0\n{\n}\n";
    program.Sym = "_main 10\n__end_of_main 20\n";
    program.Lst = "1 ;; ****** function _main ******\n" + body;
    program.Run();
    const std::string head = "main 0010 C:\\work\\main.c\nC FILE 1 {\nC:\\work\\main.c\n";
    EXPECT_EQ(program.Scd.substr(0, head.size()), head);
    return (program.Errors.empty() ? "" : program.Errors[0]) +
           program.Scd.substr(std::min(head.size(), program.Scd.size()));
}

} // namespace

TEST(SymbridgeListing, LinesOfAFunction) {
    const std::string end = "9 0020 __end_of_main:\n";
    const std::pair<std::string, std::string> cases[] = {
        // the last line is closed by the function's end label only
        {"2 ;main.c: 7: a\n3 3A0 0008 return\n" + end, "0 00000007 03A0 03A0\n}\n"},
        {"2 ;main.c: 7: a\n3 3A0 0008 return\n", "}\n"},
        // a mnemonic of hexadecimal letters is no program word
        {"2 ;main.c: 7: a--\n3 3A0 038C decf 12,f\n" + end, "0 00000007 03A0 03A0\n}\n"},
        // line markers between the code; 0 marks no line
        {"2 ;main.c: 7: a\n3 10 0008 x\n4 ;line:8\n5 11 0008 x\n6 ;line:0\n7 12 0008 x\n" + end,
         "0 00000007 0010 0010\n0 00000008 0011 0012\n}\n"},
        // a line that is placed in two runs, the second further down
        {"2 ;main.c: 7: a\n3 30 0008 x\n4 10 0008 x\n5 11 0008 x\n" + end,
         "0 00000007 0030 0030\n0 00000007 0010 0011\n}\n"},
        // remarks of other files, and without a number
        {"2 ;line.h: 3: a\n3 ;main.c: b\n4 ;main.c: x: c\n5 10 0008 x\n" + end, "}\n"},
        // a remark may hold the words of the listing's own marks, and a tab may follow the end
        {"2 ;main.c: 7: a // in file main.c\n3 10 0008 x\n9 0020 __end_of_main:\t\n",
         "0 00000007 0010 0010\n}\n"},
        // a function without an end does not run into the next one
        {"2 ;main.c: 7: a\n3 10 0008 x\n4 ;; ****** function _main ******\n5 ;main.c: 8: b\n6 20 0008 x\n" +
             end,
         "0 00000007 0010 0010\n0 00000008 0020 0020\n}\n"},
    };
    for (const auto &[body, records] : cases)
        EXPECT_EQ(RecordsOf(body), records) << body;
}

TEST(SymbridgeListing, ABadLineMarkerEndsTheRun) {
    Conversion program = SampleProgram();
    program.Lst.insert(program.Lst.find("8 07EA"), "8 07EA 118A 2005 x\n8 ;line:x\n");
    program.Run();
    ASSERT_EQ(program.Errors.size(), 1u);
    EXPECT_TRUE(program.Errors[0].ends_with("main.lst(9): a line marker without a number"))
        << program.Errors[0];
    EXPECT_EQ(program.Cfn, "none");
}
