#pragma once

#include "ide/production/FormDocument.h"

#include <QStringList>

class TConfigObject;

// The image that an order is about, and what the factory must know of it.
struct TQtpImage {
    QString HexFile, CheckSum; // the checksum is "" when nobody knows it
    bool IsProtected = false;
    QStringList SystemConfig;
};

// Describes a finished program that has this configuration word.
TQtpImage QtpImageOfHexFile(const QString &path, const TConfigObject &chip, int configValue);

// Of a chip without a program: the configuration word that such an image is built with, and what it means.
int BlankConfigValue(const TConfigObject &chip);
TQtpImage BlankQtpImage(const QString &hexFile, const QString &checkSum, const TConfigObject &chip);

// An order for chips that the factory programs.
struct _QtpFormData {
    QString CustomerName, CustomerTel, CodeNo, DicePKG, WorkVoltage, WorkFrequ, Application, ScrollCode;
    QString DataTableVer, ApNodeVer, ChipName;
    QString DiceTray, Other; // several lines each
    TQtpImage Image;

    QString Error() const; // what keeps it from being sent; "" when nothing does
    QList<TCellText> Cells() const;
    QString DocumentPath() const; // beside the image
};
