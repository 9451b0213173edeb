#pragma once

#include "ide/production/FormDocument.h"

#include <QStringList>

class TConfigObject;

// The program image for an order of chips, and the information that the factory needs about the image.
struct TQtpImage {
    QString HexFile, CheckSum; // the checksum is "" if it is unknown
    bool IsProtected = false;
    QStringList SystemConfig;
};

// Returns the description of a finished program. configValue is its configuration word.
TQtpImage QtpImageOfHexFile(const QString &path, const TConfigObject &chip, int configValue);

// These functions are for orders of blank chips. BlankConfigValue() returns the configuration word with which
// the image has to be built, and BlankQtpImage() returns the description of this image.
int BlankConfigValue(const TConfigObject &chip);
TQtpImage BlankQtpImage(const QString &hexFile, const QString &checkSum, const TConfigObject &chip);

// An order for chips from the factory, which are either blank or already programmed.
struct _QtpFormData {
    QString CustomerName, CustomerTel, CodeNo, DicePKG, WorkVoltage, WorkFrequ, Application, ScrollCode;
    QString DataTableVer, ApNodeVer, ChipName;
    QString DiceTray, Other; // these texts can have several lines
    TQtpImage Image;

    QString Error() const; // returns a message if an input is missing or wrong, otherwise ""
    QList<TCellText> Cells() const;
    QString DocumentPath() const; // returns a path in the folder of the image
};
