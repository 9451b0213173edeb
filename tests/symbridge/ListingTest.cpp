#include "tests/symbridge/Conversion.h"

namespace {

// Converts a listing in which main() has this body. Returns the records of main.c, and the first error if
// there is one.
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

TEST(SymbridgeListing, FindsTheCodeOfEachSourceLine) {
    const std::string end = "9 0020 __end_of_main:\n";
    const std::pair<std::string, std::string> cases[] = {
        // the code of the last line is only stored if the end label of the function follows
        {"2 ;main.c: 7: a\n3 3A0 0008 return\n" + end, "0 00000007 03A0 03A0\n}\n"},
        {"2 ;main.c: 7: a\n3 3A0 0008 return\n", "}\n"},
        // "decf" is a mnemonic, not a hexadecimal program word
        {"2 ;main.c: 7: a--\n3 3A0 038C decf 12,f\n" + end, "0 00000007 03A0 03A0\n}\n"},
        // line markers between the instructions; markers with 0 or # are ignored
        {"2 ;main.c: 7: a\n3 10 0008 x\n4 \tline\t8\n5 11 0008 x\n6 \tline\t0\n7 12 0008 x\n8 \tline\t#\n"
         "9 13 0008 x\n" +
             end,
         "0 00000007 0010 0010\n0 00000008 0011 0013\n}\n"},
        // a line marker before the first instruction; the label "read_line2:" is not a line marker
        {"2 \tline\t7\n3 0010 read_line2:\n4 10 0008 x\n" + end, "0 00000007 0010 0010\n}\n"},
        // only the remark at the start of the function contains the line number
        {"2 ;;\t\tline 7 in file \"main.c\"\n3 10 0008 x\n" + end, "0 00000007 0010 0010\n}\n"},
        // a function from a header: its line numbers do not refer to main.c
        {"2 ;;\t\tline 7 in file \"add.h\"\n3 \tline\t8\n4 10 0008 x\n" + end, "}\n"},
        // an instruction with five words
        {"2 ;main.c: 7: a\n3 0010  120A  158A  2005  \tfcall\t_add\n              120A  118A\n" + end,
         "0 00000007 0010 0014\n}\n"},
        {"2 ;main.c: 7: a\n3 0010  120A  158A  2005  \tfcall\t_add\n      +       120A  118A\n" + end,
         "0 00000007 0010 0014\n}\n"},
        // long names that end on the next line
        {"2 ;main.c: 7: a\n3 0010  120A  158A  2005  \tfcall\t_sur\n      +       120A  118A         face\n" +
             end,
         "0 00000007 0010 0014\n}\n"},
        {"2 ;main.c: 7: a\n3 0010  2005  \tcall\t_sur\n      +                          face\n" + end,
         "0 00000007 0010 0010\n}\n"},
        // a long comment that ends on the next line
        {"2 ;main.c: 7: a // 0000 0001\n                                 0010 0011 0100\n3 0020  0008  x\n" +
             end,
         "0 00000007 0020 0020\n}\n"},
        {"2 ;main.c: 7: a // 0000 0001\n      +0010 0011 0100\n3 0020  0008  x\n" + end,
         "0 00000007 0020 0020\n}\n"},
        // the listing shows an instruction below its source text, which begins with a label
        {"2 ;main.c: 7: a\n3 0010  LOOP: COMF 30H,F ;#\n+ 0010  09B0  \tcomf\t48,f\n" + end,
         "0 00000007 0010 0010\n}\n"},
        // a file name that continues on the next line
        {"2 ;;\t\tline 7 in file \"C:\\work\\ma\n       in.c\"\n3 \tline\t7\n4 10 0008 x\n" + end,
         "0 00000007 0010 0010\n}\n"},
        {"2 ;;\t\tline 7 in file \"C:\\work\\ma\n      +in.c\"\n3 \tline\t7\n4 10 0008 x\n" + end,
         "0 00000007 0010 0010\n}\n"},
        {"2 ;;\t\tline 7 in file \"C:\\work\\ad\n       d.h\"\n3 \tline\t7\n4 10 0008 x\n" + end, "}\n"},
        // the code of a line is at two addresses, and the second part is at the lower one
        {"2 ;main.c: 7: a\n3 30 0008 x\n4 10 0008 x\n5 11 0008 x\n" + end,
         "0 00000007 0030 0030\n0 00000007 0010 0011\n}\n"},
        // remarks that name another file or contain no line number
        {"2 ;line.h: 3: a\n3 ;main.c: b\n4 ;main.c: x: c\n5 10 0008 x\n" + end, "}\n"},
        // a remark may contain the words "in file"; tabs may surround the end label
        {"2 ;main.c: 7: a // in file main.c\n3 10 0008 x\n9 0020 \t__end_of_main:\t\n",
         "0 00000007 0010 0010\n}\n"},
        // if a function has no end label, its last line ends where the next function begins
        {"2 ;main.c: 7: a\n3 10 0008 x\n4 ;; ****** function _main ******\n5 ;main.c: 8: b\n6 20 0008 x\n" +
             end,
         "0 00000007 0010 0010\n0 00000008 0020 0020\n}\n"},
    };
    for (const auto &[body, records] : cases)
        EXPECT_EQ(RecordsOf(body), records) << body;
}

TEST(SymbridgeListing, LibraryFunctionsUseTheLinesOfTheListing) {
    Conversion program;
    program.Lst = "1 ;; ****** function ___wmul ******\n2 \tglobal\t__size_of___wmul\n"
                  "3 0010 \t__size_of___wmul\tequ\t__end_of___wmul-___wmul\n4 0010 0008 \tclrf\t3\n"
                  "5 0011  120A  158A  2005  \tfcall\t_add\n              120A  118A\n6 0016 0008 \treturn\n"
                  "7 0017 \t__end_of___wmul:\n8 0017 0008 \treturn\n";
    program.Run();
    EXPECT_EQ(program.Scd, "LST FILE 1 {\n/main.lst\n0 00000004 0010 0010\n0 00000005 0011 0015\n"
                           "0 00000007 0016 0016\n}\n");
}
