#pragma once

#include <QString>

class TConfigObject;
class TProjectManager;

// Returns a mask of the configuration bits that the images contain after a build with the chip maker's
// compiler.
int MakersConfigMask(const QString &chipName, const TConfigObject &chip);

// The settings in which the kinds of builds differ. The default values are those of ProjectBuild.
struct TBuildVariant {
    const char *Name = "BuildBuildVelmor"; // appears in an error message
    const char *Compiler = "Fenncc.exe", *Linker = "Fennlink.exe";
    const char *OwnTable = "_ASM.coe"; // if the chip has such a file, it replaces the ".coe" file
    bool IsPiccFenncc = false;         // the compiler is PiccFenncc.exe, which selects the chip with "-c"
    // If true, the compiler gets an option with the path of its output file, and the path of the input file
    // is the assembler's first option.
    bool NamesFiles = false;
    bool HasOneSource = false;  // only one object is linked, and RAM and ROM banks are not checked
    bool IsTranslated = false;  // the program was translated, see TranslatedBuild
    bool ChecksSyntax = true;   // TAsmSyntax checks the assembler source files
    bool ReportsSteps = true;   // steps such as "Linking ..." appear in the output list
    const char *Ircf = nullptr; // the oscillator trim in the images; null: the project's value
    // Returns a mask of the configuration bits that are stored in the images.
    int (*ConfigMask)(const QString &chipName, const TConfigObject &chip) = MakersConfigMask;
    int ToolTimeLimitMs = 0; // 0: the time limit of the TBuildHost

    const char *CompilerFailed = "fail to compile source code.\n";
    const char *AssemblerFailedForC = "fail to compile c source code.\n";
    const char *AssemblerFailed = "fail to compile asm source code.\n";
    const char *ImagesFailed = "* fail to generate .obj/.MTP .otp/.hex files.\n";
    const char *CodeSize = "Code Size = %1 Word(s) = %2h Word(s)";
    const char *CheckSum = "Check Sum = ";
};

// The variants for builds with the chip maker's toolchain: of a project, of a single source file, and of the
// image for an order of blank chips (see TBlankImage).
extern const TBuildVariant ProjectBuild, FileBuild;
extern const TBuildVariant BlankBuild;
// The variants for projects that were written for the external C compiler, but are built with the chip
// maker's toolchain.
extern const TBuildVariant PiccProjectBuild, PiccFileBuild;
// The variant for the last part of a build with the external C compiler. The compiler's program has been
// translated into an assembler source file, from which the chip maker's toolchain builds the final program.
extern const TBuildVariant TranslatedBuild;

const TBuildVariant &BuildVariantOf(const TProjectManager &project);
bool IsCProject(const TProjectManager &project);
// Returns true if the external C compiler builds the project. Returns false for projects that were written
// for this compiler, but are built with the chip maker's toolchain.
bool UsesExternalCompiler(const TProjectManager &project);
