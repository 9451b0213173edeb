#include "ide/project/OldProject.h"

#include "ide/chip/ChipProperty.h"
#include "ide/project/ChipList.h"
#include "ide/project/OriginalFolder.h"
#include "ide/project/ProjectManager.h"
#include "ide/texts/Multilanguage.h"
#include "platform/Files.h"
#include "platform/Paths.h"

#include <QFileInfo>

#include <algorithm>

static const char FirstLine[] = "PROJECT MANAGER";

static QStringList LinesOf(const QByteArray &content) {
    return DecodeText(content, g_iLanguage).Text.remove('\r').split('\n', Qt::SkipEmptyParts);
}

bool IsOldFormatProjectFile(const QString &path) {
    return LinesOf(ReadFile(path).value_or(QByteArray())).value(0) == FirstLine;
}

// In an old project file, a "^" before a path means that the file was open in an editor page.
static bool WasOpen(const QString &line) { return line.contains('^'); }
static QString PathIn(const QString &line) { return WithSlashes(WasOpen(line) ? line.mid(1) : line); }

// Adds the files that the old project lists. Any line of the old project file may contain a path. Lines that
// do not lead to an existing file are ignored.
static void AddFiles(TProjectManager &project, const QStringList &lines) {
    // Store all paths in OtherPaths, not in ListedFiles. GuessOriginalFolder() assumes that ListedFiles
    // contains hardly any files from the project folder itself, because current projects store relative paths
    // for them. Old projects store absolute paths for all files.
    TOriginalFolderHints hints;
    for (const QString &line : lines)
        if (const QString path = PathIn(line); project.IsAbsolutePathOutsideProject(path))
            hints.OtherPaths << path;
    project.m_OriginalFolder = GuessOriginalFolder(project.ProjectFile(), hints);
    for (const QString &line : lines) {
        const QString path = FindFile(project.AbsolutePath(project.LocalEntryOf(PathIn(line))));
        if (!QFileInfo(path).isFile()) continue;
        if (!project.IsFileInProject(path)) project.AddFile(project.EntryOf(path));
        if (WasOpen(line)) project.AddOpenedFile(project.EntryOf(path));
        if (project.m_MainFile == "NULL" && ExtensionOf(path) == ".asm")
            project.m_MainFile = project.EntryOf(path);
    }
}

// Returns an unused path for the copy of the old project file. A link is never unused, even if its target is
// missing: in a project from another person, it could lead to any place among the user's files.
static QString PathForCopy(const QString &path) {
    QString copy = WithExtension(path, "_lumra.prj");
    for (int number = 2; QFileInfo::exists(copy) || QFileInfo(copy).isSymLink(); ++number)
        copy = WithExtension(path, QString("_lumra%1.prj").arg(number));
    return copy;
}

TConversion ConvertOldProject(const QString &path, const TUiProcess &ui, TChipList &chips) {
    const QByteArray content = ReadFile(path).value_or(QByteArray());
    const QStringList lines = LinesOf(content);
    const qsizetype first = lines.indexOf(FirstLine);

    TProjectManager project;
    project.m_ChipType = first < 0 ? QString() : chips.FindChipNameInText(lines.value(first + 1));
    TChipProperty chip;
    if (project.m_ChipType.isEmpty() || !chip.Load(TChipProperty::FilePath(project.m_ChipType)))
        return TConversion::Unsupported;

    project.m_ProjectFolder = FolderOf(path);
    project.m_ProjectName = FileNameOf(path);
    project.m_Version = "Ver C 1.0";
    project.m_Compiler = "ASM";
    project.m_ConfigValue = chip.Config->DefaultConfigValue;
    project.m_ChipSize = chip.RomSize;
    project.SetChipSeriesFromName(chip.Config->Category, ui);
    AddFiles(project, lines);
    project.ChooseLcdEditor(); // stores its decision in the project

    const QString copy = PathForCopy(path);
    if (!WriteFile(copy, content)) return TConversion::NotWritten;
    if (project.SaveToFile(path)) return TConversion::Done;
    QFile::remove(copy);
    return TConversion::NotWritten;
}
