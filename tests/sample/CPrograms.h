#pragma once

#include "ide/project/InterruptTable.h"

// C programs that test both sample compilers, for all chips. Each program writes its results to its variable
// "out". The member "out" contains the expected bytes of this variable in hexadecimal.
struct TCProgram {
    const char *construct, *source, *out;
};

inline const TCProgram CPrograms[] = {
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
    {"bit fields in calculations", R"(
        unsigned char out[9];
        struct { unsigned char n : 3, busy : 1; unsigned int wide : 10, full : 16; } s;
        unsigned char two = 2, thirteen = 13;
        void main(void) {
            while (++s.n) out[0]++;
            if (s.busy = two) out[1] = 1;
            out[2] = s.n = thirteen;
            out[3] = s.n++ * 2;
            if (s.wide - 1 < 0) out[4] = 1;
            s.wide = 1000;
            out[5] = (s.wide += 30) - 7 < 0;
            s.full = 50000;
            out[6] = s.full / 1000;
            out[7] = s.full - 60000 < 0;
            out[8] = (unsigned int)s.wide > -1;
        })",
     "0700050A0101320100"},
    {"assignments in expressions", R"(
        int out[4];
        int x = 30, y = 100, n;
        unsigned char buffer[2], i = 1;
        signed char value = -55;
        union { struct { char low; int high; } part; int whole; } u;
        void main(void) {
            x = (n++, y - x);
            out[0] = x;
            out[1] = buffer[i] = value - 1;
            u.whole = 0x1234;
            u.part.high = u.whole + 1;
            out[2] = u.part.high;
            out[3] = n;
        })",
     "4600C80035120100"},
    {"large constants", R"(
        long out[4];
        enum speed { SLOW = 1200, FAST = 57600 } speed = FAST;
        enum level { LOW = -3, HIGH };
        void main(void) {
            enum level level = LOW;
            out[0] = speed + level;
            if (speed == FAST) out[1] = 40000u * 2;
            out[2] = FAST * 2;
            out[3] = HIGH;
        })",
     "FDE000008038000000C20100FEFFFFFF"},
    {"variables with an address", R"(
        unsigned char out[5];
        unsigned char mode @0x21, last @0x24;
        unsigned char a = 1, b = 2;
        void main(void) {
            unsigned char port @0x06 = 8;
            static unsigned char other @0x05;
            mode = 7;
            last = 8;
            out[0] = a;
            out[1] = b;
            out[2] = mode + last;
            port++;
            other = 10;
            out[3] = *(unsigned char *)0x06;
            out[4] = *(unsigned char *)0x05;
        })",
     "01020F090A"},
    {"inline functions, fields of a place with effects, and macros that name themselves", R"(
        unsigned char out[4];
        struct { unsigned char kind : 4, flag : 1; } buf[2];
        static inline unsigned char twice(unsigned char n) { return 2 * n; }
        unsigned char next(unsigned char n) { return n + 1; }
        #define next(n) next(n + 1)
        #define SAME(x) x
        #define i i
        void main(void) {
            unsigned char i = 0, *p;
            buf[i++].flag |= 1;
            buf[i].kind = 5;
            buf[i--].kind++;
            out[0] = buf[0].flag + buf[1].kind;
            out[1] = i;
            out[2] = twice(SAME(next(3)));
            p = i ? 0 : &out[3];
            *p = SAME(SAME(next(SAME(next(1)))));
        })",
     "07000A05"},
    {"pointers into the ROM are compared", R"(
        unsigned char out[3];
        const char text[] = "12345678";
        void main(void) {
            const char *p;
            for (p = text; p < text + 8; p++) out[0] += *p - '0';
            while (--p >= text && out[1] < 20) out[1]++;
            out[2] = p + 1 == text;
        })",
     "240801"},
    {"constant members of structures in RAM, and continued texts", R"(
        unsigned char out[3];
        struct item { const char title[4]; unsigned char value; } menu[2] = {{"One", 1}, {"Two", 2}};
        const char text[] = "Press \
START";
        void main(void) {
            out[0] = menu[1].title[0];
            out[1] = text[6];
            out[2] = sizeof text;
        })",
     "54530C"},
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
            switch (out[1] + 250) { case 255: out[5]++; }
            switch (out[0]) { case 257: case -255: out[5] = 7; }
        })",
     "010505082E01"},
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
        unsigned char Add(unsigned char f) { if (!f) return 0; return f + 1; }
        unsigned char add(unsigned char F) { unsigned char f = F; if (!f) return 0; { unsigned char f = 9; status = f; } return f + 2; }
        void main(void) { Out = 4; out[0] = movlw + w; out[1] = data + Out; out[2] = Add(1) + add(1); out[3] = status; })",
     "03070509"},
    {"Chinese characters that end with \"\\\"",
     "const char text[] = \"\xA5\\\xAF\xE0\\n\";\n"
     "unsigned char out[6], i;\n"
     "void main(void) { for (i = 0; i < 6; i++) out[i] = text[i]; }\n",
     "A55CAFE00A00"},
    {"accents before \"\\\"",
     "const char text[] = \"\xE9\\n\\xE8\";\n"
     "unsigned char out[4], i;\n"
     "void main(void) { for (i = 0; i < 4; i++) out[i] = text[i]; }\n",
     "E90AE800"},
    {"a bit is the lowest bit", R"(
        unsigned char out[4], port = 4;
        bit flag;
        void main(void) {
            flag = port;
            out[0] = flag;
            out[1] = (bit)port;
            if ((bit)port) out[2] = 1;
            if ((bit)(port + 1)) out[3] = 1;
        })",
     "00000001"},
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

