#pragma once

#include "ide/picc/PiccSearch.h"

#include <functional>
#include <memory>

class TChipProperty;
class TProjectManager;

// The open project, its chip, and what the parts of the IDE need to know about them.
class TOpenProject {
public:
    TOpenProject();
    ~TOpenProject();

    std::unique_ptr<TProjectManager> Project; // null if no project is open
    std::unique_ptr<TChipProperty> Chip; // is kept when the project is closed, until another one is opened
    bool IsLibrary = false;              // the project creates a library, not a program
    bool IsModified = false;             // the project's settings have been changed since it was saved
    bool UsesPanelLibrary = false;       // true: the LCD editor Segmira, false: Pixmira
    TPiccSearch PiccSearch; // where the external C compiler was found when a new project needed it

    bool IsListedInProject(const QString &path) const; // takes an absolute path
    // Returns a message that explains why a file cannot be added to the project, or "" if it can be added.
    QString FileRejectionReason(const QString &path) const;
    bool HasLcd() const; // the chip can drive an LCD

    // Saves the project, including the open pages, breakpoints and so on. Returns false if the file cannot be
    // written (the user has seen a message), or if the user keeps the version that another program has
    // written. If the file was deleted, the user is asked before it is created again.
    [[nodiscard]] bool SaveProject() { return OnSave(false); }
    // Like SaveProject(), but also returns true if the file cannot be written, because a build does not need
    // it. Returns false if the file was deleted and the user does not want it back.
    [[nodiscard]] bool SaveBeforeBuild() { return OnSave(true); }

    // The main window sets these callbacks, because this class must not depend on it.
    std::function<bool(bool isForBuild)> OnSave;
    std::function<void()> OnBuild; // is called before each build

    // Runs a command that opens, changes, builds or closes the project, and returns its result. Does nothing
    // and returns false if another such command has not finished yet, for example because it asks the user.
    bool RunExclusively(const std::function<bool()> &command);

private:
    bool m_bBusy = false;
};
