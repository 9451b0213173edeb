#pragma once

#include <QString>

class TBuildHost;
class TUiProcess;

// What the factory gets for chips that are delivered without a program.
struct TBlankImage {
    QString ChipName;
    int ConfigValue = 0;
    bool IsFilled = false; // every word is 0x3FFF, else 0
};

// Builds it into a HEX file and gives its checksum. "" when that failed: the reason was told, and an older
// file of that name is gone.
QString BuildBlankImage(TBuildHost &host, const TUiProcess &ui, const TBlankImage &image,
                        const QString &target);
