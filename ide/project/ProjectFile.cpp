// Part of TProjectManager: reading and writing the project file.

#include "ide/project/OriginalFolder.h"
#include "ide/project/ProjectManager.h"
#include "platform/Dialogs.h"
#include "platform/Files.h"
#include "platform/Paths.h"
#include "platform/Text.h"
#include "platform/TraceSink.h"
#include "platform/Xml.h"

#include <QDir>
#include <QRegularExpression>

#include <algorithm>
#include <variant>

namespace {

using TBreakpointList = std::vector<BreakPointWithSourceCodeFileName>;

// An element of the project file, and the field of TProjectManager that is stored in it.
struct TElement {
    const char *Section; // the tag of the parent element; "": <Project>
    const char *Name;
    std::variant<std::monostate, QString *, int *, QStringList *, TBreakpointList *> Field;
    const char *Entry = nullptr; // for lists: the tag of each entry
};

// Returns all elements in the order of the file. "Compiler" has to come before "ProjectType", because
// ReadSection() calls NameLibraryGroup() after "ProjectType", and that function needs the compiler.
std::vector<TElement> ElementsOf(TProjectManager &project) {
    TProjectManager &p = project;
    return {
        {"", "Version", &p.m_Version},
        {"", "Compiler", &p.m_Compiler},
        {"", "ProjectType", &p.m_ProjectType},
        {"FileList", "CFiles", &p.m_CFiles, "File"},
        {"FileList", "HeaderFiles", &p.m_HeaderFiles, "File"},
        {"FileList", "AsmFiles", &p.m_AsmFiles, "File"},
        {"FileList", "IncludeFiles", &p.m_IncludeFiles, "File"},
        {"FileList", "LibFiles", &p.m_LibFiles, "File"},
        {"FileList", "TxtFiles", &p.m_TxtFiles, "File"},
        {"FileList", "LcdFiles", &p.m_LcdFiles, "File"},
        {"FileList", "OtherFiles", &p.m_OtherFiles, "File"},
        {"FilePath", "HeaderPath", &p.m_HeaderPath, "Path"},
        {"FilePath", "LibPath", &p.m_LibPath, "Path"},
        {"FilePath", "PiccPath", &p.m_PiccPath, "Path"},
        {"FilePath", "PiccIncPath", &p.m_PiccIncPath, "Path"},
        {"Option", "ConfigValue", &p.m_ConfigValue},
        {"Option", "ChipType", &p.m_ChipType},
        {"Option", "ChipCategory", &p.m_ChipCategory},
        {"Option", "ChipSize", &p.m_ChipSize},
        {"Option", "DebugWithSourceCode", &p.m_DebugWithSourceCode},
        {"Option", "MainFile", &p.m_MainFile},
        {"Option", "MainBoardSupplyVoltage", &p.m_MainBoardSupplyVoltage},
        {"Option", "StkPtrSize", &p.m_StkPtrSize},
        {"Option", "StackWarnMsg", &p.m_StackWarnMsg},
        {"Option", "Reserved", {}}, // not used, but other versions find the next elements by their position
        {"Option", "PiccOPT", &p.m_PiccOPT},
        {"Option", "PiccDOUBLE", &p.m_PiccDOUBLE},
        {"Option", "ToolSuite", &p.m_ToolSuite},
        {"", "OpenedFile", &p.m_OpenedFile, "File"},
        {"", "Breakpoint", &p.m_Breakpoint},
        {"EQUWatchList", "FPlane1", &p.m_FPlane1, "Name"},
        {"EQUWatchList", "FPlane2", &p.m_FPlane2, "Name"},
        {"EQUWatchList", "RPlane", &p.m_RPlane, "Name"},
        {"EQUWatchList", "FPlane3", &p.m_FPlane3, "Name"},
        {"EQUWatchList", "FPlane4", &p.m_FPlane4, "Name"},
        {"", "BookmarkList", &p.m_BookmarkList, "Node"},
        {"", "CWatchVarList", &p.m_CWatchVarList, "VarName"},
        {"", "LCDVesion", &p.m_LCDVesion},
        {"", "SoftwareSimulate", &p.m_SoftwareSimulate},
        {"IRCFSelection", "Value", &p.m_IRCFSelectionValue},
        {"IRCFSelection", "Name", &p.m_IRCFSelectionName},
        {"", "DataROMSize", &p.m_DataROMSize},
    };
}

bool ContainsPaths(const TElement &element) {
    const QLatin1String entry(element.Entry);
    const QLatin1String name(element.Name);
    return entry == "File" || entry == "Path" || name == "MainFile" || name == "BookmarkList";
}

// Returns true for the project's files and for the folders with headers, libraries and compilers.
bool IsBuildInput(const TElement &element) {
    const QLatin1String section(element.Section);
    return section == "FileList" || section == "FilePath";
}

// Returns true if the build tools receive the texts of this element. Such texts must not contain line breaks.
// The tools read one option from each line, so a project from a stranger could otherwise add its own options.
bool IsForTools(const TElement &element) {
    return IsBuildInput(element) || QLatin1String(element.Section) == "Option";
}

// Returns the element <Project>. It is the first child of the second node, which follows the XML declaration.
QDomElement ProjectOf(const QDomDocument &document) {
    return document.childNodes().at(1).firstChild().toElement();
}

// Returns false if the element must not contain this text.
bool IsValidText(const TProjectManager &project, const TElement &element, const QString &text) {
    if (QLatin1String(element.Section) == "FileList") return project.IsFileName(project.EntryOf(text));
    return !IsForTools(element) || WithoutControlCharacters(text) == text;
}

QString ReadText(const QDomNode &node) { return Trimmed(node.toElement().text()); }

// The functions Read() and Write() exist for each type of field. Read() returns the line number of an invalid
// text in the project file, or 0 if everything is valid.

int Read(const TProjectManager &, const TElement &, const QDomElement &, std::monostate) { return 0; }

int Read(const TProjectManager &project, const TElement &element, const QDomElement &node, QString *field) {
    QString text = ReadText(node);
    if (!text.isEmpty()) *field = ContainsPaths(element) ? WithSlashes(text) : text;
    const QLatin1String name(element.Name);
    const bool isValid =
        text.isEmpty() ? name != "Version" && name != "Compiler" : IsValidText(project, element, text);
    return isValid ? 0 : node.lineNumber();
}

int Read(const TProjectManager &, const TElement &, const QDomElement &node, int *field) {
    bool isNumber = false;
    *field = ReadText(node).toInt(&isNumber);
    return isNumber ? 0 : node.lineNumber();
}

int Read(const TProjectManager &project, const TElement &element, const QDomElement &node,
         QStringList *field) {
    for (QDomNode entry = node.firstChild(); !entry.isNull(); entry = entry.nextSibling()) {
        const QString text = ReadText(entry);
        if (!IsValidText(project, element, text)) return entry.lineNumber();
        if (!text.isEmpty()) *field << (ContainsPaths(element) ? WithSlashes(text) : text);
    }
    return 0;
}

int Read(const TProjectManager &project, const TElement &element, const QDomElement &node,
         TBreakpointList *field) {
    // If an entry does not contain a file or a line, the file or line of the previous entry is used.
    BreakPointWithSourceCodeFileName breakpoint;
    for (QDomNode entry = node.firstChild(); !entry.isNull(); entry = entry.nextSibling()) {
        for (QDomElement part = entry.firstChildElement(); !part.isNull(); part = part.nextSiblingElement()) {
            if (part.tagName() == "File") breakpoint.File = WithSlashes(ReadText(part));
            if (part.tagName() != "Line") continue;
            if (const int line = Read(project, element, part, &breakpoint.Line)) return line;
        }
        if (entry.isElement() && !breakpoint.File.isEmpty()) field->push_back(breakpoint);
    }
    return 0;
}

// Reads the elements in a section of the project file, or in <Project> itself if the name is "". Accepts them
// in any order, and ignores unknown elements. Returns the line number of the first invalid text, or 0.
int ReadSection(TProjectManager &project, const QDomElement &section, const QString &name = {}) {
    const auto elements = ElementsOf(project);
    for (QDomElement node = section.firstChildElement(); !node.isNull(); node = node.nextSiblingElement()) {
        const QString tag = node.tagName();
        if (tag == "CWatchVarList") project.m_CWatchVarList.clear();
        auto element = std::find_if(elements.begin(), elements.end(), [&](const TElement &known) {
            return name == known.Section && tag == known.Name;
        });
        int damagedLine = 0;
        if (element != elements.end())
            damagedLine =
                std::visit([&](auto field) { return Read(project, *element, node, field); }, element->Field);
        else if (name.isEmpty())
            damagedLine = ReadSection(project, node, tag);
        if (damagedLine) return damagedLine;
        if (tag == "ProjectType") project.NameLibraryGroup();
    }
    return 0;
}

// Removes line breaks from the text, because Read() rejects some texts that contain them.
QDomText TextNode(QDomDocument document, const QString &text) {
    return document.createTextNode(WithoutControlCharacters(text));
}

QDomElement Append(QDomElement &parent, const char *name, const QString &text = {}) {
    QDomDocument document = parent.ownerDocument();
    QDomElement element = document.createElement(name);
    if (!text.isEmpty()) element.appendChild(TextNode(document, text));
    parent.appendChild(element);
    return element;
}

void Write(const TElement &, QDomElement &, std::monostate) {}

void Write(const TElement &element, QDomElement &node, const QString *field) {
    while (node.hasChildNodes())
        node.removeChild(node.firstChild());
    const QString text = ContainsPaths(element) ? WithBackslashes(*field) : *field;
    if (!text.isEmpty()) node.appendChild(TextNode(node.ownerDocument(), text));
}

void Write(const TElement &element, QDomElement &node, const int *field) {
    const QString text = QString::number(*field);
    Write(element, node, &text);
}

void Write(const TElement &element, QDomElement &node, const QStringList *field) {
    for (const QString &entry : *field)
        if (!Trimmed(entry).isEmpty())
            Append(node, element.Entry, ContainsPaths(element) ? WithBackslashes(entry) : entry);
}

void Write(const TElement &, QDomElement &node, const TBreakpointList *field) {
    for (const auto &[file, line] : *field) {
        QDomElement entry = Append(node, "Node");
        Append(entry, "File", WithBackslashes(file));
        Append(entry, "Line", QString::number(line));
    }
}

// Writes the fields into the elements of the document. Returns false if one of these elements is missing.
bool Fill(const QDomDocument &document, const std::vector<TElement> &elements) {
    const QDomElement project = ProjectOf(document);
    for (const TElement &element : elements) {
        QDomElement section = *element.Section ? project.firstChildElement(element.Section) : project;
        QDomElement node = section.firstChildElement(element.Name);
        const bool isStored = element.Field.index() != 0;
        if (isStored && node.isNull()) return false;
        std::visit([&](auto field) { Write(element, node, field); }, element.Field);
    }
    return true;
}

QByteArray EmptyProject() {
    QByteArray text = "<?xml version=\"1.0\"  encoding=\"UTF-8\"?>\n<Root>\n\t<Project>\n", section;
    TProjectManager project;
    for (const TElement &element : ElementsOf(project)) {
        if (section != element.Section) {
            if (!section.isEmpty()) text += "\t\t</" + section + ">\n";
            section = element.Section;
            if (!section.isEmpty()) text += "\t\t<" + section + ">\n";
        }
        text +=
            QByteArray(section.isEmpty() ? "\t\t<" : "\t\t\t<") + element.Name + "></" + element.Name + ">\n";
    }
    return text + "\t</Project>\n</Root>\n";
}

// Replaces each path in the project with the result of nameOf(element, path). Only the folders of the
// external C compiler are left out, because they depend on the machine.
void MapStoredPaths(TProjectManager &project,
                    const std::function<QString(const TElement &, const QString &)> &nameOf) {
    static const QRegularExpression bookmark("^(\\d+\\. )(.+)(: \\d+)$");
    for (const TElement &element : ElementsOf(project)) {
        const QLatin1String kind(element.Name);
        if (kind == "MainFile" && project.m_MainFile != "NULL")
            project.m_MainFile = nameOf(element, project.m_MainFile);
        if (kind == "Breakpoint")
            for (auto &breakpoint : project.m_Breakpoint)
                breakpoint.File = nameOf(element, breakpoint.File);
        if (kind == "BookmarkList")
            for (QString &text : project.m_BookmarkList)
                if (const auto parts = bookmark.match(text); parts.hasMatch())
                    text = parts.captured(1) + nameOf(element, parts.captured(2)) + parts.captured(3);
        if (element.Entry && ContainsPaths(element) && kind != "BookmarkList" &&
            !kind.startsWith(QLatin1String("Picc")))
            for (QString &name : *std::get<QStringList *>(element.Field))
                name = nameOf(element, name);
    }
}

// Returns the two keys for an entry in m_StoredSpellings. The first key distinguishes between files whose
// names differ only in case. The second key finds the spelling even if the case has changed.
QStringList SpellingKeys(const TElement &element, const QString &entry) {
    return {element.Name + (" same " + entry), element.Name + (" alike " + entry.toLower())};
}

// Returns the main file's entry in the list of assembler sources. This is necessary because other versions of
// the IDE store the main file without its folder.
QString MainSource(const TProjectManager &project, const QString &entry) {
    const TDataList &sources = project.m_AsmFiles;
    if (sources.IsFileInList(entry)) return entry;
    const auto source = std::ranges::find_if(
        sources, [&](const QString &listed) { return SameFile(FileNameOf(listed), entry); });
    return source == sources.end() ? entry : *source;
}

} // namespace

