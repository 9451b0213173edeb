#include "ide/picc/LentFiles.h"

#include "platform/Files.h"
#include "platform/Paths.h"

#include <QDataStream>
#include <QFileInfo>

// What the user had, and what took its place.
struct TLentFile {
    bool WasThere = false;
    QByteArray Theirs, Ours;
};
using TRecord = QMap<QString, TLentFile>;

static QDataStream &operator<<(QDataStream &stream, const TLentFile &file) {
    return stream << file.WasThere << file.Theirs << file.Ours;
}
static QDataStream &operator>>(QDataStream &stream, TLentFile &file) {
    return stream >> file.WasThere >> file.Theirs >> file.Ours;
}

static QString RecordPath() { return ProgramFolder() + "PiccFiles.sav"; }

static QByteArray Content(const TRecord &record) {
    QByteArray content;
    QDataStream stream(&content, QIODevice::WriteOnly);
    stream << record;
    return content;
}

bool TLentFiles::Replace(const QMap<QString, QString> &files) {
    if (!PutBack()) return false;
    TRecord record;
    for (auto file = files.begin(); file != files.end(); ++file) {
        const auto ours = ReadFile(file.value()), theirs = ReadFile(file.key());
        m_Fault = file.key();
        if (!theirs && QFileInfo::exists(file.key())) return false;
        if (ours && ours != theirs)
            record[file.key()] = {theirs.has_value(), theirs.value_or(QByteArray()), *ours};
    }
    m_Fault.clear();
    if (record.isEmpty()) return true;
    m_Fault = RecordPath();
    if (!WriteFile(RecordPath(), Content(record)) || ReadFile(RecordPath()) != Content(record)) return false;
    for (auto file = record.begin(); file != record.end(); ++file) {
        m_Fault = file.key();
        if (!WriteFile(file.key(), file->Ours)) return false;
    }
    m_Fault.clear();
    return true;
}

// Who has changed a file meanwhile keeps the change.
bool TLentFiles::PutBack() {
    const auto content = ReadFile(RecordPath());
    if (!content) return true;
    TRecord record;
    QDataStream stream(*content);
    stream >> record;
    m_Fault = RecordPath();
    if (stream.status() != QDataStream::Ok) return false;
    for (auto file = record.begin(); file != record.end(); ++file) {
        if (ReadFile(file.key()) != file->Ours) continue;
        m_Fault = file.key();
        if (!(file->WasThere ? WriteFile(file.key(), file->Theirs) : QFile::remove(file.key()))) return false;
    }
    m_Fault = RecordPath();
    if (!QFile::remove(RecordPath())) return false;
    m_Fault.clear();
    return true;
}
