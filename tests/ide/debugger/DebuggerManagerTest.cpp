#include "ide/debugger/DebuggerManager.h"

#include "ide/project/BuildPaths.h"
#include "tests/ide/DebugSession.h"

#include <QDir>
#include <QTemporaryDir>

namespace {

// Returns the tracked lines as text, for example "2? 5* 7". "*" marks an executable line with a breakpoint,
// and "?" marks a breakpoint on a line that is not executable.
QString TrackedLinesText(const TDebuggerLines &lines) {
    QStringList text;
    for (const TDebuggerLines::TTrackedLine &tracked : lines.TrackedLines())
        if (!tracked.BuiltLine)
            text += QString::number(tracked.Line) + "?";
        else
            text += QString::number(tracked.Line) + (tracked.IsBreakpoint ? "*" : "");
    return text.join(' ');
}

class DebuggerManager : public testing::Test {
protected:
    void Open(const std::string &name, const QStringList &sources) {
        Session = std::make_unique<TDebugSession>(name, "Corvo01");
        LookAhead = std::make_unique<TSimulator>(*Session);
        Project.m_Compiler = "ASM";
        Project.m_ProjectName = QString::fromStdString(name) + ".prj";
        Project.m_ProjectFolder = FolderOf(Session->Correlation.GetFileNameAt(0));
        for (const QString &source : sources)
            Project.AddFile(source);
        Reopen();
        Manager->LoadDebugFiles();
    }
    void Reopen() {
        Manager = std::make_unique<TDebuggerManager>(*Session, *LookAhead, Project, Session->Chip,
                                                     Project.m_ChipType);
    }
    QString Main() const { return Project.AbsolutePath("main.asm"); }

    TProjectManager Project;
    std::unique_ptr<TDebugSession> Session;
    std::unique_ptr<TSimulator> LookAhead;
    std::unique_ptr<TDebuggerManager> Manager;
};

} // namespace

TEST(DebuggerLines, TrackedLinesMoveWithText) {
    TDebuggerLines lines;
    for (int line : {9, 2, 5, 5, 5, 0})
        lines.ToggleBreakpoint(line);
    lines.SetExecutableLines({5, 7, 9, 7});
    lines.SetCurrentLine(7, 7);
    EXPECT_EQ(TrackedLinesText(lines), "2? 5* 7 9*");

    lines.MoveLines({5, 3});
    EXPECT_EQ(TrackedLinesText(lines), "2? 8* 10 12*");
    EXPECT_EQ(lines.GetLineInfos(10), dlCurrentLine | dlExecutableLine);
    EXPECT_EQ(lines.BuiltLine(12), 9);
    EXPECT_EQ(lines.LineNow(9), 12);

    const TLineChange deletion{2, -7}, another{3, -1};
    lines.MoveLines(deletion);
    EXPECT_EQ(TrackedLinesText(lines), "3 5*");
    lines.MoveLines(another);
    EXPECT_EQ(TrackedLinesText(lines), "4*");
    EXPECT_FALSE(lines.GetLineInfos(3)) << "the current line was deleted";
    lines.MoveLines(another.Undone());
    EXPECT_EQ(lines.GetLineInfos(3), dlCurrentLine | dlExecutableLine);
    lines.MoveLines(deletion.Undone());
    EXPECT_EQ(TrackedLinesText(lines), "2? 8* 10 12*");

    lines.MoveLines(deletion);
    lines.SetExecutableLines({3, 5}); // a new build
    EXPECT_EQ(TrackedLinesText(lines), "3 5*");
    lines.MoveLines(deletion.Undone());
    EXPECT_EQ(TrackedLinesText(lines), "2? 8? 10 12*");
    lines.MoveLines(deletion);
    lines.ClearAllBreakpoints();
    lines.MoveLines(deletion.Undone());
    EXPECT_EQ(TrackedLinesText(lines), "10 12");
}

