#include "ide/build/BuildInputTracker.h"
#include "ide/picc/PiccOptions.h"
#include "tests/ide/build/EngineTest.h"

#include <fstream>
#include <sys/stat.h>

namespace {

class BuildInputTracker : public EngineTest {
protected:
    bool HasChanged() { return Tracker.HaveChanged(InputsOf(Project, Chip, Ui)); }
    TBuildInputTracker Tracker;
};

} // namespace

TEST_F(BuildInputTracker, DetectsNewContentOfSourcesAndIncludes) {
    Project.m_Compiler = "C";
    Project.AddPath("HeaderPath", File("shared"));
    AddSource(
        "src/main.c",
        "/* its\n include ../notes.txt in orders\n * include */ #include \"pump.h\"\nvoid main(void) {}\n");
    AddSource("table.asm", "label: .Include pins.inc ; the board's\n include lamps.inc\n");
    AddSource("own.lib", "!");
    AddSource("places.ini", "[code]\n");
    Write("src/pump.h", "  # include <Deep/all.h>\n");
    Write("shared/deep/all.h");
    Write("shared/pins.inc");
    Write("lamps.inc");
    Write("notes.txt");
    Tracker.RecordBuild(InputsOf(Project, Chip, Ui));
    for (const char *file : {"src/main.c", "src/pump.h", "shared/deep/all.h", "table.asm", "shared/pins.inc",
                             "lamps.inc", "own.lib", "places.ini"}) {
        const QByteArray old = Content(file);
        Write(file, old);
        EXPECT_FALSE(HasChanged()) << file;
        Write(file, old + "\n; more");
        EXPECT_TRUE(HasChanged()) << file;
        Tracker.Accept(InputsOf(Project, Chip, Ui));
        EXPECT_FALSE(HasChanged()) << file;
        Write(file, old + "\n; something else");
        EXPECT_TRUE(HasChanged()) << file;
        Write(file, old);
        EXPECT_FALSE(HasChanged()) << file;
    }
    Write("notes.txt", "a longer text");
    EXPECT_FALSE(HasChanged());
    Write("pins.inc", "; nearer to the source");
    EXPECT_TRUE(HasChanged());
}

// Simulates a disk that only stores full seconds: the second change must not give the file a new time. The
// test writes through a memory mapping, because this only updates the time for the first change.
TEST_F(BuildInputTracker, DetectsChangeInSameSecondAsBuild) {
    AddSource("main.asm", " movlw 1\n");
    QFile source(File("main.asm"));
    ASSERT_TRUE(source.open(QIODevice::ReadWrite));
    uchar *digit = source.map(7, 1);
    *digit = '2';
    source.setFileTime(QDateTime::fromSecsSinceEpoch(QDateTime::currentSecsSinceEpoch()),
                       QFile::FileModificationTime);
    Tracker.RecordBuild(InputsOf(Project, Chip, Ui));
    *digit = '3';
    EXPECT_TRUE(HasChanged());
}

// Both targets of the link have the same size and the same time, so the tracker must notice that the link
// itself has changed.
TEST_F(BuildInputTracker, DetectsLinkThatLeadsToAnotherFile) {
    AddSource("main.asm", " .include board.inc\n");
    struct stat four, eight;
    int tries = 0; // limited, because on some systems, two files never have the same time
    do {
        for (const char *name : {"board4.inc", "board8.inc"}) {
            QFile::remove(File(name)); // on some systems, only new files can have the same time
            std::ofstream(File(name).toStdString()) << name;
        }
        ASSERT_TRUE(::stat(qPrintable(File("board4.inc")), &four) == 0 &&
                    ::stat(qPrintable(File("board8.inc")), &eight) == 0);
    } while (four.st_ctim.tv_nsec != eight.st_ctim.tv_nsec && ++tries < 1000);
    ASSERT_TRUE(QFile::link("board4.inc", File("board.inc")));
    Tracker.RecordBuild(InputsOf(Project, Chip, Ui));
    ASSERT_TRUE(QFile::remove(File("board.inc")) && QFile::link("board8.inc", File("board.inc")));
    EXPECT_TRUE(HasChanged());
}

TEST_F(BuildInputTracker, DetectsOnlyOptionsThatToolsGet) {
    AddSource("main.c", "void main(void) {}\n");
    const struct {
        const char *Compiler, *Name;
        std::function<void()> Change;
        bool Counts = true;
    } cases[] = {
        {"C", "memory for STKPTR", [&] { Project.m_StkPtrSize = 4; }},
        {"C", "data ROM", [&] { Project.m_DataROMSize = 2; }},
        {"C", "configuration", [&] { Project.m_ConfigValue ^= 8; }},
        {"C", "include folder", [&] { Project.AddPath("HeaderPath", "/else/where"); }, false},
        {"C", "page", [&] { Project.AddOpenedFile("main.c"); }, false},
        {"C", "optimisation", [&] { Project.m_PiccOPT = "speed"; }, false},
        {"PICC", "optimisation", [&] { Project.m_PiccOPT = "space"; }},
        {"PICC", "data ROM", [&] { Project.m_DataROMSize = 1; }},
        {"PICC", "tool suite", [&] { Project.m_ToolSuite = "Fenncc"; }},
    };
    for (const auto &[compiler, name, change, counts] : cases) {
        Project.m_Compiler = compiler;
        Tracker.RecordBuild(InputsOf(Project, Chip, Ui));
        change();
        EXPECT_EQ(HasChanged(), counts) << compiler << ", " << name;
    }
}

TEST_F(BuildInputTracker, SealIsValidInCopyOfProject) {
    Project.AddPath("HeaderPath", "inc");
    AddSource("main.c", "void main(void) {}\n");
    AddSource("own.lib", "!");
    Project.AddFile("../shared.lib"); // outside of both project folders
    Write("Demo.hex", ":00000001FF");
    TProjectManager copy = Project;
    copy.m_ProjectFolder = File("") + "-copy"; // this path begins with the path of the first project
    for (const char *file : {"main.c", "own.lib", "Demo.hex"})
        ASSERT_TRUE(QDir().mkpath(copy.m_ProjectFolder) && WriteFile(copy.AbsolutePath(file), Content(file)));
    for (const char *compiler : {"C", "PICC"}) {
        Project.m_Compiler = copy.m_Compiler = compiler;
        Tracker.RecordBuild(InputsOf(Project, Chip, Ui));
        Tracker.Seal(copy.AbsolutePath("Demo.hex"));
        copy.m_BestIrcfValue = 7;                        // the oscillator trim, which depends on the board
        copy.AddPath("HeaderPath", "/home/else/zentra"); // the IDE's folder on another machine
        EXPECT_TRUE(Tracker.IsBuiltOf(copy.AbsolutePath("Demo.hex"), InputsOf(copy, Chip, Ui))) << compiler;
        // Another program has replaced the image.
        ASSERT_TRUE(WriteFile(copy.AbsolutePath("Demo.hex"), compiler));
        EXPECT_FALSE(Tracker.IsBuiltOf(copy.AbsolutePath("Demo.hex"), InputsOf(copy, Chip, Ui))) << compiler;
    }
    QDir(copy.m_ProjectFolder).removeRecursively();
}
