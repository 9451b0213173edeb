#pragma once

#include <QString>
#include <QStringList>

#include <vector>

// A settings file. Save() keeps the order of the lines, the comments and all keys that the program does not
// know. The case of section and key names is ignored. If a value is missing, or is not a number although it
// should be, the Read functions return "otherwise".
class TIniFile {
public:
    explicit TIniFile(const QString &path); // a missing file is treated as empty

    QStringList Keys(const QString &section) const;

    QString ReadString(const QString &section, const QString &key, const QString &otherwise = {}) const;
    // Also accepts hexadecimal numbers such as "0x10" and "$10".
    int ReadInteger(const QString &section, const QString &key, int otherwise) const;
    // Returns true for any number except 0.
    bool ReadBool(const QString &section, const QString &key, bool otherwise) const;

    void WriteString(const QString &section, const QString &key, const QString &value);
    void WriteInteger(const QString &section, const QString &key, int value);
    void WriteBool(const QString &section, const QString &key, bool value);

    [[nodiscard]] bool Save() const;

private:
    // A line of the file. Text includes the line ending. Key is empty if the line does not have the
    // form "key=value".
    struct TLine {
        QString Text, Section, Key, Value;
    };
    const TLine *Find(const QString &section, const QString &key) const;

    QString m_Path, m_LineEnd = "\n";
    QByteArray m_Encoding;
    bool m_CanSave; // false if the file exists, but could not be read
    std::vector<TLine> m_Lines;
};
