#pragma once

class TChipProperty;
class TProjectManager;
class TUiProcess;
struct TNewProject;
struct TPiccSearch;

// Chooses the compiler of a new project or library, writes its first files into its folder, and adds them to
// the project. The folder has to exist. Returns the message for a file that is missing or cannot be written,
// or txNone if there was no error.
int AddNewProjectFiles(TProjectManager &project, const TNewProject &wanted, const TChipProperty &chip,
                       const TUiProcess &ui, TPiccSearch &compiler);
