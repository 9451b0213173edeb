#include "ide/project/ProjectManager.h"

#include "ide/chip/UiProcess.h"
#include "tests/Printers.h"

namespace {

TEST(ProjectManager, FilesAreGroupedByExtension) {
    TProjectManager project;
    const struct {
        const char *Compiler, *File;
        TDataList TProjectManager::*Group;
    } cases[] = {
        {"ASM", "a.ASM", &TProjectManager::m_AsmFiles},      {"ASM", "a.h", &TProjectManager::m_IncludeFiles},
        {"C", "a.h", &TProjectManager::m_HeaderFiles},       {"PICC", "a.H", &TProjectManager::m_HeaderFiles},
        {"C", "a.b/a.c", &TProjectManager::m_CFiles},        {"C", "a.c1", &TProjectManager::m_OtherFiles},
        {"C", "dir.c/name", &TProjectManager::m_OtherFiles}, {"ASM", "a.O", &TProjectManager::m_LibFiles},
        {"ASM", "a.lpp", &TProjectManager::m_LibFiles},      {"ASM", "a.P1", &TProjectManager::m_LibFiles},
        {"ASM", "a.lcd", &TProjectManager::m_LcdFiles}};
    for (auto &[compiler, file, group] : cases) {
        project.m_Compiler = compiler;
        EXPECT_EQ(&project.GetFileGroupByExtension(file), &(project.*group)) << compiler << " " << file;
    }
}

TEST(ProjectManager, ListsAreSortedAndIgnoreCase) {
    TDataList list;
    list << "z.c"
         << "b.c"; // a list from a project file may be unsorted
    EXPECT_FALSE(list.AddFile("Z.C"));
    EXPECT_TRUE(list.AddFile("A.c"));
    EXPECT_EQ(list, QStringList({"A.c", "b.c", "z.c"}));
    EXPECT_TRUE(list.RemoveFile("B.C"));
    EXPECT_FALSE(list.RemoveFile("b.c"));
    EXPECT_EQ(list.GetFileName(2), "");
}

TEST(ProjectManager, CompilerInUseStaysFirst) {
    TProjectManager project;
    for (const char *folder : {"/opt/picc9", "/opt/picc8", "/opt/picc7", "/OPT/picc8"})
        project.AddPath("PiccPath", folder);
    EXPECT_EQ(project.m_PiccPath, QStringList({"/opt/picc9", "/opt/picc7", "/opt/picc8"}));
    EXPECT_FALSE(project.AddPath("Path", "/opt"));
}

TEST(ProjectManager, FoldersKeepTheOrderOfTheUser) {
    const std::pair<QStringList, QStringList> cases[] = {{{"common", "zboard"}, {"common", "ide", "zboard"}},
                                                         {{"zboard", "common"}, {"zboard", "common", "ide"}}};
    for (const auto &[chosen, folders] : cases) {
        TProjectManager project;
        project.m_HeaderPath << chosen;
        project.AddPath("HeaderPath", "ide");
        EXPECT_EQ(project.m_HeaderPath, folders);
    }
}

TEST(ProjectManager, FindsFilesByAbsolutePath) {
    TProjectManager project;
    project.m_ProjectFolder = "/home/Demo";
    for (const char *file : {"main.c", "src/a.c", "/lib/b.asm", "C:\\p\\d.inc", "notes.txt"})
        project.AddFile(file);
    project.AddOtherFile("more.asm");
    const std::pair<const char *, bool> cases[] = {
        {"/home/demo/MAIN.C", true},   {"/home/Demo/main.asm", true}, {"/home/Demo/main.inc", false},
        {"/home/Demo/src/a.c", true},  {"/home/Demo/a.c", false},     {"/lib/b.c", true},
        {"c:/p/D.inc", true},          {"/home/Demo/d.inc", false},   {"/home/Demo/notes.txt", true},
        {"/home/Demo/more.asm", false}};
    for (auto &[path, expected] : cases)
        EXPECT_EQ(project.IsFileInProject(path), expected) << path;
    EXPECT_TRUE(project.IsOtherFileInProject("/home/Demo/more.asm"));

    const std::pair<const char *, const char *> entries[] = {{"/home/demo/x.c", "x.c"},
                                                             {"/home/Demo/src/a/x.c", "src/a/x.c"},
                                                             {"src\\x.c", "src/x.c"},
                                                             {"/home/Demo/../x.c", "../x.c"},
                                                             {"/home/Demo2/x.c", "../Demo2/x.c"},
                                                             {"/home", ".."},
                                                             {"/lib/x.c", "/lib/x.c"},
                                                             {"C:\\x.c", "C:\\x.c"},
                                                             {"a/../../b/x.c", "../b/x.c"},
                                                             {"/home/Demo/", "."}};
    for (auto &[path, entry] : entries)
        EXPECT_EQ(project.EntryOf(path), entry);
}

TEST(ProjectManager, DrawsTheTreeAfterEachChange) {
    TProjectManager project;
    project.m_ProjectName = "Demo.prj";
    project.m_ChipType = "Corvo01";
    project.m_Compiler = "C";
    EXPECT_FALSE(project.ShowInTreeView({}));
    QStringList lines;
    EXPECT_TRUE(project.ShowInTreeView([&](const QString &root, const auto &groups) {
        lines = {root};
        for (const TDataList *group : groups)
            lines << group->m_Caption + ":" + group->join(",");
    }));
    EXPECT_EQ(lines.size(), 9);
    project.AddFile("b.c");
    project.AddFile("A.c");
    EXPECT_EQ(lines.mid(0, 3), QStringList({"Demo.prj (C, Corvo01)", "C Source Files (*.c):A.c,b.c",
                                            "C Header Files (*.h):"}));
    project.m_Compiler = "ASM";
    project.SetLibraryProject();
    project.RemoveFile("b.c");
    EXPECT_EQ(lines, QStringList({"Demo.lib (ASM, Corvo01)",
                                  "Assembly Files (*.asm):", "Include Files (*.inc):", "Object Files (*.o):",
                                  "Text Files (*.txt):", "LCD Files (*.lcd):", "Other Files (*.*):"}));
}

TEST(ProjectManager, ChipFamiliesHaveSeriesCodes) {
    TUiProcess ui;
    ui.ChipMap["TV8"] = "Jolo02A";
    TProjectManager project;
    const struct {
        const char *Chip, *Family, *Category;
        int Code;
    } cases[] = {{"Corvo01", "Corvo", "Corvo", 101}, {"TV8", "Corvo", "Corvo", 103},
                 {"Holt1", "Holt", "Holt", 201},     {"X", "corvo", "NULL", 201},
                 {"Brant02", "Brant", "Brant", 103}, {"Dorsa1", "Dorsa", "Dorsa", 104}};
    for (auto &[chip, family, category, code] : cases) {
        project.m_ChipType = chip;
        EXPECT_TRUE(project.SetChipSeriesFromName(family, ui));
        EXPECT_EQ(project.m_ChipCategory, category) << chip;
        EXPECT_EQ(project.GetChipSeriesCode(), code) << chip;
    }
    EXPECT_FALSE(project.SetChipSeriesFromName("", ui));
    EXPECT_EQ(project.m_ChipCategory, "Dorsa");
}

TEST(ProjectManager, StoresOpenFilesAndWatchedVariables) {
    TProjectManager project;
    project.m_ProjectFolder = "/home/Demo";
    project.m_OpenedFile << "old.c";
    project.StoreOpenedFiles({"/home/Demo/main.c", "/lib/b.asm"});
    EXPECT_EQ(project.m_OpenedFile, QStringList({"/lib/b.asm", "main.c"}));

    project.m_Compiler = "PICC";
    project.StoreWatchVariables({" count ", "  ", "a[2]"});
    EXPECT_EQ(project.m_CWatchVarList, QStringList({"count", "a[2]"}));
    project.m_Compiler = "ASM";
    project.StoreWatchVariables({"count"});
    EXPECT_TRUE(project.m_CWatchVarList.isEmpty());
}

TEST(ProjectManager, ChoiceOfTheLcdEditorIsKept) {
    TProjectManager fresh, withFiles;
    EXPECT_FALSE(fresh.ChooseLcdEditor());
    fresh.AddFile("panel.lcd");
    EXPECT_FALSE(fresh.ChooseLcdEditor());
    withFiles.AddFile("panel.lcd");
    EXPECT_TRUE(withFiles.ChooseLcdEditor());
    EXPECT_EQ(withFiles.m_LCDVesion, "v10");
}

} // namespace
