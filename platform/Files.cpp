#include "platform/Files.h"

#include "platform/AtomicFileWriter.h"

#include <QFile>
#include <QFileInfo>
#include <QLocale>
#include <QRegularExpression>
#include <QStringDecoder>
#include <QStringEncoder>

#include <algorithm>
#include <filesystem>
#include <memory>

bool WriteFile(const QString &path, const QByteArray &content) {
    // Reads the type only once. If a network disk failed between two calls, a source file could be mistaken
    // for a device, and would lose its content.
    std::error_code none;
    const auto target = std::filesystem::status(QFile::encodeName(path).toStdString(), none);
    if (std::filesystem::is_other(target)) {
        // Devices such as /dev/null are written directly, because a new file must not replace them. Pipes are
        // refused, because they can block this program forever.
        QFile device(path);
        return !std::filesystem::is_fifo(target) &&
               device.open(QIODevice::WriteOnly | QIODevice::Unbuffered) &&
               device.write(content) == content.size();
    }
    TAtomicFileWriter file(path);
    return file.open(QIODevice::WriteOnly) && file.write(content) == content.size() && file.commit();
}

bool RemoveDanglingLink(const QString &path) {
    const QFileInfo file(path);
    return !file.isSymLink() || file.exists() || QFile::remove(path);
}

QString WriteFilesTogether(const std::vector<std::pair<QString, QByteArray>> &contents) {
    std::vector<std::unique_ptr<TAtomicFileWriter>> files;
    for (const auto &[path, content] : contents) {
        TAtomicFileWriter &file = *files.emplace_back(std::make_unique<TAtomicFileWriter>(path));
        if (!file.open(QIODevice::WriteOnly) || file.write(content) != content.size() || !file.Store())
            return path;
    }
    // The content is on the disk already, so the files can be replaced quickly.
    for (const auto &file : files)
        if (!file->QSaveFile::commit()) return file->fileName();
    return {};
}

std::optional<QByteArray> ReadFile(const QString &path) {
    QFile file(path);
    // Only regular files are read: a device may never end, and a pipe can block this program forever.
    if (!QFileInfo(path).isFile() || !file.open(QIODevice::ReadOnly)) return {};
    QByteArray content = file.readAll();
    if (file.error() != QFileDevice::NoError) return {};
    return content;
}

QByteArray CodePageOfLanguage(unsigned language) {
    if (language == 1) return "GB18030";
    return language == 2 ? "Big5" : "windows-1252";
}

static const struct {
    const char *Encoding, *ByteOrderMark, *Codec;
} MarkedEncodings[] = {{"UTF-8 BOM", "\xEF\xBB\xBF", "UTF-8"},
                       {"UTF-16LE", "\xFF\xFE", "UTF-16LE"},
                       {"UTF-16BE", "\xFE\xFF", "UTF-16BE"}};

// Decodes a text. Returns nothing if encoding it again would not produce exactly the same bytes, because the
// file will be saved in the encoding that is detected here.
static std::optional<TEncodedText> DecodeAs(const char *codec, const QByteArray &encoding,
                                            const QByteArray &content, const QByteArray &mark = {}) {
    QStringDecoder decoder(codec, QStringConverter::Flag::ConvertInitialBom);
    TEncodedText text{decoder(content.mid(mark.size())), encoding};
    if (!decoder.isValid() || decoder.hasError() || EncodeText(text) != content) return {};
    return text;
}

static unsigned LanguageOfDesktop() {
    const QLocale locale;
    if (locale.language() != QLocale::Chinese) return 0;
    return locale.script() == QLocale::TraditionalHanScript ? 2 : 1;
}

// Returns true if a valid UTF-8 text is probably in a Chinese code page. Some Chinese words happen to be
// valid UTF-8: the word for "stop" becomes U+0363 U+05B9. Returns false if the text also contains characters
// that are common in UTF-8 texts, such as "é", a single "μ", or two letters of the same alphabet ("μΩ").
static bool IsMisreadChinese(const QByteArray &content) {
    static const QRegularExpression words(
        R"(\A[\x00-\x7F]*+(((?!([\xCE-\xD7]).\3)(?:[\xC4-\xD7][\xA1-\xBF]){2,}+|[\xC4-\xCD][\xA1-\xBF]))"
        R"([\x00-\x7F]*+)++\z)");
    return words.match(QString::fromLatin1(content)).hasMatch();
}

// Returns true if the content may be Chinese: many of its non-ASCII bytes follow a different non-ASCII byte.
// This is rare in European words, and in tables made of DOS line characters, which repeat the same byte.
static bool MayBeChinese(const QByteArray &content) {
    qsizetype nonAscii = 0, adjacent = 0;
    for (qsizetype i = 0; i < content.size(); ++i) {
        if (uchar(content[i]) < 0x80) continue;
        ++nonAscii;
        adjacent += i > 0 && uchar(content[i - 1]) >= 0x80 && content[i - 1] != content[i];
    }
    return 4 * adjacent > nonAscii;
}

