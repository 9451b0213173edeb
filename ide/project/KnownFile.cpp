#include "ide/project/KnownFile.h"

#include "platform/Files.h"

void TKnownFile::Know(const QString &path) {
    m_Path = path;
    m_Content = m_Told = ReadFile(path).value_or(QByteArray());
}

bool TKnownFile::IsChanged() const { return ReadFile(m_Path).value_or(m_Content) != m_Content; }

bool TKnownFile::IsNews() {
    const QByteArray content = ReadFile(m_Path).value_or(m_Content);
    return content != m_Content && std::exchange(m_Told, content) != content;
}
