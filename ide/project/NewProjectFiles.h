#pragma once

class TChipProperty;
class TProjectManager;
class TUiProcess;
struct TNewProject;
struct TPiccSearch;

// Chooses the compiler, puts the first files of a new project or library into its folder, which exists, and
// lists them.
// Gives the message that tells what is missing or cannot be written; txNone when all is there.
int AddNewProjectFiles(TProjectManager &project, const TNewProject &wanted, const TChipProperty &chip,
                       const TUiProcess &ui, TPiccSearch &compiler);
