#pragma once

#include "ide/chip/ChipProperty.h"
#include "ide/debugger/DebugHost.h"
#include "ide/debugger/DebuggerManager.h"
#include "ide/debugger/LSTObject.h"
#include "ide/debugger/StepPlan.h"
#include "ide/emulator/EmulateManager.h"
#include "platform/Files.h"
#include "tests/Printers.h"
#include "tests/SampleProgram.h"

#include <QCoreApplication>
#include <QFileInfo>
#include <QRegularExpression>

#include <map>

// Debugs a sample program on the simulator. Each command returns the source line at which the program has
// stopped, without the comment on this line.
class TDebugSession : public TDebugHost {
public:
    TDebugSession(const std::string &project, const std::string &chip) : m_Program(Built(project, chip)) {
        qputenv("ZENTRA_HOME", PROGRAM_FOLDER);
        EXPECT_TRUE(Chip.Load(PROGRAM_FOLDER "/ChipList/" + QString::fromStdString(chip) + ".ic"));
        m_ChipName = QString::fromStdString(chip);
        Simulator.SetChipProperty(Chip, m_ChipName);
        m_Ahead.SetChipProperty(Chip, m_ChipName);
        m_Project.m_ProjectFolder = QString::fromStdString(m_Program.Folder());
        m_Project.m_ProjectName = "Session.prj";
        LoadTables(DebugFile(".dlst"), DebugFile(".scd"));
    }

    // Replaces the source code with a C source file, but keeps the machine code. "lines" contains each
    // executable line as three hexadecimal numbers: the line number, and the first and last address of its
    // machine code.
    void SetCSource(const QString &source, const QStringList &lines) {
        const QString folder = QString::fromStdString(m_Program.Folder());
        EXPECT_TRUE(WriteFile(folder + "/main.c", source.toUtf8()));
        const QString table = "C FILE 1 {\n" + folder + "/main.c\n0 " + lines.join("\n0 ") + "\n}\n";
        EXPECT_TRUE(WriteFile(DebugFile("c.scd"), table.toUtf8()));
        LoadTables(m_Tables.first, DebugFile("c.scd"));
        Compiler = "C";
    }

    // For the sample project DigitCounter: replaces its source code with C code that does the same.
    void SetCounterInC() {
        SetCSource("void main(void) {\n"
                   "    digit = total = 0;\n"
                   "    for (;;) {\n"
                   "        PBD = segments(digit);\n" // segments() is in a library without source code
                   "        count();\n"
                   "    }\n"
                   "}\n"
                   "void count(void) {\n"
                   "    ++total;\n"
                   "    if (++digit == 10)\n"
                   "        digit = 0;\n"
                   "}\n",
                   {"2 0 2", "4 3 5", "5 6 6", "6 7 7", "9 8 A", "A B E", "B F F", "C 10 10"});
    }

    // Replaces the program with these instructions, which start at address 0. "dt 12AB" is a data word.
    void LoadProgram(const QStringList &instructions) {
        QString listing;
        for (int i = 0; i < instructions.size(); ++i) {
            const bool isData = instructions[i].startsWith("dt ");
            listing += QString::asprintf("%06X: ", i) + (isData ? instructions[i].mid(3) : "0000") + "  " +
                       instructions[i] + "\n";
        }
        EXPECT_TRUE(WriteFile(DebugFile("own.dlst"), listing.toUtf8()));
        LoadTables(DebugFile("own.dlst"), m_Tables.second);
    }

    // Returns the path of a build product: see TSampleProgram.
    QString DebugFile(const std::string &name) const {
        return QString::fromStdString(m_Program.DebugFile(name));
    }

    void BreakAt(const QString &text) { m_Breakpoints.push_back(AddressOf(text)); }

    QString Go() { return RunTo(m_Breakpoints); }
    QString RunToCursor(const QString &text) {
        RunTo({AddressOf(text)});
        m_IsAfterRun = false;
        return Here();
    }
    QString StepInto() { return Step(dsSingleStep); }
    QString StepOver() { return Step(dsStepOver); }
    QString StepOut() { return Step(dsStepOut); }

