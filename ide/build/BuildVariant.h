#pragma once

#include <QString>

class TConfigObject;
class TProjectManager;

// The bits of a chip's configuration word that its images keep.
int MakersConfigMask(const QString &chipName, const TConfigObject &chip);

// How the build roads differ. What is not said is as for a project of the maker's own compiler.
struct TBuildVariant {
    const char *Name = "BuildBuildVelmor"; // in a message
    const char *Compiler = "Fenncc.exe", *Linker = "Fennlink.exe";
    const char *OwnTable = "_ASM.coe"; // the instruction table that takes the place of the chip's, if there
    bool IsPiccFenncc = false;         // the compiler knows the chip by other options
    bool NamesFiles = false;    // the compiler is told its output, and the assembler's input comes first
    bool HasOneSource = false;  // whose object is linked alone, without a check of its banks
    bool IsTranslated = false;  // the source is what became of another compiler's program
    bool ChecksSyntax = true;   // of assembler sources, behind the assembler
    bool ReportsSteps = true;   // in the output list
    const char *Ircf = nullptr; // of the images; the project's own when it is not given
    int (*ConfigMask)(const QString &chipName, const TConfigObject &chip) = MakersConfigMask;
    int ToolTimeLimitMs = 0; // that of the host

    const char *CompilerFailed = "fail to compile source code.\n";
    const char *AssemblerFailedForC = "fail to compile c source code.\n";
    const char *AssemblerFailed = "fail to compile asm source code.\n";
    const char *ImagesFailed = "* fail to generate .obj/.MTP .otp/.hex files.\n";
    const char *CodeSize = "Code Size = %1 Word(s) = %2h Word(s)";
    const char *CheckSum = "Check Sum = ";
};

extern const TBuildVariant ProjectBuild, FileBuild; // the maker's toolchain, for all sources or for one
extern const TBuildVariant BlankBuild;              // of the maker's toolchain, for chips without a program
// Its variants for projects of the outside C compiler.
extern const TBuildVariant PiccProjectBuild, PiccFileBuild;
extern const TBuildVariant TranslatedBuild; // behind the outside C compiler itself

const TBuildVariant &BuildVariantOf(const TProjectManager &project);
bool IsCProject(const TProjectManager &project);
bool UsesExternalCompiler(const TProjectManager &project); // not only its language
