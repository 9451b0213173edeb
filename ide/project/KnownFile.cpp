#include "ide/project/KnownFile.h"

#include "platform/Files.h"

#include <QFileInfo>

static QDateTime AgeOf(const QString &path) { return QFileInfo(path).lastModified(); }

// The age before the content: what is written meanwhile is noticed afterwards.
TKnownFile::TKnownFile(const QString &path)
    : m_Path(path), m_Age(AgeOf(path)), m_Content(ReadFile(path).value_or(QByteArray())) {}

TKnownFile::TKnownFile(const QString &path, const QByteArray &written) : TKnownFile(path) {
    if (m_Content == written) return;
    m_Content = written;
    m_Age = {};
}

bool TKnownFile::IsChanged() const { return ReadFile(m_Path).value_or(m_Content) != m_Content; }

bool TKnownFile::IsWritten() {
    const QDateTime age = AgeOf(m_Path);
    return std::exchange(m_Age, age) != age;
}
