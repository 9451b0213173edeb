#include "ide/variables/Variable.h"
#include "ide/texts/Multilanguage.h"
#include "platform/Files.h"
#include "platform/NodeTree.h"
#include "tests/Printers.h"
#include "tests/TreeText.h"

#include <QRegularExpression>
#include <QTemporaryDir>

namespace {

const TFPlane FourBanks{{{{0, 0x80}, {0, 0x80}, {0, 0x80}, {0, 0x80}}}};
const TFPlane TwoBanks{{{{0, 0x100}, {0, 0x100}, {}, {}}}};

// The tests use images of the RAM in which each byte of the F-plane contains its own address.
class Variables : public testing::Test {
protected:
    Variables() {
        for (size_t i = 0; i < m_F.size(); ++i)
            m_F[i] = uint8_t(i);
        for (size_t i = 0; i < m_R.size(); ++i)
            m_R[i] = uint8_t(0xFF - i);
        Use(FourBanks);
    }
    void Use(const TFPlane &plane) { m_Variables.SetPlanes(plane, m_F, m_R); }

    // "words" is the content of the program memory, starting at address 0x200.
    void Load(const QString &table, const QStringList &words = {}) {
        QString listing;
        for (int i = 0; i < words.size(); ++i)
            listing += QString::asprintf("%06X: ", 0x200 + i) + words[i] + "  dt\n";
        EXPECT_TRUE(WriteFile(m_Folder.filePath("a.dlst"), listing.toLatin1()));
        EXPECT_TRUE(WriteFile(m_Folder.filePath("a.cfn"), table.toLatin1()));
        TLSTObject list;
        list.LoadFromFile(m_Folder.filePath("a.dlst"));
        EXPECT_TRUE(m_Variables.LoadFromFile(m_Folder.filePath("a.cfn"), list));
    }
    // Returns the rows of the variables, without the column that contains the file.
    QStringList Rows() {
        QStringList rows = TreeText(m_Tree).filter("      ");
        for (QString &row : rows)
            row = row.mid(6).section('|', 0, 5).remove(QRegularExpression("\\|+$"));
        return rows;
    }
    QString Value(const char *expression, int pc = 0) {
        return m_Variables.EvaluateWatchExpression(expression, pc).value_or("none");
    }

    QTemporaryDir m_Folder;
    TNodeTree m_Tree;
    std::array<uint8_t, 512> m_F{};
    std::array<uint8_t, 64> m_R{};
    TVariable m_Variables{m_Tree};
};

} // namespace

