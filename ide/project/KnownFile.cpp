#include "ide/project/KnownFile.h"

#include "platform/Files.h"

#include <QFileInfo>

void TKnownFile::Know(const QString &path) {
    m_Path = path;
    m_Age = QFileInfo(path).lastModified();
    m_Content = ReadFile(path).value_or(QByteArray());
}

bool TKnownFile::IsChanged() const { return ReadFile(m_Path).value_or(m_Content) != m_Content; }

bool TKnownFile::IsNews() {
    const QDateTime age = QFileInfo(m_Path).lastModified();
    return std::exchange(m_Age, age) != age && IsChanged();
}
