#include "ide/editor/FunctionObject.h"
#include "platform/Files.h"
#include "tests/Printers.h"

#include <QTemporaryDir>

TEST(FunctionObject, ListsFunctionsThatBeginWithSimpleTypes) {
    QTemporaryDir project, elsewhere;
    ASSERT_TRUE(QDir(project.path()).mkdir("src"));
    ASSERT_TRUE(WriteFile(project.filePath("main.c"), "// void f(void)\r\n"
                                                      "int main(void)\r\n"
                                                      "  void f(int a, void (*g)(int));\r\n"
                                                      "int\tg(void)\r\n"
                                                      "int x = g(1;\r\n"
                                                      "int a;\r\n"
                                                      "static int s(void)\r\n"
                                                      "Void V(void)\r\n"
                                                      "char* name(void) {"));
    ASSERT_TRUE(WriteFile(project.filePath("src/a.c"), "\nlong l()\n"));
    ASSERT_TRUE(WriteFile(elsewhere.filePath("b.c"), "void b(void)\n"));

    TFunctionObject functions(
        {project.filePath("main.c"), "missing.c", project.filePath("src/a.c"), elsewhere.filePath("b.c")});
    QStringList rows;
    for (auto &item : functions.Items())
        rows << QString("%1|%2|%3").arg(item.Text, item.FileName).arg(item.Line);
    EXPECT_EQ(rows, QStringList({"int  main(void)|" + project.filePath("main.c") + "|2",
                                 "void  f(int a, void (*g)(int));|" + project.filePath("main.c") + "|3",
                                 "char*  name(void) {|" + project.filePath("main.c") + "|9",
                                 "long  l()|" + project.filePath("src/a.c") + "|2",
                                 "void  b(void)|" + elsewhere.filePath("b.c") + "|1"}));
    EXPECT_FALSE(functions.Update("other.c", {"int other(void)"})) << "the file is not in the project";
}
