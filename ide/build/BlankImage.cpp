#include "ide/build/BlankImage.h"

#include "ide/build/BuildEngine.h"
#include "ide/build/BuildHost.h"
#include "ide/chip/BinFile.h"
#include "ide/chip/ChipProperty.h"
#include "ide/project/ProjectManager.h"
#include "ide/texts/Multilanguage.h"
#include "platform/Files.h"

#include <QDir>
#include <QFileInfo>

static void SetUpEmptyProject(TProjectManager &project, const QString &folder, const TBlankImage &image) {
    project.m_ProjectFolder = folder;
    project.m_ProjectName = "Empty.prj";
    project.m_Compiler = "ASM";
    project.m_ChipType = image.ChipName;
    project.m_ConfigValue = image.ConfigValue;
    project.m_MainFile = "Empty.asm";
    project.AddFile(project.m_MainFile);
}

QString BuildBlankImage(TBuildHost &host, const TUiProcess &ui, const TBlankImage &image,
                        const QString &target) {
    auto fail = [&](const QString &reason) {
        host.ShowMessage(reason);
        return QString();
    };
    const QString cannotWrite = "Cannot write " + QDir::toNativeSeparators(target);
    if (!QFile::remove(target) && QFileInfo::exists(target)) return fail(cannotWrite);

    TChipProperty chip;
    const QString description = TChipProperty::FilePath(image.ChipName);
    if (description.isEmpty()) return fail(GetLangMessage(g_iLanguage, txCannotReadChipList));
    if (!chip.Load(description)) return {};

    const QTemporaryDir folder;
    TProjectManager project;
    SetUpEmptyProject(project, folder.path(), image);
    if (!WriteFile(folder.filePath("Empty.asm"), {})) return fail("Cannot write Empty.asm");
    TBuildEngine engine(host, project, chip, ui, BlankBuild);
    if (!engine.BuildBlank(image.IsFilled)) return {};
    if (!TBinFile::CopyFileWhole(folder.filePath("Empty.hex"), target, false)) return fail(cannotWrite);
    return engine.Result.CheckSum;
}