TEST_F(DebuggerManager, BreakpointsAreConvertedToAddresses) {
    Open("DigitCounter", {"main.asm", "segments.asm"});
    const int main = Session->Correlation.FindAddress(0)->uiLine;
    EXPECT_TRUE(Manager->ToggleBreakpoint(Main().toUpper(), main)); // the name differs only in case
    EXPECT_TRUE(Manager->ToggleBreakpoint(Main(), 1));              // a line without machine code
    EXPECT_EQ(Manager->GetBreakpointAddresses(), TStopList{0}) << "address 0 is valid";
    EXPECT_EQ(TrackedLinesText(*Manager->ProgramMemoryLines()).left(6), "1* 2 3");

    // The program-memory view shows the same breakpoints. Its line n contains address n - 1.
    const SCD other = Session->Correlation.Records().back();
    const auto location = Manager->LocationOfProgramMemoryLine(other.uiFirstAddress + 1);
    EXPECT_EQ(location, (BreakPointWithSourceCodeFileName{other.strFullName, other.uiLine}));
    EXPECT_EQ(Manager->LocationOfProgramMemoryLine(9999).Line, 0);
    EXPECT_TRUE(Manager->ToggleBreakpoint(location.File, location.Line));
    EXPECT_EQ(Manager->GetBreakpointAddresses(), (TStopList{0, other.uiFirstAddress}));

    // Lines that move keep their addresses, because the old program can still be debugged.
    Manager->LinesOf(Main())->MoveLines({1, 2});
    EXPECT_EQ(Manager->GetBreakpointAddresses().front(), 0);
    EXPECT_EQ(Manager->LocationOfAddress(0).Line, main + 2);
    EXPECT_EQ(Manager->AddressesOfLine(Main(), main + 2), TStopList{0}) << "Run to Cursor needs it";
    EXPECT_EQ(Manager->AddressesOfLine(Main(), 1), TStopList());

    Project.m_Breakpoint = Manager->GetAllBreakpoints();
    Project.m_Breakpoint.push_back(Project.m_Breakpoint[0]);
    const BreakPointWithSourceCodeFileName included{"/elsewhere/main.asm", 3}; // not listed in the project
    Project.m_Breakpoint.push_back(included);
    Reopen();
    Project.m_Breakpoint.resize(3);
    EXPECT_EQ(Manager->GetAllBreakpoints(), Project.m_Breakpoint);
    Project.m_Breakpoint.push_back(included);
    EXPECT_EQ(Manager->GetBreakpointsToStore(), Project.m_Breakpoint);
    EXPECT_TRUE(Manager->LinesOf(included.File)->IsBreakpointLine(3)) << "the breakpoint was not restored";
    EXPECT_EQ(Manager->GetBreakpointsToStore(), Project.m_Breakpoint);
    EXPECT_EQ(Manager->GetBreakpointAddresses().size(), 0) << "the debug tables are not loaded yet";
    Manager->ClearAllBreakpoints();
    EXPECT_TRUE(Manager->GetAllBreakpoints().empty());
}

TEST_F(DebuggerManager, ChipLimitsNumberOfBreakpoints) {
    Open("DigitCounter", {"main.asm", "segments.asm"});
    Session->Chip.BreakPoint = 2;
    EXPECT_TRUE(Manager->ToggleBreakpoint(Main(), 3));
    EXPECT_TRUE(Manager->ToggleBreakpoint(Main(), 4));
    EXPECT_FALSE(Manager->ToggleBreakpoint(Project.AbsolutePath("segments.asm"), 5));
    EXPECT_TRUE(Manager->ToggleBreakpoint(Main(), 3));
    EXPECT_TRUE(Manager->ToggleBreakpoint(Project.AbsolutePath("segments.asm"), 5));
}

TEST_F(DebuggerManager, SingleAssemblerSourceShowsListing) {
    Open("RunningLight", {"main.asm"});
    const QStringList listing = Manager->GetProgramMemoryText().split("\r\n");
    const SCD &record = Session->Correlation.Records()[4];
    const int line = Manager->ProgramMemoryLineOf(record.uiFirstAddress);
    EXPECT_TRUE(listing[line - 1].endsWith("call    delay")) << line;
    EXPECT_EQ(Manager->LocationOfProgramMemoryLine(line).Line, record.uiLine);
    EXPECT_EQ(Manager->LocationOfProgramMemoryLine(2).Line, 0);
    EXPECT_TRUE(Manager->ToggleBreakpoint(Main(), record.uiLine));
    EXPECT_TRUE(Manager->ProgramMemoryLines()->IsBreakpointLine(line));
}

