#pragma once

#include <QString>

class TBuildHost;
class TUiProcess;

// Describes the image for an order of blank chips, which the factory delivers without a program. The order
// form needs an image even for these chips. This image contains the device ID, but no program.
struct TBlankImage {
    QString ChipName;
    int ConfigValue = 0;
    // If true, the program memory is filled with 0x3FFF, otherwise with 0. Most chip series ignore this
    // setting, and always get 0x3FFF.
    bool IsFilled = false;
};

// Builds the image and writes it to the HEX file "target". Any existing file is deleted before the build.
// Returns the checksum of the image. If the build fails, returns "" and shows the reason in a message or in
// the output list.
QString BuildBlankImage(TBuildHost &host, const TUiProcess &ui, const TBlankImage &image,
                        const QString &target);
