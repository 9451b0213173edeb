#pragma once

#include "platform/SourceLocation.h"

#include <QHash>
#include <QStringList>

#include <functional>
#include <vector>

class TUiProcess;

// A named list of files or folders. An entry is a file name, a path relative to the project folder, or an
// absolute path. Entries that differ only in case are treated as equal.
class TDataList : public QStringList {
public:
    QString m_Caption; // the group's title in the project tree

    bool AddFile(const QString &name); // also sorts the list; returns false if it already contains the name
    bool RemoveFile(const QString &name);
    bool IsFileInList(const QString &name) const { return contains(name, Qt::CaseInsensitive); }
    QString GetFileName(int index) const { return value(index); } // returns "" if there is no such entry
    int GetFileCount() const { return int(size()); }
};

// A breakpoint. Its file is an absolute path in memory, but usually a relative path in the project file.
using BreakPointWithSourceCodeFileName = TSourceLocation;

// Draws the project tree: the root node with its text, and below it a node for each group with its entries.
using TProjectTree = std::function<void(const QString &root, const std::vector<const TDataList *> &groups)>;

// The content of a project file: the project's files and settings, and the state of the user's work, such as
// breakpoints and open pages. All parts of the IDE read and change the fields directly, without any
// notification. Most fields have the same name as their element in the project file. Paths contain "/" in
// memory, and "\" in the project file.
class TProjectManager {
public:
    // The groups of the project tree, in its order.
    TDataList m_CFiles, m_HeaderFiles, m_AsmFiles, m_IncludeFiles, m_LibFiles, m_TxtFiles, m_LcdFiles,
        m_OtherFiles;
    TDataList m_HeaderPath, m_LibPath; // the folders where the build looks for headers and libraries
    TDataList m_PiccPath;    // folders or programs of the external C compiler; the first that exists is used
    TDataList m_PiccIncPath; // folders with the headers of that compiler
    TDataList m_OpenedFile;  // the files that were open in editor pages when the project was last saved

    QString m_Compiler; // "ASM", "C", or "PICC" for the external C compiler
    QString m_Version;
    QString m_ProjectName;   // the project file, such as "Demo.prj"; not stored
    QString m_ProjectFolder; // not stored
    // True if the loaded project file contains absolute paths that should become relative. In this case, the
    // project is saved when the user closes it. Not stored.
    bool m_HasPathsToMakeRelative = false;
    // The folder that contained the project when its file was written, maybe on another machine. "" if the
    // paths in the file do not clearly show that the project has been moved or copied since then. See
    // GuessOriginalFolder(). Not stored.
    QString m_OriginalFolder;
    QString m_ChipType;
    QString m_MainFile = "NULL";               // the main source of an assembler project; "NULL": none
    QString m_ChipCategory;                    // the chip's family, such as "Corvo"; "NULL": unknown
    QString m_MainBoardSupplyVoltage = "Null"; // "5V" or "3V"; "Null": not chosen yet
    QString m_LCDVesion;                       // the LCD editor: "v10" for Segmira, "v20" for Pixmira
    QString m_ProjectType = "prj";             // "prj": a program, "lib": a library
    QString m_IRCFSelectionName;               // the internal oscillator's frequency, such as "4 MHz"
    QString m_PiccOPT = "default"; // an optimization level of the external C compiler, or its options
    QString m_PiccDOUBLE = "32";   // the size of a double in bits: "24" or "32"
    QString m_ToolSuite = "PICC";  // "PICC" for the external C compiler, "Fenncc" for the maker's compiler

    int m_ConfigValue = 0x3FFF;
    int m_TrimConfigValue = -1; // a second configuration word for the calibration; -1: none; not stored
    int m_ChipSize = 0;         // the ROM size in words; an invalid value is replaced by the chip's own size
    int m_DebugWithSourceCode = 1; // 1: the debugger shows the source files, 0: the listing
    int m_ChipSeries = 0;          // a TChipSeries; not stored
    int m_StkPtrSize = 0;          // the value of the compiler option --save-stkptr: 0, 1, 2 or 4 bytes
    int m_StackWarnMsg = 1;        // 1: the debugger warns about stack errors
    int m_SoftwareSimulate = 0;    // 1: the simulator runs the program, not the emulator board
    int m_BestIrcfValue = 0;       // the trim value of the internal oscillator; -1: none; not stored
    int m_IRCFSelectionValue = 0;  // the index of m_IRCFSelectionName in the list of frequencies
    int m_DataROMSize = 0;         // an index into the chip's list of data ROM sizes

    std::vector<BreakPointWithSourceCodeFileName> m_Breakpoint;
    // The assembler symbols that the user watches: one list for each of the chip's memories.
    QStringList m_FPlane1, m_FPlane2, m_FPlane3, m_FPlane4, m_RPlane;
    QStringList m_BookmarkList;  // ten texts such as "3. src/main.c: 120", or "3. --" for an unused bookmark
    QStringList m_CWatchVarList; // the variables that the user watches in a C program

    TProjectManager();

