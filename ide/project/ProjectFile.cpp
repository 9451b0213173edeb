#include "ide/project/ProjectManager.h"

#include "ide/project/OriginalFolder.h"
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

// An element of the project file and the field that it stores.
struct TElement {
    const char *Section; // the element around it; "": the project itself
    const char *Name;
    std::variant<std::monostate, QString *, int *, QStringList *, TBreakpointList *> Field;
    const char *Entry = nullptr; // of a list: the name of its entries
};

// In the file's order. The compiler comes before the project type: see LoadFromFile.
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
        {"Option", "Reserved", {}}, // keeps the places of the next ones, by which other versions find them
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

bool HoldsPaths(const TElement &element) {
    const QLatin1String entry(element.Entry);
    const QLatin1String name(element.Name);
    return entry == "File" || entry == "Path" || name == "MainFile" || name == "BookmarkList";
}

bool IsBuilt(const TElement &element) { // files, and folders where others are found
    const QLatin1String section(element.Section);
    return section == "FileList" || section == "FilePath";
}

// What the build's tools get to read: there a line break would begin an option that the project has chosen.
bool IsForTools(const TElement &element) {
    return IsBuilt(element) || QLatin1String(element.Section) == "Option";
}

// The second node, behind the XML declaration, holds the project as its first one.
QDomElement ProjectOf(const QDomDocument &document) {
    return document.childNodes().at(1).firstChild().toElement();
}

// What stands below is overloaded by the kind of field: reading gives the line of a text that is none for it,
// else 0.

bool IsFit(const TProjectManager &project, const TElement &element, const QString &text) {
    if (QLatin1String(element.Section) == "FileList") return project.IsFileName(project.EntryOf(text));
    return !IsForTools(element) || OnOneLine(text) == text;
}

QString ReadText(const QDomNode &node) { return Trimmed(node.toElement().text()); }

int Read(const TProjectManager &, const TElement &, const QDomElement &, std::monostate) { return 0; }

int Read(const TProjectManager &project, const TElement &element, const QDomElement &node, QString *field) {
    QString text = ReadText(node);
    if (!text.isEmpty()) *field = HoldsPaths(element) ? WithSlashes(text) : text;
    const QLatin1String name(element.Name);
    const bool isRead =
        text.isEmpty() ? name != "Version" && name != "Compiler" : IsFit(project, element, text);
    return isRead ? 0 : node.lineNumber();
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
        if (!IsFit(project, element, text)) return entry.lineNumber();
        if (!text.isEmpty()) *field << (HoldsPaths(element) ? WithSlashes(text) : text);
    }
    return 0;
}

int Read(const TProjectManager &project, const TElement &element, const QDomElement &node,
         TBreakpointList *field) {
    BreakPointWithSourceCodeFileName breakpoint; // what an entry lacks is that of the one before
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

// The elements may stand in any order, and others among them. Gives the line of the first damage, else 0.
int ReadSection(TProjectManager &project, const QDomElement &section, const QString &name = {}) {
    const auto elements = ElementsOf(project);
    for (QDomElement node = section.firstChildElement(); !node.isNull(); node = node.nextSiblingElement()) {
        const QString tag = node.tagName();
        if (tag == "CWatchVarList") project.m_CWatchVarList.clear();
        auto element = std::find_if(elements.begin(), elements.end(), [&](const TElement &known) {
            return name == known.Section && tag == known.Name;
        });
        int damage = 0;
        if (element != elements.end())
            damage =
                std::visit([&](auto field) { return Read(project, *element, node, field); }, element->Field);
        else if (name.isEmpty())
            damage = ReadSection(project, node, tag);
        if (damage) return damage;
        if (tag == "ProjectType") project.NameLibraryGroup();
    }
    return 0;
}

// Never what the reader would refuse.
QDomText TextNode(QDomDocument document, const QString &text) {
    return document.createTextNode(OnOneLine(text));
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
    const QString text = HoldsPaths(element) ? WithBackslashes(*field) : *field;
    if (!text.isEmpty()) node.appendChild(TextNode(node.ownerDocument(), text));
}

void Write(const TElement &element, QDomElement &node, const int *field) {
    const QString text = QString::number(*field);
    Write(element, node, &text);
}

void Write(const TElement &element, QDomElement &node, const QStringList *field) {
    for (const QString &entry : *field)
        if (!Trimmed(entry).isEmpty())
            Append(node, element.Entry, HoldsPaths(element) ? WithBackslashes(entry) : entry);
}

void Write(const TElement &, QDomElement &node, const TBreakpointList *field) {
    for (const auto &[file, line] : *field) {
        QDomElement entry = Append(node, "Node");
        Append(entry, "File", WithBackslashes(file));
        Append(entry, "Line", QString::number(line));
    }
}

// False when the document lacks an element.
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

// Gives each file and folder of the user's work another name. The outside compiler's stay: they belong to the
// machine.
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
        if (element.Entry && HoldsPaths(element) && kind != "BookmarkList" &&
            !kind.startsWith(QLatin1String("Picc")))
            for (QString &name : *std::get<QStringList *>(element.Field))
                name = nameOf(element, name);
    }
}

