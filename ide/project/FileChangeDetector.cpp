#include "ide/project/FileChangeDetector.h"

#include "platform/Files.h"

// Reads the size and times of the file before its content. If another program writes the file in between,
// TakeNewVersion() will notice the difference.
TFileChangeDetector::TFileChangeDetector(const QString &path) : m_Path(path) {
    m_Stamp.TakePossibleChange(path);
    m_Seen = ReadFile(path);
    m_Content = m_Seen.value_or(QByteArray());
}

TFileChangeDetector::TFileChangeDetector(const QString &path, const QByteArray &written)
    : TFileChangeDetector(path) {
    if (m_Content == written) return;
    m_Content = written;
    ReportAgain();
}

bool TFileChangeDetector::IsChanged() const { return ReadFile(m_Path).value_or(m_Content) != m_Content; }

bool TFileChangeDetector::TakeNewVersion() {
    if (!m_Stamp.TakePossibleChange(m_Path)) return false;
    const auto content = ReadFile(m_Path);
    const bool isNewVersion = content && content != m_Seen;
    m_Seen = content;
    return isNewVersion;
}

void TFileChangeDetector::ReportAgain() {
    m_Stamp = {};
    m_Seen.reset();
}
