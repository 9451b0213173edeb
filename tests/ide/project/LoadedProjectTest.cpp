#include "ide/project/LoadedProject.h"

#include "ide/chip/UiProcess.h"
#include "platform/Paths.h"
#include "tests/Printers.h"

#include <QFile>

TEST(LoadedProject, InvalidConfigurationWordIsReported) {
    TConfigObject chip;
    chip.SYSCFGSize = 14;
    chip.SystemConfigOrValue = 0x0100;
    chip.DefaultConfigValue = 0x07FF;
    const struct {
        int Value, SpecialCase;
        const char *Chip, *Error; // the message contains this text; "": no message
    } cases[] = {
        {0x1000, 9, "Corvo01", "PWRSAV"}, // bit 12 is set, bit 11 is not
        {0x1800, 9, "Corvo01", ""},       {0x1000, 8, "Corvo01", ""}, {0x1100, 0, "Corvo62B", "reset"},
        {0x0100, 0, "Corvo62", ""},       {0x1000, 0, "Corvo62", ""}, {0x1100, 0, "Corvo01", ""},
    };
    for (const auto &[value, specialCase, name, error] : cases) {
        SCOPED_TRACE(QString("%1 %2 %3").arg(value, 0, 16).arg(specialCase).arg(name).toStdString());
        chip.SpecialCase1 = specialCase;
        const QStringList errors = ConfigurationErrors(value, chip, name);
        EXPECT_EQ(errors.size(), *error ? 1 : 0);
        EXPECT_TRUE(errors.join("").contains(error));
    }
}

TEST(LoadedProject, KeyWordFileDependsOnChipAndCompiler) {
    TUiProcess ui;
    ui.ChipMap["TV16F4"] = "Brant02";
    const struct {
        const char *Chip, *Compiler, *Type, *File;
    } cases[] = {
        {"Corvo01", "ASM", "prj", "Corvo01"}, {"Brant02", "PICC", "prj", "Brant02_C"},
        {"Brant02", "ASM", "prj", "Brant02"}, {"TV16F4", "PICC", "prj", "TV16F4_C"},
        {"TV16F4", "PICC", "lib", "Brant02"}, {"Dorsa01", "PICC", "prj", "Dorsa01"},
    };
    for (const auto &[chip, compiler, type, file] : cases) {
        TProjectManager project;
        project.m_ChipType = chip;
        project.m_Compiler = compiler;
        project.m_ProjectType = type;
        const QString list = BareNameOf(KeyWordFile(project, ui));
        EXPECT_EQ(list, QString("CorvoKeyWords_") + file);
        const bool isSample = QString(chip) != "Dorsa01";
        EXPECT_EQ(QFile::exists(PROGRAM_FOLDER "/KeyWords/" + list + ".kws"), isSample) << file;
    }
}

TEST(LoadedProject, SomeChipsHaveNotices) {
    TUiProcess ui;
    ui.ChipMap["TV16F4"] = "Jolo02";
    const struct {
        const char *Chip, *Description, *Compiler;
        std::vector<int> Notices;
    } cases[] = {{"Corvo01", "Corvo01", "ASM", {}}, {"TV76", "Corvo76", "ASM", {3}},
                 {"Brant17", "Brant17", "ASM", {}}, {"Brant17", "Brant17", "PICC", {4}},
                 {"TV17", "Brant17", "PICC", {4}},  {"TV16F4", "TV16F4", "PICC", {4}}};
    for (const auto &[chip, description, compiler, notices] : cases) {
        TProjectManager project;
        TChipProperty property;
        property.ChipName = description;
        project.m_ChipType = chip;
        project.m_Compiler = compiler;
        EXPECT_EQ(ChipNotices(project, property, ui), notices) << chip << " " << compiler;
    }
}
