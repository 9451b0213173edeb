#pragma once

#include "ide/project/ProjectManager.h"
#include "platform/Files.h"

#include <QDir>
#include <QTemporaryDir>

// Creates a project with many short sources in a temporary folder. Each C source includes ten of the
// project's hundred headers. The headers are in ten folders, which also contain other files.
class TLargeProject {
public:
    TLargeProject(const QString &compiler, int sources) {
        Project.m_ProjectFolder = Folder.path();
        Project.m_ProjectName = "Large.prj";
        Project.m_LCDVesion = "v20";
        Project.m_ChipType = "Corvo01";
        Project.m_Compiler = compiler;
        Project.m_SoftwareSimulate = 1;
        const bool isC = compiler != "ASM";
        if (isC) AddHeaders();
        for (int i = 0; i < sources; ++i)
            isC ? AddCSource(i) : AddAsmSource(i);
        if (!Project.SaveToFile(Project.ProjectFile(), 0, 0)) qFatal("cannot write the project");
    }

    QTemporaryDir Folder;
    TProjectManager Project;

private:
    void Add(const QString &name, const QString &text) {
        const QString path = Folder.filePath(name);
        if (!QDir().mkpath(QFileInfo(path).path()) || !WriteFile(path, text.toUtf8()))
            qFatal("cannot write %s", qPrintable(path));
        Project.AddFile(name);
    }

    void AddHeaders() {
        for (int i = 0; i < 100; ++i) {
            const QString folder = QString("shared%1").arg(i % 10);
            Project.AddPath("HeaderPath", folder);
            Add(folder + QString("/header%1.h").arg(i), QString("#define HEADER%1 %1\n").arg(i));
            Add(folder + QString("/notes%1.txt").arg(i), {});
        }
    }

    void AddCSource(int number) {
        QString text;
        for (int i = 0; i < 10; ++i)
            text += QString("#include \"header%1.h\"\n").arg((number + 11 * i) % 100);
        text += number == 0
                    ? "void part1(void);\nvoid part2(void);\n"
                      "void main(void) {\n    while (1) {\n        part1();\n        part2();\n    }\n}\n"
                    : QString("void part%1(void) {}\n").arg(number);
        Add(QString("part%1.c").arg(number), text);
    }

    void AddAsmSource(int number) {
        Add(QString("part%1.asm").arg(number),
            "        .include \"Corvo01.inc\"\n" +
                (number == 0 ? QString("main:   call part1\n        goto main\n")
                             : QString("part%1: movlw 1\n        ret\n").arg(number)));
        Project.m_MainFile = "part0.asm";
    }
};