TEST_F(DebuggerManager, ListingContainsFinalAddresses) {
    Open("RunningLight", {"main.asm"});
    const QByteArray listing = ReadFile(Session->DebugFile("main.lst")).value();
    const QTemporaryDir folder;
    const QString products = folder.filePath("DEBUGFILE/"), path = products + "main.lst";
    ASSERT_TRUE(QDir().mkdir(products));
    ASSERT_TRUE(QFile::copy(Session->DebugFile(".dlst"), products + "RunningLight.dlst"));
    const QString old = products + "RunningLight.scd"; // an older file that differs only in case
    ASSERT_TRUE(WriteFile(old, "ASM FILE 1 {\n" + old.toUtf8() + "\n0 1 0F00 0F00\n}\n"));
    using TClock = std::filesystem::file_time_type::clock;
    std::filesystem::last_write_time(old.toStdString(), TClock::now() - std::chrono::minutes(1));
    const QByteArray library = "ASM FILE 1 {\n/elsewhere/library.asm\n0 1 0F00 0F00\n}\n";
    ASSERT_TRUE(
        WriteFile(products + "RUNNINGLIGHT.SCD", ReadFile(Session->DebugFile(".scd")).value() + library));
    Project.m_ProjectFolder = folder.path();
    const auto text = [this] {
        Reopen();
        Manager->LoadDebugFiles();
        return Manager->GetProgramMemoryText();
    };
    const QString lamp = "000001 01  %1  |         movwf   lamp";
    ASSERT_TRUE(WriteFile(path, listing));
    ASSERT_TRUE(WriteFile(path + "1", QByteArray(listing).replace("  0080  ", "  00A0  ")));
    EXPECT_TRUE(text().contains(lamp.arg("00A0")));
    std::filesystem::last_write_time(path.toStdString(), TClock::now() + std::chrono::minutes(1));
    EXPECT_TRUE(text().contains(lamp.arg("0080")));

    // If the linker can move code, its address in the listing is not final. In this case, the disassembly
    // is shown.
    ASSERT_TRUE(WriteFile(path, QByteArray(listing).replace("00000A 01  3B03", "000000r 1  3B03")));
    EXPECT_TRUE(text().startsWith("000000:\t3B01\tMOVLW"));
    EXPECT_EQ(Manager->ProgramMemoryLineOf(0), 1);
}

// The tables of two builds can have the same time, because some disks store times in steps of two seconds.
TEST_F(DebuggerManager, NewTablesWithSameTimeAreLoaded) {
    Open("RunningLight", {"main.asm"});
    const QTemporaryDir folder;
    const std::string lines = folder.filePath("DEBUGFILE/RunningLight.scd").toStdString();
    ASSERT_TRUE(QDir(folder.path()).mkdir("DEBUGFILE"));
    Project.m_ProjectFolder = folder.path();
    const auto now = std::filesystem::file_time_type::clock::now();
    for (const auto &[line, word] : {std::pair("1", "3B01"), {"2", "3B01"}, {"2", "3B02"}}) {
        const QString table = QString("ASM FILE 1 {\n%1\n0 %2 0000 0000\n}\n").arg(Main(), line);
        const QString listing = QString("000000: %1 MOVLW 0x1\n").arg(word);
        ASSERT_TRUE(WriteFile(QString::fromStdString(lines), table.toUtf8()));
        ASSERT_TRUE(WriteFile(folder.filePath("DEBUGFILE/RunningLight.dlst"), listing.toUtf8()));
        std::filesystem::last_write_time(lines, now);
        Manager->LoadDebugFiles();
        EXPECT_EQ(TrackedLinesText(*Manager->LinesOf(Main())), line);
        EXPECT_EQ(Manager->GetLSTObject().GetOPCode(0), QString(word).toInt(nullptr, 16));
    }
}
