#pragma once

#include <QStringList>

#include <optional>

class TConfigObject;
class THexFile;

// What a finished image and its configuration word say, as the factory has to know it.

// The configuration word of a HEX file. Nothing when the file cannot be read or belongs to another chip; the
// user has been told. Other brands call the chip by a name of their own.
std::optional<int> ConfigOfHexFile(const QString &path, const TConfigObject &chip, const QString &mappedChip);

// ... of an image that our own build made. Nothing when it is another chip's, or the chip's images have none.
std::optional<int> ConfigOfOwnBuild(const THexFile &image, const TConfigObject &chip,
                                    const QString &mappedChip);

bool HoldsConfig(const TConfigObject &chip, const QString &mappedChip); // every image of our own builds

// From the ".obj" beside the file; "" when there is none, or when it is another build's.
QString CheckSumOfHexFile(const QString &path, const TConfigObject &chip);

// Chips with a long device ID count 1 as protected, all others 0.
bool HasLongDeviceId(const TConfigObject &chip);

// The fields that protect the program from being read, and that tell the first writing from the second; -1
// when the chip has none.
int ProtectField(const TConfigObject &chip, int configValue);
int ReuseField(const TConfigObject &chip, int configValue);
