#include "platform/IniFile.h"

#include "platform/Files.h"
#include "platform/Numbers.h"

#include <QFileInfo>

#include <algorithm>

static bool Same(const QString &a, const QString &b) { return a.compare(b, Qt::CaseInsensitive) == 0; }

// Replaces line breaks in a value, because the text after them would become another line of the file.
static QString LineBreaksAsBlanks(QString text) { return text.replace('\r', ' ').replace('\n', ' '); }

TIniFile::TIniFile(const QString &path) : m_Path(path) {
    auto content = ReadFile(path);
    m_CanSave = content || !QFileInfo::exists(path);
    TEncodedText file = DecodeText(content.value_or(QByteArray()), OwnFile);
    m_Encoding = file.Encoding;

    QString section;
    for (qsizetype start = 0, end; start < file.Text.size(); start = end) {
        end = file.Text.indexOf('\n', start) + 1;
        if (end == 0) end = file.Text.size();
        QString text = file.Text.mid(start, end - start), line = text.trimmed();
        qsizetype equals = line.indexOf('=');
        if (line.startsWith('['))
            m_Lines.push_back({text, section = line.mid(1, line.lastIndexOf(']') - 1).trimmed(), {}, {}});
        else if (line.startsWith(';') || equals < 1)
            m_Lines.push_back({text, section, {}, {}});
        else
            m_Lines.push_back({text, section, line.left(equals).trimmed(), line.mid(equals + 1).trimmed()});
    }
    if (!m_Lines.empty() && m_Lines.front().Text.endsWith("\r\n")) m_LineEnd = "\r\n";
}

const TIniFile::TLine *TIniFile::Find(const QString &section, const QString &key) const {
    auto found = std::find_if(m_Lines.begin(), m_Lines.end(), [&](const TLine &line) {
        return !line.Key.isEmpty() && Same(line.Key, key) && Same(line.Section, section);
    });
    return found == m_Lines.end() ? nullptr : &*found;
}

QStringList TIniFile::Keys(const QString &section) const {
    QStringList keys;
    for (const TLine &line : m_Lines)
        if (!line.Key.isEmpty() && Same(line.Section, section)) keys << line.Key;
    return keys;
}

QString TIniFile::ReadString(const QString &section, const QString &key, const QString &otherwise) const {
    const TLine *line = Find(section, key);
    return line ? line->Value : otherwise;
}

int TIniFile::ReadInteger(const QString &section, const QString &key, int otherwise) const {
    const TLine *line = Find(section, key);
    return line ? ReadNumber(line->Value).value_or(otherwise) : otherwise;
}

bool TIniFile::ReadBool(const QString &section, const QString &key, bool otherwise) const {
    return ReadInteger(section, key, otherwise) != 0;
}

void TIniFile::WriteString(const QString &section, const QString &key, const QString &value) {
    TLine line{key + "=" + LineBreaksAsBlanks(value) + m_LineEnd, section, key, LineBreaksAsBlanks(value)};
    if (const TLine *old = Find(section, key)) {
        if (old->Value != line.Value) m_Lines[old - m_Lines.data()] = line;
        return;
    }
    if (!m_Lines.empty() && !m_Lines.back().Text.endsWith('\n')) m_Lines.back().Text += m_LineEnd;

    // The new line is inserted after the last line of the section that is not blank.
    auto last = std::find_if(m_Lines.rbegin(), m_Lines.rend(), [&](const TLine &other) {
        return Same(other.Section, section) && !other.Text.trimmed().isEmpty();
    });
    if (last == m_Lines.rend()) {
        m_Lines.push_back({"[" + section + "]" + m_LineEnd, section, {}, {}});
        last = m_Lines.rbegin();
    }
    m_Lines.insert(last.base(), line);
}

void TIniFile::WriteInteger(const QString &section, const QString &key, int value) {
    WriteString(section, key, QString::number(value));
}

void TIniFile::WriteBool(const QString &section, const QString &key, bool value) {
    WriteString(section, key, value ? "1" : "0");
}

bool TIniFile::Save() const {
    QString text;
    for (const TLine &line : m_Lines)
        text += line.Text;
    return m_CanSave && WriteFile(m_Path, EncodeText({text, m_Encoding}).value_or(text.toUtf8()));
}
