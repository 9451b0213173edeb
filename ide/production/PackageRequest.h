#pragma once

#include "ide/production/FormDocument.h"

#include <QStringList>

#include <optional>

// A request to the factory to program and package chips.
struct TPackageRequest {
    struct TChoice {
        QStringList Texts;
        int Index = 0;

        QString Marked() const; // returns one line for each option, and marks the chosen option
    };
    struct TSerialNumbers {
        QString Length, StartAddress, First, Amount;
        bool IsMsbInLowByte = true;
    };

    QString ChipName, PackageType, FileName, Application, WriteAmount, CheckSum;
    QString Customer, Contact, Telephone;
    QString ConfigOptions;
    TChoice Writing, Protection; // index 0 stands for "first writing" and "not protected"
    std::optional<TSerialNumbers> SerialNumbers;

    // The options that the configuration word selects. On all chips, protection is 1 for an unprotected
    // program, and 0 for a protected program. Reuse is 1 for the first writing, and 0 for the second writing.
    // A value is -1 if the chip does not have the field.
    int ConfigProtectValue = 1, ConfigReuseValue = 1;

    // Returns a message if a required text is missing, or if a choice contradicts the configuration word.
    // Otherwise, returns "".
    QString Error() const;
    QList<TCellText> Cells() const;
};

// Returns the file name of the form for a language and brand, or "" if there is none for this language.
QString PackageRequestTemplate(quint32 language, bool isOwnBrand);
