#pragma once

#include "ide/build/IncludeSearch.h"

#include <QSet>
#include <QStringList>

// The check that follows the assembler: a statement that defines a constant twice passes it unseen. One
// object checks all sources of a build, and each file that they include once.
class TAsmSyntax {
public:
    explicit TAsmSyntax(const QStringList &includeFolders) : m_Search(includeFolders) {}

    // Error lines "<path>(<line>): Error #42: Syntax error" of the file and of all that it includes, in the
    // order of the text. Files that are missing are the assembler's matter.
    QStringList CheckAsmSyntax(const QString &path);

    static int CountEquKeywords(const QString &line); // different forms of the word, in an upper-case line

private:
    void CheckFile(const QString &path, QStringList &errors);

    TIncludeSearch m_Search;
    QSet<QString> m_Checked;
};
