#pragma once

#include <QString>

#include <span>

class TIniFile;

// The options of the outside build tools. "CompilerSetting.ini" holds the current ones,
// "CompilerDefault.ini" those that the project settings window's Default button restores. No tool gets them:
// what the tools get stands in ToolOptions.h.
class TCompilerOptions {
public:
    QString File_Tll, Parameter;      // compiler
    QString File_Inc, Parmmeter;      // assembler
    QString Debug, Verbose, CrossRef; // from here on: the target's memory, for the linker
    int ROMPageSize = 0, ROMPageNumber = 0, RAMbankEnd = 0;
    QString ROMPageSet;
    int RAMGlobalSize = 0;
    QString RAMBankSet, PAGEInstruction, BANKInstruction, MCUType, RGlobal, RPage0, RPage1, RPage2;
    int CodeTextBlockAddress = 0;
    QString CodeTextStabAddress, EnableCodeTextStab;
    int MaxCodeTextBlock = 0, CodeTextTBLInstOPC = 0, NullCode = 0;

    // One option: its place in the file and the member that holds it, a text or a number.
    struct TOption {
        const char *Section, *Key;
        QString TCompilerOptions::*Text;
        int TCompilerOptions::*Number;
        const char *Default;
    };
    static std::span<const TOption> All(); // in the order of the members

    void LoadFromFile(const QString &path); // changes nothing when there is no such file
    bool SaveToFile(const QString &path) const;
    void ReadAll(const TIniFile *file);
    void WriteAll(TIniFile *file) const;
};
