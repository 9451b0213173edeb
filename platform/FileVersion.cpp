#include "platform/FileVersion.h"

#include <QCoreApplication>
#include <QFile>
#include <QFileInfo>
#include <QStringList>
#include <QtEndian>

namespace {

// Reads the version resource of a Windows program (a PE file). If the file is damaged, anything beyond its
// end is read as 0.
class TProgramFile {
public:
    explicit TProgramFile(const QByteArray &file) : m_File(file) {}

    std::optional<TFileVersion> Version() const {
        constexpr quint32 fileSignature = 0x4550, versionSignature = 0xFEEF04BD;
        constexpr quint16 format64Bit = 0x20B;
        qsizetype header = At<quint32>(0x3C), optional = header + 24;
        if (At<quint32>(header) != fileSignature) return {};
        bool is64Bit = At<quint16>(optional) == format64Bit;
        qsizetype sections = optional + At<quint16>(header + 20);
        int sectionCount = At<quint16>(header + 6);

        auto offsetOf = [&](qsizetype address) -> qsizetype {
            for (qsizetype section = sections, i = 0; i < sectionCount; ++i, section += 40) {
                qsizetype inside = address - At<quint32>(section + 12);
                if (inside >= 0 && inside < At<quint32>(section + 16))
                    return At<quint32>(section + 20) + inside;
            }
            return m_File.size();
        };
        qsizetype tree = offsetOf(At<quint32>(optional + (is64Bit ? 112 : 96) + 2 * 8));
        constexpr quint32 versionType = 16;
        qsizetype entry = 0; // the resource tree has three levels: type, name and language
        for (int level = 0; level < 3; ++level) {
            entry = Child(tree + entry, level == 0 ? versionType : 0);
            if (entry == 0) return {};
        }
        qsizetype info = offsetOf(At<quint32>(tree + entry)) + 40; // skips the resource's header and name
        if (At<quint32>(info) != versionSignature || info + 16 > m_File.size()) return {};
        return {
            {At<quint16>(info + 10), At<quint16>(info + 8), At<quint16>(info + 14), At<quint16>(info + 12)}};
    }

private:
    template <class T> T At(qsizetype offset) const {
        if (offset < 0 || offset + qsizetype(sizeof(T)) > m_File.size()) return 0;
        return qFromLittleEndian<T>(m_File.constData() + offset);
    }

    // Returns the offset of the child with this number in the resource tree, or of the first child if the
    // number is 0. Returns 0 if there is no such child.
    qsizetype Child(qsizetype folder, quint32 number) const {
        int count = At<quint16>(folder + 12) + At<quint16>(folder + 14);
        for (qsizetype entry = folder + 16; count > 0; --count, entry += 8)
            if (number == 0 || At<quint32>(entry) == number) return At<quint32>(entry + 4) & 0x7FFFFFFF;
        return 0;
    }

    const QByteArray &m_File;
};

} // namespace

std::optional<TFileVersion> FileVersionOf(const QString &programPath) {
    if (QFileInfo(programPath) == QFileInfo(QCoreApplication::applicationFilePath())) {
        QStringList parts = QString(ZENTRA_VERSION).split('.');
        return {
            {parts.value(0).toInt(), parts.value(1).toInt(), parts.value(2).toInt(), parts.value(3).toInt()}};
    }
    QFile file(programPath);
    // Only Windows programs have a version resource. They begin with "MZ".
    if (programPath.isEmpty() || !file.open(QIODevice::ReadOnly) || file.peek(2) != "MZ") return {};
    return TProgramFile(file.readAll()).Version();
}

QString VersionText(const TFileVersion &version, int numbers) {
    QStringList texts;
    for (int i = 0; i < numbers; ++i)
        texts << QString::number(version[i]);
    return texts.join('.');
}
