#pragma once

#include "platform/SourceLocation.h"

#include <QHash>
#include <QStringList>

#include <functional>
#include <vector>

class TUiProcess;

// A named list of files or folders. An entry is a file name, a path relative to the project folder, or an
// absolute path. Entries that differ only in upper and lower case are treated as equal.
class TDataList : public QStringList {
public:
    QString m_Caption; // the group's title in the project tree

    bool AddFile(const QString &name); // also sorts the list; returns false if it already contains the name
    bool RemoveFile(const QString &name);
    bool IsFileInList(const QString &name) const { return contains(name, Qt::CaseInsensitive); }
    QString GetFileName(int index) const { return value(index); } // returns "" if there is no such entry
    int GetFileCount() const { return int(size()); }
};

// A breakpoint. The file is an absolute path here, but usually a relative path in the project file.
using BreakPointWithSourceCodeFileName = TSourceLocation;

// Draws the project tree: the root node with its text, and below it a node for each group with its entries.
using TProjectTree = std::function<void(const QString &root, const std::vector<const TDataList *> &groups)>;

// The content of a project file: the project's files and settings, and the state of the user's work, such as
// breakpoints and open pages. All parts of the IDE read and change the fields directly, without any
// notification. Most fields have the same name as their element in the project file. Paths are written with
// "/" here, and with "\" in the project file.
class TProjectManager {
public:
    // The groups of the project tree, in its order.
    TDataList m_CFiles, m_HeaderFiles, m_AsmFiles, m_IncludeFiles, m_LibFiles, m_TxtFiles, m_LcdFiles,
        m_OtherFiles;
    TDataList m_HeaderPath, m_LibPath; // the folders where the build looks for headers and libraries
    TDataList m_PiccPath;    // folders or programs of the external C compiler; the first that exists is used
    TDataList m_PiccIncPath; // folders with the headers of that compiler
    TDataList m_OpenedFile;  // the files that were open in editor pages when the project was last saved

    QString m_Compiler; // "ASM", "C" or "PICC"
    QString m_Version;
    QString m_ProjectName;   // the project file, such as "Demo.prj"; not stored
    QString m_ProjectFolder; // not stored
    // The loaded project file contains absolute paths that should become relative. So the project is saved
    // when the user closes it. Not stored.
    bool m_HasPathsToMakeRelative = false;
    // The folder that the project had when its file was written, or "" if that is unknown or does not matter.
    // See GuessOriginalFolder(). Not stored.
    QString m_OriginalFolder;
    QString m_ChipType;
    QString m_MainFile = "NULL";               // the main source of an assembler project; "NULL": none
    QString m_ChipCategory;                    // the chip's family, such as "Corvo"; "NULL": unknown
    QString m_MainBoardSupplyVoltage = "Null"; // "5V" or "3V"; "Null": not chosen yet
    QString m_LCDVesion;                       // the LCD editor: "v10" for Segmira, "v20" for Pixmira
    QString m_ProjectType = "prj";             // "lib": a library
    QString m_IRCFSelectionName;               // the chosen frequency of the internal oscillator: "4 MHz"
    QString m_PiccOPT = "default"; // an optimization level of the external C compiler, or its options
    QString m_PiccDOUBLE = "32";   // the size of a double in bits: "24" or "32"
    QString m_ToolSuite = "PICC";  // or "Fenncc"

    int m_ConfigValue = 0x3FFF;
    int m_TrimConfigValue = -1; // a second configuration word for the calibration; -1: none; not stored
    int m_ChipSize = 0;         // the ROM size in words; an invalid value is replaced by the chip's own size
    int m_DebugWithSourceCode = 1; // 0: the debugger shows the listing
    int m_ChipSeries = 0;          // a TChipSeries; not stored
    int m_StkPtrSize = 0;          // 0, 1, 2 or 4 bytes, for the compiler option --save-stkptr
    int m_StackWarnMsg = 1;        // 0: the debugger does not warn of stack errors
    int m_SoftwareSimulate = 0;    // 1: the simulator runs the program, not the emulator board
    int m_BestIrcfValue = 0;       // the trim value of the internal oscillator; -1: none; not stored
    int m_IRCFSelectionValue = 0;  // the index of m_IRCFSelectionName in the list of frequencies
    int m_DataROMSize = 0;         // an index in the chip's list of data ROM sizes

    std::vector<BreakPointWithSourceCodeFileName> m_Breakpoint;
    // The assembler symbols that the user watches, by the memory that contains them.
    QStringList m_FPlane1, m_FPlane2, m_FPlane3, m_FPlane4, m_RPlane;
    QStringList m_BookmarkList;  // ten texts such as "3. src/main.c: 120", or "3. --" for an unused bookmark
    QStringList m_CWatchVarList; // the variables that the user watches in a C program

    TProjectManager();

