#include "sample/toolchain/c/Compiler.h"
#include "ide/debugger/LSTObject.h"
#include "ide/emulator/Core.h"
#include "ide/tools/InterruptTable.h"
#include "ide/variables/Variable.h"
#include "platform/NodeTree.h"
#include "sample/toolchain/Assembler.h"
#include "sample/toolchain/Linker.h"
#include "tests/ide/DebugSession.h"
#include "tests/tools/TemporaryFolder.h"
#include "tools/common/Files.h"
#include "tools/common/Text.h"

#include <gtest/gtest.h>

#include <random>

namespace {

const std::string Program = PROGRAM_FOLDER "/", Tools = Program + "Library/CHIPLIB/";

// A C project, built with the response files that the IDE writes and run on the simulator's core.
class TCProject {
public:
    explicit TCProject(const std::string &chip = "Corvo01") : m_Chip(chip) {
        std::filesystem::create_directory(m_Debug);
    }

    // Gives the messages of all tools, without the project's folder.
    std::string Build(const std::vector<std::pair<std::string, std::string>> &sources) {
        std::string objects;
        for (const auto &[name, text] : sources) {
            const std::string path = m_Folder / (name + ".c"), stem = m_Debug + name;
            EXPECT_TRUE(WriteWholeFile(path, text));
            Run(Compile, path + "\r\n--save-stkptr 0\r\n--project-dir " + m_Folder.Path + "\r\n-e " + stem +
                             ".CERR\r\n--cpu " + m_Chip +
                             "\r\n--signed-chars\r\n-g\r\n-d\r\n-T\r\n-Oi \r\n"
                             "-D __RAMBANK_SIZE__=2\r\n-I " +
                             m_Folder.Path + ";" + Program + "Include\r\n");
            if (std::string messages = Read(name + ".CERR"); messages.find("Error") != messages.npos)
                return messages;
            Run(Assemble, "--project-dir " + m_Folder.Path + "\r\n" + name +
                              ".s\r\n-l\r\n-D __RAMBANK_SIZE__=2\r\n--cpu " + m_Chip +
                              "\r\n--defineoldstyle\r\n-e " + stem + ".AERR\r\n--romsize 4096\r\n-I " +
                              m_Folder.Path + "\r\n-I " + Program + "Include\r\n\r\n-I " + Tools +
                              "\r\n\r\n");
            if (std::string messages = Read(name + ".AERR"); !messages.empty()) return messages;
            objects += name + ".o\r\n";
        }
        Run(Link, "--project-dir " + m_Folder.Path + "\r\n-C " + Tools + m_Chip + "_FalxXX.CFG\r\n--cpu " +
                      m_Chip + "\r\n--nullcode 3FFF\r\n-v\r\n" + objects + "-o " + m_Debug + "p.cds\r\n" +
                      Tools + "runtimeCorvo_" + m_Chip + ".lib\r\n");
        std::string messages = Read("p.LERR");
        if (messages == "LINK: Assignment the start address 0x0000\n")
            messages = Read(sources[0].first + ".CERR");
        return messages;
    }

    // The messages for what the compiler made of main.c, when it is read for another chip.
    std::string AssembleFor(const std::string &chip) {
        Run(Assemble, "--project-dir " + m_Folder.Path + "\nmain.s\n--cpu " + chip + "\n-e " + m_Debug +
                          "other.AERR\n-I " + Tools + "\n");
        return Read("other.AERR");
    }