// Where the spelling of an entry is kept. Letter case tells two files apart where both exist.
QStringList SpellingKeys(const TElement &element, const QString &entry) {
    return {element.Name + (" same " + entry), element.Name + (" alike " + entry.toLower())};
}

// Other versions leave its folder out.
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
    bool isOfToday = false;
    MapStoredPaths(stored, [&](const TElement &element, const QString &name) {
        const QString entry = isMoved ? stored.EntryOf(FullPath(name)) : EntryOf(name);
        const bool isMain = QLatin1String(element.Name) == "MainFile";
        for (const QString &key : isMoved ? QStringList() : SpellingKeys(element, entry))
            if (const QString spelling = m_StoredSpellings.value(key); !spelling.isEmpty())
                // Without its folder it may be another source by now.
                if (!isMain || MainSource(*this, LocalEntryOf(spelling)) == entry) return spelling;
        if (entry == FolderOf(ProgramFolder())) return QString(); // each machine adds its own
        isOfToday |= IsBuilt(element) && entry.startsWith("../");
        // Where others have full paths, they look for those of breakpoints. An original that is still here
        // has its own.
        const bool isBreakpoint = std::holds_alternative<TBreakpointList *>(element.Field);
        const bool isThere = !isMoved && !m_OriginalFolder.isEmpty() && !QFileInfo::exists(m_OriginalFolder);
        if (!isBreakpoint || !isThere || IsAbsolutePath(entry)) return entry;
        // Cleaned as a whole, a server would lose its second "/".
        const QString there = m_OriginalFolder[0] + QDir::cleanPath(m_OriginalFolder.mid(1) + '/' + entry);
        return IsAbsolutePath(there) ? there : entry;
    });
    // Beside such names the full ones of an older version would mean other disks.
    if (isOfToday && !isMoved && !m_OriginalFolder.isEmpty() && !IsForeignPath(m_OriginalFolder)) {
        TProjectManager renewed = *this;
        renewed.m_OriginalFolder.clear();
        renewed.m_StoredSpellings.clear();
        return renewed.FileContent(fPlane3Size, fPlane4Size, folder);
    }
    if (stored.m_LCDVesion.isEmpty()) stored.m_LCDVesion = "v10";
    if (!fPlane3Size) stored.m_FPlane3.clear();
    if (!fPlane4Size) stored.m_FPlane4.clear();
    // Texts that the reader insists on.
    if (Trimmed(stored.m_Version).isEmpty()) stored.m_Version = "Ver C 1.0";
    if (Trimmed(stored.m_Compiler).isEmpty()) stored.m_Compiler = stored.m_CFiles.isEmpty() ? "ASM" : "C";
    const TProjectManager defaults;
    for (auto field :
         {&TProjectManager::m_PiccOPT, &TProjectManager::m_PiccDOUBLE, &TProjectManager::m_ToolSuite})
        if (Trimmed(stored.*field).isEmpty()) stored.*field = defaults.*field;

    // The file could not be read again with characters that XML does not know.
    QDomImplementation::setInvalidDataPolicy(QDomImplementation::DropInvalidChars);
    const auto elements = ElementsOf(stored);
    auto document = ReadXml(ReadFile(ProgramFolder() + "Template.xml").value_or(QByteArray()));
    if (!document || !Fill(*document, elements)) {
        CreateTemplateXml(ProgramFolder()); // may fail: the program can lie where nobody writes
        document = ReadXml(EmptyProject());
        Fill(*document, elements);
    }
    // Whatever encoding the template was in.
    document->firstChild().toProcessingInstruction().setData("version='1.0' encoding='UTF-8'");
    return document->toByteArray(0); // a line for each element, so that changes of two people can be merged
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

