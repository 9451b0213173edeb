#pragma once

#include "ide/production/FormDocument.h"

#include <QStringList>

#include <optional>

// A request to the factory to program and package chips.
struct TPackageRequest {
    // Two options, and the index of the one that the user has chosen.
    struct TChoice {
        QStringList Texts;
        int Index = 0;

        QString Marked() const; // returns a line for each option, with a mark for the chosen one
    };
    struct TSerialNumbers {
        QString Length, StartAddress, First, Amount;
        bool IsMsbInLowByte = true;
    };

    QString ChipName, PackageType, FileName, Application, WriteAmount, CheckSum;
    QString Customer, Contact, Telephone;
    QString ConfigOptions;
    TChoice Writing, Protection; // index 0: first writing, not protected
    std::optional<TSerialNumbers> SerialNumbers;

    // What the configuration word selects. Protection: 1 is not protected, 0 protected, on all chips. Reuse:
    // 1 is the first writing, 0 the second. -1: the chip does not have this field.
    int ConfigProtectValue = 1, ConfigReuseValue = 1;

    // Returns a message if a text is missing or a choice contradicts the configuration word, otherwise "".
    QString Error() const;
    QList<TCellText> Cells() const;
};

// Returns the file name of the form for a language and brand, or "" if there is none for this language.
QString PackageRequestTemplate(quint32 language, bool isOwnBrand);
