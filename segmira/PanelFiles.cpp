#include "segmira/PanelFiles.h"

#include "platform/Files.h"
#include "platform/Paths.h"
#include "segmira/Segmira.h"
#include "tools/common/Numbers.h"

#include <QDir>
#include <QRegularExpression>

constexpr int SignatureLength = 8; // how many characters of a file are compared with Signature()
constexpr int MaxPath = 511;       // in bytes; the same limit as for paths that the IDE sends to Pixmira

static QByteArray Signature(const LcdChipInfo &chip) { return QByteArray(chip.ChipName) + "V0.10"; }

// ---- Lines

// SEG lines from 100 on are written as "c1", "c2" and so on: "c6" is line 105.
static QByteArray SegText(int seg) {
    return seg > 99 ? "c" + QByteArray::number(seg - 99) : QByteArray::number(seg);
}

static int Number(const QByteArray &text) { return ReadLeadingNumber(text.toStdString()); }

static std::optional<PanelComponent> ReadComponent(const QByteArray &line) {
    static const QRegularExpression begin("c?\\d");
    const qsizetype start = QString::fromLatin1(line).indexOf(begin);
    if (start < 0) return {};
    const QList<QByteArray> fields = line.mid(start).simplified().split(' ');
    if (fields.size() < 5) return {};
    const bool isHigh = fields[0].startsWith('c');
    const int seg = isHigh ? uint8_t(Number(fields[0].mid(1))) + 99 : Number(fields[0]);
    return PanelComponent{uint8_t(seg),
                          uint8_t(Number(fields[1])),
                          int16_t(Number(fields[2])),
                          int16_t(Number(fields[3])),
                          int16_t(Number(fields[4])),
                          int16_t(fields.size() > 5 ? Number(fields.last()) : 0)};
}

// ---- Read

QString PanelFileName(const QString &name) {
    return AsOnDisk(ExtensionOf(name).toUpper() == ".LCD" ? name : WithExtension(name, ".LCD"));
}

static TMessageBox BadFormat(const QString &path, const QByteArray &found, const QByteArray &signature) {
    return {{},
            QString("Bad Format (file=%1,sign=%2) : \"%3\" !")
                .arg(QString::fromLatin1(found.left(40)).simplified(), QString::fromLatin1(signature),
                     QDir::toNativeSeparators(path))};
}

std::optional<TMessageBox> ReadPanel(const QString &path, const LcdChipInfo &chip, size_t patternCount,
                                     TPanel &panel) {
    const std::optional<QByteArray> content = ReadFile(path);
    if (!content || path.toUtf8().size() > MaxPath)
        return TMessageBox{QDir::toNativeSeparators(path), "Open failed"};
    const QByteArray signature = Signature(chip), start = content->left(SignatureLength);
    if (start.compare(signature.left(SignatureLength), Qt::CaseInsensitive) != 0)
        return BadFormat(path, start, signature);

    TPanel read;
    const QList<QByteArray> lines = content->split('\n');
    for (const QByteArray &line : lines.mid(1)) {
        if (line.startsWith(';') || line.startsWith('*')) continue;
        // Panels of Pixmira have the same extension, but they separate the numbers with commas.
        if (line.contains(',')) return BadFormat(path, line.trimmed(), signature);
        std::optional<PanelComponent> component = ReadComponent(line);
        if (!component) continue;
        const int last = std::max(0, int(patternCount) - 1);
        component->Pattern = int16_t(std::clamp<int>(component->Pattern, 0, last));
        read.Components.push_back(*component);
    }
    if (read.Components.size() > TPanel::MaxComponents) return TooManyComponents();

    const QString pictureFile = FindFile(WithExtension(path, ".LBF"));
    if (!pictureFile.isEmpty()) {
        const std::optional<QByteArray> bytes = ReadFile(pictureFile);
        const std::optional<TPictures> pictures = bytes ? TPictures::FromBytes(*bytes) : std::nullopt;
        if (!pictures) return BadFormat(pictureFile, bytes.value_or(QByteArray()).left(2).toHex(), "LBF");
        read.Pictures = *pictures;
    }
    panel = std::move(read);
    return {};
}

static QByteArray LinesOf(const PanelComponent &component) {
    return SegText(component.Seg) + " " + QByteArray::number(component.Com);
}

bool WereSavedTogether(const QString &path, const TPanel &panel) {
    QByteArray lines = "\n";
    for (const PanelComponent &component : panel.Components) {
        if (component.Bitmap && !panel.Pictures.Find(component.Bitmap)) return false;
        lines += LinesOf(component) + "\n";
    }
    std::optional<QByteArray> lineFile = ReadFile(FindFile(WithExtension(path, ".CFG")));
    return !lineFile || lineFile->replace('\r', "").endsWith(lines);
}

// ---- Write

QString OtherFileToReplace(const QString &path) {
    // The panel may have been saved for another chip, so any chip name is accepted: "Corvo01V0.10".
    static const QRegularExpression signature("\\A\\S+V\\d+\\.\\d\\d\\s",
                                              QRegularExpression::CaseInsensitiveOption);
    const QString file = QFileInfo(FindFile(WithExtension(path, ".CFG"))).canonicalFilePath();
    const QString content = QString::fromLatin1(ReadFile(file).value_or(QByteArray()));
    return content.isEmpty() || signature.match(content).hasMatch() ? QString() : file;
}

std::optional<TMessageBox> WritePanel(const QString &path, const LcdChipInfo &chip, const TPanel &panel) {
    const auto siblingFile = [&](const char *extension) { return AsOnDisk(WithExtension(path, extension)); };
    QByteArray components = Signature(chip) + "\r\n", lines = components;
    for (const PanelComponent &component : panel.Components) {
        lines += LinesOf(component) + "\r\n";
        components += LinesOf(component);
        for (int value : {component.X, component.Y, component.Pattern, component.Bitmap})
            components += " " + QByteArray::number(value);
        components += "\r\n";
    }
    // The components are written last, so that everything they refer to already exists.
    std::vector<std::pair<QString, QByteArray>> files{{siblingFile(".CFG"), lines}};
    if (!panel.Pictures.IsEmpty()) files.emplace_back(siblingFile(".LBF"), panel.Pictures.ToBytes());
    files.emplace_back(path, components);
    const QString failed = path.toUtf8().size() > MaxPath ? path : WriteFilesTogether(files);
    if (failed.isEmpty()) return {};
    return TMessageBox{{}, QString("File %1 create failure !").arg(QDir::toNativeSeparators(failed))};
}
