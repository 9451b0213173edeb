#pragma once

#include <QByteArray>
#include <QStringList>

#include <optional>

// Writes beside the target and renames when complete. False leaves an existing file as it was.
[[nodiscard]] bool WriteFile(const QString &path, const QByteArray &content);

// For a file that is made anew, in a folder that may come from elsewhere: writers follow a link, also to
// where there is no file yet, and nobody would be asked. False when one stays.
[[nodiscard]] bool RemoveDanglingLink(const QString &path);

// Files that belong together: all are complete before the first one takes its place. Gives the path of the
// one that could not be written, "" when there is none.
[[nodiscard]] QString WriteTogether(const std::vector<std::pair<QString, QByteArray>> &contents);

// Nothing when the file is missing, cannot be read to its end, or is no ordinary file.
std::optional<QByteArray> ReadFile(const QString &path);

// Files that people wrote are UTF-8 when they are valid UTF-8, else in the code page of the user's
// language; they are written back in the encoding that they were read in. Under English the desktop's
// language counts, too, and Chinese shows by itself.
struct TEncodedText {
    QString Text;
    QByteArray Encoding =
        "UTF-8"; // "UTF-8", "UTF-8 BOM", "UTF-16LE", "UTF-16BE", or a code page such as "GB18030"
};

// In place of a language index: a file of the program's own, which is no source in anybody's language.
constexpr unsigned OwnFile = 3;

// The code page of a language index: 0 windows-1252, 1 GB18030, 2 Big5.
QByteArray CodePageOfLanguage(unsigned language);

TEncodedText DecodeText(const QByteArray &content, unsigned language);

// The lines of a text file, whatever ends them. Nothing when the file cannot be read.
std::optional<QStringList> ReadLines(const QString &path, unsigned language);

// Nothing when a character does not exist in the encoding: the caller then asks or takes UTF-8.
std::optional<QByteArray> EncodeText(const TEncodedText &text);