TEST_F(Variables, LinesOfTheTableBecomeRows) {
    const struct {
        const TFPlane &Plane;
        const char *Table;
        QStringList Rows;
    } cases[] = {
        {FourBanks, "counter unsigned char 1 20", {"counter|20 ' '|0020~0020|BYTE|Bnk0|FPlane"}},
        {FourBanks, "shortcut long 4 @16", {"shortcut|13121110|0010~0013|long|Bnk0|FPlane"}},
        {FourBanks, "assigned int 2 A0", {"assigned|A1A0|0020~0021|int|Bnk1|FPlane"}},
        {FourBanks, "x long 4 7E", {"x|81807F7E|007e~007f, 0000~0001|long|Bnk0,Bnk1|FPlane"}},
        {TwoBanks, "x long 4 FE", {"x|0100FFFE|00fe~00ff, 0000~0001|long|Bnk0,Bnk1|FPlane"}},
        {TwoBanks, "x int 2 123", {"x|2423|0023~0024|int|Bnk1|FPlane"}},
        {TwoBanks, "x int 2 1FF", {"x|?|00ff~00ff|int|Bnk1|FPlane"}},
        {FourBanks, "s struct 2 FFFFFFFF 0 {\na BYTE 1 1\n}", {"s|||struct||FPlane", "  a|?||BYTE||FPlane"}},
        {FourBanks, "x int 2 4:RPLANE", {"x|FAFB|0004~0005|int||RPlane"}},
        {FourBanks, "flag bit 1 @5.2:FPLANE", {"flag|1|0005.2|bit|Bnk0|FPlane"}},
        {FourBanks,
         "text char[4] 4 41",
         {"text|ABCD|0041~0044|char[4]|Bnk0|FPlane", "  [0]|41 'A'|0041~0041|DATA_TYPE_CHAR|Bnk0|FPlane",
          "  [1]|42 'B'|0042~0042|DATA_TYPE_CHAR|Bnk0|FPlane",
          "  [2]|43 'C'|0043~0043|DATA_TYPE_CHAR|Bnk0|FPlane",
          "  [3]|44 'D'|0044~0044|DATA_TYPE_CHAR|Bnk0|FPlane"}},
        {FourBanks,
         "a UINT[2][] 8 10",
         {"a||0010~0017|UINT[2][]|Bnk0|FPlane", "  [0][0]|1110|0010~0011|DATA_TYPE_UINT|Bnk0|FPlane",
          "  [0][1]|1312|0012~0013|DATA_TYPE_UINT|Bnk0|FPlane",
          "  [1][0]|1514|0014~0015|DATA_TYPE_UINT|Bnk0|FPlane",
          "  [1][1]|1716|0016~0017|DATA_TYPE_UINT|Bnk0|FPlane"}},
        {FourBanks, // the array is a long[1][2]
         "a long[1] 8 10",
         {"a||0010~0017|long[1]|Bnk0|FPlane", "  [0][0]|13121110|0010~0013|DATA_TYPE_LONG|Bnk0|FPlane",
          "  [0][1]|17161514|0014~0017|DATA_TYPE_LONG|Bnk0|FPlane"}},
        {FourBanks, // the size of a "Reading" is unknown
         "a Reading[1] 4 10",
         {"a||0010~0013|Reading[1]|Bnk0|FPlane", "  [0]|13121110|0010~0013|DATA_TYPE_INT|Bnk0|FPlane"}},
        {FourBanks,
         "p int** 1 90",
         {"p|90 (Bank1:10)|0010~0010|int**|Bnk1|FPlane",
          "  (*p)|90 (Bank1:10)|0010~0010|DATA_TYPE_pINT|Bnk1|FPlane",
          "    (**p)|9190|0010~0011|DATA_TYPE_INT|Bnk1|FPlane"}},
        {FourBanks,
         "p int[1]** 1 90",
         {"p||0010~0010|int[1]**|Bnk1|FPlane", "  [0]|90 (Bank1:10)|0010~0010|DATA_TYPE_ppINT|Bnk1|FPlane",
          "    (*p[0])|90 (Bank1:10)|0010~0010|DATA_TYPE_pINT|Bnk1|FPlane",
          "      (**p[0])|9190|0010~0011|DATA_TYPE_INT|Bnk1|FPlane"}},
        {FourBanks, // it is unclear which pointer the "const" belongs to
         "p const int** 1 90",
         {"p|90 (Bank1:10)|0010~0010|const int**|Bnk1|FPlane", "  (*p)|?||const DATA_TYPE_pINT||FPlane",
          "    (**p)|?||const DATA_TYPE_INT||FPlane"}},
        {FourBanks, "x int 2 FFFFFFFF:RPLANE", {"x|?||int||RPlane"}},
        {FourBanks,
         "s char[] 1 2", // an array parameter of a function is a pointer
         {"s|02 (Bank0:02) \" "
          "!\"#$%&'()*+,-./0123456789:;<=>?@ABCDEFGHIJKLMNOPQRSTUVWXYZ[\\]^_\"|0002~0002|char*|Bnk0|FPlane"}},
        {FourBanks,
         "s struct[] 4 20 0 {\na int 2 0\n}",
         {"s||0020~0023|struct[]|Bnk0|FPlane", "  [0]||0020~0023||Bnk0|FPlane",
          "    a|2120|0020~0021|int|Bnk0|FPlane"}},
        {FourBanks,
         "broken int[0 2 20",
         {"broken||0020~0021|int[0|Bnk0|FPlane", "  [0]|2120|0020~0021|DATA_TYPE_INT|Bnk0|FPlane"}},
        // The word "struct" may be missing.
        {FourBanks,
         "rx Reading 2 30 0 {\n  low BYTE 1 0\n  next Reading* 1 1\n}",
         {"rx||0030~0031|struct Reading|Bnk0|FPlane", "  low|30 '0'|0030~0030|BYTE|Bnk0|FPlane",
          "  next|31 (Bank0:31)|0031~0031|struct Reading*|Bnk0|FPlane"}},
        // A member after a structure starts at the end of this structure, whatever offset the table contains.
        {FourBanks,
         "s struct 12 30 0 {\n  low BYTE 1 0:0~2\n  high BYTE 1 0:3~9\n  in struct[2] 4 0 1 {\n    x BYTE 1 "
         "0\n"
         "    y BYTE 1 1\n  }\n  u union 2 0 1 {\n    w int 2 0\n    b BYTE 1 0\n  }\n  f BYTE 1 0:1~2\n"
         "  end int 2 0\n}",
         {"s||0030~003b|struct|Bnk0|FPlane", "  low|000|0030.2~0|BYTE|Bnk0|FPlane",
          "  high|0100110|0030.9~3|BYTE|Bnk0|FPlane", "  in||0032~0035|struct[2]|Bnk0|FPlane",
          "    [0]||0032~0033||Bnk0|FPlane", "      x|32 '2'|0032~0032|BYTE|Bnk0|FPlane",
          "      y|33 '3'|0033~0033|BYTE|Bnk0|FPlane", "    [1]||0034~0035||Bnk0|FPlane",
          "      x|34 '4'|0034~0034|BYTE|Bnk0|FPlane", "      y|35 '5'|0035~0035|BYTE|Bnk0|FPlane",
          "  u||0036~0037|union|Bnk0|FPlane", "    w|3736|0036~0037|int|Bnk0|FPlane",
          "    b|36 '6'|0036~0036|BYTE|Bnk0|FPlane", "  f|00|0038.2~1|BYTE|Bnk0|FPlane",
          "  end|3A39|0039~003a|int|Bnk0|FPlane"}},
        // The external compiler lists the bit fields first, even if they are stored between other members.
        {FourBanks,
         "s struct 6 30 0 {\n  f UINT 2 2:0~9\n  in struct 2 0 1 {\n    x int 2 0\n  }\n  end int 2 4\n}",
         {"s||0030~0035|struct|Bnk0|FPlane", "  f|1100110010|0032.9~0|UINT|Bnk0|FPlane",
          "  in||0030~0031|struct|Bnk0|FPlane", "    x|3130|0030~0031|int|Bnk0|FPlane",
          "  end|3534|0034~0035|int|Bnk0|FPlane"}},
    };
    for (const auto &[plane, table, rows] : cases) {
        Use(plane);
        Load(QString("*GLOBAL_FILE:C:\\work\\main.c\n") + table + "\n");
        EXPECT_EQ(Rows(), rows) << table;
    }
}

