#pragma once

#include "ide/build/BuildEngine.h"
#include "ide/picc/PiccOptions.h"

class TTemporaryFileSwap;
struct TPiccSearch;

// Builds projects with the external C compiler. The compiler creates a program from all source files in one
// run. This program is then translated into a source file for the chip maker's assembler (see Hi_Tech), and
// the maker's toolchain builds the final program from this file.
class TPiccBuildEngine : public TBuildEngine {
public:
    TPiccBuildEngine(TBuildHost &host, TProjectManager &project, const TChipProperty &chip,
                     const TUiProcess &ui, TPiccSearch &search);
    bool BuildProject() override;

private:
    // The steps of a build, in the order in which they run. If a step returns false, the build has failed and
    // must stop.
    bool CheckProject();
    bool CheckTranslationPath();
    bool FindCompiler();
    bool RemoveOldProducts();
    bool CompileAll();
    bool KeepLibrary();
    bool Translate();
    bool ConvertDebugInformation();
    bool MakeProgram();

    bool SwapFiles(TTemporaryFileSwap &swap);
    bool RunCompiler();
    bool CollectCERRORInformation_PICC();
    bool Report(const QString &text); // adds a line to the output list; always returns false

    TPiccSearch &m_Search;
    const TPiccFiles m_Files;
    const QString m_ProjectStem; // path of the project file without its extension
    const QString m_ChipHeader;  // the name of the IDE's header file for the chip
    QString m_Compiler;
    QByteArray m_CompilerOutput; // what the compiler has printed
};
