#include "ide/project/ProjectManager.h"

#include "ide/chip/ChipFamily.h"
#include "ide/chip/UiProcess.h"
#include "ide/project/OriginalFolder.h"
#include "platform/FileSearch.h"
#include "platform/Paths.h"
#include "platform/Text.h"
#include "tools/common/Paths.h"

#include <QDir>

#include <algorithm>

static bool IsBefore(const QString &a, const QString &b) { return a.compare(b, Qt::CaseInsensitive) < 0; }

bool TDataList::AddFile(const QString &name) {
    if (IsFileInList(name)) return false;
    insert(std::upper_bound(begin(), end(), name, IsBefore), name);
    // A list from a project file may be unsorted.
    if (!std::is_sorted(begin(), end(), IsBefore)) sort(Qt::CaseInsensitive);
    return true;
}

bool TDataList::RemoveFile(const QString &name) {
    auto entry = std::find_if(begin(), end(), [&](const QString &listed) {
        return listed.compare(name, Qt::CaseInsensitive) == 0;
    });
    if (entry == end()) return false;
    erase(entry);
    sort(Qt::CaseInsensitive);
    return true;
}

static const qsizetype LongestPath = 4096; // Linux does not support longer paths

static bool IsOutside(const QString &entry) {
    return (entry + "/").startsWith("../") || IsAbsolutePath(entry);
}

static bool IsInProgramFolder(const QString &path) { return (path + '/').startsWith(ProgramFolder()); }

TProjectManager::TProjectManager() {
    m_CFiles.m_Caption = "C Source Files (*.c)";
    m_HeaderFiles.m_Caption = "C Header Files (*.h)";
    m_AsmFiles.m_Caption = "Assembly Files (*.asm)";
    m_IncludeFiles.m_Caption = "Include Files (*.inc)";
    m_LibFiles.m_Caption = "Library Files (*.lib, *.o)";
    m_TxtFiles.m_Caption = "Text Files (*.txt)";
    m_LcdFiles.m_Caption = "LCD Files (*.lcd)";
    m_OtherFiles.m_Caption = "Other Files (*.*)";
}

void TProjectManager::SetLibraryProject() {
    m_ProjectType = "lib";
    NameLibraryGroup();
}

void TProjectManager::NameLibraryGroup() {
    const bool isPicc = m_Compiler == "PICC";
    if (IsLibraryProject())
        m_LibFiles.m_Caption = isPicc ? "P1 Files (*.p1)" : "Object Files (*.o)";
    else if (isPicc)
        m_LibFiles.m_Caption = "Library Files (*.lpp, *.p1)";
}

std::vector<const TDataList *> TProjectManager::FileGroups() const {
    return {&m_CFiles,   &m_HeaderFiles, &m_AsmFiles, &m_IncludeFiles,
            &m_LibFiles, &m_TxtFiles,    &m_LcdFiles, &m_OtherFiles};
}

QStringList TProjectManager::AllFiles() const {
    QStringList files;
    for (const TDataList *group : FileGroups())
        files += *group;
    return files;
}

bool TProjectManager::ShowInTreeView(const TProjectTree &tree) {
    if (!tree) return false;
    m_ProjectTree = tree;
    RedrawTree();
    return true;
}

void TProjectManager::RedrawTree() const {
    if (!m_ProjectTree) return;
    QString name = IsLibraryProject() ? WithExtension(m_ProjectName, ".lib") : m_ProjectName;
    auto groups = FileGroups();
    if (m_Compiler == "ASM") groups.erase(groups.begin(), groups.begin() + 2); // the groups for C files
    m_ProjectTree(name + " (" + m_Compiler + ", " + m_ChipType + ")", groups);
}

const TDataList &TProjectManager::GetFileGroupByExtension(const QString &path) const {
    const QString extension = ExtensionOf(path).toUpper();
    if (extension == ".H") return m_Compiler == "ASM" ? m_IncludeFiles : m_HeaderFiles;
    const std::pair<const char *, const TDataList *> groups[] = {
        {".C", &m_CFiles},     {".ASM", &m_AsmFiles}, {".INC", &m_IncludeFiles},
        {".LIB", &m_LibFiles}, {".O", &m_LibFiles},   {".LPP", &m_LibFiles},
        {".P1", &m_LibFiles},  {".TXT", &m_TxtFiles}, {".LCD", &m_LcdFiles}};
    for (auto &[listed, group] : groups)
        if (extension == listed) return *group;
    return m_OtherFiles;
}

void TProjectManager::DrawTreeOnceAfter(const std::function<void()> &changes) {
    const TProjectTree tree = std::exchange(m_ProjectTree, {});
    changes();
    ShowInTreeView(tree);
}

