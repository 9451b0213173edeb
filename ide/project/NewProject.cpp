#include "ide/project/NewProject.h"

#include "ide/texts/Multilanguage.h"
#include "platform/Paths.h"
#include "platform/Text.h"

#include <QDir>

#include <algorithm>

static bool IsValidProjectName(const QString &name) {
    return std::ranges::none_of(name, [](QChar c) { return QString("\\/:,;").contains(c); });
}

int TNewProject::Error() const {
    if (Chip.isEmpty()) return txSelectChip;
    if (Trimmed(Name).isEmpty()) return txProjectNameEmpty;
    if (!IsValidProjectName(Name)) return txBadProjectName;
    return QDir::isAbsolutePath(Location) ? txNone : txNoProjectLocation;
}

QString TNewProject::Folder() const {
    const QString location = QDir::fromNativeSeparators(Location);
    if (!CreateFolder || location.isEmpty()) return location;
    return location + (location.endsWith('/') ? "" : "/") + Name;
}

QString TNewProject::ProjectFile() const { return JoinPath(Folder(), Name + ".prj"); }

QString DefaultMainFile(bool isAssembler) { return isAssembler ? "main.asm" : "main.c"; }

QString CompleteMainFile(const QString &name, bool isAssembler) {
    const QString trimmed = Trimmed(name);
    if (trimmed.isEmpty()) return DefaultMainFile(isAssembler);
    if (!ExtensionOf(trimmed).isEmpty()) return trimmed;
    return trimmed + ExtensionOf(DefaultMainFile(isAssembler));
}

bool IsLastCharacterValid(const QString &text) {
    if (text.isEmpty() || text.back() == QDir::separator()) return true;
    if (text.back() == ':') return text.size() == 2; // a drive, such as "D:"
    return !QString("<>\"/|?*").contains(text.back());
}

bool IsAssemblerOnly(const QString &chip) { return chip.startsWith("Gyra"); }

bool HasInterruptFunctions(const QString &mappedChip) {
    if (mappedChip.contains("Jolo")) return mappedChip.contains("Jolo01");
    return !mappedChip.contains("Dorsa") && !mappedChip.contains("Brant");
}
