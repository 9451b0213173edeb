#pragma once

#include "platform/SourceLocation.h"

#include <QHash>
#include <QStringList>

#include <functional>
#include <vector>

class TUiProcess;

// A named list of files or folders. The entries stand as the caller gives them: a bare name, a path relative
// to the project folder, or a full path. Letter case never tells two entries apart.
class TDataList : public QStringList {
public:
    QString m_Caption; // the group's title in the project tree

    bool AddFile(const QString &name); // sorts the list; false when the name is listed
    bool RemoveFile(const QString &name);
    bool IsFileInList(const QString &name) const { return contains(name, Qt::CaseInsensitive); }
    QString GetFileName(int index) const { return value(index); } // "" past the end
    int GetFileCount() const { return int(size()); }
};

// A breakpoint. The file is an absolute path; the project file stores it like all other paths.
using BreakPointWithSourceCodeFileName = TSourceLocation;

// Draws the project anew: the root's text, then a node for each group with its entries below.
using TProjectTree = std::function<void(const QString &root, const std::vector<const TDataList *> &groups)>;

// The open project. Everybody reads and writes its fields, which bear the names of the project file's
// elements; it tells nobody of a change. Its paths are written with "/", in the project file with "\".
class TProjectManager {
public:
    // The groups of the project tree, in its order.
    TDataList m_CFiles, m_HeaderFiles, m_AsmFiles, m_IncludeFiles, m_LibFiles, m_TxtFiles, m_LcdFiles,
        m_OtherFiles;
    TDataList m_HeaderPath, m_LibPath; // folders for the build
    TDataList m_PiccPath;              // folders of the outside C compiler or its program; the first is used
    TDataList m_PiccIncPath;
    TDataList m_OpenedFile; // shown in editor pages when the project was last saved

    QString m_Compiler; // "ASM", "C" or "PICC"
    QString m_Version;
    QString m_ProjectName;                 // "Demo.prj"; not stored
    QString m_ProjectFolder;               // not stored
    bool m_HasPathsToMakeRelative = false; // its file still had full paths that can be relative; not stored
    QString m_OriginalFolder; // the project's, where the file's lost names stem from, or ""; not stored
    QString m_ChipType;
    QString m_MainFile = "NULL";               // "NULL": none
    QString m_ChipCategory;                    // the chip's family, or "NULL"
    QString m_MainBoardSupplyVoltage = "Null"; // "5V" or "3V" once chosen
    QString m_LCDVesion;                       // "v10" or "v20"
    QString m_ProjectType = "prj";             // "lib": a library
    QString m_IRCFSelectionName;
    QString m_PiccOPT = "default"; // one of the compiler's levels, or a whole option text
    QString m_PiccDOUBLE = "32";   // or "24"
    QString m_ToolSuite = "PICC";  // or "Fenncc"

    int m_ConfigValue = 0x3FFF;
    int m_TrimConfigValue = -1; // of the oscillator calibration; -1: none; not stored
    int m_ChipSize = 0;         // words of ROM; below 1 or above 32769: the chip's own size counts
    int m_DebugWithSourceCode = 1;
    int m_ChipSeries = 0; // a TChipSeries; not stored
    int m_StkPtrSize = 0; // 0, 1, 2 or 4 bytes
    int m_StackWarnMsg = 1;
    int m_SoftwareSimulate = 0;
    int m_BestIrcfValue = 0; // the oscillator's trim; -1: none; not stored
    int m_IRCFSelectionValue = 0;
    int m_DataROMSize = 0; // index among the chip's sizes

    std::vector<BreakPointWithSourceCodeFileName> m_Breakpoint;
    QStringList m_FPlane1, m_FPlane2, m_FPlane3, m_FPlane4, m_RPlane; // watched assembler symbols
    QStringList m_BookmarkList;                                       // "3. src/main.c: 120"; ten slots
    QStringList m_CWatchVarList;

    TProjectManager();