bool TProjectManager::RedrawAfter(bool change) const {
    if (change) RedrawTree();
    return change;
}

bool TProjectManager::IsFileName(const QString &entry) {
    return !entry.startsWith('-') && !FileNameOf(entry).startsWith('-') &&
           WithoutControlCharacters(entry) == entry;
}

bool TProjectManager::AddFile(const QString &path) {
    return RedrawAfter(IsFileName(path) && GetFileGroupByExtension(path).AddFile(path));
}
bool TProjectManager::RemoveFile(const QString &path) {
    return RedrawAfter(GetFileGroupByExtension(path).RemoveFile(path));
}
bool TProjectManager::AddOtherFile(const QString &path) {
    return RedrawAfter(IsFileName(path) && m_OtherFiles.AddFile(path));
}
bool TProjectManager::RemoveOtherFile(const QString &path) {
    return RedrawAfter(m_OtherFiles.RemoveFile(path));
}

bool TProjectManager::AddPath(const QString &key, const QString &folder) {
    const std::pair<const char *, TDataList *> lists[] = {{"HeaderPath", &m_HeaderPath},
                                                          {"LibPath", &m_LibPath},
                                                          {"PiccPath", &m_PiccPath},
                                                          {"PiccIncPath", &m_PiccIncPath}};
    auto list = std::find_if(std::begin(lists), std::end(lists), [&](auto &row) { return key == row.first; });
    if (list == std::end(lists) || list->second->IsFileInList(folder)) return false;
    // The order can matter, because a build uses the first compiler in the list, and the first folder that
    // contains a certain header. So the first compiler stays in front, and an unsorted list keeps its order.
    TDataList &folders = *list->second;
    const bool keepsFirst = &folders == &m_PiccPath && !folders.isEmpty();
    const auto begin = folders.begin() + keepsFirst, end = folders.end();
    const bool isSorted = std::is_sorted(begin, end, IsBefore);
    folders.insert(isSorted ? std::upper_bound(begin, end, folder, IsBefore) : end, folder);
    return true;
}

QString TProjectManager::RealFolder() const {
    const QString real = QFileInfo(m_ProjectFolder).canonicalFilePath();
    return real.isEmpty() ? m_ProjectFolder : real;
}

QString TProjectManager::ProjectFile() const { return AbsolutePath(m_ProjectName); }
QString TProjectManager::AbsolutePath(const QString &entry) const {
    if (IsAbsolutePath(entry)) return entry;
    const QString path = QDir::cleanPath(JoinPath(m_ProjectFolder, entry));
    if (!entry.startsWith("..")) return path;
    const QString real = QDir::cleanPath(JoinPath(RealFolder(), entry));
    return SameFolder(FolderOf(path), FolderOf(real)) ? path : real;
}
QString TProjectManager::PathOnDisk(const QString &entry) const { return AsOnDisk(AbsolutePath(entry)); }
QStringList TProjectManager::PathsOnDisk(const QStringList &entries) const {
    TFileSearch disk;
    QStringList paths;
    for (const QString &entry : entries)
        paths << disk.AsOnDisk(AbsolutePath(entry));
    return paths;
}

QString TProjectManager::EntryOf(const QString &path) const {
    const QString clean = QDir::cleanPath(WithSlashes(path));
    if (!IsAbsolutePath(path)) return clean;
    if (IsForeignPath(path) || path.size() > LongestPath) return path;
    if (!m_ProjectFolder.isEmpty() && clean.startsWith(m_ProjectFolder + '/'))
        return clean.mid(m_ProjectFolder.size() + 1);
    // Look for the closest folder that the path and the project have in common. Resolve symbolic links before
    // comparing folders, because the path and the project folder may contain different links.
    const QString own = RealFolder();
    for (qsizetype end = clean.size(); end > 0; end = clean.lastIndexOf('/', end - 1)) {
        const QString real = QFileInfo(clean.left(end)).canonicalFilePath(),
                      folder = real.isEmpty() ? clean.left(end) : real;
        const auto letters = real.isEmpty() ? Qt::CaseInsensitive : Qt::CaseSensitive;
        if (!(own + '/').startsWith(folder + '/', letters)) continue;
        const QString above = QString("../").repeated(own.mid(folder.size()).count('/'));
        const bool isProgram =
            IsInProgramFolder(clean) && (clean == FolderOf(ProgramFolder()) || !IsInProgramFolder(folder));
        if (!above.isEmpty() && isProgram) break;
        return QDir::cleanPath("./" + above + clean.mid(end + 1));
    }
    return path;
}

bool TProjectManager::IsAbsolutePathOutsideProject(const QString &name) const {
    return IsAbsolutePath(name) && name.size() <= LongestPath && IsOutside(EntryOf(name));
}

