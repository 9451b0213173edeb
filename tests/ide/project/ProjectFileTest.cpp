#include "ide/project/ProjectManager.h"

#include "platform/Files.h"
#include "platform/Paths.h"
#include "tests/Printers.h"
#include "tests/ScriptedDialogs.h"

#include <QDirIterator>
#include <QTemporaryDir>

namespace {

class ProjectFile : public testing::Test {
protected:
    ProjectFile() { qputenv("ZENTRA_HOME", m_Home.path().toUtf8()); }
    ~ProjectFile() override { qunsetenv("ZENTRA_HOME"); }

    bool Load(TProjectManager &project, const QByteArray &content) {
        EXPECT_TRUE(WriteFile(m_Path, content));
        m_Dialogs.Said.clear();
        return project.LoadFromFile(m_Path);
    }
    static QByteArray InProject(const QByteArray &elements) {
        return "<?xml version=\"1.0\"?>\n<Root><Project>" + elements + "</Project></Root>";
    }

    QTemporaryDir m_Home;
    QString m_Path = m_Home.filePath("Demo.prj"), m_Template = m_Home.filePath("Template.xml");
    TScriptedDialogs m_Dialogs;
};

// Returns a project in which no field has its default value. If LoadFromFile() ignored a field, the next
// saved file would be different.
TProjectManager FullProject() {
    TProjectManager p;
    p.m_Version = "Ver C 1.0";
    p.m_Compiler = "PICC";
    p.SetLibraryProject();
    p.m_CFiles << "main.c"
               << "/home/lib & more/b.c";
    p.m_HeaderFiles << "src/a.h";
    p.m_AsmFiles << "a.asm";
    p.m_IncludeFiles << "a.inc";
    p.m_LibFiles << "a.p1";
    p.m_TxtFiles << QString::fromUtf8("讀我.txt") << ""
                 << " ";
    p.m_LcdFiles << "a.lcd";
    p.m_OtherFiles << "a";
    p.m_HeaderPath << "C:/inc";
    p.m_LibPath << "lib";
    p.m_PiccPath << "/opt/picc";
    p.m_PiccIncPath << "/opt/picc/include";
    p.m_ConfigValue = -5;
    p.m_ChipType = "Brant02";
    p.m_ChipCategory = "Brant";
    p.m_ChipSize = 4096;
    p.m_DebugWithSourceCode = 0;
    p.m_MainFile = "/far/a.asm";
    p.m_MainBoardSupplyVoltage = "5V";
    p.m_StkPtrSize = 2;
    p.m_StackWarnMsg = 0;
    p.m_PiccOPT = "default,-asm";
    p.m_PiccDOUBLE = "24";
    p.m_ToolSuite = "Fenncc";
    p.m_OpenedFile << "main.c";
    p.m_Breakpoint = {{"/home/main.c", 7}, {"/home/a.asm", 3}};
    p.m_FPlane1 << "f1";
    p.m_FPlane2 << "f2";
    p.m_RPlane << "r";
    p.m_FPlane3 << "f3";
    p.m_FPlane4 << "f4";
    p.m_BookmarkList << "1. main.c: 3"
                     << "2. --";
    p.m_CWatchVarList << "a<b\x01";
    p.m_LCDVesion = "v20";
    p.m_SoftwareSimulate = 1;
    p.m_IRCFSelectionValue = 3;
    p.m_IRCFSelectionName = "8 MHz";
    p.m_DataROMSize = 2;
    return p;
}

TEST_F(ProjectFile, SavesAndLoadsEveryField) {
    ASSERT_TRUE(FullProject().SaveToFile(m_Path, 1, 1));
    const QByteArray written = ReadFile(m_Path).value();
    for (const QByteArray &line : written.split('\n'))
        EXPECT_LE(line.count('<'), 2) << line.constData() << ": version control could not merge changes well";
    EXPECT_EQ(
        written.mid(written.indexOf("<Root>")).replace("\n", ""),
        "<Root><Project><Version>Ver C 1.0</Version><Compiler>PICC</Compiler><ProjectType>lib</ProjectType>"
        "<FileList><CFiles><File>main.c</File><File>\\home\\lib &amp; more\\b.c</File></CFiles>"
        "<HeaderFiles><File>src\\a.h</File></HeaderFiles><AsmFiles><File>a.asm</File></AsmFiles>"
        "<IncludeFiles><File>a.inc</File></IncludeFiles><LibFiles><File>a.p1</File></LibFiles>"
        "<TxtFiles><File>讀我.txt</File></TxtFiles><LcdFiles><File>a.lcd</File></LcdFiles>"
        "<OtherFiles><File>a</File></OtherFiles></FileList>"
        "<FilePath><HeaderPath><Path>C:\\inc</Path></HeaderPath><LibPath><Path>lib</Path></LibPath>"
        "<PiccPath><Path>\\opt\\picc</Path></PiccPath>"
        "<PiccIncPath><Path>\\opt\\picc\\include</Path></PiccIncPath></FilePath>"
        "<Option><ConfigValue>-5</ConfigValue><ChipType>Brant02</ChipType><ChipCategory>Brant</ChipCategory>"
        "<ChipSize>4096</ChipSize><DebugWithSourceCode>0</DebugWithSourceCode><MainFile>\\far\\a.asm</"
        "MainFile>"
        "<MainBoardSupplyVoltage>5V</MainBoardSupplyVoltage><StkPtrSize>2</StkPtrSize>"
        "<StackWarnMsg>0</StackWarnMsg><Reserved/><PiccOPT>default,-asm</PiccOPT>"
        "<PiccDOUBLE>24</PiccDOUBLE><ToolSuite>Fenncc</ToolSuite></Option>"
        "<OpenedFile><File>main.c</File></OpenedFile>"
        "<Breakpoint><Node><File>\\home\\main.c</File><Line>7</Line></Node>"
        "<Node><File>\\home\\a.asm</File><Line>3</Line></Node></Breakpoint>"
        "<EQUWatchList><FPlane1><Name>f1</Name></FPlane1><FPlane2><Name>f2</Name></FPlane2>"
        "<RPlane><Name>r</Name></RPlane><FPlane3><Name>f3</Name></FPlane3>"
        "<FPlane4><Name>f4</Name></FPlane4></EQUWatchList>"
        "<BookmarkList><Node>1. main.c: 3</Node><Node>2. --</Node></BookmarkList>"
        "<CWatchVarList><VarName>a&lt;b</VarName></CWatchVarList><LCDVesion>v20</LCDVesion>"
        "<SoftwareSimulate>1</SoftwareSimulate><IRCFSelection><Value>3</Value><Name>8 "
        "MHz</Name></IRCFSelection>"
        "<DataROMSize>2</DataROMSize></Project></Root>");

    TProjectManager read;
    ASSERT_TRUE(read.LoadFromFile(m_Path));
    EXPECT_EQ(read.m_ProjectName, "Demo.prj");
    EXPECT_EQ(read.m_LibFiles.m_Caption, "P1 Files (*.p1)");
    EXPECT_EQ(read.m_HeaderFiles, QStringList("src/a.h"));
    EXPECT_EQ(read.m_MainFile, "/far/a.asm");
    ASSERT_TRUE(read.SaveToFile(m_Path, 1, 1));
    EXPECT_EQ(ReadFile(m_Path).value(), written);
    EXPECT_TRUE(m_Dialogs.Said.isEmpty());
}

TEST_F(ProjectFile, OmitsUnusedPlanesAndCompilerSettings) {
    TProjectManager project = FullProject(), onePlane, converted, fresh;
    ASSERT_TRUE(project.SaveToFile(m_Path, 0, 1));
    ASSERT_TRUE(onePlane.LoadFromFile(m_Path));
    EXPECT_TRUE(onePlane.m_FPlane3.isEmpty());
    EXPECT_EQ(onePlane.m_FPlane4, QStringList("f4"));

    project.m_LCDVesion.clear();
    project.m_IRCFSelectionName.clear();
    ASSERT_TRUE(project.SaveToFile(m_Path));
    ASSERT_TRUE(converted.LoadFromFile(m_Path));
    EXPECT_TRUE(converted.m_FPlane4.isEmpty() && converted.m_PiccPath.isEmpty() &&
                converted.m_PiccIncPath.isEmpty());
    EXPECT_EQ(converted.m_PiccOPT + converted.m_PiccDOUBLE + converted.m_ToolSuite, "default32PICC");
    EXPECT_EQ(converted.m_LCDVesion, "v10");
    EXPECT_EQ(converted.m_FPlane1, QStringList("f1"));
}

TEST_F(ProjectFile, AcceptsUnusualButValidFiles) {
    TProjectManager project;
    ASSERT_TRUE(Load(
        project,
        InProject(
            "<!-- mine --><ProjectType>lib</ProjectType><Compiler>PICC</Compiler><Own><File>x</File></Own>"
            "<Option><ToolSuite/><StkPtrSize> 4 </StkPtrSize><MainFile> "
            "</MainFile><Own>1</Own><ChipType>Corvo01</ChipType></Option>"
            "<FileList><CFiles><File>b.c</File><!-- x "
            "--><Any>A.c</Any><File/><File>b.c</File></CFiles><Own><File>x</File></Own></FileList>"
            "<Breakpoint><Node><File>C:\\a.c</File><Line>3</Line></Node><Node><Line>5</Line></"
            "Node><Node><File/><Line>9</Line></Node></Breakpoint>"
            "<CWatchVarList><VarName>a</VarName></CWatchVarList><CWatchVarList><VarName>b</VarName></"
            "CWatchVarList>")));
    // The title does not fit the compiler, because <Compiler> comes after <ProjectType> in this file.
    EXPECT_EQ(project.m_LibFiles.m_Caption, "Object Files (*.o)");
    EXPECT_EQ(project.m_CFiles, QStringList({"b.c", "A.c", "b.c"}));
    EXPECT_EQ(project.m_ToolSuite + project.m_MainFile + project.m_ChipType, "PICCNULLCorvo01");
    EXPECT_EQ(project.m_StkPtrSize, 4);
    EXPECT_EQ(project.m_Breakpoint,
              (std::vector<BreakPointWithSourceCodeFileName>{{"C:/a.c", 3}, {"C:/a.c", 5}}));
    EXPECT_EQ(project.m_CWatchVarList, QStringList("b"));
    EXPECT_TRUE(m_Dialogs.Said.isEmpty());
}

// LoadFromFile() rejects empty <Version> and <Compiler> elements, but accepts files without them.
TEST_F(ProjectFile, FileWithoutVersionAndCompilerCanBeSaved) {
    for (const auto &[elements, compiler] :
         {std::pair("", "ASM"), {"<FileList><CFiles><File>a.c</File></CFiles></FileList>", "C"}}) {
        TProjectManager project, again;
        ASSERT_TRUE(Load(project, InProject(elements)));
        ASSERT_TRUE(project.SaveToFile(m_Path, 1, 1));
        EXPECT_TRUE(again.LoadFromFile(m_Path));
        EXPECT_EQ(again.m_Version + again.m_Compiler, QString("Ver C 1.0") + compiler);
    }
}

TEST_F(ProjectFile, DamagedFilesAreRefused) {
    const std::pair<QByteArray, const char *> cases[] = {
        {"", "(1): "},
        {"PROJECT MANAGER\n", "(1): PROJECT MANAGER"},
        {"<Root><Project/></Root>", "(1): <Root><Project/></Root>"}, // without the XML declaration
        {"<?xml version=\"1.0\"?><Root/>", "(1): <?xml version=\"1.0\"?><Root/>"},
        {InProject("\n<Version>1</Version>\n").chopped(7), "(4): </Project>"},
        {InProject("\n<<<<<<< HEAD\n<Version>1</Version>\n=======\n"), "(3): <<<<<<< HEAD"},
        {InProject("\n<Version> </Version>\n"), "(3): <Version> </Version>"},
        {InProject("\n<Compiler/>\n"), "(3): <Compiler/>"},
        {InProject("<Option>\n<ConfigValue/>\n</Option>"), "(3): <ConfigValue/>"},
        {InProject("<Option>\n<ConfigValue>0x10</ConfigValue>\n</Option>"),
         "(3): <ConfigValue>0x10</ConfigValue>"},
        {InProject("\n\n<DataROMSize>99999999999</DataROMSize>\n"),
         "(4): <DataROMSize>99999999999</DataROMSize>"},
        {InProject("<FileList><AsmFiles>\n<File>a</File>\n<File>-o</File>\n</AsmFiles></FileList>"),
         "(4): <File>-o</File>"},
        {InProject("<Breakpoint><Node>\n<File>a</File>\n<Line>x</Line>\n</Node></Breakpoint>"),
         "(4): <Line>x</Line>"}};
    for (const auto &[content, location] : cases) {
        TProjectManager project;
        EXPECT_FALSE(Load(project, content)) << content.constData();
        EXPECT_EQ(m_Dialogs.Said,
                  QStringList(QString("catch in TProjectManager::LoadFromFile\nDemo.prj") + location));
        EXPECT_EQ(project.m_ProjectName, "");
    }
    m_Dialogs.Said.clear();
    EXPECT_FALSE(TProjectManager().LoadFromFile(m_Home.filePath("none.prj")));
    EXPECT_TRUE(m_Dialogs.Said.isEmpty());
}

TEST_F(ProjectFile, CopiedAndMovedProjectsFindTheirFiles) {
    // Older versions of the IDE stored absolute paths for files in subfolders.
    const QByteArray folder = m_Home.path().toUtf8().replace('/', '\\');
    const auto inFile = [&](QByteArray elements) { return InProject(elements.replace("FOLDER", folder)); };
    TProjectManager project;
    ASSERT_TRUE(Load(
        project,
        inFile("<FileList><CFiles><File>main.c</File><File>FOLDER\\src\\pump.c</File><File>\\lib\\b.c</File>"
               "<File>..\\c.c</File></CFiles></FileList><FilePath><HeaderPath><Path>FOLDER\\inc</Path>"
               "<Path>FOLDER</Path></HeaderPath></FilePath><Option><MainFile>FOLDER\\src\\pump.c</MainFile>"
               "</Option><OpenedFile><File>FOLDER\\src\\pump.c</File></OpenedFile><Breakpoint><Node>"
               "<File>FOLDER\\src\\pump.c</File><Line>3</Line></Node></Breakpoint><BookmarkList>"
               "<Node>1. FOLDER\\src\\pump.c: 3</Node><Node>2. --</Node></BookmarkList>")));
    const QString pump = m_Home.filePath("src/pump.c");
    EXPECT_EQ(project.m_CFiles, QStringList({"main.c", "src/pump.c", "/lib/b.c", "../c.c"}));
    EXPECT_EQ(project.m_HeaderPath, QStringList({"inc", "."}));
    EXPECT_EQ(project.m_Breakpoint, (std::vector<BreakPointWithSourceCodeFileName>{{pump, 3}}));

    // A copy of the project in another folder uses the files in that folder.
    ASSERT_TRUE(project.SaveToFile(m_Path, 0, 0));
    EXPECT_FALSE(ReadFile(m_Path)->contains(folder));
    const QString copy = m_Home.filePath("copy/Demo.prj"), below = m_Home.filePath("src/Pump.prj");
    ASSERT_TRUE(QDir(m_Home.path()).mkpath("copy") && QDir(m_Home.path()).mkpath("src"));
    ASSERT_TRUE(QFile::copy(m_Path, copy));
    TProjectManager copied;
    ASSERT_TRUE(copied.LoadFromFile(copy));
    EXPECT_EQ(copied.m_MainFile, "src/pump.c");
    EXPECT_EQ(copied.m_OpenedFile, QStringList("src/pump.c"));
    EXPECT_EQ(copied.m_Breakpoint[0].File, m_Home.filePath("copy/src/pump.c"));
    EXPECT_EQ(copied.m_BookmarkList, QStringList({"1. src/pump.c: 3", "2. --"}));

    // A project that is saved into another folder still uses the same files.
    ASSERT_TRUE(project.SaveToFile(below, 0, 0));
    TProjectManager moved;
    ASSERT_TRUE(moved.LoadFromFile(below));
    EXPECT_EQ(moved.m_CFiles, QStringList({"../main.c", "pump.c", "/lib/b.c", "../../c.c"}));
    // The second header folder was not saved, because it is the program folder in this test.
    EXPECT_EQ(moved.m_HeaderPath, QStringList("../inc"));
    EXPECT_EQ(moved.m_MainFile, "pump.c");
    EXPECT_EQ(moved.m_Breakpoint, project.m_Breakpoint);
    EXPECT_EQ(moved.m_BookmarkList, QStringList({"1. pump.c: 3", "2. --"}));

    // If the project itself is in the program folder, the paths to that folder are relative, too.
    project.m_ProjectFolder = m_Home.filePath("samples/lamp");
    EXPECT_EQ(project.EntryOf(m_Home.filePath("samples")), "..");
}

TEST_F(ProjectFile, CopiedTreeUsesItsOwnLibrary) {
    const auto file = [this](const char *name) { return m_Home.filePath(name); };
    const QString library = file("fw/Segments/Segments.lib");
    const QByteArray stored =
        InProject("<FileList><LibFiles><File>" + library.toUtf8() + "</File></LibFiles></FileList>");
    for (const char *tree : {"fw", "fw2"})
        for (const auto &[name, content] :
             {std::pair("/Segments/Segments.lib", QByteArray()), std::pair("/Bike/Bike.prj", stored)}) {
            const QString path = file(tree) + name;
            ASSERT_TRUE(QDir().mkpath(FolderOf(path)) && WriteFile(path, content));
        }
    ASSERT_TRUE(QFile::link(file("fw/Bike"), file("link"))); // "link/.." is "fw", not the folder of the link
    const std::pair<const char *, QString> cases[] = {
        {"fw/Bike/Bike.prj", library},
        {"fw2/Bike/Bike.prj", file("fw2/Segments/Segments.lib")},
        {"link/Bike.prj", library}};
    for (const auto &[path, own] : cases) {
        TProjectManager project;
        ASSERT_TRUE(project.LoadFromFile(file(path)));
        EXPECT_EQ(project.AbsolutePath(project.m_LibFiles.value(0)), own);
        EXPECT_TRUE(project.m_HasPathsToMakeRelative);
        EXPECT_TRUE(project.FileContent(0, 0).contains("<File>..\\Segments\\Segments.lib</File>"));
    }
}

TEST_F(ProjectFile, FileOnAnotherDiskIsNotReplaced) {
    QTemporaryDir disk("/var/tmp/XXXXXX"); // has only the root folder in common with the project
    const QString chosen = disk.filePath("libs/tone.asm"), path = m_Home.filePath("fw/lamp/Demo.prj");
    for (const QString &file : {chosen, disk.filePath("lamp/Demo.prj"), m_Home.filePath("fw/libs/tone.asm"),
                                m_Home.filePath("fw/libs/b.asm"), m_Home.filePath("fw/lamp/main.asm"),
                                m_Home.filePath("fw/lamp/libs/tone.asm")})
        ASSERT_TRUE(QDir().mkpath(FolderOf(file)) && WriteFile(file, ""));
    const struct {
        QStringList Files, Folders, BreakpointFiles;
    } cases[] = {{{chosen}, {}, {}},
                 {{"/nas/libs/tone.asm"}, {}, {}},
                 {{"../libs/b.asm", "/nas/libs/tone.asm"}, {"/home/anna/ide"}, {}},
                 // A breakpoint in a listed file must not count as a second hint for the same folder.
                 {{"D:/fw/old/libs/tone.asm"}, {}, {"D:/fw/lamp/main.asm", "D:/fw/old/libs/tone.asm"}}};
    for (const auto &[files, folders, breakpointFiles] : cases) {
        TProjectManager stored, project;
        stored.m_AsmFiles << files;
        stored.m_HeaderPath << folders;
        stored.m_LibPath << folders; // older versions of the IDE stored their program folder in both lists
        for (const QString &file : breakpointFiles)
            stored.m_Breakpoint.push_back({file, 3});
        ASSERT_TRUE(stored.SaveToFile(path, 0, 0) && project.LoadFromFile(path));
        EXPECT_EQ(project.m_AsmFiles, files);
    }
}

TEST_F(ProjectFile, NewEntriesInOldFilesKeepOtherPathsValid) {
    const QString path = m_Home.filePath("ben/lamp/Demo.prj");
    for (const char *file :
         {"anna/lamp/main.asm", "ben/lamp/main.asm", "ben/common/a.asm", "ben/common/b.asm"})
        ASSERT_TRUE(QDir().mkpath(FolderOf(m_Home.filePath(file))) && WriteFile(m_Home.filePath(file), ""));
    TProjectManager project, withBreakpoint, again;
    ASSERT_TRUE(WriteFile(path, InProject("<FileList><AsmFiles><File>" + m_Home.path().toUtf8() +
                                          "/anna/common/b.asm</File></AsmFiles></FileList>")) &&
                project.LoadFromFile(path));
    project.m_Breakpoint = {{m_Home.filePath("ben/lamp/main.asm"), 3}};
    ASSERT_TRUE(project.SaveToFile(path, 0, 0) && withBreakpoint.LoadFromFile(path));
    EXPECT_EQ(withBreakpoint.m_Breakpoint, project.m_Breakpoint);

    // If a project file contains "../common/a.asm", an absolute path means a file on another disk. So both
    // files are now stored with relative paths.
    project.AddFile(project.EntryOf(m_Home.filePath("ben/common/a.asm")));
    ASSERT_TRUE(project.SaveToFile(path, 0, 0) && again.LoadFromFile(path));
    EXPECT_EQ(again.m_AsmFiles, QStringList({"../common/a.asm", "../common/b.asm"}));
}

TEST_F(ProjectFile, NewEntriesMatchTheStoredPaths) {
    for (const char *file : {"main.asm", "src/main.asm", "Inc/a.inc", "inc/b.inc"})
        ASSERT_TRUE(QDir().mkpath(FolderOf(m_Home.filePath(file))) && WriteFile(m_Home.filePath(file), ""));
    TProjectManager project, again;
    ASSERT_TRUE(Load(
        project, InProject("<FileList><AsmFiles><File>\\\\server\\rd\\src\\main.asm</File></AsmFiles>"
                           "</FileList><FilePath><HeaderPath><Path>Inc</Path><Path>inc</Path></HeaderPath>"
                           "</FilePath><Option><MainFile>main.asm</MainFile></Option>")));
    EXPECT_EQ(project.m_MainFile, "src/main.asm");
    project.m_Breakpoint = {{m_Home.filePath("src/main.asm"), 3}};
    project.AddFile("main.asm");
    ASSERT_TRUE(project.SaveToFile(m_Path, 0, 0));
    EXPECT_TRUE(ReadFile(m_Path)->contains("<File>\\\\server\\rd\\src\\main.asm</File>\n<Line>3</Line>"));
    ASSERT_TRUE(again.LoadFromFile(m_Path));
    EXPECT_EQ(again.m_MainFile, "src/main.asm") << "the new file must not become the main file";
    EXPECT_EQ(again.m_HeaderPath, QStringList({"Inc", "inc"}));
    EXPECT_EQ(again.m_Breakpoint, project.m_Breakpoint);
}

// Each installation of the IDE adds its own program folder to a project, and older versions have stored it in
// the project file.
TEST_F(ProjectFile, ProgramFolderIsNoHintForTheOriginalFolder) {
    for (const char *file : {"ben/old/fw/Digits/Digits.lib", "ben/fw/Digits/Digits.lib",
                             "ben/fw/Lamp/main.asm", "ben/bin/ZentraIDE"})
        ASSERT_TRUE(QDir().mkpath(FolderOf(m_Home.filePath(file))) && WriteFile(m_Home.filePath(file), ""));
    const QByteArray content = InProject("<FileList><LibFiles><File>\\home\\anna\\old\\fw\\Digits\\Digits."
                                         "lib</File></LibFiles></FileList><FilePath>"
                                         "<HeaderPath><Path>\\home\\anna\\bin</Path></"
                                         "HeaderPath><LibPath><Path>\\home\\anna\\bin</Path></LibPath>"
                                         "</FilePath>");
    const QString path = m_Home.filePath("ben/fw/Lamp/Lamp.prj");
    TProjectManager project;
    ASSERT_TRUE(WriteFile(path, content) && project.LoadFromFile(path));
    EXPECT_EQ(project.m_LibFiles, QStringList("../Digits/Digits.lib"));
    const QByteArray stored = project.FileContent(0, 0);
    EXPECT_TRUE(project.AddPath("HeaderPath", FolderOf(ProgramFolder())));
    EXPECT_EQ(project.FileContent(0, 0), stored);

    // If there are no other hints, a folder in both lists may be one that the user has chosen.
    TProjectManager other;
    ASSERT_TRUE(
        WriteFile(path, InProject("<FilePath><HeaderPath><Path>D:\\fw\\Digits</Path></HeaderPath><LibPath>"
                                  "<Path>D:\\fw\\Digits</Path></LibPath></FilePath>")) &&
        other.LoadFromFile(path));
    EXPECT_EQ(other.m_HeaderPath, QStringList("../Digits"));
    other.m_Breakpoint = {{other.AbsolutePath("main.asm"), 3}};
    EXPECT_TRUE(other.FileContent(0, 0).contains("<File>main.asm</File>")) << "must not depend on a guess";
}

TEST_F(ProjectFile, FindsTheMainFileWithoutItsFolder) {
    ASSERT_TRUE(QDir(m_Home.path()).mkpath("src") && WriteFile(m_Home.filePath("src/main.asm"), "") &&
                WriteFile(m_Home.filePath("pump.asm"), ""));
    const std::pair<QByteArray, const char *> cases[] = {{"src\\main.asm", "src/main.asm"},
                                                         {"d:\\jobs\\lamp\\src\\main.asm", "src/main.asm"},
                                                         {"d:\\jobs\\lamp\\pump.asm", "pump.asm"}};
    for (const auto &[listed, entry] : cases) {
        const QByteArray main = FileNameOf(entry).toUtf8();
        TProjectManager project;
        ASSERT_TRUE(Load(project, InProject("<FileList><AsmFiles><File>" + listed +
                                            "</File></AsmFiles></FileList><Option><MainFile>" + main +
                                            "</MainFile></Option>")));
        EXPECT_EQ(project.m_AsmFiles, QStringList(entry));
        EXPECT_EQ(project.m_MainFile, entry);
        const QByteArray saved = project.FileContent(0, 0);
        EXPECT_TRUE(saved.contains("<File>" + listed + "</File>")) << saved.constData();
        EXPECT_TRUE(saved.contains("<MainFile>" + main + "</MainFile>")) << saved.constData();
    }
}

TEST_F(ProjectFile, FindsItsFilesOnAnotherMachine) {
    const struct {
        // The project's original folder, its current folder, and a folder next to the original folder.
        const char *Original, *Current, *Common;
    } cases[] = {{"D:/jobs/lamp", "lamp", "D:/jobs/common"},
                 {"D:/jobs/lamp", "renamed", "D:/jobs/common"},
                 {"D:/", "lamp", "E:/common"},
                 {"//server/rd/lamp", "renamed", "//server/rd/common"},
                 {"/home/anna/fw/lamp", "lamp", "/home/anna/fw/common"}};
    for (const char *file : {"main.asm", "b.asm", "SRC/main.asm", "-x/a.inc", "../common/b.asm"})
        for (const char *folder : {"lamp/", "renamed/"}) {
            const QString path = m_Home.filePath(folder) + file;
            ASSERT_TRUE(QDir().mkpath(FolderOf(path)) && WriteFile(path, ""));
        }
    for (const auto &[original, current, common] : cases) {
        SCOPED_TRACE(original);
        const auto named = [original = original](const char *file) { return JoinPath(original, file); };
        const QString nowhere = JoinPath(FolderOf(common), "none");
        TProjectManager stored, project;
        stored.m_AsmFiles << "main.asm" << named("src/main.asm") << JoinPath(common, "b.asm");
        stored.m_IncludeFiles << named("-x/a.inc") << named("new/gone.inc");
        stored.m_HeaderPath << common << original << named("inc") << nowhere;
        stored.m_MainFile = named("src/main.asm");
        stored.m_Breakpoint = {{named("main.asm"), 3}, {named("src/main.asm"), 5}};
        stored.m_BookmarkList << "1. main.asm: 3"
                              << "2. " + named("src/main.asm") + ": 5";
        const QString folder = m_Home.filePath(current), path = folder + "/Demo.prj";
        ASSERT_TRUE(stored.SaveToFile(path, 0, 0));
        const QByteArray content = ReadFile(path).value();

        ASSERT_TRUE(project.LoadFromFile(path));
        const QString sibling = *common == 'E' ? common : "../common";
        EXPECT_EQ(project.m_AsmFiles, QStringList({"main.asm", "src/main.asm", sibling + "/b.asm"}));
        EXPECT_EQ(project.m_IncludeFiles, QStringList({named("-x/a.inc"), "new/gone.inc"}));
        EXPECT_EQ(project.m_HeaderPath,
                  QStringList({sibling, ".", "inc", JoinPath(FolderOf(sibling), "none")}));
        EXPECT_EQ(project.m_MainFile, "src/main.asm");
        EXPECT_EQ(project.m_Breakpoint, (std::vector<BreakPointWithSourceCodeFileName>{
                                            {folder + "/main.asm", 3}, {folder + "/src/main.asm", 5}}));
        EXPECT_EQ(project.m_BookmarkList, QStringList({"1. main.asm: 3", "2. src/main.asm: 5"}));

        // Saving the project on this machine does not change the paths that the original machine needs.
        ASSERT_TRUE(project.SaveToFile(path, 0, 0));
        EXPECT_EQ(ReadFile(path).value(), content);
    }

    // A file next to the original folder is enough to find that folder. If two folders are possible, the one
    // with the same name as the project's current folder is used.
    const QString path = m_Home.filePath("renamed/Demo.prj");
    const std::pair<QByteArray, QStringList> others[] = {
        {"D:\\jobs\\common\\b.asm", {"../common/b.asm"}},
        {"D:\\copy\\src\\main.asm</File><File>D:\\jobs\\renamed\\src\\main.asm",
         {"D:/copy/src/main.asm", "src/main.asm"}}};
    for (const auto &[listed, files] : others) {
        const QByteArray list = "<FileList><AsmFiles><File>" + listed + "</File></AsmFiles></FileList>";
        ASSERT_TRUE(WriteFile(path, InProject(list)));
        TProjectManager project;
        ASSERT_TRUE(project.LoadFromFile(path));
        EXPECT_EQ(project.m_AsmFiles, files);
    }
}

TEST_F(ProjectFile, DoesNotMapPathsToUnrelatedFiles) {
    for (const char *file : {"lamp/main.asm", "lamp/src/main.asm"})
        ASSERT_TRUE(QDir().mkpath(FolderOf(m_Home.filePath(file))) && WriteFile(m_Home.filePath(file), ""));
    const QString path = m_Home.filePath("lamp/Demo.prj"), deep = "D:" + QString("/a").repeated(20000);
    const QStringList cases[] = {
        // The project's folder was "lamp_v2" on the original machine. "D:/jobs/lamp" is another project.
        {"D:/jobs/lamp_v2/src/main.asm", "D:/jobs/lamp/main.asm"},
        {"//?/D:/jobs/gone.asm"},
        {deep}};
    for (const QStringList &names : cases) {
        SCOPED_TRACE(names.last().left(40).toStdString());
        TProjectManager stored, project;
        stored.m_AsmFiles << names;
        ASSERT_TRUE(stored.SaveToFile(path, 0, 0) && project.LoadFromFile(path));
        EXPECT_EQ(project.m_AsmFiles.last(), names.last());
    }
    TProjectManager stored, project;
    stored.m_AsmFiles << "main.asm";
    // This is not the project's own "main.asm", which would be stored without a folder.
    stored.m_OpenedFile << "D:/jobs/common/main.asm";
    ASSERT_TRUE(stored.SaveToFile(path, 0, 0) && project.LoadFromFile(path));
    EXPECT_EQ(project.m_OpenedFile, stored.m_OpenedFile);
}

TEST_F(ProjectFile, TextsCannotBecomeCompilerOptions) {
    const auto listed = [](const QByteArray &name) {
        return InProject("<FileList><AsmFiles><File>" + name + "</File></AsmFiles></FileList>");
    };
    const QByteArray refused[] = {
        InProject("<FilePath><HeaderPath><Path>inc&#10;-o x</Path></HeaderPath></FilePath>"),
        InProject("<Option><PiccOPT>all\r-o x</PiccOPT></Option>"),
        listed("a\n-o x.asm"),
        listed("-o x.asm"),
        listed(" .\\-o \\x.asm"),
        listed("\\lib\\-o x.asm"),
        listed(m_Home.path().toUtf8() + "/-o /x.asm")};
    for (const QByteArray &content : refused) {
        TProjectManager project;
        EXPECT_FALSE(Load(project, content)) << content.constData();
    }
    TProjectManager project, again;
    ASSERT_TRUE(Load(project, listed("\n\ta.asm\n")));
    EXPECT_EQ(project.m_AsmFiles, QStringList("a.asm"));

    // Line breaks in texts from other functions are removed, so that the saved file can be read again.
    EXPECT_FALSE(project.AddFile("-o x.asm") || project.AddOtherFile("a\nb"));
    project.m_HeaderPath << "a\nb";
    project.m_CWatchVarList << "a +\n\tb";
    ASSERT_TRUE(project.SaveToFile(m_Path, 0, 0));
    EXPECT_TRUE(again.LoadFromFile(m_Path));
}

TEST_F(ProjectFile, FillsTheTemplateAndRepairsADamagedOne) {
    ASSERT_TRUE(CreateTemplateXml(m_Home.path() + "/"));
    const QByteArray complete = ReadFile(m_Template).value();
    QByteArray own = complete;
    own.replace("<Reserved></Reserved>", "<!-- ours --><Ours a=\"1\">kept</Ours>");
    own.replace("UTF-8", "windows-1252");
    ASSERT_TRUE(WriteFile(m_Template, own));
    ASSERT_TRUE(FullProject().SaveToFile(m_Path, 1, 1));
    EXPECT_TRUE(ReadFile(m_Path)->contains("<Ours a=\"1\">kept</Ours>\n<PiccOPT>"));
    EXPECT_EQ(ReadFile(m_Template), own);
    TProjectManager read;
    ASSERT_TRUE(read.LoadFromFile(m_Path));
    EXPECT_EQ(read.m_TxtFiles, QStringList("讀我.txt"));

    for (const QByteArray &unfit : {QByteArray("<?xml"), QByteArray(complete).replace("PiccOPT", "OPT")}) {
        ASSERT_TRUE(WriteFile(m_Template, unfit));
        ASSERT_TRUE(FullProject().SaveToFile(m_Path, 1, 1));
        EXPECT_TRUE(ReadFile(m_Path)->contains("<PiccOPT>default,-asm</PiccOPT>"));
        EXPECT_EQ(ReadFile(m_Template), complete);
    }
}

TEST_F(ProjectFile, FailedSaveIsReported) {
    EXPECT_FALSE(FullProject().SaveToFile(m_Home.filePath("missing/Demo.prj"), 1, 1));
    EXPECT_EQ(m_Dialogs.Said, QStringList("catch in TProjectManager::SaveToFile"));
}

TEST_F(ProjectFile, SampleProjectsAreComplete) {
    QDirIterator files(SOURCE_FOLDER "/sample/projects", {"*.prj"}, QDir::Files,
                       QDirIterator::Subdirectories);
    int count = 0;
    for (; files.hasNext(); ++count) {
        const QString path = files.next();
        SCOPED_TRACE(path.toStdString());
        TProjectManager project;
        ASSERT_TRUE(project.LoadFromFile(path));
        for (const QString &source : project.AllFiles())
            EXPECT_TRUE(QFileInfo(project.AbsolutePath(source)).isFile());
    }
    EXPECT_GT(count, 4);
}

} // namespace
