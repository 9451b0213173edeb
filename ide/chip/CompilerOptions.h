#pragma once

#include <QString>

#include <span>

class TIniFile;

// The tool options in the file "CompilerSetting.ini", which the hidden page "Compiler" of the project
// settings shows. "CompilerDefault.ini" contains the values that the Default button of this window restores.
// Builds do not use these options: TToolOptions creates the options for the tools.
class TCompilerOptions {
public:
    QString File_Tll, Parameter;      // compiler
    QString File_Inc, Parmmeter;      // assembler
    QString Debug, Verbose, CrossRef; // this and all following options: linker
    int ROMPageSize = 0, ROMPageNumber = 0, RAMbankEnd = 0;
    QString ROMPageSet;
    int RAMGlobalSize = 0;
    QString RAMBankSet, PAGEInstruction, BANKInstruction, MCUType, RGlobal, RPage0, RPage1, RPage2;
    int CodeTextBlockAddress = 0;
    QString CodeTextStabAddress, EnableCodeTextStab;
    int MaxCodeTextBlock = 0, CodeTextTBLInstOPC = 0, NullCode = 0;

    // Section and key of an option, and the member that contains its value. Either Text or Number is null.
    struct TOption {
        const char *Section, *Key;
        QString TCompilerOptions::*Text;
        int TCompilerOptions::*Number;
        const char *Default;
    };
    static std::span<const TOption> All(); // in the order of the members

    void LoadFromFile(const QString &path); // if there is no such file, the options do not change
    bool SaveToFile(const QString &path) const;
    void ReadAll(const TIniFile *file);
    void WriteAll(TIniFile *file) const;
};
