#pragma once

#include <QString>

class TBuildHost;
class TUiProcess;

// Describes the image that the factory gets if it delivers chips without a program.
struct TBlankImage {
    QString ChipName;
    int ConfigValue = 0;
    // true: each word of the program memory is 0x3FFF. false: each word is 0, but most series of chips do not
    // support this and get 0x3FFF, too.
    bool IsFilled = false;
};

// Builds the image, saves it as the HEX file "target" and returns its checksum. First deletes an existing
// file with this name. Returns "" if the build fails; the reason is shown in a message or in the output list.
QString BuildBlankImage(TBuildHost &host, const TUiProcess &ui, const TBlankImage &image,
                        const QString &target);
