#include "ide/chip/HexFile.h"

#include "platform/Dialogs.h"
#include "platform/Files.h"
#include "platform/Paths.h"
#include "tools/common/HexRecord.h"

#include <QFileInfo>

#include <algorithm>

static bool Fail(const QString &message) {
    ShowMessageBox({}, message);
    return false;
}

bool THexFile::Open(const QString &path, bool isLarge) {
    QString extension = ExtensionOf(path).toLower();
    if (!QFileInfo::exists(path)) return Fail("File is not exists.");
    if (extension == ".hex") return LoadIntelHex(path, isLarge);
    if (extension == ".bin" || extension == ".mtp") return LoadBinary(path);
    return Fail("File format not supported.");
}

bool THexFile::LoadBinary(const QString &path) {
    auto content = ReadFile(path);
    if (!content) return Fail("File is not exists.");
    Stream = *content;
    return true;
}

namespace {

// Returns the position of the record's data in the image, in bytes. HEX files from this IDE have one record
// for each word, and the addresses count words. In records of any other length, the address counts bytes.
int OffsetOf(const THexRecord &record) {
    return record.Data.size() == 2 ? record.Address * 2 : record.Address;
}

bool IsOverRange(const THexRecord &record, int imageSize) {
    return LeavesFirst64K(record) || OffsetOf(record) >= imageSize ||
           (record.Type == 0 && OffsetOf(record) + int(record.Data.size()) > imageSize);
}

const char *MessageOf(THexError error, const THexRecord &record, int imageSize) {
    if (error == THexError::StartSymbol) return "Hex has incorrect start symbol, line: ";
    if (error == THexError::Checksum) return "Hex line checksum error, line: ";
    if (IsOverRange(record, imageSize)) return "Hex address over range, line: ";
    if (error == THexError::Length) return "Hex format error, line: ";
    return nullptr;
}

} // namespace

bool THexFile::LoadIntelHex(const QString &path, bool isLarge) {
    const int imageSize = isLarge ? 0x20000 : 0x10000;
    auto content = ReadFile(path);
    if (!content) return Fail("File is not exists.");
    QByteArray image;
    while (image.size() < imageSize)
        image += "\xFF\x3F";

    int end = 0, number = 0;
    bool isComplete = true;
    for (const QByteArray &line : content->replace("\r\n", "\n").replace('\r', '\n').split('\n')) {
        ++number;
        if (line.isEmpty()) continue;
        THexRecord record;
        THexError error = ReadHexRecord({line.constData(), std::size_t(line.size())}, record);
        if (const char *message = MessageOf(error, record, imageSize)) {
            isComplete = Fail(message + QString::number(number));
            break;
        }
        if (record.Type == 1) break;
        if (record.Type != 0) continue;
        std::copy(record.Data.begin(), record.Data.end(), image.begin() + OffsetOf(record));
        end = std::max(end, OffsetOf(record) + int(record.Data.size()));
    }
    Stream = image.left((end + 1) / 2 * 2); // rounds up to whole words
    return isComplete;
}

bool THexFile::CheckLineSum(const QByteArray &line) const {
    THexRecord record;
    return ReadHexRecord(":" + line.mid(1).toStdString(), record) != THexError::Checksum;
}
