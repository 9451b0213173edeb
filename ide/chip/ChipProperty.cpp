#include "ide/chip/ChipProperty.h"

#include "ide/chip/EncipheredXml.h"
#include "platform/Paths.h"

QString TChipProperty::IncludeFile(const QString &chip) const {
    return (DefIncFileName.isEmpty() ? "$_Velmor_" + chip + "_$" : DefIncFileName) + ".inc";
}

QString TChipProperty::FilePath(const QString &chip) {
    return FindFile(ProgramFolder() + "ChipList/" + chip + ".ic");
}

bool TChipProperty::Load(const QString &path) {
    bool exists = !FindFile(path).isEmpty();
    QDomDocument description = ReadEncipheredXml(path).value_or(QDomDocument());
    QDomElement root = description.documentElement();

    Config = std::make_unique<TConfigObject>();
    bool complete = exists && Config->LoadFromRoot(root) == 1;
    ChipName = Config->ChipName;
    RomSize = Config->RomSize;
    StackSize = Config->StackSize;
    BreakPoint = Config->BreakPoint;
    DefIncFileName = Config->DefIncFileName;
    ExtChipName = Config->ExtChipName;

    auto load = [&root](std::unique_ptr<TRegisterObject> &plane, int number) {
        plane = std::make_unique<TRegisterObject>();
        if (!root.isNull()) plane->LoadFromRoot(root, number);
    };
    load(FPlane1, 0);
    load(FPlane2, 1);
    load(FPlane3, 10);
    load(FPlane4, 11);
    load(RPlane, 2);
    load(EEPROM, 3);
    return complete;
}
