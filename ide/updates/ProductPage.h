#pragma once

#include <QString>

// The version of the IDE that the maker's product page offers, from the name of the file: "203.06" for
// Zentra_IDEVersionV203Build06.exe. "" when the page names none.
QString ScanProductPage(const QString &page);

// Number by number, so that 2.10 is newer than 2.9. A text without a version is never newer.
bool IsNewerVersion(const QString &version, const QString &installed);