TEST_F(Variables, ConstantsAreReadFromTheProgramMemory) {
    Load("*GLOBAL_FILE:/home/me/main.c\n"
         "text const char[3] 3 @512\n"
         "words const_t[2] 2 @512\n"
         "word const_t[1] 1 @513\n"
         "n const unsigned int 2 200\n"
         "s const struct 3 200 0 {\n  a BYTE 1 0\n  b int 2 1\n}\n"
         "p const char* 2 41\n"
         "end const char* 2 43\n"
         "either char* 2 45\n"
         "gone const long 4 300\n"
         "*AUTO_FILE:/home/me/main.c\n@main 10 1F {\ntext const char[2] 2 201:PROM\n}\n",
         {"3FFF", "3448", "3469", "3400"});
    m_F[0x41] = 0x01;
    m_F[0x42] = m_F[0x44] = 0x02;
    m_F[0x43] = 0x03;
    m_F[0x45] = 0x01;
    m_F[0x46] = 0x82;
    m_Variables.UpdateDataText();
    EXPECT_EQ(
        Rows().filter(QRegularExpression("^\\w|  [ab]")),
        QStringList({"text|\"Hi\"|PC: 0201~0203|const char[3]", "words||PC: 0200~0201|const_t[2]",
                     "word||PC: 0201~0201|const_t[1]", "n|6948|PC: 0201~0202|const UINT",
                     "s||PC: 0201~0203|const struct", "  a|48 'H'|PC: 0201~0201|const BYTE",
                     "  b|0069|PC: 0202~0203|const int", "p|0201 \"Hi\"|0041~0042|const char*|Bnk0|FPlane",
                     "end|0203|0043~0044|const char*|Bnk0|FPlane",
                     "either|8201 \"Hi\"|0045~0046|char*|Bnk0|FPlane", "gone||PC: 0301~0304|const long",
                     "text|\"i\"|PC: 0202~0203|const char[2]"}));
    EXPECT_EQ(Value("*p"), "[0x0201 \"Hi\"]");
    EXPECT_EQ(Value("*end"), "[0x00]") << "the character, not its address";
    EXPECT_EQ(Value("words[1]"), "[0x3448]");
    EXPECT_EQ(Value("word[0]"), "[0x3448]");
    EXPECT_EQ(Value("text", 0x10), "[\"i\"]");
}

