#pragma once

#include "ide/build/BuildVariant.h"

#include <QStringList>

#include <optional>

class TChipProperty;
class TUiProcess;

// A source that the tools translate.
struct TBuildSource {
    QString Path; // full
    QString Name; // as its messages are headed
    QString Stem; // of its products

    QString Product(const char *extension) const { return Stem + extension; }
};

// What a project and its chip mean to the outside tools: the lines of their command files, in the order that
// they expect.
class TToolOptions {
public:
    // All outlive the options.
    TToolOptions(const TProjectManager &project, const TChipProperty &chip, const TUiProcess &ui,
                 const TBuildVariant &variant = ProjectBuild);

    const QString &ChipName() const { return m_ChipName; }
    TBuildSource Source(const QString &entry) const; // of the project's lists
    QList<TBuildSource> Sources(const QStringList &entries) const;
    QString Product(const char *extension) const; // of the project, in its DEBUGFILE folder

    // A file of the chip in Library/CHIPLIB, in whatever letter case; "" when it is missing.
    QString ChipFile(const QString &ending) const;

    QStringList IncludeFolders() const;

    QStringList Compiler(const TBuildSource &source) const;
    QStringList Assembler(const TBuildSource &source, const QString &input) const;
    QStringList Linker() const;
    QStringList Listwright() const;
    // Returns the configuration word for the images: that of the program, if it has one, or the project's.
    int ConfigValue(std::optional<int> ofProgram = {}) const;
    // The settings in a configuration word that these images lose, and those of the maker's compiler keep.
    QStringList LostSettings(int configValue) const;
    // One argument each.
    QString Generate(int configValue) const;
    QString Otpmaker(bool isFilled) const; // filled: every word of the blank image is 0x3FFF, else 0

private:
    QString ImageOptions(int productId, int objectDefault, int configValue) const;
    QString RamBanks() const;
    bool IsSingleAsmFileProject() const;
    QStringList Objects() const; // and libraries

    const TProjectManager &m_Project;
    const TChipProperty &m_Chip;
    const TBuildVariant &m_Variant;
    QString m_ChipName, m_FileChip; // as the tools know it, and as its files are named
};