bool CreateTemplateXml(const QString &folder) {
    return WriteFile(JoinPath(folder, "Template.xml"), EmptyProject());
}

QByteArray TProjectManager::FileContent(int fPlane3Size, int fPlane4Size, const QString &folder) const {
    TProjectManager stored = *this;
    const bool isMoved = !folder.isEmpty() && !SameFolder(folder, m_ProjectFolder);
    if (isMoved) stored.m_ProjectFolder = folder;
    bool hasRelativePathsOutside = false;
    MapStoredPaths(stored, [&](const TElement &element, const QString &name) {
        const QString entry = isMoved ? stored.EntryOf(AbsolutePath(name)) : EntryOf(name);
        const bool isMain = QLatin1String(element.Name) == "MainFile";
        for (const QString &key : isMoved ? QStringList() : SpellingKeys(element, entry))
            if (const QString spelling = m_StoredSpellings.value(key); !spelling.isEmpty())
                // The main file may be stored without its folder. Only keep this short form if it still leads
                // to the main file, not to another source file with the same name.
                if (!isMain || MainSource(*this, LocalEntryOf(spelling)) == entry) return spelling;
        if (entry == FolderOf(ProgramFolder())) return QString(); // LoadProject() adds this folder again
        hasRelativePathsOutside |= IsBuildInput(element) && entry.startsWith("../");
        // Store breakpoints with the path that the file has on the original machine, because other versions
        // of the IDE look for that path. This is not necessary if the original folder is on this machine.
        const bool isBreakpoint = std::holds_alternative<TBreakpointList *>(element.Field);
        const bool isFromOtherMachine =
            !isMoved && !m_OriginalFolder.isEmpty() && !QFileInfo::exists(m_OriginalFolder);
        if (!isBreakpoint || !isFromOtherMachine || IsAbsolutePath(entry)) return entry;
        // Leave out the first character, because cleanPath() would change "//server" to "/server".
        const QString originalPath =
            m_OriginalFolder[0] + QDir::cleanPath(m_OriginalFolder.mid(1) + '/' + entry);
        return IsAbsolutePath(originalPath) ? originalPath : entry;
    });
    // Older versions of the IDE stored "/home/me/common/a.c" where this version stores "../common/a.c".
    // RelocateStoredPaths() does not convert such absolute paths if the file also contains paths with "../".
    // So never mix the two forms: store all paths in the new form.
    if (hasRelativePathsOutside && !isMoved && !m_OriginalFolder.isEmpty() &&
        !IsForeignPath(m_OriginalFolder)) {
        TProjectManager renewed = *this;
        renewed.m_OriginalFolder.clear();
        renewed.m_StoredSpellings.clear();
        return renewed.FileContent(fPlane3Size, fPlane4Size, folder);
    }
    if (stored.m_LCDVesion.isEmpty()) stored.m_LCDVesion = "v10";
    if (!fPlane3Size) stored.m_FPlane3.clear();
    if (!fPlane4Size) stored.m_FPlane4.clear();
    // LoadFromFile() rejects a project file in which these elements are empty.
    if (Trimmed(stored.m_Version).isEmpty()) stored.m_Version = "Ver C 1.0";
    if (Trimmed(stored.m_Compiler).isEmpty()) stored.m_Compiler = stored.m_CFiles.isEmpty() ? "ASM" : "C";
    const TProjectManager defaults;
    for (auto field :
         {&TProjectManager::m_PiccOPT, &TProjectManager::m_PiccDOUBLE, &TProjectManager::m_ToolSuite})
        if (Trimmed(stored.*field).isEmpty()) stored.*field = defaults.*field;

    // Leave out characters that XML does not allow. Otherwise, the file could not be read again.
    QDomImplementation::setInvalidDataPolicy(QDomImplementation::DropInvalidChars);
    const auto elements = ElementsOf(stored);
    auto document = ReadXml(ReadFile(ProgramFolder() + "Template.xml").value_or(QByteArray()));
    if (!document || !Fill(*document, elements)) {
        CreateTemplateXml(ProgramFolder()); // this may fail if the program folder is read-only
        document = ReadXml(EmptyProject());
        Fill(*document, elements);
    }
    // The template may specify another encoding.
    document->firstChild().toProcessingInstruction().setData("version='1.0' encoding='UTF-8'");
    return document->toByteArray(0); // one line for each element, so that version control can merge changes
}

