#pragma once

#include "ide/picc/PiccSearch.h"

#include <functional>
#include <memory>

class TChipProperty;
class TProjectManager;

// The open project and its chip, with the information that other parts of the IDE need about them.
class TOpenProject {
public:
    TOpenProject();
    ~TOpenProject();

    std::unique_ptr<TProjectManager> Project; // null if no project is open
    std::unique_ptr<TChipProperty> Chip; // kept after the project is closed, until the next one is opened
    bool IsLibrary = false;              // the project creates a library, not a program
    bool IsModified = false;             // the project's settings have changed since it was last saved
    bool UsesSegmira = false;            // true: the LCD editor Segmira, false: Pixmira
    TPiccSearch PiccSearch;              // the installations of the external C compiler that have been found

    bool IsListedInProject(const QString &path) const; // takes an absolute path
    // Returns a message that explains why a file cannot be added to the project, or "" if it can be added.
    QString FileRejectionReason(const QString &path) const;
    bool HasLcd() const; // the chip can drive an LCD

    // Saves the project, including the open pages, breakpoints and so on. Returns false if the file cannot be
    // written (the user has seen a message), or if the user decides to keep a version that another program
    // has written. If the file has been deleted, asks the user before creating it again.
    [[nodiscard]] bool SaveProject() { return OnSave(false); }
    // Like SaveProject(), but also returns true if the file cannot be written, because a build does not
    // need the project file. Returns false if the file has been deleted and the user does not want to
    // create it again.
    [[nodiscard]] bool SaveBeforeBuild() { return OnSave(true); }

    // The main window sets these callbacks, because this class must not depend on it.
    std::function<bool(bool isForBuild)> OnSave;
    std::function<void()> OnBuild; // called before each build

    // Runs a command that opens, changes, builds or closes the project, and returns its result. Does nothing
    // and returns false if another such command has not finished yet, for example because it is waiting for
    // the user's answer.
    bool RunExclusively(const std::function<bool()> &command);

private:
    bool m_bBusy = false;
};