    // Until the program stands still behind main. With an interval it is interrupted after so many
    // instructions again and again.
    void RunToEnd(int interval = 0) {
        TLSTObject listing;
        listing.LoadFromFile(QString::fromStdString(m_Debug + "p.dlst"));
        for (std::uint32_t i = 0; i < listing.GetCount(); ++i) {
            const LST record = listing.GetRecord(i);
            const TInstructionKind *kind = FindInstruction(record.strOPCodeName.toStdString());
            if (kind) m_Core.SetInstruction(i, *kind, record.uiSubCode, record.uiParameter, record.uiOPCode);
        }
        m_Core.SetModel({.BankSize = 0x80, .FirstBankedAddress = 0x20, .StackLevels = 8});
        m_Core.DPL = 0x0B;
        m_Core.DPH = 0x0C;
        m_Core.FPlane.fill(0xA5); // nothing but the program clears the memory
        m_Core.FPlane[TCore::STATUS] = 0;
        m_Core.PC = 0;
        for (int steps = 0; steps < 1'000'000 && !m_Core.Events; ++steps) {
            const int before = m_Core.PC;
            Step();
            if (m_Core.PC == before) return;
            if (interval > 0 && steps % interval == interval - 1) Interrupt();
        }
        ADD_FAILURE() << "the program does not end; at " << m_Core.PC;
    }

    // The variable's bytes in hexadecimal, low byte first.
    std::string Bytes(const std::string &name, int count) {
        const unsigned address = Label("_" + name);
        std::string text;
        for (int i = 0; i < count; ++i)
            text += Format("%02X", m_Core.Read(address + i));
        return text;
    }

    unsigned Label(const std::string &name) {
        const std::string labels = Read("p.LBL");
        const auto at = labels.find(" " + name + "\n");
        return at == labels.npos ? 0 : std::stoul(labels.substr(at - 4, 4), nullptr, 16);
    }

    // A file of the build, without the project's folder.
    std::string Read(const std::string &name) {
        std::string text = ReadWholeFile(m_Debug + name).value_or("(no file)");
        for (auto at = text.find(m_Folder.Path); at != text.npos; at = text.find(m_Folder.Path))
            text.erase(at, m_Folder.Path.size() + 1);
        return text;
    }
    TCore &Core() { return m_Core; }

private:
    void Step() {
        static const std::vector<std::uint8_t> noStops(TCore::ProgramSize);
        int one = 1;
        m_Core.Execute(one, noStops, true);
    }
    void Interrupt() {
        const std::size_t depth = m_Core.Stack.size();
        m_Core.Stack.push_back(m_Core.PC);
        m_Core.PC = 4;
        while (m_Core.Stack.size() > depth && !m_Core.Events)
            Step();
    }
    void Run(int (*tool)(const TToolOptions &), const std::string &responseFile) {
        TToolOptions options = ReadResponseFile(responseFile);
        options.toolFolder = Tools;
        tool(options);
    }
    TemporaryFolder m_Folder;
    const std::string m_Chip, m_Debug = m_Folder / "DEBUGFILE/";
    TCore m_Core;
};

} // namespace

