#pragma once

#include <gtest/gtest.h>

#include "symbridge/HiTech2Zent.h"
#include "tests/tools/TemporaryFolder.h"
#include "tools/common/Files.h"
#include "tools/common/Text.h"

#include <string>

// Converts the debug files of a small program. Set the content of the input files, call Run(), and check the
// output. Input files without content are left out.
struct Conversion {
    std::string Sources = "-src C:\\work\\main.c \n-src C:\\work\\Tools.c \n";
    std::string Sdb, Sym, Lst, Startup;

    std::string Cfn, Scd;
    std::vector<std::string> Errors;

    void Run() {
        TemporaryFolder folder;
        std::string commands = Sources;
        auto add = [&](const char *option, const std::string &name, const std::string &content) {
            if (content.empty()) return;
            ASSERT_TRUE(WriteWholeFile(folder / name, content));
            commands += option + (folder / name) + "\n";
        };
        add("-f ", "main.sdb", Sdb);
        add("-f ", "main.sym", Sym);
        add("-lst ", "main.lst", Lst);
        add("-lst_start ", "Startup.lst", Startup);
        commands += "-out_cfn " + (folder / "main.cfn") + "\n-out_scd " + (folder / "main.scd") + "\n";
        ASSERT_TRUE(WriteWholeFile(folder / "cfnfiles.txt", commands));

        CHiTech2Zent converter;
        converter.Run(folder / "cfnfiles.txt");
        Errors = converter.m_Errors;
        Cfn = ReadWholeFile(folder / "main.cfn").value_or("none");
        Scd = WithoutFolder(ReadWholeFile(folder / "main.scd").value_or("none"), folder.Path);
    }

private:
    static std::string WithoutFolder(std::string text, const std::string &folder) {
        for (const std::string &spelling : {folder, Lowered(folder)})
            for (std::size_t at; (at = text.find(spelling)) != text.npos;)
                text.erase(at, spelling.size());
        return text;
    }
};

// Returns the debug files of a program with two sources, in the formats of the external compiler.
inline Conversion SampleProgram() {
    Conversion program;
    program.Sdb = R"("1 C:\elsewhere\main.c
[s RX 0 7 `uc 0 len 1 0 `[3]c 0 buf 3 1 `S2 0 . 3 4 ]
[s S2 0 3 `uc 0 mode 1 0 3:0
`uc 0 ready 1 0 1:3
`ui 0 total 2 1 ]
[v _rx `RX 0 0 7
[v _count `Zui 0 0 2
[v _flag `b 0 0 0
[v _text `DC[6]c 0 0 6
[v _unused `i 0 0 2
[v _main `(v 0 0 0
{
[v main@i `i 0 0 2
[v main@next `*c 0 0 1
}
[v _Send `(v 0 0 0
"2 C:\elsewhere\Tools.c
[v _last `l 0 0 4
[v _Send `(v 0 0 0
{
}
"3 C:\elsewhere\library.c
[v _hidden `i 0 0 2
)";
    program.Sym = R"(_rx 2A 0 BANK0
_count 20 0 BANK0
_flag 18 3 BITS
_text 201 0 STRINGS
_last 7A 0 CODE
_hidden 7C 0 BANK0
_main 7E8 0 CODE
__end_of_main 7F2 0 CODE
_Send 12344 0 CODE
__end_of_Send 12348 0 CODE
main@i 33 0 BANK0
)";
    program.Lst = R"(1 ;; ******** function _main ********
2 ;; 5 in file main.c
3 07E8 3005 movlw 5
4 ;main.c: 9: count--;
5 07E9 03A0 decf 32,f
6 ;Tools.c: 1: another source
7 ;main.c: 7: Send(count);
8 07EA 118A 2005 bcf 10,3
9 07EC 0820 movf 32,w
10 ;main.c: 9: }
11 07ED 2805 goto 5
12 07F2 __end_of_main:
13 ;; =============== function _main ends ============
14 ;; ******** function _Send ********
15 ;; 298 in file Tools.c
16 12344 0183 clrf 3
17 ;Tools.c: 300: return;
18 12345 0008 0103 0203 0303 return
19 12348 __end_of_Send:
20 ;; =============== function _Send ends ============
21 ;; ******** function _Wait ********
22 0010 0008 return
23 0011 __end_of_Wait:
24 0012 0008 return
25 ;; ******** function _Multiply ********
26 0013 0008 return
27 0014 __end_of_Multiply:
)";
    program.Startup = "; start-up code\n23 0004 2805 goto 5\n5 0000 118A 2804 ljmp 4\n";
    return program;
}
