#pragma once

#include <QStringList>

#include <optional>

class TConfigObject;
class THexFile;

// These functions extract the information that the factory needs from the image of a program.

// Returns the configuration word that a HEX file contains. If the file cannot be read or belongs to another
// chip, shows a message and returns nothing.
std::optional<int> ConfigOfHexFile(const QString &path, const TConfigObject &chip, const QString &mappedChip);

// Returns the configuration word of an image that this IDE has built. Returns nothing if the image is for
// another chip, or if images for this chip do not contain the word.
std::optional<int> ConfigOfOwnBuild(const THexFile &image, const TConfigObject &chip,
                                    const QString &mappedChip);

// Returns true if the images that this IDE builds for the chip contain the configuration word.
bool HoldsConfig(const TConfigObject &chip, const QString &mappedChip);

// Returns the checksum from the ".obj" file next to the HEX file, or "" if the ".obj" file is missing or
// belongs to another build. For chips without a device ID, the function cannot check whether both files
// belong to the same build.
QString CheckSumOfHexFile(const QString &path, const TConfigObject &chip);

// Returns true for chips with a long device ID. On these chips, 1 in the protection field means "protected".
// On all other chips, 0 means "protected".
bool HasLongDeviceId(const TConfigObject &chip);

// These functions return 0 or 1, or -1 if the configuration word does not have the field. The protection
// field protects the program from being read. HasLongDeviceId() explains its values. The reuse field is 1 for
// the first program in a chip, and 0 for the second program.
int ProtectField(const TConfigObject &chip, int configValue);
int ReuseField(const TConfigObject &chip, int configValue);
