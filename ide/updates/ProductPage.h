#pragma once

#include <QString>

// Returns the version of the IDE that the maker's product page offers. The version is part of a file name:
// for Zentra_IDEVersionV203Build06.exe, the function returns "203.06". Returns "" if the page contains no
// such file name.
QString ScanProductPage(const QString &page);

// Returns true if "version" is newer than the installed version. 2.10 is newer than 2.9. "" is never newer.
bool IsNewerVersion(const QString &version, const QString &installed);
