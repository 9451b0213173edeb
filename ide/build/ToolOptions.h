#pragma once

#include "ide/build/BuildVariant.h"

#include <QStringList>

#include <optional>

class TChipProperty;
class TUiProcess;

// A source file that the tools compile or assemble.
struct TBuildSource {
    QString Path; // absolute path
    QString Name; // the heading of its messages in the output list
    QString Stem; // absolute path of its products, without their extension

    QString Product(const char *extension) const { return Stem + extension; }
};

// Creates the options for the tools of a build from the settings of a project and its chip. Each option is a
// line of the tool's command file, and the tools depend on the order of the lines.
class TToolOptions {
public:
    // All arguments must outlive this object.
    TToolOptions(const TProjectManager &project, const TChipProperty &chip, const TUiProcess &ui,
                 const TBuildVariant &variant = ProjectBuild);

    const QString &ChipName() const { return m_ChipName; } // the name under which the tools know the chip
    TBuildSource Source(const QString &entry) const;       // "entry": the path as the project lists it
    QList<TBuildSource> Sources(const QStringList &entries) const;
    // Returns the path of a product that belongs to the whole project, e.g. "<folder>/DEBUGFILE/Demo.map".
    QString Product(const char *extension) const;

    // Returns the path of the file in Library/CHIPLIB whose name consists of the chip's name and this ending.
    // For example, ChipFile("_FalxXX.CFG") finds "Corvo01_FalxXX.CFG". Ignores case. Returns "" if the file
    // is missing.
    QString ChipFile(const QString &ending) const;

    QStringList IncludeFolders() const;

    QStringList Compiler(const TBuildSource &source) const;
    // "input" is the source file itself, or the assembler file that the compiler has created from a C file.
    QStringList Assembler(const TBuildSource &source, const QString &input) const;
    QStringList Linker() const;
    QStringList Listwright() const;
    // Returns the configuration word for the images. If the program itself contains a configuration word,
    // pass it as "ofProgram". It then replaces the configuration word of the project.
    int ConfigValue(std::optional<int> ofProgram = {}) const;
    // Returns the names of settings in the configuration word that this build cannot store in the images,
    // although a build with the chip maker's compiler can.
    QStringList LostSettings(int configValue) const;
    // Returns the names of project settings that this configuration word would change in the images. Leaves
    // out the oscillator trim, which differs from chip to chip.
    QStringList ReplacedSettings(int configValue) const;
    // Return the options for the tools that create the images. These tools have no command file, but get all
    // options as a single argument.
    QString Generate(int configValue) const;
    QString Otpmaker(bool isFilled) const; // isFilled: see TBlankImage

private:
    QString ImageOptions(int productId, int objectDefault, int configValue) const;
    QString RamBanks() const;
    bool IsSingleAsmFileProject() const;
    QStringList Objects() const; // also returns the libraries that the project lists

    const TProjectManager &m_Project;
    const TChipProperty &m_Chip;
    const TBuildVariant &m_Variant;
    QString m_ChipName, m_FileChip; // the chip's name in the tools' options, and in the names of its files
};
