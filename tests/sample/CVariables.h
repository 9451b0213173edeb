#pragma once

#include "ide/variables/Variable.h"
#include "platform/NodeTree.h"
#include "tests/sample/CMachine.h"

// Declarations that mix pointers and constants, and the values that the debugger shows. The tests of both
// sample compilers use them.
inline const char CVariablesSource[] = R"(
typedef unsigned char byte;
byte level = 0x42, *direct = &level, **twice = &direct;
int speed = 0x1234;
const byte name[] = "Speed";
const int limits[2] = {0x0102, 0x0304};
byte *const home = &level;
byte *const homes[2] = {0, &level};
byte *const *way = &homes[1];
byte **const path = &direct, **const *paths = &path;
const byte *const labels[2] = {0, name};
const int *limit = &limits[1], **far = &limit;
const byte *changing[2][2];
void *any = &speed;
struct item { const byte *text; int *value; const struct item *next; };
const struct item items[2] = {{name, &speed, &items[1]}, {name + 1, &speed, 0}};
struct item copy = {name, &speed, items};
struct node { struct { int id; byte kind; } head; struct node *next; int id; };
struct node last = {{1, 2}, 0, 0x55}, first = {{3, 4}, &last, 6}, placed @0x78;
void main(void)
{
    placed.next = &last;
    placed.id = 7;
}
)";

inline const std::pair<const char *, const char *> CVariables[] = {
    {"**twice", "[0x42]"},
    {"*homes[1]", "[0x42]"},
    {"**way", "[0x42]"},
    {"***paths", "[0x42]"},
    {"*labels[1]", "[0x53]"},
    {"*limit", "[0x0304]"},
    {"**far", "[Cannot evaluate value !]"}, // the debugger's table only supports the first pointer to the ROM
    {"changing[1][1]", "[0x0000]"},
    {"*any", "[Cannot evaluate value !]"},
    {"*items[0].text", "[0x53]"},
    {"*items[1].value", "[0x1234]"},
    {"*copy.text", "[0x53]"},
    {"*copy.value", "[0x1234]"},
    {"first.next->id", "[0x0055]"},
    {"placed.id", "[0x0007]"},
    {"placed.next->head.kind", "[02 '']"},
};

inline void ExpectCVariables(const TCMachine &machine, const std::string &table, const std::string &listing,
                             const char *home) {
    std::array<std::uint8_t, 0x80> image;
    for (std::size_t i = 0; i < image.size(); ++i)
        image[i] = static_cast<std::uint8_t>(machine.Core.Read(static_cast<int>(i)));
    TNodeTree tree;
    TVariable variables(tree);
    variables.SetPlanes({{{{0, 0x80}, {}, {}, {}}}}, image, {});
    TLSTObject words;
    words.LoadFromFile(QString::fromStdString(listing));
    ASSERT_TRUE(variables.LoadFromFile(QString::fromStdString(table), words));
    const auto valueOf = [&](const char *expression) {
        return variables.EvaluateWatchExpression(expression, 0).value_or("none").toStdString();
    };
    EXPECT_EQ(valueOf(home), "[0x42]");
    for (const auto &[expression, value] : CVariables)
        EXPECT_EQ(valueOf(expression), value) << expression;
}
