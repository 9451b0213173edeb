#pragma once

#include "ide/build/IncludeSearch.h"

#include <QSet>
#include <QStringList>

// Finds statements that define a constant twice, because the assembler accepts them without an error. The two
// keywords must have different forms, as in "X .equ 1 equ 2". Use one object for a whole build, so that each
// include file is only checked once.
class TAsmSyntax {
public:
    explicit TAsmSyntax(const QStringList &includeFolders) : m_Search(includeFolders) {}

    // Returns an error line such as "<path>(<line>): Error #42: Syntax error" for each such statement in the
    // source and in the files that it includes. Missing files are ignored here: the assembler reports them.
    QStringList CheckAsmSyntax(const QString &path);

    // Returns how many different forms of the keyword (" EQU ", " .EQUAL ", ...) an upper-case line contains.
    static int CountEquKeywords(const QString &line);

private:
    void CheckFile(const QString &path, QStringList &errors);

    TIncludeSearch m_Search;
    QSet<QString> m_Checked;
};
