#pragma once

#include <QString>
#include <QStringList>

#include <vector>

// A settings file. Order, comments and unknown keys survive; letter case does not matter.
// A value that cannot be read as asked gives the default.
class TIniFile {
public:
    explicit TIniFile(const QString &path); // a missing file is an empty one

    QStringList Keys(const QString &section) const;

    QString ReadString(const QString &section, const QString &key, const QString &otherwise = {}) const;
    int ReadInteger(const QString &section, const QString &key, int otherwise) const; // also "0x10" and "$10"
    bool ReadBool(const QString &section, const QString &key, bool otherwise) const;  // "1" and "0"

    void WriteString(const QString &section, const QString &key, const QString &value);
    void WriteInteger(const QString &section, const QString &key, int value);
    void WriteBool(const QString &section, const QString &key, bool value);

    [[nodiscard]] bool Save() const;

private:
    // A line of the file with its end; comments, blank lines and what is no "key=value" have an empty key.
    struct TLine {
        QString Text, Section, Key, Value;
    };
    const TLine *Find(const QString &section, const QString &key) const;

    QString m_Path, m_LineEnd = "\n";
    QByteArray m_Encoding;
    bool m_CanSave; // not over a file that could not be read
    std::vector<TLine> m_Lines;
};
