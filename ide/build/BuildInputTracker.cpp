#include "ide/build/BuildInputTracker.h"

#include "ide/build/IncludeSearch.h"
#include "platform/Files.h"

#include <QCryptographicHash>
#include <QFileInfo>
#include <QRegularExpression>
#include <QSet>

#include <algorithm>

bool TBuildInputTracker::HaveChanged(const TBuildInputs &inputs) {
    const QByteArray now = Digest(inputs);
    return now != m_Built && now != m_Accepted;
}

// Returns the same hash for Windows and Unix line endings, because version control systems may convert them.
static QByteArray DigestOf(QByteArray content) {
    return QCryptographicHash::hash(content.replace("\r\n", "\n"), QCryptographicHash::Sha1);
}

static QByteArray SealOf(const QString &image, const QByteArray &inputs) {
    return DigestOf(inputs + DigestOf(ReadFile(image).value_or(QByteArray()))).toHex();
}

// Writes the seal, which shows later whether the image is up to date. Ignores errors, because an image
// without a seal is treated as out of date: if the user orders chips with this image, the IDE asks whether to
// build the project first.
void TBuildInputTracker::Seal(const QString &image) const {
    (void)WriteFile(WithExtension(image, SealExtension), SealOf(image, m_Built));
}

bool TBuildInputTracker::IsBuiltOf(const QString &image, const TBuildInputs &inputs) {
    return ReadFile(WithExtension(image, SealExtension)) == SealOf(image, Digest(inputs));
}

bool TBuildInputTracker::IsBuildInput(const QString &realFile) const {
    return !realFile.isEmpty() &&
           std::ranges::any_of(m_Files, [&](const TFile &taken) { return taken.RealFile == realFile; });
}

// Returns the names of the files that a C or assembler source file includes. In assembler, "include" may
// begin with a dot, or follow a label. Also returns names from lines that are disabled by an #if or by a
// comment that began on an earlier line. Without a dot, a word after the file name shows that the line is
// only text, such as "include Lamp.hex in the order".
static QStringList IncludesIn(const QByteArray &source) {
    static const QRegularExpression include(
        R"re(^(?:(?:.*\*/)?[^;/\n]*?[#.]\s*)re"
        R"re(|[ \t]*(?:[^\s:;/]+[ \t]*:[ \t]*)?(?!include[ \t]+[^\s"<;]+[ \t]+[^\s;/]))include\b[ \t]*)re"
        R"re((?:"([^"\n]+)|<([^>\n]+)|([^\s"<;]+)))re",
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::MultilineOption);
    QStringList names;
    for (const auto &match : include.globalMatch(DecodeText(source, 0).Text))
        names << WithSlashes(match.captured(match.lastCapturedIndex()));
    return names;
}

const TBuildInputTracker::TFile &TBuildInputTracker::Read(const QString &path) {
    TFile &file = m_Files[path];
    if (!file.Stamp.TakePossibleChange(path)) return file;
    const QByteArray content = ReadFile(path).value_or(QByteArray()), digest = DigestOf(content);
    file.RealFile = QFileInfo(path).canonicalFilePath();
    if (file.Digest != digest) {
        file.Digest = digest;
        file.Includes = IncludesIn(content);
    }
    return file;
}

QByteArray TBuildInputTracker::Digest(const TBuildInputs &inputs) {
    QCryptographicHash all(QCryptographicHash::Sha1);
    all.addData(inputs.Options.join('\n').toUtf8());
    TIncludeSearch search(inputs.IncludeFolders);
    QStringList files = inputs.Files;
    QSet<QString> seen;
    for (qsizetype i = 0; i < files.size(); ++i) {
        const QString path = files[i];
        if (seen.contains(path)) continue;
        seen << path;
        const TFile &file = Read(path);
        all.addData(file.Digest);
        for (const QString &name : file.Includes)
            if (const QString found = search.Find(name, FolderOf(path)); !found.isEmpty()) files << found;
    }
    m_Files.removeIf([&](const auto &file) { return !seen.contains(file.key()); });
    return all.result();
}