    // Both say what went wrong. A file that cannot be read leaves half a model behind: discard it.
    bool LoadFromFile(const QString &path);
    // The sizes of the chip's planes: the symbols of a plane that the chip lacks are left out. A failure
    // leaves the file as it was.
    bool SaveToFile(const QString &path, int fPlane3Size, int fPlane4Size) const;
    // What SaveToFile writes; in another folder it leads to the same files.
    QByteArray FileContent(int fPlane3Size, int fPlane4Size, const QString &folder = {}) const;
    bool SaveToFile(const QString &path) const; // a converted project: no outside C compiler, two planes

    // Keeps the tree, and draws into it now and after each change of the groups below.
    bool ShowInTreeView(const TProjectTree &tree); // false without a tree
    void DrawTreeOnceAfter(const std::function<void()> &changes);

    const TDataList &GetFileGroupByExtension(const QString &path) const;
    TDataList &GetFileGroupByExtension(const QString &path) {
        return const_cast<TDataList &>(std::as_const(*this).GetFileGroupByExtension(path));
    }
    static bool IsFileName(const QString &entry); // the build's tools would take others for an option
    bool AddFile(const QString &path); // into the group of its extension; false when it is listed or no name
    bool RemoveFile(const QString &path);
    bool AddOtherFile(const QString &path); // whatever its extension
    bool RemoveOtherFile(const QString &path);
    // Key: "HeaderPath" and so on. Into its sorted place, or behind folders that somebody has ordered.
    bool AddPath(const QString &key, const QString &folder);

    // Of a full path. A C and an assembler source of the same name count as one file.
    bool IsFileInProject(const QString &path) const;
    bool IsOtherFileInProject(const QString &path) const;

    QString ProjectFile() const;                    // full path of the .prj
    QString FullPath(const QString &entry) const;   // of a listed file
    QString PathOnDisk(const QString &entry) const; // the same in the file's own letter case, for tools
    QStringList PathsOnDisk(const QStringList &entries) const;
    // How it is listed: relative to the project's folder, so that a copied tree leads to its own files. In
    // full where the two share no more than the root of the disk, and in the program folder: each machine has
    // one.
    QString EntryOf(const QString &path) const;
    // A full path that is no way into the project's folder.
    bool IsAbsolutePathOutsideProject(const QString &name) const;
    QString LocalEntryOf(const QString &name) const;   // of a name that may stem from the folder there
    std::vector<const TDataList *> FileGroups() const; // all eight, in the tree's order
    QStringList AllFiles() const;                      // their entries, in the same order

    bool SetChipSeriesFromName(const QString &family, const TUiProcess &ui); // false for ""
    int GetChipSeriesCode() const { return m_ChipSeries; }

    void SetLibraryProject();
    void NameLibraryGroup(); // after the compiler and the kind of project
    bool IsLibraryProject() const { return m_ProjectType == "lib"; }

    // Projects that do not say which LCD editor they need are given one here, for good.
    bool ChooseLcdEditor();

    // The state of the user's work.
    void AddOpenedFile(const QString &name);
    void ClearOpenedFiles() { m_OpenedFile.clear(); }
    void StoreOpenedFiles(const QStringList &paths);    // of the pages that show files of the project
    void StoreWatchVariables(const QStringList &names); // as typed; assembler projects have none
    void CopyWorkState(const TProjectManager &other);   // sources that it lacks keep their breakpoints

private:
    QString RealFolder() const; // the project's, with its links resolved: ".." would go astray behind them

    TProjectTree m_ProjectTree;
    // How the project file spells an entry; by its list and small letters.
    QHash<QString, QString> m_StoredSpellings;

    void RelocateStoredPaths();
    void RedrawTree() const;
    bool RedrawAfter(bool change) const; // gives back whether there was one
    bool IsListed(const TDataList &group, const QString &path, bool anyExtension = false) const;
};

// Writes the empty project file that every save fills in. False when the folder cannot be written.
bool CreateTemplateXml(const QString &folder);