TEST_F(Variables, HugeTablesLeadToALimitedNumberOfRows) {
    Load("*GLOBAL_FILE:a.c\nx long 2147483647 20\np int" + QString(20'000, '*') +
         " 1 20\nmenu const struct[100] 200 200 0 {\nnext struct* 2 0 1 {\n" +
         QString("m int 2 0\n").repeated(1000) + "}\n}\n");
    int rows = 0;
    for (const TVirtualNode *node = m_Tree.First(); node; node = node->Next())
        ++rows;
    EXPECT_LT(rows, 60'000);
    EXPECT_NE(Value("menu[99].next"), "none") << "the pointer itself is in the tree";
}

TEST_F(Variables, AConstantPointerCanPointToRam) {
    Load("*GLOBAL_FILE:/home/me/main.c\nhome const BYTE* 1 200:PROM\n", {"3FFF", "3441"});
    m_F[0x43] = 0;
    for (const char *text : {"AB", "XB"}) {
        m_F[0x41] = uint8_t(text[0]);
        m_Variables.UpdateDataText();
        EXPECT_EQ(Value("home"), QString("[41 (Bank0:41) \"%1\"]").arg(text));
    }
}

TEST_F(Variables, MembersFollowTheirPointer) {
    const QString members = " 0 {\n  len int 2 0\n  in struct 2 2 1 {\n    x BYTE 1 0\n    y BYTE 1 1\n  }\n"
                            "  next struct* 1 4\n}\n";
    Load("*GLOBAL_FILE:/home/me/main.c\n"
         "first struct* 1 10" +
         members + "second struct* 1 11" + members + "all struct*[2] 2 10" + members +
         "pool struct[3] 15 40" + members);
    const auto point = [&](int first, int second) {
        m_F[0x10] = first;
        m_F[0x11] = second;
        m_F[0x44] = 0x4A; // pool[0].next
        m_Variables.UpdateDataText();
    };
    EXPECT_EQ(TreeText(m_Tree).filter("next").last().section('|', -1), "/home/me/main.c");
    point(0x40, 0xF0);
    EXPECT_EQ(Value("first->len"), "[0x4140]");
    EXPECT_EQ(Value("second->in.y"), "[F3 '" + QString(QChar(0xF3)) + "']");
    EXPECT_EQ(Value("all[1]->in.x"), "[F2 '" + QString(QChar(0xF2)) + "']");
    EXPECT_EQ(Value("first->next->len"), "[0x4B4A]");
    EXPECT_EQ(Value("pool[2].in.x"), "[4C 'L']");
    point(0x45, 0x40);
    EXPECT_EQ(Value("(*first).len"), "[0x4645]");
    EXPECT_EQ(Value("second->in.y"), "[43 'C']");
    const TVirtualNode &changed = *m_Tree.First()->Next()->Next()->Next()->Next();
    EXPECT_EQ(m_Tree.OnPaintText(changed, 1), Qt::red);
    m_Variables.UpdateDataText();
    EXPECT_NE(m_Tree.OnPaintText(changed, 1), Qt::red) << "it has not changed since the previous stop";
}

// Each item of this linked list starts with a structure "link". The item and its link have a member with the
// same name.
TEST_F(Variables, APointerFindsTheNestedStructureWithTheMember) {
    Load("*GLOBAL_FILE:/home/me/main.c\n"
         "a struct 3 20 0 {\n  link struct 2 0 1 {\n    next struct* 1 0\n    v BYTE 1 1\n  }\n  w BYTE 1 "
         "2\n}\n"
         "b struct 4 40 0 {\n  link struct 2 0 1 {\n    next struct* 1 0\n    v BYTE 1 1\n  }\n  w BYTE 1 2\n"
         "  v BYTE 1 3\n}\n");
    m_F[0x20] = 0x40;
    m_Variables.UpdateDataText();
    EXPECT_EQ(Value("a.link.next->v"), "[41 'A']");
    EXPECT_EQ(Value("a.link.next->w"), "[42 'B']");
    EXPECT_EQ(Value("a.link.next->x"), "none");
    EXPECT_EQ(Value(std::string(200'000, '*').c_str()), "none") << "it must not exhaust the stack";
}

// The variables contain Chinese text in a code page, UTF-8 text that is too long to be shown completely, and
// half a character.
TEST_F(Variables, TextIsDecodedLikeTheSourceFile) {
    g_iLanguage = 1;
    const auto put = [&](int address, const QByteArray &bytes) {
        std::copy_n(bytes.constData(), bytes.size() + 1, m_F.begin() + address);
    };
    put(0x00, "\xCA\xFD\xC2\xEB\xB9\xDC");
    put(0x90, QString("a" + QString(70, QChar(0x6570))).toUtf8());
    m_F[0x10] = 0x90;
    Load("*GLOBAL_FILE:main.c\ntext char[8] 8 0\np BYTE* 1 10\n");
    EXPECT_EQ(Value("text"), "[数码管]");
    EXPECT_EQ(Value("text[0]"), "[CA '']");
    EXPECT_EQ(Value("p"), "[90 (Bank1:10) \"a" + QString(63, QChar(0x6570)) + "\"]");
    // The encoding of the source file is used. Without it, these bytes would be read as Traditional Chinese.
    g_iLanguage = 2;
    const QString source = m_Folder.filePath("main.c");
    ASSERT_TRUE(WriteFile(source, "char text[5] = \"\xBF\xAA\xB9\xD8\"; // \xCA\xFD\xC2\xEB\xB9\xDC\n"));
    put(0x00, "\xBF\xAA\xB9\xD8");
    Load("*GLOBAL_FILE:" + source + "\ntext char[5] 5 0\n");
    EXPECT_EQ(Value("text"), "[开关]");
    g_iLanguage = 0;
}

TEST_F(Variables, ExpressionsUseTheVariablesInScope) {
    Load("*GLOBAL_FILE:/home/me/main.c\n"
         "i int 2 10\n"
         "s struct 3 20 0 {\n  i BYTE 1 0\n  len BYTE 1 1\n  only BYTE 1 2:0~1\n}\n"
         "p int* 1 30\n"
         "c char* 1 7F\n"
         "b BYTE* 1 7E\n"
         "a int[12] 24 40\n"
         "pp int** 1 30\n"
         "*AUTO_FILE:/home/me/main.c\n"
         "@main 10 4F{\ni int 2 50\n}\n"
         "@other 50 5F {\ni int 2 60\nlocal char 1 62\n}\n");
    m_F[0x80] = 0;
    m_Variables.UpdateDataText();
    const struct {
        const char *Expression;
        int PC;
        const char *Value;
    } cases[] = {
        {"i", 0, "[0x1110]"},
        {"i", 0x4F, "[0x5150]"},
        {"i", 0x50, "[0x6160]"},
        {"local", 0x50, "[62 'b']"},
        {"local", 0x4F, "[process not accessible]"},
        {"s.i", 0x10, "[20 ' ']"},
        {"only", 0, "none"}, // the name of a member alone is not enough
        {"s", 0, "[]"},
        {"a", 0, "[]"},
        {"a[11]", 0, "[0x5756]"},
        {"a[ 0x0B ]", 0, "[0x5756]"},
        {"*p", 0, "[0x3130]"},
        {"(*p)", 0, "[0x3130]"},
        {"**pp", 0, "[0x3130]"},
        {"*c", 0, "[0x7F (Bank0:7F)]"},
        {"*b", 0, "[0x7E]"},
        {"*i", 0, "[Cannot evaluate value !]"},
        {"*a", 0, "[Cannot evaluate value !]"},
        {"a[12]", 0, "none"},
        {"p.i", 0, "none"},
        {"s->i", 0, "none"},
        {"s.p", 0, "none"},
        {"nobody", 0, "none"},
        {"i)", 0, "none"},
        {"(*p", 0, "none"},
        {"a[", 0, "none"},
        {"s.", 0, "none"},
        {"*", 0, "none"},
        {"", 0, "none"},
    };
    for (const auto &[expression, pc, value] : cases)
        EXPECT_EQ(Value(expression, pc), value) << expression << " at " << pc;
}

TEST_F(Variables, ANameMeansTheVariableInTheInnermostScope) {
    Load("*GLOBAL_FILE:a.c\nn static BYTE 1 31\n*GLOBAL_FILE:b.c\nn BYTE 1 32\n"
         "*GLOBAL_FILE:c.c\nn static BYTE 1 33\nm static BYTE 1 36\n*GLOBAL_FILE:d.c\nm static BYTE 1 37\n"
         "only static BYTE 1 38\n*GLOBAL_FILE:own.h\nport static BYTE 1 39\n"
         "*AUTO_FILE:a.c\n@first 10 1F {\n}\n*AUTO_FILE:b.c\n@second 20 2F {\n}\n"
         "*AUTO_FILE:c.c\n@third 30 3F {\n}\n@third 34 3B {\nn BYTE 1 34\n}\n@third 38 3A {\nn BYTE 1 35\n}\n"
         "*AUTO_FILE:d.c\n@fourth 40 4F {\n}\n");
    const std::pair<int, const char *> cases[] = {{0x10, "[31 '1']"}, {0x20, "[32 '2']"}, {0x30, "[33 '3']"},
                                                  {0x34, "[34 '4']"}, {0x38, "[35 '5']"}, {0x3B, "[34 '4']"},
                                                  {0x3C, "[33 '3']"}, {0x40, "[32 '2']"}};
    for (const auto &[pc, value] : cases)
        EXPECT_EQ(Value("n", pc), value) << pc;
    EXPECT_EQ(Value("m", 0x30), "[36 '6']");
    EXPECT_EQ(Value("m", 0x20), "[process not accessible]") << "two other files have a variable m";
    EXPECT_EQ(Value("only", 0x40), "[38 '8']");
    EXPECT_EQ(Value("only", 0x20), "[38 '8'] (d.c)");
    EXPECT_EQ(Value("port", 0x20), "[39 '9']");
    m_Variables.SetIsPiccTable(true);
    EXPECT_EQ(Value("n", 0x40), "[32 '2'] (b.c)") << "the variable in b.c may be static";
    EXPECT_EQ(Value("n", 0x20), "[32 '2']");
}

TEST_F(Variables, LocalsOfPiccAreKnownUntilTheirFunctionEnds) {
    m_Variables.SetIsPiccTable(true);
    Load("*AUTO_FILE:a.c\n@first 10 20 {\nn BYTE 1 31\n}\n@second 20 40 {\nn BYTE 1 32\n}\n");
    EXPECT_EQ(Value("n", 0x1F), "[31 '1']");
    EXPECT_EQ(Value("n", 0x20), "[32 '2']");
}

TEST_F(Variables, AClickOnTheHeaderSwitchesTheNumberBase) {
    const struct {
        const char *Type, *Decimal;
    } cases[] = {
        {"int 2", "-1"},
        {"unsigned int 2", "65535"},
        {"unsigned short 2", "65535"},
        {"short long 3", "-1"},
        {"USHORT long 3", "16777215"},
        {"long 4", "-1"},
        {"ULONG 4", "4294967295"},
        {"unsigned char 1", "255  'ÿ'"},
        {"char 1", "-1  'ÿ'"},
        {"int* 1", "FF (Bank1:7F)"},
        {"bit 1", "1"},
        {"int 9", "00FFFFFFFFFFFFFFFF"}, // only in a damaged table
    };
    m_F.fill(0xFF);
    m_F[0x28] = 0;
    m_Variables.TreeHeaderClick(0);
    m_Variables.TreeHeaderClick(1);
    for (const auto &[type, decimal] : cases) {
        Load(QString("*GLOBAL_FILE:a.c\nx %1 20\n").arg(type));
        EXPECT_EQ(Rows().value(0).section('|', 1, 1), decimal) << type;
    }
    EXPECT_EQ(m_Tree.headerData(1, Qt::Horizontal, Qt::DisplayRole), "Dec Value");
}

TEST_F(Variables, TheReportCountsEachByteOnce) {
    Load("*GLOBAL_FILE:/home/me/main.c\n"
         "x int 2 30\n"
         "f struct 2 40 0 {\n  a BYTE 1 0:0~7\n  b BYTE 1 1:0~5\n}\n"
         "p int* 1 42\n"
         "over long 4 7E\n"
         "n const int 2 50\n"
         "r int 2 60:RPLANE\n"
         "*AUTO_FILE:/home/me/main.c\n@main 0 1 {\ni int 2 30\n}\n");
    const QString path = m_Folder.filePath("a.mem");
    const QStringList summary = m_Variables.ReportFPlaneUsage(0x20, path);
    EXPECT_EQ(summary.value(0), "FPlane size: 512 (0x0200)");
    EXPECT_EQ(summary.value(2), "FPlane Bank0 Used: 39 Bytes (0x0027) Usage: 30%");
    EXPECT_EQ(summary.value(6), "FPlane Bank1 Remains:126 Bytes (0x007E)");
    EXPECT_EQ(summary.last(), "Detail memory occupied information please check file:" + path);
    const QString map = QString::fromLatin1(ReadFile(path).value_or(""));
    EXPECT_TRUE(map.contains("\r\n18|  V V V V V V V V\r\n20|  - - - - - - - -\r\n"));
    EXPECT_TRUE(map.contains("\r\n40|  V V V - - - - -\r\n"));
    EXPECT_TRUE(
        map.contains("=== Fplane Bank1 ===\r\n     0 1 2 3 4 5 6 7\r\n--------------------\r\n00|  V V -"));
}

TEST_F(Variables, VariablesAreGroupedByFileAndFunction) {
    Load("*GLOBAL_FILE:C:\\p\\DEBUGFILE\\a.c\r\nx int 2 10\r\n*GLOBAL_FILE:C:\\p\\empty.h\r\n"
         "*AUTO_FILE:C:\\p\\a.c\r\n@main 10 4F {\r\ni int 2 30\r\n}\r\n*AUTO_FILE:C:\\p\\inc.h\r\n"
         "@inline 50 51 {\r\nj int 2 32\r\n}\r\n@none 52 53 {\r\n}\r\nBITATBANK1SIZE=16\r\n");
    QStringList names;
    for (const QString &row : TreeText(m_Tree).mid(1))
        names << row.section('|', 0, 0).mid(2);
    EXPECT_EQ(names, QStringList({"Global Var", "  C:\\p\\a.c", "    x", "Auto Var", "  main", "    i",
                                  "  inline", "    j"}));
    EXPECT_EQ(ReadFile(m_Folder.filePath("Auto-cfn.txt")).value_or(""),
              "*;C:\\p\\a.c;2\r\n@;C:\\p\\a.c;main;1;10;4f\r\nA;main;i;int;1;2;30\r\n"
              "@;C:\\p\\inc.h;inline;1;50;51\r\nA;inline;j;int;1;2;32\r\n@;C:\\p\\inc.h;none;0;52;53");
}