// Returns the share of the non-ASCII text, from 0 to 1, that consists of two or more common Chinese
// characters in a row. "commonCharacter" is a regular expression for such a character. Most files are valid
// in both Chinese code pages, but in the wrong code page, many of their characters are rare ones.
static double ShareOfCommonCharacters(const QByteArray &content, const char *commonCharacter) {
    const QRegularExpression characters(QString("((?:%1){2,}+)|[\\x80-\\xFF].").arg(commonCharacter),
                                        QRegularExpression::DotMatchesEverythingOption);
    qsizetype all = 0, inRuns = 0;
    for (const auto &match : characters.globalMatch(QString::fromLatin1(content))) {
        all += match.capturedLength();
        inRuns += match.capturedLength(1);
    }
    return all ? double(inRuns) / all : 0;
}

// Returns the language in whose code page the content is written. It may differ from the user's language,
// because source files may come from other countries.
static unsigned DetectLanguage(QByteArray content, unsigned language) {
    if (language > 2 || (language == 0 && !MayBeChinese(content))) return language;
    // Lines such as "────" consist of bytes that would be common characters in the other code page. They are
    // ignored if there is other text, which shows the code page more clearly.
    static const QRegularExpression repeated("([\\x80-\\xFF].)\\1{2,}"), word("[\\x80-\\xFF]{4}");
    const QString other = QString::fromLatin1(content).remove(repeated);
    if (other.contains(word)) content = other.toLatin1();
    // In GB18030, the bytes A4 to A9 begin Greek letters and box-drawing characters. In Big5, they begin the
    // most common Chinese characters. So they only indicate GB18030 if this is the code page of the user's
    // language.
    const double simplified = ShareOfCommonCharacters(
        content, language == 1 ? "[\\xA1-\\xA9\\xB0-\\xD7][\\xA1-\\xFE]|[\\xA8\\xA9][\\x40-\\xA0]"
                               : "[\\xA1-\\xA3\\xB0-\\xD7][\\xA1-\\xFE]");
    const double traditional = ShareOfCommonCharacters(
        content, "[\\xA1-\\xC5][\\x40-\\x7E\\xA1-\\xFE]|\\xC6[\\x40-\\x7E\\xA1-\\xAA]");
    if (language == 0 && std::max(simplified, traditional) <= 0.5) return 0;
    if (simplified == traditional) return language == 2 ? 2 : 1;
    return simplified > traditional ? 1 : 2;
}

// The bytes 80 to FF of incomplete characters become the private characters U+F850 to U+F8CF. Big5 itself
// uses most of the other private characters.
constexpr char16_t IncompleteOffset = 0xF850 - 0x80;

// The encoding of a UTF-8 file with incomplete characters. It needs its own name, because a valid UTF-8 file
// may contain the same private characters, which must not be converted to single bytes.
constexpr char IncompleteUtf8[] = "incomplete UTF-8";

// Returns true if fewer than one in 16 non-ASCII bytes are invalid in UTF-8. Texts in other encodings contain
// many more invalid bytes, or none at all. The exception is a Chinese text that often repeats a word whose
// bytes are valid UTF-8. Such a text has one of these properties:
// - All non-ASCII bytes form Chinese characters, and none of these characters looks like a UTF-8 "é" before
//   an ASCII letter.
// - At least half of the non-ASCII text consists of such words. In UTF-8, each of their characters would be a
//   letter of a different alphabet than the next character.
static bool IsMostlyUtf8(const QByteArray &content) {
    static const QRegularExpression chinese(
        R"(\A(?:[\x00-\x7F]|(?!\xC3[\xA1-\xBF][\x00-\x7F])[\xA1-\xF7][\xA1-\xFE])*+\z)");
    const auto isAscii = [](char c) { return uchar(c) < 0x80; };
    const auto nonAscii = content.size() - std::count_if(content.begin(), content.end(), isAscii);
    return 16 * QString::fromUtf8(content).count(QChar::ReplacementCharacter) < nonAscii &&
           !chinese.match(QString::fromLatin1(content)).hasMatch() &&
           ShareOfCommonCharacters(content, R"(([\xC4-\xD7])[\xA1-\xBF](?!\g{-1}))") < 0.5;
}

