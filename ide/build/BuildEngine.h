#pragma once

#include "ide/build/AsmSyntax.h"
#include "ide/build/BuildMessages.h"
#include "ide/build/BuildResult.h"
#include "ide/build/ToolOptions.h"

#include <QTemporaryDir>

class TBuildHost;

// Builds projects and single source files with the toolchain of the chip's maker. Create a new object for
// each build.
class TBuildEngine {
public:
    // All arguments must outlive the engine.
    TBuildEngine(TBuildHost &host, TProjectManager &project, const TChipProperty &chip, const TUiProcess &ui,
                 const TBuildVariant &variant = ProjectBuild);
    virtual ~TBuildEngine() = default;

    // The build functions return true if they succeed. Otherwise, they have shown the reason in a message or
    // in the output list.
    virtual bool BuildProject();
    bool CompileFile(const QString &path); // compiles or assembles one file, without linking it
    // Builds a program from a single assembler source file, without listings for the debugger and without
    // images. The IDE uses such a program to trim the chip's oscillator.
    bool BuildMinimalProgram();
    // Builds the images for an order of blank chips. The project must consist of a single, empty assembler
    // source file. isFilled: see TBlankImage.
    bool BuildBlank(bool isFilled);

    TBuildResult Result;

protected:
    // Call this at the end of a build, with isGood = true if all steps have succeeded. Reports a full disk,
    // and ensures that a failed build has at least one error. Returns isGood.
    bool Finish(bool isGood);
    void ShowFullDisk();

    // The steps of a build, in the order in which they run. If a step returns false, the build has failed and
    // must stop.
    bool CheckConfiguration();
    bool PrepareProductFolder();
    // Prepares the product folder, saves the user's work, and checks that no two source files have the same
    // object file.
    bool Begin();
    bool PrepareInstructionTable();
    bool PrepareSources();
    bool RemoveStaleTables();
    bool Compile();
    bool Assemble();
    bool Link();
    bool CheckReuseSize();
    bool RewriteListings();
    bool MakeImages();
    bool MakeBlankImages(bool isFilled);
    bool WriteProgram(); // writes the ".BIN" file, which is loaded into the board

    // Runs the assembler. Returns true even if it finds errors in the source file, because
    // CollectCERRORInformation() reports them later. If the assembler cannot run or does not finish, shows
    // the message "failure" and returns false.
    bool AssembleSource(const TBuildSource &source, const QString &input, const char *failure);
    bool FindTool(const QString &name); // sets m_Tool; shows a message if the tool is missing
    // Like FindTool(), but also clears the bits of the project's configuration word that the chip does
    // not have.
    bool PrepareImageTool(const QString &name);
    bool LacksMain() const;
    void ReadCheckSum();
    QString CodeSizeLine() const;
    // Writes the lines into the command file and runs m_Tool with it. "product" is the tool's output file.
    // Shows the message "failure" if the tool cannot run or does not finish.
    bool RunTool(const QString &commandFile, const QStringList &lines, const QString &product,
                 const char *failure);
    bool WriteCommandFile(const QString &name, const QStringList &lines, const QString &lineEnd = "\r\n");
    bool RemoveFiles(const QStringList &paths);
    bool RemoveImages();
    void DeleteCCCFile();
    void ShowGenerateFailure(int exitCode, const QString &options);

    // Returns the lines that a tool has printed. "product" is the path of the tool's output file.
    QStringList ToolOutputFor(const QString &product) const;
    QStringList MissingProductMessages(const QString &path);
    // Shows the messages of the compiler and the assembler about all source files in the output list. Returns
    // false if there are errors. Call this after the compiler with isAssembled = false, and after the
    // assembler with isAssembled = true. If the compiler has not reported any errors, its messages are only
    // shown by the second call.
    bool CollectCERRORInformation(bool isAssembled);
    // Shows the lines, followed by the number of errors and warnings, and deletes the tools' temporary files.
    void ShowMessages(QStringList lines);
    // Fail() and Error() always return false, so that callers can write "return Error(...)".
    bool Fail(const QString &message);  // shows a message in a window
    bool Error(const QString &message); // adds a message to the output list, and counts it as an error

    TBuildHost &m_Host;
    TProjectManager &m_Project;
    const TChipProperty &m_Chip;
    const TBuildVariant &m_Variant;
    TToolOptions m_Options;
    TAsmSyntax m_Syntax;
    QList<TBuildSource> m_CSources, m_AsmSources;
    std::optional<int> m_ConfigValue;        // the configuration word that the program itself contains
    QString m_Tool;                          // path of the tool that runs next
    QHash<QString, QByteArray> m_ToolOutput; // what each tool has printed; the key is the path of its product
    QTemporaryDir m_Folder;                  // a temporary folder for the tools' command files
};
