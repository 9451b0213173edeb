#include "ide/project/InterruptTable.h"

#include "platform/Numbers.h"
#include "platform/Text.h"
#include "platform/Xml.h"

#include <algorithm>

static bool ReadItem(const QDomElement &element, TIRCItem &item) {
    for (QDomElement field = element.firstChildElement(); !field.isNull();
         field = field.nextSiblingElement()) {
        const QString name = field.tagName(), text = Trimmed(field.text());
        if (name == "Source") item.Source = text;
        if (name == "Description") item.Description = text;
        if (name == "Address" && !ReadInto(item.Address, text)) return false;
        if (name == "Priority" && !ReadInto(item.Priority, text)) return false;
    }
    item.FunctionName = DefaultFunctionName(item);
    return true;
}

bool TInterruptTable::Read(const QDomDocument &chip) {
    *this = {};
    QDomElement table = chip.documentElement().firstChildElement("Interrupt");
    for (; !table.isNull(); table = table.nextSiblingElement("Interrupt")) {
        if (!ReadNumber(table.attribute("Size"))) return false;
        AutoSaveFlag = table.attribute("AutoSaveFlag");
        for (QDomElement child = table.firstChildElement(); !child.isNull();
             child = child.nextSiblingElement()) {
            TIRCItem item;
            if (!ReadItem(child, item)) return false;
            Items.push_back(item);
        }
    }
    return true;
}

QString DefaultFunctionName(const TIRCItem &item) { return item.Source + "_Interrupt"; }

static const struct {
    const char *Save, *Restore;
} Routines[] = {{"ISR_SaveData", "ISR_RestoreData"}, {"ISR_SaveData_5", "ISR_RestoreData_5"}};

static QString Call(const char *routine, const char *comment) {
    return "\t " + QString("%1();").arg(routine).leftJustified(22) + "// " + comment;
}

QStringList InterruptFunctions(const std::vector<TIRCItem> &items) {
    QStringList lines;
    for (const TIRCItem &item : items) {
        if (!item.Selected) continue;
        const QString name = item.FunctionName.isEmpty() ? DefaultFunctionName(item) : item.FunctionName;
        const auto &[save, restore] = Routines[item.SaveRestore];
        lines << "//--------------------------------------"
              << "// " + item.Description.simplified() + " //"
              << "void interrupt " + name + "(void)@0x" + HexText(item.Address, 2) << "{"
              << Call(save, "Save operation data") << "\t // [TODO] write interrupt function here"
              << "" << Call(restore, "restore operation data") << "}";
    }
    return lines;
}

QStringList InterruptPrototypes(const std::vector<TIRCItem> &items) {
    QStringList lines;
    for (int pair = 0; pair < int(std::size(Routines)); ++pair)
        if (std::ranges::any_of(
                items, [&](const TIRCItem &item) { return item.Selected && item.SaveRestore == pair; }))
            for (const char *routine : {Routines[pair].Save, Routines[pair].Restore})
                lines << QString("void %1(void);").arg(routine);
    if (!lines.isEmpty()) lines.prepend("// Function prototype of asm codes");
    return lines;
}
