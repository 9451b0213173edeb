#pragma once

#include "platform/controls/SynEditPlugin.h"

#include <QList>

// Paints a mark in the gutter of an editor next to each line with a bookmark.
class TBookmarkMarks : public TSynEditPlugin {
public:
    TBookmarkMarks(TSynEdit *editor, const QList<int> &lines) : TSynEditPlugin(editor), m_Lines(lines) {}
    void AfterPaint(QPainter &canvas, const QRect &clip, int firstLine, int lastLine) override;

private:
    QList<int> m_Lines;
};
