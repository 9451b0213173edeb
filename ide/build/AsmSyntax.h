#pragma once

#include "ide/build/IncludeSearch.h"

#include <QSet>
#include <QStringList>

// Finds statements that contain two different forms of the EQU keyword, such as "X .equ 1 equ 2", because the
// assembler accepts them without an error. Use one object for a whole build, so that each include file is
// only checked once.
class TAsmSyntax {
public:
    explicit TAsmSyntax(const QStringList &includeFolders) : m_Search(includeFolders) {}

    // Returns a line such as "<path>(<line>): Error #42: Syntax error" for each statement with two different
    // forms of EQU. Checks the source file and its include files. Ignores missing files, because the
    // assembler reports them.
    QStringList CheckAsmSyntax(const QString &path);

    // Returns how many different forms of the EQU keyword (" EQU ", " .EQUAL ", ...) the line contains. The
    // line must be in upper case.
    static int CountEquKeywords(const QString &line);

private:
    void CheckFile(const QString &path, QStringList &errors);

    TIncludeSearch m_Search;
    QSet<QString> m_Checked;
};