bool TProjectManager::SaveToFile(const QString &path, int fPlane3Size, int fPlane4Size) const {
    if (WriteFile(path, FileContent(fPlane3Size, fPlane4Size, FolderOf(path)))) return true;
    ShowMessageBox({}, "catch in TProjectManager::SaveToFile");
    return false;
}

bool TProjectManager::SaveToFile(const QString &path) const {
    TProjectManager converted = *this;
    converted.m_PiccPath.clear();
    converted.m_PiccIncPath.clear();
    converted.m_PiccOPT.clear();
    converted.m_PiccDOUBLE.clear();
    converted.m_ToolSuite.clear();
    return converted.SaveToFile(path, 0, 0);
}

// Converts the paths from the project file into entries that lead to the right files on this machine.
void TProjectManager::RelocateStoredPaths() {
    TOriginalFolderHints hints;
    QSet<QString> listed; // the absolute paths of listed files outside the project's folder, in lower case
    // Folders that are listed both for headers and for libraries. Such a folder may be the program folder of
    // an older version of the IDE, which added it to both lists. So these folders are only used to find the
    // project's original folder if there are no better hints.
    QStringList unsureFolders;
    // Absolute paths such as "/mnt/a.c" only help to find the original folder if an older version of the IDE
    // has written the project file. Older versions stored absolute paths even for files next to the project
    // folder. This version only stores them for files that have nothing but the root folder in common with
    // the project.
    bool hasRelativePathsOutside = false, isOldFormat = false;
    MapStoredPaths(*this, [&](const TElement &element, const QString &name) {
        const QLatin1String section(element.Section), kind(element.Name);
        const bool isListed = section == "FileList", isFolder = section == "FilePath";
        hasRelativePathsOutside |= IsBuildInput(element) && name.startsWith("../");
        if (IsAbsolutePathOutsideProject(name)) {
            const bool isUnsure = isFolder && m_HeaderPath.IsFileInList(name) && m_LibPath.IsFileInList(name);
            const bool isUnlistedBreakpoint = kind == "Breakpoint" && !listed.contains(name.toLower());
            if (isListed) {
                listed << name.toLower();
                hints.ListedFiles << name;
            } else if (isFolder || isUnlistedBreakpoint)
                (isUnsure ? unsureFolders : hints.OtherPaths) << name;
            isOldFormat = isOldFormat || (!IsForeignPath(name) && (isUnsure || isUnlistedBreakpoint ||
                                                                   !IsAbsolutePath(EntryOf(name))));
        } else if (isListed)
            hints.KnownEntries << EntryOf(name).toLower();
        else if (kind == "MainFile" || kind == "OpenedFile")
            hints.RelativePaths << name.toLower();
        return name;
    });
    if (hasRelativePathsOutside || !isOldFormat)
        for (QStringList *list : {&hints.ListedFiles, &hints.OtherPaths, &unsureFolders})
            list->removeIf([](const QString &name) { return !IsForeignPath(name); });
    hints.OtherPaths.removeDuplicates();
    m_OriginalFolder = GuessOriginalFolder(ProjectFile(), hints);
    const bool isSure = !m_OriginalFolder.isEmpty();
    if (!isSure) {
        hints.OtherPaths = unsureFolders; // there are no better hints
        m_OriginalFolder = GuessOriginalFolder(ProjectFile(), hints);
    }
    MapStoredPaths(*this, [&](const TElement &element, const QString &name) {
        QString entry = LocalEntryOf(name);
        // Never map two files of the project to the same entry.
        if (listed.contains(name.toLower()) && hints.KnownEntries.contains(entry.toLower()))
            entry = EntryOf(name);
        if (QLatin1String(element.Name) == "MainFile") entry = MainSource(*this, entry);
        if (IsAbsolutePath(name) && !IsAbsolutePath(entry) &&
            (QFileInfo::exists(name) || !IsAbsolutePathOutsideProject(name)))
            m_HasPathsToMakeRelative = true;
        else
            for (const QString &key : SpellingKeys(element, entry))
                if (!m_StoredSpellings.contains(key)) m_StoredSpellings.insert(key, name);
        return entry;
    });
    for (auto &breakpoint : m_Breakpoint)
        breakpoint.File = AbsolutePath(breakpoint.File);
    if (!isSure) m_OriginalFolder.clear(); // the paths of new breakpoints must not depend on a guess
}

