#include "ide/project/NewProject.h"

#include "ide/texts/Multilanguage.h"
#include "tests/Printers.h"

static TNewProject Project(const char *chip, const char *name, const char *location) {
    TNewProject project;
    project.Chip = chip;
    project.Name = name;
    project.Location = location;
    return project;
}

TEST(NewProject, ReportsTheFirstError) {
    const struct {
        const char *Chip, *Name, *Location;
        int Error;
    } cases[] = {{"", "", "", txSelectChip},
                 {"Corvo01", " ", "/w", txProjectNameEmpty},
                 {"Corvo01", "a,b", "", txBadProjectName},
                 {"Corvo01", "../a", "/w", txBadProjectName},
                 {"Corvo01", "a*b", "", txNoProjectLocation},
                 {"Corvo01", "a", "~/w", txNoProjectLocation},
                 {"Corvo01", "a*b", "/w", txNone}};
    for (const auto &[chip, name, location, error] : cases)
        EXPECT_EQ(Project(chip, name, location).Error(), error) << name;
}

TEST(NewProject, FolderIsTheLocationOrASubfolder) {
    TNewProject project = Project("", "Blink", "/Work/My Code");
    EXPECT_EQ(project.ProjectFile(), "/Work/My Code/Blink/Blink.prj");
    project.Location += "/";
    EXPECT_EQ(project.Folder(), "/Work/My Code/Blink");
    project.CreateFolder = false;
    EXPECT_EQ(project.ProjectFile(), "/Work/My Code/Blink.prj");
    project.Location.clear();
    EXPECT_EQ(project.Folder(), "");
}

TEST(NewProject, AddsTheExtensionOfTheMainFile) {
    EXPECT_EQ(CompleteMainFile("blink ", true), "blink.asm");
    EXPECT_EQ(CompleteMainFile("/a.b/blink", false), "/a.b/blink.c");
    EXPECT_EQ(CompleteMainFile("blink.h", false), "blink.h");
    EXPECT_EQ(CompleteMainFile("", false), "main.c");
}

TEST(NewProject, LastCharacterOfTheLocationIsChecked) {
    for (const char *good : {"", "/", "/home/", "/home/a:b", "C:"})
        EXPECT_TRUE(IsLastCharacterValid(good)) << good;
    for (const char *bad : {"/work:", "C:/a:", ":", "a?", "a*", "a|", "a<", "a>", "a\""})
        EXPECT_FALSE(IsLastCharacterValid(bad)) << bad;
}

TEST(NewProject, OnlySomeChipsHaveInterruptFunctions) {
    for (const char *chip : {"Corvo01", "Holt3", "Jolo01A", "Mivo2"})
        EXPECT_TRUE(HasInterruptFunctions(chip)) << chip;
    for (const char *chip : {"Brant02", "Dorsa1", "Jolo02"})
        EXPECT_FALSE(HasInterruptFunctions(chip)) << chip;
}
