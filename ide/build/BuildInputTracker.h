#pragma once

#include "platform/FileStamp.h"

#include <QHash>
#include <QStringList>

// Everything that the result of a build depends on: the tools' options, the files that the tools are told to
// read, and the folders in which the tools search for included files.
struct TBuildInputs {
    QStringList Options, Files, IncludeFolders;
};

// Detects whether the build inputs have changed since the last build. The IDE checks this before every step
// of the debugger. To keep the check fast, a file is only read again if its time, size or another property
// has changed.
class TBuildInputTracker {
public:
    // Call this when a build starts.
    void RecordBuild(const TBuildInputs &inputs) { m_Built = m_Accepted = Digest(inputs); }
    // Call this if the user keeps the old program although its inputs have changed. HaveChanged() then
    // returns false until the inputs change again.
    void Accept(const TBuildInputs &inputs) { m_Accepted = Digest(inputs); }
    // Call this if something has changed that the program depends on, but that is not a build input, such as
    // a setting of the board. HaveChanged() then returns true until RecordBuild() or Accept() is called.
    void Forget() { m_Built = m_Accepted = {}; }
    bool HaveChanged(const TBuildInputs &inputs);

    // A seal is a file next to an image. It contains a hash of the image and its build inputs. If the project
    // is copied to another folder or machine, all files get new times, but the seal still shows whether the
    // image is up to date.
    static constexpr const char *SealExtension = ".seal";
    void Seal(const QString &image) const; // writes the seal of an image that the last build has created
    // Returns true if the image has a seal, and neither the image nor the build inputs have changed since the
    // seal was written.
    bool IsBuiltOf(const QString &image, const TBuildInputs &inputs);
    // Returns true if the file is one of the inputs that this object has checked last, or if one of these
    // inputs includes it. "realFile" is an absolute path without symbolic links.
    bool IsBuildInput(const QString &realFile) const;

private:
    struct TFile {
        TFileStamp Stamp;
        QString RealFile; // absolute path without symbolic links
        QByteArray Digest;
        QStringList Includes; // the names of included files, as written in the source file
    };
    const TFile &Read(const QString &path);
    QByteArray Digest(const TBuildInputs &inputs);

    QHash<QString, TFile> m_Files; // the keys are absolute paths
    QByteArray m_Built, m_Accepted;
};