bool TProjectManager::LoadFromFile(const QString &path) {
    SendTraceString("1-1 ProjectManager::LoadFromFile = " + path);
    if (!QFileInfo::exists(path)) {
        SendTraceText("1-2 TProjectManager::LoadFromFile return false!");
        return false;
    }
    SendTraceText("1-3 TProjectManager::LoadFromFile FileExists!");
    m_Breakpoint.clear();
    for (QStringList *plane : {&m_FPlane1, &m_FPlane2, &m_RPlane, &m_FPlane3, &m_FPlane4})
        plane->clear();
    m_ProjectFolder = FolderOf(QDir(path).absolutePath());
    m_ProjectName = FileNameOf(path);
    const QByteArray content = ReadFile(path).value_or(QByteArray());
    int damagedLine = 1; // the reported line if the file does not contain a project at all
    const auto document = ReadXml(content, &damagedLine);
    if (document && !ProjectOf(*document).isNull()) damagedLine = ReadSection(*this, ProjectOf(*document));
    RelocateStoredPaths();
    if (damagedLine) {
        const QString text = QString::fromUtf8(content.split('\n').value(damagedLine - 1)).trimmed();
        ShowMessageBox({}, QString("catch in TProjectManager::LoadFromFile\n%1(%2): %3")
                               .arg(FileNameOf(path), QString::number(damagedLine), text.left(80)));
        m_ProjectName.clear();
        return false;
    }
    return true;
}
