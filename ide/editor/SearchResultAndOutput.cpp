#include "ide/editor/SearchResultAndOutput.h"

void TSearchResultAndOutput::AddHit(const QString &fileName, const QString &shownName, int line,
                                    const QString &text) {
    if (m_Items.size() < Capacity)
        m_Items.push_back(
            {QString("%1(%2): %3").arg(shownName, QString::number(line), text), fileName, line});
}
