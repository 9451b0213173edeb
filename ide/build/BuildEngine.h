#pragma once

#include "ide/build/AsmSyntax.h"
#include "ide/build/BuildMessages.h"
#include "ide/build/BuildResult.h"
#include "ide/build/ToolOptions.h"

#include <QTemporaryDir>

class TBuildHost;

// Translates sources with the maker's toolchain. One object does one build.
class TBuildEngine {
public:
    // All outlive the engine.
    TBuildEngine(TBuildHost &host, TProjectManager &project, const TChipProperty &chip, const TUiProcess &ui,
                 const TBuildVariant &variant = ProjectBuild);
    virtual ~TBuildEngine() = default;

    // True when all went well. Else the reason was told, or stands in the output list.
    virtual bool BuildProject();
    bool CompileFile(const QString &path); // translates one file and goes no further
    // A program of one source, without what an editor, a debugger or a programmer needs.
    bool BuildMinimalProgram();
    bool BuildBlank(bool isFilled); // the images of a chip without a program; the one source is empty

    TBuildResult Result;

protected:
    bool Finish(bool isGood);
    void ShowFullDisk();

    // The steps, in their order. False ends the build.
    bool CheckConfiguration();
    bool PrepareProductFolder();
    bool Begin(); // the folder is ready, the user's work is saved, each source has its object
    bool FindInstructionTable();
    bool PrepareSources();
    bool RemoveStaleTables();
    bool Compile();
    bool Assemble();
    bool Link();
    bool CheckReuseSize();
    bool RewriteListings();
    bool MakeImages();
    bool MakeBlankImages(bool isFilled);
    bool WriteProgram(); // for the debugger and the board

    bool AssembleSource(const TBuildSource &source, const QString &input, const char *failure);
    bool FindTool(const QString &name); // for the runs that follow
    bool PrepareImageTool(const QString &name);
    bool LacksMain() const;
    void ReadCheckSum();
    QString CodeSizeLine() const;
    bool RunTool(const QString &commandFile, const QStringList &lines, const QString &product,
                 const char *failure);
    bool WriteCommandFile(const QString &name, const QStringList &lines, const QString &lineEnd = "\r\n");
    bool RemoveFiles(const QStringList &paths);
    bool RemoveImages();
    void DeleteCCCFile();
    void ShowGenerateFailure(int exitCode, const QString &options);

    QStringList ToolOutputFor(const QString &product) const;
    QStringList MissingProductMessages(const QString &path); // the messages for it
    // Shows what the tools have written about the sources; false when there are errors.
    bool CollectCERRORInformation(bool isAssembled);
    void ShowMessages(QStringList lines);
    bool Fail(const QString &message);  // in a window
    bool Error(const QString &message); // in the output list

    TBuildHost &m_Host;
    TProjectManager &m_Project;
    const TChipProperty &m_Chip;
    const TBuildVariant &m_Variant;
    TToolOptions m_Options;
    TAsmSyntax m_Syntax;
    QList<TBuildSource> m_CSources, m_AsmSources;
    std::optional<int> m_ConfigValue; // of the program, when it brings one
    QString m_Tool;
    QHash<QString, QByteArray> m_ToolOutput; // what the tools have printed, by their product
    QTemporaryDir m_Folder;                  // for the tools' command files
};
