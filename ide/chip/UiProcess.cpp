#include "ide/chip/UiProcess.h"

#include "ide/chip/BinFile.h"
#include "ide/chip/EncipheredXml.h"
#include "platform/Dialogs.h"
#include "platform/Paths.h"
#include "platform/Text.h"

#include <QDate>
#include <QFileInfo>

#include <functional>

static void ForEachChild(const QDomElement &parent, const std::function<void(const QDomElement &)> &read) {
    for (QDomElement child = parent.firstChildElement(); !child.isNull(); child = child.nextSiblingElement())
        read(child);
}

// The chip list of the brand if it could not be installed, because the user cannot write to the program
// folder. Otherwise "".
static QString NotInstalledChipList;

// Replaces "chiplist.ini" with the chip list of the brand. If the brand has no list, "chiplist.ini" stays
// unchanged.
static void InstallChipList(const QString &name) {
    const QString source = FindFile(ProgramFolder() + name),
                  target = AsOnDisk(ProgramFolder() + "chiplist.ini"); // may be in upper case
    const bool isInstalled = !QFileInfo(source).isFile() || SameFile(source, target) ||
                             TBinFile::CopyFileWhole(source, target, false);
    NotInstalledChipList = isInstalled ? QString() : source;
}

QString TUiProcess::ChipListPath() {
    return NotInstalledChipList.isEmpty() ? FindFile(ProgramFolder() + "chiplist.ini") : NotInstalledChipList;
}

TUiProcess::TUiProcess() : CopyRight(QString("Copyright (C) Velmor %1").arg(QDate::currentDate().year())) {}

bool TUiProcess::LoadUi(const QString &path) {
    if (FindFile(path).isEmpty()) return false;
    IsOwnBrand = true;
    SupportEnglish = SupportZhTw = SupportZhCn = SupportCProject = false;

    const std::map<QString, QString *> texts = {{"ID", &ID},
                                                {"Icon", &Icon},
                                                {"ChipListName", &ChipListName},
                                                {"ApTitle", &ApTitle},
                                                {"CopyRight", &CopyRight}};
    const std::map<QString, bool *> languages = {
        {"English", &SupportEnglish}, {"Zh_tw", &SupportZhTw}, {"Zh_cn", &SupportZhCn}};

    auto document = ReadEncipheredXml(path);
    if (!document) {
        ShowMessageBox({}, "catch in TUiProcess::LoadUi");
        return false;
    }
    ForEachChild(document->documentElement(), [&](const QDomElement &element) {
        QString name = element.tagName();
        if (auto text = texts.find(name); text != texts.end()) *text->second = element.attribute("name");
        ForEachChild(element, [&](const QDomElement &child) {
            QString value = child.attribute("name");
            auto language = languages.find(value);
            if (name == "SupportLanguage" && child.tagName() == "LNG" && language != languages.end())
                *language->second = true;
            if (name == "Project" && child.tagName() == "Type" && value == "C") SupportCProject = true;
            if (name != "SeriesMapping") return;
            SeriesNames << child.attribute("SrcSeries");
            SeriesMap[Trimmed(SeriesNames.back())] = Trimmed(child.attribute("DesSeries"));
        });
    });
    SeriesNames.sort(Qt::CaseInsensitive);
    IsOwnBrand = ID == "Velmor";
    InstallChipList(ChipListName);
    return true;
}

bool TUiProcess::LoadChipMap(const QString &path) {
    if (FindFile(path).isEmpty()) return false;
    auto document = ReadEncipheredXml(path);
    if (!document) {
        ShowMessageBox({}, "catch in TUiProcess::LoadChipMap");
        return false;
    }
    ForEachChild(document->documentElement(), [&](const QDomElement &pair) {
        ChipMap[pair.attribute("SrcChip")] = pair.attribute("DesChip");
    });
    return true;
}

QString TUiProcess::GetMappedChip(const QString &chip) const {
    auto pair = ChipMap.find(chip);
    return pair == ChipMap.end() ? QString() : pair->second;
}

QString TUiProcess::EffectiveChipName(const QString &chip) const {
    QString mapped = GetMappedChip(chip);
    return mapped.isEmpty() ? chip : mapped;
}
