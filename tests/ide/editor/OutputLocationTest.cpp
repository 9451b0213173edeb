#include "ide/editor/OutputLocation.h"

#include "tests/Printers.h"

#include <gtest/gtest.h>

TEST(OutputLocation, FindsPathAndLineInBuildOutput) {
    const struct {
        const char *Line, *File;
        int Number;
    } cases[] = {
        {"C:\\prj\\main.asm(25): error: unknown", "C:/prj/main.asm", 25},
        {"  /home/me/main.asm(25): error", "/home/me/main.asm", 25},
        {"C:\\a (x)\\b.c(7): warning", "C:/a (x)/b.c", 7},
        {"C:\\src\\f.c(12) undefined", "C:/src/f.c", 12},
        {"C:\\src\\f.c(12) undefined (here): x", "C:/src/f.c", 12},
        {"Error in /src/f.c(3): see D:\\x.c(9): there", "/src/f.c", 3},
        {"C:\\tool.exe C:\\src\\f.c(4): error", "C:/src/f.c", 4},
        {"/home/me/clock (2)/main.asm(25): error", "/home/me/clock (2)/main.asm", 25},
        {"/home/me/clock(2)/main.asm(25) undefined", "/home/me/clock(2)/main.asm", 25},
        {"LINK: Error: Program Address Conflict or Overlap, see /home/me/clock (2)/a.CFT", nullptr, 0},
        {"\\\\server\\p\\a.c(1): error", "//server/p/a.c", 1},
        {"Detail memory occupied information please check file:/prj/DEBUGFILE/a.txt", "/prj/DEBUGFILE/a.txt",
         0},
        {"main.asm(25): error", nullptr, 0},
        {"LINK: Error: Program Address Conflict", nullptr, 0},
        {"C:\\prj\\main.asm(x): error", nullptr, 0},
        {"C:\\prj\\main.asm(25", nullptr, 0},
    };
    for (const auto &c : cases) {
        SCOPED_TRACE(c.Line);
        EXPECT_EQ(LocationOfOutputLine(c.Line),
                  c.File ? std::optional(TSourceLocation{c.File, c.Number}) : std::nullopt);
    }
}
