#include "ide/chip/CompilerOptions.h"

#include "platform/IniFile.h"

#include <QFileInfo>

std::span<const TCompilerOptions::TOption> TCompilerOptions::All() {
    using T = TCompilerOptions;
    // clang-format off
    static const TOption options[] = {
        {"ICC", "File_Tll", &T::File_Tll, {}, "Falx.tll"},
        {"ICC", "Parameter", &T::Parameter, {}, "-s -g"},
        {"IAS", "File_Inc", &T::File_Inc, {}, "sysdef.inc"},
        {"IAS", "Parmmeter", &T::Parmmeter, {}, "-gc --listing -r"},
        {"CML", "Debug", &T::Debug, {}, "YES"},
        {"CML", "Verbose", &T::Verbose, {}, "NO"},
        {"CML", "CrossRef", &T::CrossRef, {}, "Yes"},
        {"CML", "ROMPageSize", {}, &T::ROMPageSize, "4096"},
        {"CML", "ROMPageNumber", {}, &T::ROMPageNumber, "1"},
        {"CML", "RAMbankEnd", {}, &T::RAMbankEnd, "127"},
        {"CML", "ROMPageSet", &T::ROMPageSet, {}, ""},
        {"CML", "RAMGlobalSize", {}, &T::RAMGlobalSize, "1"},
        {"CML", "RAMBankSet", &T::RAMBankSet, {}, "0x03:5"},
        {"CML", "PAGEInstruction", &T::PAGEInstruction, {}, "NO"},
        {"CML", "BANKInstruction", &T::BANKInstruction, {}, "NO"},
        {"CML", "MCUType", &T::MCUType, {}, "Corvo86"},
        {"CML", "RGlobal", &T::RGlobal, {},
         "0x00, 0x01, 0x02, 0x03, 0x04, 0x05, 0x06, 0x07, 0x09, 0x0A, 0x0C, 0x0D, 0x0E, 0x0F, 0x10, 0x11"},
        {"CML", "RPage0", &T::RPage0, {}, ""},
        {"CML", "RPage1", &T::RPage1, {}, ""},
        {"CML", "RPage2", &T::RPage2, {}, ""},
        {"CML", "CodeTextBlockAddress", {}, &T::CodeTextBlockAddress, "16"},
        {"CML", "CodeTextStabAddress", &T::CodeTextStabAddress, {}, "0xFE,0x3fd"},
        {"CML", "EnableCodeTextStab", &T::EnableCodeTextStab, {}, "YES"},
        {"CML", "MaxCodeTextBlock", {}, &T::MaxCodeTextBlock, "1"},
        {"CML", "CodeTextTBLInstOPC", {}, &T::CodeTextTBLInstOPC, "0"},
        {"CML", "NullCode", {}, &T::NullCode, "16383"},
    };
    // clang-format on
    return options;
}

void TCompilerOptions::LoadFromFile(const QString &path) {
    if (!QFileInfo::exists(path)) return;
    TIniFile file(path);
    ReadAll(&file);
}

bool TCompilerOptions::SaveToFile(const QString &path) const {
    TIniFile file(path);
    WriteAll(&file);
    return file.Save();
}

void TCompilerOptions::ReadAll(const TIniFile *file) {
    if (!file) return;
    for (const TOption &option : All())
        if (option.Text)
            this->*option.Text = file->ReadString(option.Section, option.Key, option.Default);
        else
            this->*option.Number =
                file->ReadInteger(option.Section, option.Key, QString(option.Default).toInt());
}

void TCompilerOptions::WriteAll(TIniFile *file) const {
    if (!file) return;
    for (const TOption &option : All())
        if (option.Text)
            file->WriteString(option.Section, option.Key, this->*option.Text);
        else
            file->WriteInteger(option.Section, option.Key, this->*option.Number);
}