    QString RunTo(const TStopList &stops) {
        Simulator.Run(stops);
        m_IsAfterRun = true;
        return Here();
    }

    QString Here() {
        const SCD *line = Correlation.FindAddress(PC());
        return line ? TextOf(*line) : "no source";
    }
    TDebuggerManager &Manager() { return *m_Debugger; }
    TNextStops &NextStops() { return m_Debugger->NextStops(); }
    int PC() { return Simulator.GetRegisterState().PC; }
    int Register(int address) { return uint8_t(Simulator.ReadMemory(TMemorySpace::FPlane)[address]); }

    uint32_t AddressOf(const QString &text) {
        for (const SCD &record : Correlation.Records())
            if (TextOf(record) == text) return record.uiFirstAddress;
        ADD_FAILURE() << "no line " << text.toStdString();
        return 0;
    }

    bool ListMode = false, StackWarnings = true;
    QString Compiler = "ASM";
    std::map<QString, int> Symbols;
    std::function<void()> OnEvents; // called during a run, to act in place of the user
    QStringList Said;               // all messages that were shown to the user

    TChipProperty Chip;
    TLSTObject Listing;
    TSCDObject Correlation;
    TEmulateManager Simulator{*this};

private:
    bool IsListMode() override { return ListMode; }
    QString GetCompiler() override { return Compiler; }
    std::optional<int> GetSymbolAddress(const QString &name) override {
        return Symbols.contains(name) ? std::optional(Symbols[name]) : std::nullopt;
    }
    bool FileExists(const QString &path) override { return QFileInfo::exists(path); }
    TTarget &GetTarget() override { return Simulator; }
    bool WarnsOfStackErrors() override { return StackWarnings; }
    void ProcessEvents() override {
        if (OnEvents) return OnEvents();
        ADD_FAILURE() << "the run does not stop";
        Simulator.Halt();
    }
    void ShowMessage(const QString &message) override { Said += message; }

    QString Step(TDebugState command) {
        TStepCommand steps(*m_Debugger, *this, command, std::exchange(m_IsAfterRun, false), Chip.BreakPoint);
        while (const auto step = steps.NextStep())
            steps.Run(*step);
        return Here();
    }

    void LoadTables(const QString &listing, const QString &lines) {
        m_Tables = {listing, lines};
        EXPECT_TRUE(WriteFile(DebugFile("Session.dlst"), ReadFile(listing).value()));
        EXPECT_TRUE(WriteFile(DebugFile("Session.scd"), ReadFile(lines).value()));
        Listing.LoadFromFile(listing);
        Correlation.LoadFromFile(lines);
        Simulator.UpdateDebugObjects(Listing, Correlation);
        m_Debugger = std::make_unique<TDebuggerManager>(*this, m_Ahead, m_Project, Chip, m_ChipName);
        m_Debugger->LoadDebugFiles();
    }

    static QString TextOf(const SCD &record) {
        static const QRegularExpression comment("\\s*(;.*|//.*)$");
        QString text = ReadLines(record.strFullName, 0).value_or(QStringList()).value(record.uiLine - 1);
        return text.remove(comment).simplified();
    }

    // Builds each sample program only once for all tests.
    static const TSampleProgram &Built(const std::string &project, const std::string &chip) {
        static std::map<std::string, TSampleProgram> programs;
        return programs.try_emplace(project + chip, project, chip).first->second;
    }

    const TSampleProgram &m_Program;
    QString m_ChipName;
    TStopList m_Breakpoints;
    bool m_IsAfterRun = false;
    std::pair<QString, QString> m_Tables; // paths of the listing and the table of source lines
    TProjectManager m_Project;
    TSimulator m_Ahead{*this};
    std::unique_ptr<TDebuggerManager> m_Debugger;
};