// Decodes a text that contains incomplete or unassigned characters. For example, another editor has deleted
// half of a character, a compiler has split the long lines in its listing, or a Big5 file contains a line in
// UTF-8. EncodeText() converts these characters back.
static TEncodedText DecodeDamaged(const QByteArray &content, const QByteArray &encoding) {
    const bool isUtf8 = encoding == IncompleteUtf8;
    const char *character =
        isUtf8 ? R"((?:[\xC2-\xDF]|\xE0[\xA0-\xBF]|[\xE1-\xEC\xEE\xEF][\x80-\xBF]|\xED[\x80-\x9F]|)"
                 R"(\xF0[\x90-\xBF][\x80-\xBF])[\x80-\xBF])"
               : R"([\x81-\xFE](?:[@-~\x80-\xFE]|\d[\x81-\xFE]\d))";
    const QRegularExpression parts(QString(R"([\x00-\x7F]++|%1|.)").arg(character),
                                   QRegularExpression::DotMatchesEverythingOption);
    const char *codec = isUtf8 ? "UTF-8" : encoding.constData();
    QStringDecoder decoder(codec, QStringDecoder::Flag::ConvertInitialBom);
    QStringEncoder encoder(codec);
    TEncodedText text{{}, encoding};
    for (const auto &part : parts.globalMatch(QString::fromLatin1(content))) {
        const QByteArray bytes = part.captured().toLatin1();
        const QString decoded = bytes.size() > 1 ? decoder(bytes) : QString();
        if (QByteArray(encoder(decoded)) == bytes)
            text.Text += decoded;
        else
            for (const char byte : bytes)
                text.Text += QChar(uchar(byte) < 0x80 ? uchar(byte) : IncompleteOffset + uchar(byte));
    }
    return text;
}

TEncodedText DecodeText(const QByteArray &content, unsigned language) {
    for (auto &form : MarkedEncodings)
        if (content.startsWith(form.ByteOrderMark))
            if (auto text = DecodeAs(form.Codec, form.Encoding, content, form.ByteOrderMark)) return *text;
    if (language == 0) language = LanguageOfDesktop();
    const bool isChinese = language == 1 || language == 2;
    const auto utf8 = DecodeAs("UTF-8", "UTF-8", content);
    if (utf8 && !(isChinese && IsMisreadChinese(content))) return *utf8;
    if (!utf8 && IsMostlyUtf8(content))
        if (auto text = DecodeDamaged(content, IncompleteUtf8); EncodeText(text) == content) return text;
    const QByteArray codePage = CodePageOfLanguage(DetectLanguage(content, language));
    if (auto text = DecodeAs(codePage, codePage, content)) return *text;
    const QByteArray own = CodePageOfLanguage(language); // DetectLanguage() may have suggested another one
    if (auto text = isChinese ? DecodeAs(own, own, content) : std::nullopt) return *text;
    if (utf8) return *utf8;
    if (DetectLanguage(content, 0) != 0)
        if (auto text = DecodeDamaged(content, codePage); EncodeText(text) == content) return text;
    return DecodeAs("windows-1252", "windows-1252", content)
        .value_or(TEncodedText{QString::fromLatin1(content), "ISO-8859-1"});
}

std::optional<QStringList> ReadLines(const QString &path, unsigned language) {
    std::optional<QByteArray> content = ReadFile(path);
    if (!content) return {};
    QString text = DecodeText(*content, language).Text;
    QStringList lines = text.replace("\r\n", "\n").replace('\r', '\n').split('\n');
    if (lines.last().isEmpty()) lines.removeLast();
    return lines;
}

std::optional<QByteArray> EncodeText(const TEncodedText &text) {
    QByteArray mark, codec = text.Encoding;
    for (auto &form : MarkedEncodings)
        if (text.Encoding == form.Encoding) {
            mark = form.ByteOrderMark;
            codec = form.Codec;
        }
    const bool isIncompleteUtf8 = codec == IncompleteUtf8;
    QStringEncoder encoder(isIncompleteUtf8 ? "UTF-8" : codec.constData());
    if (!encoder.isValid()) return {};
    static const QRegularExpression incomplete("[\\x{F850}-\\x{F8CF}]"); // see DecodeDamaged()
    QByteArray content;
    qsizetype from = 0;
    if (codec == "GB18030" || codec == "Big5" || isIncompleteUtf8)
        for (const auto &match : incomplete.globalMatch(text.Text)) {
            content += encoder(QStringView(text.Text).mid(from, match.capturedStart() - from));
            content += char(match.captured()[0].unicode() - IncompleteOffset);
            from = match.capturedEnd();
        }
    content += encoder(QStringView(text.Text).mid(from));
    if (encoder.hasError()) return {};
    // In Chinese code pages, an incomplete character must not merge with text that the user has typed after
    // it. In UTF-8, it can only merge with its other half, which restores the character.
    if (from > 0 && !isIncompleteUtf8 && DecodeDamaged(content, codec).Text != text.Text) return {};
    return mark + content;
}
