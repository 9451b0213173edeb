#pragma once

#include <QString>

#include <span>

class TIniFile;

// The tool options in the file "CompilerSetting.ini". The project settings show them on the page "Compiler",
// which is hidden. The Default button of the project settings restores the values from "CompilerDefault.ini".
// Builds do not use these options: TToolOptions creates the options for the tools.
class TCompilerOptions {
public:
    QString File_Tll, Parameter;      // for the compiler
    QString File_Inc, Parmmeter;      // for the assembler
    QString Debug, Verbose, CrossRef; // this option and all following ones are for the linker
    int ROMPageSize = 0, ROMPageNumber = 0, RAMbankEnd = 0;
    QString ROMPageSet;
    int RAMGlobalSize = 0;
    QString RAMBankSet, PAGEInstruction, BANKInstruction, MCUType, RGlobal, RPage0, RPage1, RPage2;
    int CodeTextBlockAddress = 0;
    QString CodeTextStabAddress, EnableCodeTextStab;
    int MaxCodeTextBlock = 0, CodeTextTBLInstOPC = 0, NullCode = 0;

    // The section and key of an option in the file, and the member that contains its value. This member is
    // either Text or Number, and the other pointer is null.
    struct TOption {
        const char *Section, *Key;
        QString TCompilerOptions::*Text;
        int TCompilerOptions::*Number;
        const char *Default;
    };
    static std::span<const TOption> All(); // returns all options in the order of the members

    void LoadFromFile(const QString &path); // changes nothing if there is no such file
    bool SaveToFile(const QString &path) const;
    void ReadAll(const TIniFile *file);
    void WriteAll(TIniFile *file) const;
};