    // Returns false if the file does not exist or is damaged. If it is damaged, a message shows the first
    // invalid line. In this case, discard the object, because only some of its fields have been set.
    bool LoadFromFile(const QString &path);
    // Saves the project. Leaves out the watched symbols in FPlane3 or FPlane4 if the chip does not have that
    // memory (its size is 0). If the file cannot be written, shows a message and keeps the old file.
    bool SaveToFile(const QString &path, int fPlane3Size, int fPlane4Size) const;
    // Returns the content that SaveToFile() writes. If the file will not be stored in the project folder,
    // "folder" must be its new folder, so that the relative paths are adapted.
    QByteArray FileContent(int fPlane3Size, int fPlane4Size, const QString &folder = {}) const;
    // Saves a project that has been converted from the format of the older emulator. Leaves out the watched
    // symbols in FPlane3 and FPlane4, and the settings for the external C compiler.
    bool SaveToFile(const QString &path) const;

    // Draws the project tree now, and again after each change by AddFile() and similar functions. Returns
    // false if the callback is empty.
    bool ShowInTreeView(const TProjectTree &tree);
    // Calls "changes", and draws the tree only once afterwards, because drawing is slow for large projects.
    void DrawTreeOnceAfter(const std::function<void()> &changes);

    // Returns the group for files with this extension.
    const TDataList &GetFileGroupByExtension(const QString &path) const;
    TDataList &GetFileGroupByExtension(const QString &path) {
        return const_cast<TDataList &>(std::as_const(*this).GetFileGroupByExtension(path));
    }
    // Returns false for names that the build tools would mistake for an option, such as "-o x.c".
    static bool IsFileName(const QString &entry);
    // Adds a file to the group for its extension. Returns false if the group already contains the file, or if
    // IsFileName() returns false for it.
    bool AddFile(const QString &path);
    bool RemoveFile(const QString &path);
    // Like AddFile() and RemoveFile(), but for the group "Other Files", which accepts all extensions.
    bool AddOtherFile(const QString &path);
    bool RemoveOtherFile(const QString &path);
    // Adds a folder to the list "HeaderPath", "LibPath", "PiccPath" or "PiccIncPath". Sorted lists stay
    // sorted. If the user has put the list into another order, the folder is added at the end.
    bool AddPath(const QString &key, const QString &folder);

    // These functions take an absolute path. IsFileInProject() treats "a.c" and "a.asm" in the same folder as
    // the same file, because their build products would have the same names. IsListed() only does so with
    // anyExtension.
    bool IsListed(const TDataList &group, const QString &path, bool anyExtension = false) const;
    bool IsFileInProject(const QString &path) const;
    bool IsOtherFileInProject(const QString &path) const;

    QString ProjectFile() const;                      // returns the absolute path of the project file
    QString AbsolutePath(const QString &entry) const; // returns the absolute path of an entry
    // Like AbsolutePath(), but spelled exactly like the existing file, including upper and lower case. The
    // build tools need this spelling.
    QString PathOnDisk(const QString &entry) const;
    QStringList PathsOnDisk(const QStringList &entries) const;
    // Returns the path as the project lists it: relative to the project folder, so that a copied project uses
    // its own files. The path stays absolute if it has only the root folder in common with the project, or if
    // it is in the program folder, which is different on each machine.
    QString EntryOf(const QString &path) const;
    // Returns true if the path is absolute and does not lead into the project folder.
    bool IsAbsolutePathOutsideProject(const QString &name) const;
    // Like EntryOf(), but for a path from the project file, which may be older than the project's current
    // location. Example: the project was moved from "/old/lamp" to "/new/lamp", and "/old/common/a.c" no
    // longer exists. If there is a folder "/new/common", returns "../common/a.c" for the old path.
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
    // not specify its editor, chooses one and stores the decision in the project.
    bool ChooseLcdEditor();

    // These functions change the state of the user's work.
    void AddOpenedFile(const QString &name);
    void ClearOpenedFiles() { m_OpenedFile.clear(); }
    void StoreOpenedFiles(const QStringList &paths);    // takes absolute paths
    void StoreWatchVariables(const QStringList &names); // assembler projects ignore the names
    // Copies the state of the user's work from another version of the same project. Keeps breakpoints in
    // files that the other version does not contain.
    void CopyWorkState(const TProjectManager &other);

private:
    // Returns the project folder with all symbolic links resolved. Entries with "../" are relative to this
    // folder.
    QString RealFolder() const;

    TProjectTree m_ProjectTree;
    // The paths as they are spelled in the project file, so that saving does not change the spelling.
    // See SpellingKeys().
    QHash<QString, QString> m_StoredSpellings;

    void RelocateStoredPaths();
    void RedrawTree() const;
    bool RedrawAfter(bool change) const; // draws the tree if there was a change; returns its parameter
};

// Writes "Template.xml", an empty project file. To save a project, the IDE fills in the elements of this
// template. Returns false if the template cannot be written.
bool CreateTemplateXml(const QString &folder);
