#pragma once

#include <QString>

class TBuildHost;
class TUiProcess;

// Describes an image for chips that the factory delivers without a program.
struct TBlankImage {
    QString ChipName;
    int ConfigValue = 0;
    // If true, every word of the program memory is 0x3FFF. If false, every word is 0. Most chip series do not
    // support this choice, and always get 0x3FFF.
    bool IsFilled = false;
};

// Builds the image and writes it to the HEX file "target". Any existing file is deleted before the build.
// Returns the checksum of the image. If the build fails, returns "" and shows the reason in a message or in
// the output list.
QString BuildBlankImage(TBuildHost &host, const TUiProcess &ui, const TBlankImage &image,
                        const QString &target);
