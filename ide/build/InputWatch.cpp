#include "ide/build/InputWatch.h"

#include "ide/build/IncludeSearch.h"
#include "platform/Files.h"

#include <QCryptographicHash>
#include <QDateTime>
#include <QFileInfo>
#include <QRegularExpression>
#include <QSet>

bool TInputWatch::HaveChanged(const TBuildInputs &inputs) {
    const QByteArray now = Digest(inputs);
    return now != m_Built && now != m_Accepted;
}

// In C and in assembler. One that a condition or a long comment leaves out is taken, too.
static QStringList IncludesIn(const QByteArray &source) {
    static const QRegularExpression include(
        R"re(^[^;/\n]*?[#.]\s*include\s*(?:"([^"\n]+)|<([^>\n]+)|([^\s"<;]+)))re",
        QRegularExpression::CaseInsensitiveOption | QRegularExpression::MultilineOption);
    QStringList names;
    for (const auto &match : include.globalMatch(DecodeText(source, 0).Text))
        names << WithSlashes(match.captured(match.lastCapturedIndex()));
    return names;
}

const TInputWatch::TFile &TInputWatch::Read(const QString &path) {
    const QFileInfo info(path);
    const qint64 size = info.size(), written = info.lastModified().toMSecsSinceEpoch(),
                 changed = info.metadataChangeTime().toMSecsSinceEpoch();
    TFile &file = m_Files[path];
    if (size != file.Size || written != file.Written || changed != file.Changed) {
        const QByteArray content = ReadFile(path).value_or(QByteArray());
        file = {size, written, changed, QCryptographicHash::hash(content, QCryptographicHash::Sha1),
                IncludesIn(content)};
    }
    return file;
}

QByteArray TInputWatch::Digest(const TBuildInputs &inputs) {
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
    return all.result();
}
