#pragma once

#include "platform/FileStamp.h"

#include <QHash>
#include <QStringList>

// What a build takes: the tools' options, the files that they get, and where they look for what those
// include.
struct TBuildInputs {
    QStringList Options, Files, IncludeFolders;
};

// Tells whether a build would take something else than the last one did. That is asked before every step, so
// a file is read again only when its stamp calls for it.
class TBuildInputTracker {
public:
    void Build(const TBuildInputs &inputs) { m_Built = m_Accepted = Digest(inputs); }
    // The user goes on with the old program: only another change counts.
    void Accept(const TBuildInputs &inputs) { m_Accepted = Digest(inputs); }
    void Forget() { m_Built = m_Accepted = {}; } // something else has changed that the program depends on
    bool HaveChanged(const TBuildInputs &inputs);

    // The seal beside an image tells what it was built of. It goes with the image into every copy of the
    // project, whose files are all new.
    static constexpr const char *SealExtension = ".seal";
    void Seal(const QString &image) const; // that the last build made
    bool IsBuiltOf(const QString &image, const TBuildInputs &inputs);
    // One of those that were asked about last, or an included one.
    bool IsBuildInput(const QString &realFile) const;

private:
    struct TFile {
        TFileStamp Stamp;
        QString RealFile; // by whatever links the path leads to it
        QByteArray Digest;
        QStringList Includes; // names, as they are written
    };
    const TFile &Read(const QString &path);
    QByteArray Digest(const TBuildInputs &inputs);

    QHash<QString, TFile> m_Files; // by full path
    QByteArray m_Built, m_Accepted;
};