    // Returns false if the file does not exist or is damaged. If it is damaged, a message shows the first
    // invalid line. Discard the object then, because only some of its fields are set.
    bool LoadFromFile(const QString &path);
    // Saves the project. The watched symbols in FPlane3 and FPlane4 are left out if the chip does not have
    // that memory (the size is 0). If the file cannot be written, shows a message and keeps the old file.
    bool SaveToFile(const QString &path, int fPlane3Size, int fPlane4Size) const;
    // Returns the content that SaveToFile() writes. If the file will be stored in another folder than the
    // project, pass that folder: relative paths are adapted to it.
    QByteArray FileContent(int fPlane3Size, int fPlane4Size, const QString &folder = {}) const;
    // Saves a project that was converted from the older emulator: without settings for the external C
    // compiler, and without FPlane3 and FPlane4.
    bool SaveToFile(const QString &path) const;

    // Draws the project tree now, and again after each change by AddFile() and similar functions. Returns
    // false if the callback is empty.
    bool ShowInTreeView(const TProjectTree &tree);
    // Calls "changes", and draws the tree only once afterwards. In large projects, drawing takes long.
    void DrawTreeOnceAfter(const std::function<void()> &changes);

    // Returns the group for files with this extension.
    const TDataList &GetFileGroupByExtension(const QString &path) const;
    TDataList &GetFileGroupByExtension(const QString &path) {
        return const_cast<TDataList &>(std::as_const(*this).GetFileGroupByExtension(path));
    }
    // Returns false for names that the build tools would take for an option, such as "-o x.c".
    static bool IsFileName(const QString &entry);
    // Adds a file to the group for its extension. Returns false if the group already contains it, or if
    // IsFileName() is false.
    bool AddFile(const QString &path);
    bool RemoveFile(const QString &path);
    // The same for the group "Other Files", which accepts every extension.
    bool AddOtherFile(const QString &path);
    bool RemoveOtherFile(const QString &path);
    // Adds a folder to the list "HeaderPath", "LibPath", "PiccPath" or "PiccIncPath". Sorted lists stay
    // sorted. If the user has put the list into another order, the folder is added at the end.
    bool AddPath(const QString &key, const QString &folder);

    // These two functions take an absolute path. The first one does not distinguish between "a.c" and "a.asm"
    // in the same folder, because their build products would have the same names.
    bool IsFileInProject(const QString &path) const;
    bool IsOtherFileInProject(const QString &path) const;

    QString ProjectFile() const;                  // returns the absolute path of the project file
    QString FullPath(const QString &entry) const; // returns the absolute path of an entry
    // Like FullPath(), but with the upper and lower case letters of the existing file. Tools need this path.
    QString PathOnDisk(const QString &entry) const;
    QStringList PathsOnDisk(const QStringList &entries) const;
    // Returns the path as the project lists it: relative to the project folder, so that a copied project uses
    // its own files. The path stays absolute if it has only the root folder in common with the project, or if
    // it is in the program folder, which is different on each machine.
    QString EntryOf(const QString &path) const;
    // Returns true if the path is absolute and does not lead into the project folder.
    bool IsAbsolutePathOutsideProject(const QString &name) const;
    // Like EntryOf(), but for a path from the project file. If the path is from the project's original folder
    // or its surroundings, returns the corresponding entry on this machine.
    QString LocalEntryOf(const QString &name) const;
    std::vector<const TDataList *> FileGroups() const; // returns all eight groups, in the order of the tree
    QStringList AllFiles() const;                      // returns the entries of all groups, in the same order

    // Sets the chip's series and category. Returns false if the name of the family is empty.
    bool SetChipSeriesFromName(const QString &family, const TUiProcess &ui);
    int GetChipSeriesCode() const { return m_ChipSeries; }

    void SetLibraryProject();
    // Sets the title of the group for libraries. It depends on the compiler and on the type of the project.
    void NameLibraryGroup();
    bool IsLibraryProject() const { return m_ProjectType == "lib"; }

    // Returns true if the project uses the LCD editor Segmira, and false for Pixmira. If an old project does
    // not say which one it needs, chooses one and stores the decision in the project.
    bool ChooseLcdEditor();

    // These functions change the state of the user's work.
    void AddOpenedFile(const QString &name);
    void ClearOpenedFiles() { m_OpenedFile.clear(); }
    void StoreOpenedFiles(const QStringList &paths);    // takes absolute paths
    void StoreWatchVariables(const QStringList &names); // assembler projects ignore the names
    // Takes over the state from another version of the same project. Breakpoints in files that the other
    // version does not contain are kept.
    void CopyWorkState(const TProjectManager &other);

private:
    // Returns the project folder without symbolic links, because "../" leads to another folder behind a link.
    QString RealFolder() const;

    TProjectTree m_ProjectTree;
    // The paths as they are spelled in the project file, so that saving keeps them. See SpellingKeys().
    QHash<QString, QString> m_StoredSpellings;

    void RelocateStoredPaths();
    void RedrawTree() const;
    bool RedrawAfter(bool change) const; // draws the tree if there was a change; returns its parameter
    // With anyExtension, "a.c" also finds "a.asm".
    bool IsListed(const TDataList &group, const QString &path, bool anyExtension = false) const;
};

// Writes "Template.xml", an empty project file. To save a project, the IDE fills in the elements of this
// file. Returns false if the template cannot be written.
bool CreateTemplateXml(const QString &folder);
