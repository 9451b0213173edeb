#pragma once

#include <QString>

#include <functional>

class TForm_MainWindow;

// The commands of the Build menu.
class TBuildCommands {
public:
    explicit TBuildCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

    // If a program is running, these commands stop it first. The build begins when the program has stopped,
    // which may be after the command has returned.
    void MainMenu_BuildBuildClick();
    void MainMenu_BuildRebuildClick() { MainMenu_BuildBuildClick(); } // each build compiles all source files
    void MainMenu_BuildBuildAndDownloadToICEClick();
    void RebuildProgram(); // builds the program and loads it into the board or the simulator

    void MainMenu_BuildCompileFileClick();
    void MainMenu_BuildConfigurationDebugClick() { FlipConfiguration(); }
    void MainMenu_BuildConfigurationReleaseClick() { FlipConfiguration(); }

    void MainMenu_MakeLibraryClick();

    // Builds the image for an order of blank chips, and saves it as "target". Returns the checksum of the
    // image, or "" if the build fails. isFilled: see TBlankImage.
    QString BuildBuildVelmor_QTP(const QString &target, int configValue, const QString &chip, bool isFilled);

    // Returns true if the board or simulator has the program that a new build would create, and there are no
    // unsaved edits in the source files.
    bool IsProgramCurrent();
    void RecordInputs(); // call this when a build starts
    // Call this if the user continues with the old program. IsProgramCurrent() then ignores all changes that
    // were made before this call.
    void AcceptInputs();

    // Returns true if the image belongs to the open project, and a build would replace it with a different
    // image. Unlike IsProgramCurrent(), this also considers changes that AcceptInputs() has accepted.
    bool DetectOutdatedImage(const QString &image);

    void ListBox_OutputDblClick(); // shows the source location that the clicked line mentions
    void ShowMemoryOverlapList(const QString &outputLine);

private:
    // Stops the running program. If another program has changed the project file, offers to read it again.
    // Then calls "work" if a project is still open.
    void StopRunThen(const std::function<void()> &work);
    bool Build(); // returns false if the build has failed or could not begin
    bool BuildBuildVelmor();
    void UseBuildResult(); // creates the library, or loads the program into the simulator
    bool BuildAndDownload();
    void ShowFirstError();
    void RepeatWarnings();
    void CompileActiveFile();
    void FlipConfiguration();

    TForm_MainWindow &m_Window;
    bool m_bReleaseConfiguration = false;
};
