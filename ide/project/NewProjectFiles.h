#pragma once

class TChipProperty;
class TProjectManager;
class TUiProcess;
struct TNewProject;
struct TPiccSearch;

// Chooses the compiler for a new project or library, writes the first files into the project folder, and adds
// them to the project. The folder must already exist. If a file is missing or cannot be written, returns the
// message for this error, otherwise txNone.
int AddNewProjectFiles(TProjectManager &project, const TNewProject &wanted, const TChipProperty &chip,
                       const TUiProcess &ui, TPiccSearch &compiler);