// Each program leaves its results in "out".
TEST(Compiler, ProgramsLeaveTheRightBytes) {
    struct {
        const char *construct, *source, *out;
    } cases[] = {
        {"numbers of every size", R"(
            struct { char c; unsigned char uc; int i; unsigned int ui; long l; unsigned long ul; } out;
            signed char small = -2;
            unsigned char large = 200;
            void main(void) {
                out.c = small;
                out.uc = large + 100;
                out.i = small;
                out.ui = large + 100;
                out.l = small * large;
                out.ul = (unsigned long)large * 1000 * 1000;
            })",
         "FE2CFEFF2C0170FEFFFF00C2EB0B"},
        {"loops and calls", R"(
            int out[4];
            unsigned char table[4] = {1, 2, 3, 4};
            int add(int a, int b) { return a + b; }
            void main(void) {
                unsigned char i;
                for (i = 0; i < 4; i++) out[0] = add(out[0], table[i]);
                while (i) { if (i-- == 2) continue; out[1] += i; }
                do out[2]++; while (out[2] < 300);
                for (;;) if (++out[3] > 5) break;
                out[3] = add(add(1, 2), add(add(3, 4), 5));
            })",
         "0A0005002C010F00"},
        {"bits and registers", R"(
            #include "Velmor_Corvo01.h"
            unsigned char out[8];
            bit flag, other = 1;
            void main(void) {
                PBD = 0x81;
                PB3 = 1;
                PB0 = 0;
                flag = PB7;
                out[0] = PBD;
                out[1] = flag;
                if (flag && !PB0) out[2] = 7;
                other = !other;
                out[3] = other;
                PAE = 0x0F;             // of the R-plane
                PWMOE = 1;
                PWMCLR = 1;
                out[4] = PAE + PWMCTL;
                BUZPRD = 0x55;          // of the second bank
                BUZCTL = 0x40;
                BUZON = 1;
                out[5] = BUZPRD;
                out[6] = BUZCTL;
                TM1 = 0x1234;
                out[7] = TM1 >> 8;
            })",
         "8801070090554112"},
        {"arrays of arrays, and of structures", R"(
            unsigned char out[8];
            unsigned char grid[2][3] = {{1, 2, 3}, {4, 5, 6}};
            struct point { char x; int y; } points[3] = {{1, 2}, {3, 4}, {5, 0x0607}};
            void main(void) {
                unsigned char row, column;
                for (row = 0; row < 2; row++)
                    for (column = 0; column < 3; column++)
                        out[row] += grid[row][column];
                grid[1][row] = 9;
                out[2] = grid[1][2];
                points[row].y += 0x0101;
                out[3] = points[2].y;
                out[4] = points[2].y >> 8;
                points[0] = points[row];
                out[5] = points[0].x;
                out[6] = sizeof points;
                out[7] = sizeof(struct point);
            })",
         "060F090807050903"},
        {"structures, unions and bit fields", R"(
            typedef unsigned char byte;
            union word { unsigned int whole; struct { byte low, high; } half; };
            struct frame {
                byte kind : 3, count : 4, last : 1;
                unsigned int length : 10;
                union word word;
                struct { byte day : 5; byte month : 4; } date;
            } out;
            byte five = 5, next = 0xFF;
            void main(void) {
                out.kind = 5;
                out.count = 9;
                out.last = 1;
                out.length = five;
                out.length |= 0x2A0;
                out.word.whole = 0x1234;
                out.word.half.low++;
                out.date.day = 25;
                out.date.month = 12;
                if (out.count > 8 && out.length == 0x2A5 && out.date.month == 12) out.kind++;
            })",
         "CEA5023512190C"},
        {"pointers", R"(
            unsigned char out[8];
            struct node { unsigned char value; struct node *next; } a, b = {7, &a};
            unsigned char buffer[4] = {1, 2, 3, 4};
            void fill(unsigned char *to, unsigned char count, unsigned char value) { while (count--) *to++ = value; }
            void main(void) {
                unsigned char *p = buffer, i = 1;
                struct node *n = &b;
                n->next->value = 9;
                n = n->next;
                out[0] = n->value + b.value;
                fill(out + 1, 2, 0x22);
                p += 2;
                out[3] = *p++;
                out[3] += p[-2];
                out[4] = p - buffer;
                *p |= 0x80;
                out[5] = buffer[3];
                if (!n->next && p > buffer) out[6] = *&i;
                buffer[i++] += 5;
                out[7] = buffer[1] + i;
            })",
         "1022220503840109"},
        {"constant tables in the ROM", R"(
            unsigned char out[8];
            const unsigned char squares[] = {0, 1, 4, 9, 16};
            const int steps[3] = {-1, 1000, 0x1234};
            const struct { char key; const char *text; } words[] = {{'a', "alpha"}, {'b', "beta"}};
            const char *const names[2] = {"one", "two"};
            unsigned char length(const char *text) { unsigned char n = 0; while (text[n]) n++; return n; }
            void main(void) {
                unsigned char i;
                const char *p = words[1].text;
                for (i = 0; i < 5; i++) out[0] += squares[i];
                out[1] = steps[i - 4] >> 8;
                out[2] = length("seven77");
                out[3] = p[1];
                out[4] = words[i & 1].key;
                out[5] = *names[1];
                out[6] = length(words[0].text);
                out[7] = steps[0];
            })",
         "1E030765627405FF"},
        {"multiplication and division", R"(
            long out[3];
            int a = -1234, b = 56;
            unsigned int c = 50000;
            void main(void) {
                out[0] = a / b * 1000 + a % b;
                out[1] = (long)a * b;
                out[2] = c / 7 + c % 7 + 100000000 / c;
            })",
         "0EAAFFFF10F2FEFFBC230000"},
        {"switch", R"(
            unsigned char out[6];
            unsigned char kind(int value) {
                switch (value) {
                case -1: return 1;
                case 0: case 1: value = 5; break;
                case 300: { value = 6; }
                default: value += 2;
                }
                return value;
            }
            void main(void) {
                out[0] = kind(-1); out[1] = kind(0); out[2] = kind(1); out[3] = kind(300); out[4] = kind(44);
                switch (out[0]) { case 2: out[5] = 9; }
            })",
         "010505082E00"},
        {"operators", R"(
            int out[10];
            int a = 100, b = -7;
            void main(void) {
                out[0] = (a & 0x3C) | 3 ^ 1;
                out[1] = ~a;
                out[2] = b >> 1;
                out[3] = (unsigned int)b >> 12;
                out[4] = a << 9;
                out[5] = a > b ? a == 100 : -1;
                out[6] = (a < b) + (b <= -7) * 2 + (a != 100 || b) * 4 + !a * 8;
                out[7] = -a, a -= 3;
                out[8] = a *= 2;
                out[9] = a++ + ++b;
            })",
         "26009BFFFCFF0F0000C8010006009CFFC200BC00"},
        {"preprocessor", R"(
            ;/*Information
            ;a block as the IDE writes it
            ;Information_End*/
            #define SIZE 4
            #define MAX(a, b) ((a) > (b) ? (a) : (b))
            #define DEBUG
            #if SIZE * 2 == 8 && defined(DEBUG) && !defined OTHER
            #  define VALUE MAX(SIZE, 2) + \
                             __RAMBANK_SIZE__
            #elif 1
            #  error wrong
            #else
            #  error it's wrong, too
            #endif
            unsigned char out[SIZE];
            enum { red = 3, green, blue };
            void main(void) { out[0] = VALUE; out[1] = blue; out[2] = sizeof(out); out[3] = 'A' + '\n'; })",
         "0605044B"},
        {"names that the assembler has, too", R"(
            unsigned char out[4], Out, movlw = 1, w = 2, data = 3, status;
            unsigned char Add(unsigned char f) { return f + 1; }
            unsigned char add(unsigned char F) { unsigned char f = F; { unsigned char f = 9; status = f; } return f + 2; }
            void main(void) { Out = 4; out[0] = movlw + w; out[1] = data + Out; out[2] = Add(1) + add(1); out[3] = status; })",
         "03070509"},
        {"local tables and values that stay", R"(
            unsigned char out[4];
            unsigned char next(void) { static unsigned char n = 5; return n++; }
            void main(void) {
                unsigned char list[4] = {next(), 2}, i;
                static const unsigned char more[] = {10, 20};
                const int limit = 3;
                next();
                for (i = 0; i < limit; i++) out[i] = list[i] + more[i & 1];
                out[3] = next();
            })",
         "0F160A07"},
    };
    for (auto &c : cases) {
        TCProject project;
        EXPECT_EQ(project.Build({{"main", c.source}}), "") << c.construct;
        project.RunToEnd();
        EXPECT_EQ(project.Bytes("out", int(std::string(c.out).size()) / 2), c.out) << c.construct;
        EXPECT_EQ(project.AssembleFor("Brant02"), "")
            << "instructions that not all chips have: " << c.construct;
    }
}

