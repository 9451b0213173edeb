#pragma once

#include "ide/production/FormDocument.h"

#include <QStringList>

#include <optional>

// What the factory must know to program and package chips.
struct TPackageRequest {
    // Two choices, of which one is marked.
    struct TChoice {
        QStringList Texts;
        int Index = 0;

        QString Marked() const; // one below the other
    };
    struct TSerialNumbers {
        QString Length, StartAddress, First, Amount;
        bool IsMsbInLowByte = true;
    };

    QString ChipName, PackageType, FileName, Application, WriteAmount, CheckSum;
    QString Customer, Contact, Telephone;
    QString ConfigOptions;
    TChoice Writing, Protection; // 0: first writing; not protected
    std::optional<TSerialNumbers> SerialNumbers;

    // What the configuration word says: 1 first writing, not protected; -1 nothing.
    int ConfigProtectValue = 1, ConfigReuseValue = 1;

    QString Error() const; // what is missing or contradicts the configuration word; "" when nothing is
    QList<TCellText> Cells() const;
};

// The form of a language, for the maker's own customers or those of another brand. "" for other languages.
QString PackageRequestTemplate(quint32 language, bool isOwnBrand);