QString TProjectManager::LocalEntryOf(const QString &name) const {
    const QString entry = EntryOf(name);
    if (m_OriginalFolder.isEmpty() || !IsAbsolutePathOutsideProject(name)) return entry;
    const QString original = RelativePath(name, m_OriginalFolder); // relative to the original folder
    const QString local = EntryOf(AbsolutePath(original));
    if (original.isEmpty() || !IsFileName(local)) return entry;
    // A file from outside the original folder must not become a file inside the current folder. Example: if
    // the project was moved from "/old/lamp" to "/new/common", then "/old/common/a.c" does not correspond to
    // "/new/common/a.c". The folder of the corresponding file must also exist.
    if (IsOutside(original) && (!IsOutside(local) || FindFile(FolderOf(AbsolutePath(local))).isEmpty()))
        return entry;
    if (!QFileInfo::exists(name)) return local;
    // The stored path is still valid. But if the file was copied together with the project, use the copy.
    const bool isCopied = IsOutside(original) && IsCopyOf(m_OriginalFolder, ProjectFile());
    return isCopied && !FindFile(AbsolutePath(local)).isEmpty() ? local : entry;
}

bool TProjectManager::IsListed(const TDataList &group, const QString &path, bool anyExtension) const {
    const auto name = [=](const QString &file) {
        const auto start = FileNameStart(file), end = anyExtension ? ExtensionStart(file) : file.size();
        return QStringView(file).sliced(start, end - start);
    };
    return std::any_of(group.begin(), group.end(), [&](const QString &entry) {
        return name(entry).compare(name(path), Qt::CaseInsensitive) == 0 &&
               SameFolder(FolderOf(AbsolutePath(entry)), FolderOf(path));
    });
}

bool TProjectManager::IsFileInProject(const QString &path) const {
    const TDataList &group = GetFileGroupByExtension(path);
    if (&group == &m_CFiles || &group == &m_AsmFiles)
        return IsListed(m_CFiles, path, true) || IsListed(m_AsmFiles, path, true);
    return IsListed(group, path);
}

bool TProjectManager::IsOtherFileInProject(const QString &path) const { return IsListed(m_OtherFiles, path); }

bool TProjectManager::SetChipSeriesFromName(const QString &family, const TUiProcess &ui) {
    if (family.isEmpty()) return false;
    const bool isJolo02 = IsJolo02Line(ui.EffectiveChipName(m_ChipType));
    const std::pair<const char *, int> codes[] = {{"Corvo", isJolo02 ? csBrant : csCorvo},
                                                  {"Jolo", isJolo02 ? csBrant : csCorvo},
                                                  {"Gyra", csGyra},
                                                  {"Holt", csHolt},
                                                  {"Brant", csBrant},
                                                  {"Jolo02", csBrant},
                                                  {"Dorsa", csDorsa}};
    m_ChipCategory = "NULL";
    for (auto &[name, code] : codes)
        if (family == name) {
            m_ChipCategory = family;
            m_ChipSeries = code;
        }
    return true;
}

bool TProjectManager::ChooseLcdEditor() {
    if (m_LCDVesion.isEmpty()) m_LCDVesion = m_LcdFiles.isEmpty() ? "v20" : "v10";
    return m_LCDVesion == "v10";
}

void TProjectManager::AddOpenedFile(const QString &name) {
    if (!name.isEmpty()) m_OpenedFile.AddFile(name);
}

void TProjectManager::StoreOpenedFiles(const QStringList &paths) {
    ClearOpenedFiles();
    for (const QString &path : paths)
        AddOpenedFile(EntryOf(path));
}

void TProjectManager::StoreWatchVariables(const QStringList &names) {
    m_CWatchVarList.clear();
    if (m_Compiler != "C" && m_Compiler != "PICC") return;
    for (const QString &name : names)
        if (QString text = Trimmed(name); !text.isEmpty()) m_CWatchVarList << text;
}

void TProjectManager::CopyWorkState(const TProjectManager &other) {
    m_OpenedFile = other.m_OpenedFile;
    // Keep the breakpoints in files that only this version of the project contains.
    std::erase_if(m_Breakpoint, [&](auto &breakpoint) { return other.IsFileInProject(breakpoint.File); });
    m_Breakpoint.insert(m_Breakpoint.begin(), other.m_Breakpoint.begin(), other.m_Breakpoint.end());
    m_SoftwareSimulate = other.m_SoftwareSimulate;
    m_DebugWithSourceCode = other.m_DebugWithSourceCode;
    using T = TProjectManager;
    for (auto list : {&T::m_FPlane1, &T::m_FPlane2, &T::m_FPlane3, &T::m_FPlane4, &T::m_RPlane,
                      &T::m_BookmarkList, &T::m_CWatchVarList})
        this->*list = other.*list;
}
