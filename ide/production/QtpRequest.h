#pragma once

#include "ide/production/FormDocument.h"

#include <QStringList>

class TConfigObject;

// The image for the ordered chips, and what the factory has to know about it.
struct TQtpImage {
    QString HexFile, CheckSum; // the checksum is "" if it is unknown
    bool IsProtected = false;
    QStringList SystemConfig;
};

// Returns the description of a finished program. configValue is its configuration word.
TQtpImage QtpImageOfHexFile(const QString &path, const TConfigObject &chip, int configValue);

// For chips without a program: BlankConfigValue() returns the configuration word with which their image has
// to be built, and BlankQtpImage() returns the description of this image.
int BlankConfigValue(const TConfigObject &chip);
TQtpImage BlankQtpImage(const QString &hexFile, const QString &checkSum, const TConfigObject &chip);

// An order for chips that the factory programs.
struct _QtpFormData {
    QString CustomerName, CustomerTel, CodeNo, DicePKG, WorkVoltage, WorkFrequ, Application, ScrollCode;
    QString DataTableVer, ApNodeVer, ChipName;
    QString DiceTray, Other; // several lines each
    TQtpImage Image;

    QString Error() const; // returns a message if an input is missing or wrong, otherwise ""
    QList<TCellText> Cells() const;
    QString DocumentPath() const; // in the folder of the image
};
