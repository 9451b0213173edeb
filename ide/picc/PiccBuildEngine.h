#pragma once

#include "ide/build/BuildEngine.h"
#include "ide/picc/PiccOptions.h"

class TTemporaryFileSwap;
struct TPiccSearch;

// Builds projects of the outside C compiler: it compiles all sources in one run, its program is translated
// into the maker's assembler, and the maker's toolchain makes of that what it makes of every source.
class TPiccBuildEngine : public TBuildEngine {
public:
    TPiccBuildEngine(TBuildHost &host, TProjectManager &project, const TChipProperty &chip,
                     const TUiProcess &ui, TPiccSearch &search);
    bool BuildProject() override;

private:
    // The steps, in their order.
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
    bool Report(const QString &text); // in the output list; false

    TPiccSearch &m_Search;
    const TPiccFiles m_Files;
    const QString m_ProjectStem; // of the program's files in the project folder
    const QString m_ChipHeader;
    QString m_Compiler;
    QByteArray m_CompilerOutput; // beside its error file
};