// A program for chips with RAM banks. It uses registers in four banks, and contains the constant with which
// each new project begins.
inline const TCProgram BankedProgram = {"registers in four banks", R"(
            #include <htc.h>

            const unsigned int szTemp @0x0FFE=0x0107;//Don't remove or remark this line.
            unsigned char out[12];
            bank1 unsigned char whole @0x85, inBank @0x05; // both are PADIR
            bit flag, other = 1;
            void main(void) {
                PBD = 0x81;
                PB3 = 1;
                PB0 = 0;
                flag = PB7;
                out[0] = PBD;
                out[1] = flag;
                if (flag && !PB0) out[2] = szTemp;
                other = !other;
                out[3] = other;
                PADIR = 0x54;
                OPTION = 0;
                PBNPU = 1;
                out[4] = PADIR + 1;
                out[5] = OPTION;
                EEPDT = 0x42;
                EEPCTL = 0x10;
                EEPWE = 1;
                EEPRD = 1;
                out[6] = EEPDT;
                out[7] = EEPCTL;
                if (EEPWE && !EEPWR) out[8] = 9;
                TM1 = 0x1234;
                out[9] = TM1 >> 8;
                out[10] = whole;
                out[11] = inBank;
            })",
                                        "880107005580421509125454"};

// Returns the source text that the wizard writes for a new project, with an interrupt that may occur between
// any two instructions. Afterwards "out" contains 5A 0F.
inline std::string InterruptProgram(const QString &header, int routine) {
    TIRCItem item;
    item.FunctionName = "Tick";
    item.Address = 4;
    item.Selected = true;
    item.SaveRestore = routine;
    QString text = "#include " + header +
                   "\nunsigned char ticks, seen;\nint out, list[3] = {1, 20, 300};\n"
                   "long kept, own(long n) { return n; }\nlong other(long n) { return n; }\n" +
                   InterruptPrototypes({item}).join('\n') + "\n" + InterruptFunctions({item}).join('\n');
    text.replace("// [TODO] write interrupt function here",
                 "const char *p = \"ab\"; ticks++; seen = p[ticks & 1] + list[0]; kept = other(0x12345678);");
    text += "\nvoid main(void)\n{\n"
            "    unsigned char i;\n    for (i = 0; i < 30; i++) {\n"
            "        out += list[i & 1] + \"xy\"[i & 1];\n        out += (own(0x10000 * i) >> 16) - i;\n    "
            "}\n}\n";
    return text.toStdString();
}