// From the project file into entries that lead to the files here.
void TProjectManager::RelocateStoredPaths() {
    TOriginalFolderHints names;
    QSet<QString> listed; // in full
    QStringList unsure;   // IDEs have stored their own folder among both kinds of paths
    // Today a full name of this kind of machine means another disk. Older versions have named in full what
    // lies beside the project, and their own folder.
    bool isOfToday = false, isOlder = false;
    MapStoredPaths(*this, [&](const TElement &element, const QString &name) {
        const QLatin1String section(element.Section), kind(element.Name);
        const bool isListed = section == "FileList", isFolder = section == "FilePath";
        isOfToday |= IsBuilt(element) && name.startsWith("../");
        if (IsAbsolutePathOutsideProject(name)) {
            const bool isUnsure = isFolder && m_HeaderPath.IsFileInList(name) && m_LibPath.IsFileInList(name);
            const bool isMark = kind == "Breakpoint" && !listed.contains(name.toLower());
            if (isListed) {
                listed << name.toLower();
                names.Files << name;
            } else if (isFolder || isMark)
                (isUnsure ? unsure : names.Others) << name;
            isOlder =
                isOlder || (!IsForeignPath(name) && (isUnsure || isMark || !IsAbsolutePath(EntryOf(name))));
        } else if (isListed)
            names.Found << EntryOf(name).toLower();
        else if (kind == "MainFile" || kind == "OpenedFile")
            names.Without << name.toLower();
        return name;
    });
    if (isOfToday || !isOlder)
        for (QStringList *list : {&names.Files, &names.Others, &unsure})
            list->removeIf([](const QString &name) { return !IsForeignPath(name); });
    names.Others.removeDuplicates();
    m_OriginalFolder = GuessOriginalFolder(ProjectFile(), names);
    const bool isSure = !m_OriginalFolder.isEmpty();
    if (!isSure) {
        names.Others = unsure;
        m_OriginalFolder = GuessOriginalFolder(ProjectFile(), names);
    }
    MapStoredPaths(*this, [&](const TElement &element, const QString &name) {
        QString entry = LocalEntryOf(name);
        // Two files stay two.
        if (listed.contains(name.toLower()) && names.Found.contains(entry.toLower())) entry = EntryOf(name);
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
        breakpoint.File = FullPath(breakpoint.File);
    if (!isSure) m_OriginalFolder.clear(); // new breakpoints are not named after a guess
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
    int damage = 1; // the first line, where there is no project at all
    const auto document = ReadXml(content, &damage);
    if (document && !ProjectOf(*document).isNull()) damage = ReadSection(*this, ProjectOf(*document));
    RelocateStoredPaths();
    if (damage) {
        const QString text = QString::fromUtf8(content.split('\n').value(damage - 1)).trimmed();
        ShowMessageBox({}, QString("catch in TProjectManager::LoadFromFile\n%1(%2): %3")
                               .arg(FileNameOf(path), QString::number(damage), text.left(80)));
        m_ProjectName.clear();
        return false;
    }
    return true;
}
