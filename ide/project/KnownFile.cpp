#include "ide/project/KnownFile.h"

#include "platform/Files.h"

// The stamp before the content: what is written meanwhile is noticed afterwards.
TKnownFile::TKnownFile(const QString &path) : m_Path(path) {
    m_Stamp.MayHaveChanged(path);
    m_Seen = ReadFile(path);
    m_Content = m_Seen.value_or(QByteArray());
}

TKnownFile::TKnownFile(const QString &path, const QByteArray &written) : TKnownFile(path) {
    if (m_Content == written) return;
    m_Content = written;
    TellAgain();
}

bool TKnownFile::IsChanged() const { return ReadFile(m_Path).value_or(m_Content) != m_Content; }

bool TKnownFile::IsWritten() {
    if (!m_Stamp.MayHaveChanged(m_Path)) return false;
    const auto content = ReadFile(m_Path);
    return std::exchange(m_Seen, content) != content && content;
}

void TKnownFile::TellAgain() {
    m_Stamp = {};
    m_Seen.reset();
}
