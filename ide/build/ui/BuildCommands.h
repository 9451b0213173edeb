#pragma once

#include <QString>

#include <functional>

class TForm_MainWindow;

// The Build menu.
class TBuildCommands {
public:
    explicit TBuildCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

    // They do their work at once, or after the run that they end.
    void MainMenu_BuildBuildClick();
    void MainMenu_BuildRebuildClick() { MainMenu_BuildBuildClick(); } // which takes no old object
    void MainMenu_BuildBuildAndDownloadToICEClick();
    void RebuildProgram(); // and brings it to the target

    void MainMenu_BuildCompileFileClick();
    void MainMenu_BuildConfigurationDebugClick() { FlipConfiguration(); }
    void MainMenu_BuildConfigurationReleaseClick() { FlipConfiguration(); }

    void MainMenu_MakeLibraryClick();

    // The image of a chip without a program, for production orders; gives its checksum, "" when it failed.
    QString BuildBuildVelmor_QTP(const QString &target, int configValue, const QString &chip, bool isFilled);

    // The target has the program that a build of what the user sees would make.
    bool IsProgramCurrent();
    void RecordInputs(); // a build takes them now
    void AcceptInputs(); // the user goes on with the old program; only another change counts

    // An image of the open project that a build of what the user sees would replace by another one. Whether
    // he debugs the old program makes no difference.
    bool IsOutdated(const QString &image);

    void ListBox_OutputDblClick(); // to the place that the line is about
    void ShowMemoryOverlapList(const QString &outputLine);

private:
    void StopRunThen(const std::function<void()> &work); // if a project is still open then
    bool Build();                                        // false: it failed, or could not begin
    bool BuildBuildVelmor();
    void UseBuildResult();
    bool BuildAndDownload();
    void ShowFirstError();
    void RepeatWarnings();
    void CompileActiveFile();
    void FlipConfiguration();

    TForm_MainWindow &m_Window;
    bool m_bReleaseConfiguration = false;
};
