#pragma once

#include <QByteArray>
#include <QStringList>

#include <optional>

// Writes a file. Any existing file is only replaced when the new content has been written completely. Returns
// false if the file could not be written; an existing file then stays unchanged.
[[nodiscard]] bool WriteFile(const QString &path, const QByteArray &content);

// Removes the file if it is a link to a missing file. Call this before you create a file in a folder that may
// come from another user: writing to such a link would create a file somewhere else without asking the user.
// Returns false if there is such a link and it cannot be removed.
[[nodiscard]] bool RemoveDanglingLink(const QString &path);

// Writes several files that belong together. "contents" consists of pairs of a path and the new content. No
// file is replaced until the new content of all files is on the disk. Returns the path of the first file that
// could not be written, or "" if all files have been written.
[[nodiscard]] QString WriteFilesTogether(const std::vector<std::pair<QString, QByteArray>> &contents);

// Returns the content of a file, or nothing if the file is missing, cannot be read to its end, or is a
// folder, a device or a pipe.
std::optional<QByteArray> ReadFile(const QString &path);

// The text of a file and its encoding, so that the file can be saved in the same encoding.
struct TEncodedText {
    QString Text;
    // "UTF-8", "UTF-8 BOM", "UTF-16LE", "UTF-16BE", "incomplete UTF-8" (a few characters are cut in half), or
    // the name of a code page such as "GB18030"
    QByteArray Encoding = "UTF-8";
};

// Pass this instead of a language to read a file that the program itself has written. If such a file is not
// UTF-8, its code page is always windows-1252, regardless of the user's language.
constexpr unsigned OwnFile = 3;

// Returns the code page of a language: "windows-1252" for 0 (English), "GB18030" for 1 (Simplified Chinese),
// "Big5" for 2 (Traditional Chinese).
QByteArray CodePageOfLanguage(unsigned language);

// Detects the encoding of a file and returns its text. A file without a byte order mark is read as UTF-8 if
// it is valid UTF-8, otherwise in the code page of "language". There are two exceptions:
// - If "language" is English, but the desktop is Chinese, the desktop's language is used instead. On other
//   desktops, Chinese text is recognised by its characters.
// - If the language is Chinese, Chinese texts are recognised even if they happen to be valid UTF-8.
TEncodedText DecodeText(const QByteArray &content, unsigned language);

// Returns the lines of a text file without their line endings, which may be "\n", "\r\n" or "\r". Returns
// nothing if the file cannot be read.
std::optional<QStringList> ReadLines(const QString &path, unsigned language);

// Returns the bytes to write into the file, or nothing if the encoding does not support all characters of the
// text. In that case, ask the user or use UTF-8.
std::optional<QByteArray> EncodeText(const TEncodedText &text);
