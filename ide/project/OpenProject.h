#pragma once

#include "ide/picc/PiccSearch.h"

#include <functional>
#include <memory>

class TChipProperty;
class TProjectManager;

// What is open.
class TOpenProject {
public:
    TOpenProject();
    ~TOpenProject();

    std::unique_ptr<TProjectManager> Project; // null while no project is open
    std::unique_ptr<TChipProperty> Chip;      // of the last project; stays when that is closed
    bool IsLibrary = false;                   // it makes a library
    bool IsModified = false;                  // its settings, since it was saved
    bool UsesPanelLibrary = false;            // the older LCD editor
    TPiccSearch PiccSearch;                   // as of the last new project that needed it

    bool IsListedInProject(const QString &path) const; // of a full path
    // Why a file cannot be added, for the user; else "".
    QString FileRejectionReason(const QString &path) const;
    bool HasLcd() const;

    // Stores the project with the state of the work. False: the file could not be written, which was told, or
    // the user keeps what others wrote. One that is gone is not written again without a question.
    [[nodiscard]] bool SaveProject() { return OnSave(false); }
    // A build needs no project file: one that cannot be written does not stop it, but one that is to stay
    // gone.
    [[nodiscard]] bool SaveBeforeBuild() { return OnSave(true); }
    std::function<bool(bool isForBuild)> OnSave;
    std::function<void()> OnBuild; // before one begins

    // A command that opens, changes, builds or closes the project. One at a time: while one waits for an
    // answer, for the target or for a tool, another does nothing and gives false.
    bool RunExclusively(const std::function<bool()> &command);

private:
    bool m_bBusy = false;
};
