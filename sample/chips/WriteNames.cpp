// Writes the register names from a chip's description to a target file: WriteNames <description> <target>
// [<list>...]. The extension of the target decides the format: assembler include (".inc"), C header (".h") or
// list for code completion (".kws"). A completion list also contains the words of each <list>.
#include "ide/chip/ConfigObject.h"
#include "ide/chip/RegisterObject.h"
#include "platform/Files.h"
#include "platform/Paths.h"
#include "platform/Xml.h"

#include <cstdio>

struct TPlane {
    int Number; // number of the plane in TRegisterObject
    int Bank;   // -1: the R-plane
};
static const TPlane Planes[] = {{0, 0}, {1, 1}, {10, 2}, {11, 3}, {2, -1}};

struct TName {
    QString Text, Note;
    int Bank, Address, Bit, BitCount;
    bool IsRegister() const { return BitCount >= 8; }
};

static std::vector<TName> NamesOf(const QDomElement &chip) {
    std::vector<TName> names;
    for (const TPlane &plane : Planes) {
        TRegisterObject object;
        object.LoadFromRoot(chip, plane.Number);
        for (const _RegNode &node : object.Registers)
            names.push_back({node.Name.section(' ', 1), node.ExtraText, plane.Bank, node.Address,
                             node.BitStart, node.BitCount});
    }
    return names;
}

static QString Hex(int value) { return "0x" + QString::number(value, 16).toUpper().rightJustified(2, '0'); }

// On a Brant chip, the instructions with an "X" reach bank 1 even if it is not selected.
static QString AssemblerInclude(const std::vector<TName> &names, bool isBrant) {
    QString text;
    int bank = 0;
    for (const TName &name : names) {
        if (name.Bank != bank)
            text +=
                name.Bank < 0 ? QString("\n; R-plane: use MOVWR and MOVRW\n")
                : isBrant && name.Bank == 1
                    ? QString("\n; Bank 1: use the form with X and add 0x80: MOVWX %1+0x80\n").arg(name.Text)
                    : QString("\n; Bank %1: select it in STATUS first\n").arg(name.Bank);
        bank = name.Bank;
        QString value = name.IsRegister() ? Hex(name.Address) : QString::number(name.Bit);
        text += QString("%1 EQU %2 ; %3%4\n")
                    .arg(name.Text, -10)
                    .arg(value, -5)
                    .arg(name.IsRegister() ? "" : "    ", name.Note);
    }
    return text;
}

// Returns the C declaration of a register or bit. The maker's compiler expects the plane or bank. The
// external compiler expects a single address that includes the bank. If isExternal is true, returns "" for
// registers in the R-plane, because the external compiler does not support this plane.
static QString Declaration(const TName &name, bool isExternal) {
    QString type = !name.IsRegister() ? "bit" : name.BitCount > 8 ? "unsigned int" : "unsigned char";
    if (isExternal) {
        int address = name.Bank * 128 + name.Address;
        QString place =
            name.IsRegister() ? Hex(address) : QString("(%1*8)+%2").arg(Hex(address)).arg(name.Bit);
        return name.Bank < 0 ? QString() : QString("static volatile %1 %2 @ %3;").arg(type, name.Text, place);
    }
    QString plane = name.Bank < 0 ? "RPLANE" : name.Bank ? QString("bank%1").arg(name.Bank) : "FPLANE";
    QString place = Hex(name.Address) + (name.IsRegister() ? QString() : QString(".%1").arg(name.Bit));
    return QString("%1 %2 %3 @%4;").arg(plane, type, name.Text, place);
}

// Returns the C header. Groups of bits are not declared, but only described in a comment.
static QString Header(const std::vector<TName> &names, bool isExternal) {
    QString text = "#pragma once\n\n", lastRegister;
    for (const TName &name : names) {
        QString line = Declaration(name, isExternal);
        if (line.isEmpty()) continue;
        if (name.IsRegister()) lastRegister = name.Text;
        if (!name.IsRegister() && name.BitCount > 1)
            line = QString("// %1: bits %2 to %3 of %4")
                       .arg(name.Text)
                       .arg(name.Bit)
                       .arg(name.Bit + name.BitCount - 1)
                       .arg(lastRegister);
        text += QString("%1 // %2\n").arg(line, -44).arg(name.Note);
    }
    return text;
}

static QString CompletionList(const std::vector<TName> &names, const QStringList &lists) {
    QStringList words;
    for (const TName &name : names)
        words << name.Text;
    for (const QString &list : lists)
        words << QString(ReadFile(list).value_or(QByteArray())).split('\n', Qt::SkipEmptyParts);
    words.removeDuplicates();
    words.sort();
    return words.join('\n') + "\n";
}

int main(int count, char **arguments) {
    QStringList files(arguments + 1, arguments + count);
    auto description = ReadXml(ReadFile(files.value(0)).value_or(QByteArray()));
    TConfigObject chip;
    if (files.size() < 2 || !description || chip.LoadFromRoot(description->documentElement()) != 1)
        return std::fprintf(stderr, "%s: not a valid chip description\n", qPrintable(files.value(0))), 1;

    std::vector<TName> names = NamesOf(description->documentElement());
    QString extension = ExtensionOf(files[1]), title = "Registers and bits of " + chip.ChipName + "\n";
    QString text = extension == ".inc" ? "; " + title + AssemblerInclude(names, chip.Category == "Brant")
                   : extension == ".h" ? "// " + title + Header(names, chip.Category == "Brant")
                                       : CompletionList(names, files.mid(2));
    if (!WriteFile(files[1], text.toUtf8()))
        return std::fprintf(stderr, "%s: cannot be written\n", qPrintable(files[1])), 1;
    return 0;
}
