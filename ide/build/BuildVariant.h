#pragma once

#include <QString>

class TConfigObject;
class TProjectManager;

// Returns the bits of the chip's configuration word that images contain if the maker's compiler builds them.
int MakersConfigMask(const QString &chipName, const TConfigObject &chip);

// The differences between the kinds of builds. The default values are those of the maker's toolchain.
struct TBuildVariant {
    const char *Name = "BuildBuildVelmor"; // appears in an error message
    const char *Compiler = "Fenncc.exe", *Linker = "Fennlink.exe";
    const char *OwnTable = "_ASM.coe"; // the instruction table that replaces ".coe", if the chip has one
    bool IsPiccFenncc = false;         // the compiler is PiccFenncc.exe, which selects the chip with "-c"
    // true: the compiler gets the path of its output file, and the assembler gets its input file first.
    bool NamesFiles = false;
    bool HasOneSource = false;  // one object is linked, without a check of the RAM and ROM banks
    bool IsTranslated = false;  // the source was translated from a program of the external C compiler
    bool ChecksSyntax = true;   // TAsmSyntax checks the assembler sources
    bool ReportsSteps = true;   // "Linking ..." appears in the output list
    const char *Ircf = nullptr; // the oscillator trim for the images; null: the project's value
    // Returns the bits of the configuration word that are stored in the images.
    int (*ConfigMask)(const QString &chipName, const TConfigObject &chip) = MakersConfigMask;
    int ToolTimeLimitMs = 0; // 0: the time limit of the TBuildHost

    const char *CompilerFailed = "fail to compile source code.\n";
    const char *AssemblerFailedForC = "fail to compile c source code.\n";
    const char *AssemblerFailed = "fail to compile asm source code.\n";
    const char *ImagesFailed = "* fail to generate .obj/.MTP .otp/.hex files.\n";
    const char *CodeSize = "Code Size = %1 Word(s) = %2h Word(s)";
    const char *CheckSum = "Check Sum = ";
};

// Builds with the maker's toolchain: a project, a single source, and an image for chips without a program.
extern const TBuildVariant ProjectBuild, FileBuild;
extern const TBuildVariant BlankBuild;
// The maker's toolchain can also build projects that were written for the external C compiler.
extern const TBuildVariant PiccProjectBuild, PiccFileBuild;
// Used after the external C compiler: its program was translated into an assembler source, from which the
// maker's toolchain builds the final program.
extern const TBuildVariant TranslatedBuild;

const TBuildVariant &BuildVariantOf(const TProjectManager &project);
bool IsCProject(const TProjectManager &project);
// Returns true if the external C compiler builds the project. Returns false if the project was written for
// this compiler, but is built with the maker's toolchain.
bool UsesExternalCompiler(const TProjectManager &project);