TEST(Compiler, ReportsFaultsWithFileAndLine) {
    struct {
        const char *source, *messages;
    } cases[] = {
        {"int a;\nvoid main(void)\n{\n    a = 1\n    a = 2;\n}\n",
         "main.c(4): Error: \";\" is missing before \"a\"\n"},
        {"void main(void) { b = 1; }\nint f(void) { return 1 +; }\nint g(int x) { return x; }\n",
         "main.c(1): Error: \"b\" is not defined\nmain.c(2): Error: a value is missing before \";\"\n"},
        {"int f(int n) {\n return n ? f(n - 1) : 0; }\n",
         "main.c(1): Error: \"f\" calls itself, directly or through others; its variables have fixed "
         "places\n"},
        {"int f(int n) { return n; }\nvoid interrupt i(void)@0x04 { f(1); }\nvoid main(void) { f(2); }\n",
         "main.c(1): Warning: \"f\" also runs in an interrupt, which may change its variables at any time\n"},
        {"const int k = 1;\nvoid main(void) { k = 2; }\n", "main.c(2): Error: this is constant\n"},
        {"void main(void) { char *p = \"text\"; }\n",
         "main.c(1): Error: this lies in the ROM; the pointer must be declared for \"const\"\n"},
        {"int add(int a, int b);\nvoid main(void) { add(1); }\n",
         "main.c(2): Error: \"add\" takes 2 argument(s)\n"},
        {"int a;\nchar a;\n", "main.c(2): Error: \"a\" is defined twice\n"},
        {"#include \"none.h\"\n", "main.c(1): Error: cannot find \"none.h\"\n"},
        {"int a;\n/* and so on\n", "main.c(2): Error: this comment does not end\n"},
        {"char a = 'ab';\n", "main.c(1): Error: one character belongs between the quotes\n"},
        {"#if 1\nint a;\n", "main.c(2): Error: \"#endif\" is missing\n"},
        {"struct s { int a; } x;\nint y = 1;\nvoid main(void) { x.b = 1; y->a = 2; }\n",
         "main.c(3): Error: the structure has no member \"b\"\nmain.c(3): Error: this is no pointer\n"},
        {"unsigned char a;\nvoid main(void) { a = 300; }\n",
         "main.c(2): Warning: 300 does not fit into 1 byte(s)\n"},
        {"void other(void);\nvoid main(void)\n{\n    other();\n}\n",
         "main.c(4): Error: \"_other\" is not defined\n"},
        {"long a[30];\nvoid main(void) {}\n", "LINK: Error: no room for 120 bytes of main.c\n"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(TCProject().Build({{"main", c.source}}), c.messages) << c.source;
}

TEST(Compiler, SourcesShareWhatIsNotStatic) {
    TCProject project;
    EXPECT_EQ(project.Build({{"main", "extern int out[2];\nstatic int count = 3;\nint next(void);\n"
                                      "void main(void) { out[0] = next() + next(); out[1] = count; }\n"},
                             {"my other-file",
                              "int out[2];\nstatic int count = 4;\nint next(void) { return ++count; }\n"}}),
              "");
    project.RunToEnd();
    EXPECT_EQ(project.Bytes("out", 4), "0B000300");
    EXPECT_EQ(TCProject().Build({{"part", "int twice(int n) { return 2 * n; }\n"}}), "")
        << "a library has no main";
}

// Changed sources: any result will do, as long as the compiler ends in order.
TEST(Compiler, SurvivesDamagedSources) {
    const std::string folder = SOURCE_FOLDER "/sample/projects/";
    std::mt19937 random(1);
    for (const char *name : {"TrafficLight/main.c", "WeatherStation/main.c", "WeatherStation/readings.c"}) {
        const std::string source =
            *ReadWholeFile(folder + name) + *ReadWholeFile(folder + "WeatherStation/station.h");
        for (int i = 0; i < 60; ++i) {
            std::string text = source;
            for (int change = 0; change < 4; ++change) {
                const auto at = random() % text.size();
                if (random() % 4 == 0)
                    text[at] = static_cast<char>(random());
                else
                    text.replace(at, random() % 12, text.substr(random() % text.size(), random() % 40));
            }
            TCProject().Build({{"main", text}});
        }
    }
}

// What the wizard writes for a new project, with interrupts that come between any two instructions.
TEST(Compiler, AnInterruptLeavesTheProgramAlone) {
    for (int routine : {0, 1}) {
        TIRCItem item;
        item.FunctionName = "Tick";
        item.Address = 4;
        item.Selected = true;
        item.SaveRestore = routine;
        QString text =
            "#include \"Velmor_Corvo07.h\"\nunsigned char ticks, seen;\nint out, list[3] = {1, 20, 300};\n" +
            InterruptPrototypes({item}).join('\n') + "\n" + InterruptFunctions({item}).join('\n');
        text.replace("// [TODO] write interrupt function here",
                     "const char *p = \"ab\"; ticks++; seen = p[ticks & 1] + list[0];");
        text += "\nvoid main(void)\n{\n"
                "    unsigned char i;\n    for (i = 0; i < 30; i++) out += list[i & 1] + \"xy\"[i & 1];\n}\n";
        TCProject project("Corvo07");
        EXPECT_EQ(project.Build({{"main", text.toStdString()}}), "");
        for (int interval : {0, 1, 3, 7}) {
            project.RunToEnd(interval);
            EXPECT_EQ(project.Bytes("out", 2), "5A0F") << interval;
            EXPECT_NE(project.Bytes("ticks", 1) == "00", interval > 0);
        }
    }
}

TEST(Compiler, TheDebuggerFindsLinesAndVariables) {
    TCProject project;
    EXPECT_EQ(project.Build({{"main", R"(#include "Velmor_Corvo01.h"
struct point { unsigned char x : 3, y : 7; struct point *next; union { int w; char b[2]; } u; } points[2];
const int steps[2] = {1, 2};
const char *name = "ab";
bit flag;
static long total;
int half(int value)
{
    static unsigned char calls;
    calls++;
    return value / 2;
}
void main(void)
{
    unsigned char i = half(6);
    PBD = i;
    while (1) ;
}
)"}}),
              "");
    const unsigned half = project.Label("_half"), main = project.Label("_main");
    std::string table =
        "*GLOBAL_FILE:main.c\n"
        "points struct[2] 10 20 0 {\nx BYTE 1 0:0~2\ny BYTE 1 0:8~14\nnext struct* 1 2\n"
        "u union 2 3 1 {\nw int 2 0\nb char[2] 2 0\n}\n}\n" +
        Format("steps const int[2] 4 %X\n", project.Label("_steps") - 1) +
        "name const char* 2 2A\nflag bit 1 2C.0\ntotal long 4 2D\n"
        "*GLOBAL_FILE:" PROGRAM_FOLDER "/Include/Velmor_Corvo01.h\nPBD BYTE 1 @6:FPLANE\n"
        "*AUTO_FILE:main.c\n" +
        Format("@half %X %X {\nvalue int 2 32\ncalls BYTE 1 31\n}\n", half, project.Label("_half?end") - 1) +
        Format("@main %X %X {\ni BYTE 1 34\n}\n", main, project.Label("_main?end") - 1);
    EXPECT_EQ(project.Read("p.cfn"), table);

    // Each line that has code, one behind the other through both functions.
    const std::string lines = project.Read("p.scd");
    EXPECT_TRUE(lines.starts_with(Format("main %04X main.c\nC FILE 1 {\nmain.c\n", main))) << lines;
    unsigned next = half;
    for (const int line : {10, 11, 15, 16, 17, 18}) {
        const std::string start = Format("\n0 %08X %04X ", line, next);
        const auto at = lines.find(start);
        ASSERT_NE(at, lines.npos) << "no" << start << " in " << lines;
        next = std::stoul(lines.substr(at + start.size(), 4), nullptr, 16) + 1;
    }
    EXPECT_EQ(next, project.Label("_main?end"));
}

// The samples do what they say, and the debugger shows it.
TEST(CSamples, TheWeatherStationHoldsWhatItsCommentsSay) {
    TDebugSession session("WeatherStation", "Corvo01");
    session.Compiler = "C";
    session.BreakAt("while (done)");
    EXPECT_EQ(session.Go(), "while (done)");

    TNodeTree tree;
    TVariable variables(tree);
    const QByteArray fPlane = session.Simulator.ReadMemory(TMemorySpace::FPlane);
    const std::span<const std::uint8_t> image(reinterpret_cast<const std::uint8_t *>(fPlane.data()), 256);
    variables.SetPlanes({{{{0, 0x80}, {0x20, 0x80}, {}, {}}}}, image, {});
    ASSERT_TRUE(variables.LoadFromFile(session.DebugFile(".cfn"), session.Listing));
    struct {
        const char *expression, *value;
    } cases[] = {
        {"mean", "[0x0085]"},
        {"total", "[0x00000017]"},
        {"frost", "[1]"},
        {"rain[1][2]", "[07 '']"},
        {"fallen[0][1]", "[0C '']"},
        {"title", "[\"Weather\"]"},
        {"measured[0]", "[0xFFE7]"},
        {"readings[2].date.day", "[00001]"},
        {"readings[2].date.month", "[0100]"},
        {"readings[1].temperature.tenths", "[0x00B7]"},
        {"readings[1].temperature.bytes[1]", "[00 '']"},
        {"warmest->humidity", "[38 '8']"},
        {"warmest->before->date.day", "[11111]"},
        {"day", "[03 '']"},
    };
    for (const auto &c : cases)
        EXPECT_EQ(variables.EvaluateWatchExpression(c.expression, session.PC()).value_or("none"), c.value)
            << c.expression;
}

TEST(CSamples, TheDebuggerShowsTheLocalsOfTheRunningFunction) {
    TDebugSession session("WeatherStation", "Corvo01");
    session.Compiler = "C";
    session.BreakAt("sum += values[i]");
    for (int i = 0; i < 3; ++i)
        EXPECT_EQ(session.Go(), "sum += values[i]");

    TNodeTree tree;
    TVariable variables(tree);
    const QByteArray fPlane = session.Simulator.ReadMemory(TMemorySpace::FPlane);
    const std::span<const std::uint8_t> image(reinterpret_cast<const std::uint8_t *>(fPlane.data()), 256);
    variables.SetPlanes({{{{0, 0x80}, {0x20, 0x80}, {}, {}}}}, image, {});
    ASSERT_TRUE(variables.LoadFromFile(session.DebugFile(".cfn"), session.Listing));
    const std::pair<const char *, const char *> cases[] = {
        {"i", "[02 '']"},
        {"sum", "[0x009E]"},
        {"count", "[03 '']"},
        {"*values", "[0xFFE7]"},
        {"day", "[process not accessible]"},
        {"warmest->humidity", "[38 '8']"},
    };
    for (const auto &[expression, value] : cases)
        EXPECT_EQ(variables.EvaluateWatchExpression(expression, session.PC()).value_or("none"), value)
            << expression;
}

TEST(CSamples, StepsFollowTheSource) {
    TDebugSession session("WeatherStation", "Corvo01");
    session.Compiler = "C";
    QStringList lines;
    for (int i = 0; i < 8; ++i)
        lines << session.StepOver();
    const QString loop = "for (day = 0", record = "record(day, 30 + day, measured[day])"; // up to a ";"
    EXPECT_EQ(lines, QStringList({loop, record, loop, record, loop, record, loop, "warmest = readings"}));
}

TEST(CSamples, TheTrafficLightLetsPeopleCross) {
    TDebugSession session("TrafficLight", "Corvo01");
    session.Compiler = "C";
    session.BreakAt("wait(phases[number].seconds)");
    QStringList lamps;
    for (int i = 0; i < 9; ++i) {
        session.Go();
        lamps << QString::number(session.Register(6), 16);
        session.Simulator.WriteMemory(TMemorySpace::FPlane, 5, i == 1); // the button
    }
    EXPECT_EQ(lamps.join(' '), "14 14 12 11 21 11 13 14 14");
}
