#pragma once

#include <QPointer>
#include <QRect>

class QPainter;
class TSynEdit;

// Follows one editor: learns which lines come and go, and paints over the editor. Either may be deleted
// first.
class TSynEditPlugin {
public:
    explicit TSynEditPlugin(TSynEdit *editor);
    virtual ~TSynEditPlugin();

    TSynEdit *Editor() const { return m_Editor; }

    // The key pressed last before a selection was deleted: the low byte of a virtual-key code (46 Delete,
    // 8 Backspace) or of a character. 0 until then.
    char GetKeyValue() const { return fKeyValue; }
    void SetKeyValue(char key) { fKeyValue = key; }

    // Lines count from 1. The canvas covers the whole editor, gutter included.
    virtual void AfterPaint(QPainter & /*canvas*/, const QRect & /*clip*/, int /*firstLine*/,
                            int /*lastLine*/) {}
    virtual void LinesInserted(int /*firstLine*/, int /*count*/) {}
    virtual void LinesDeleted(int /*firstLine*/, int /*count*/) {}

private:
    QPointer<TSynEdit> m_Editor;
    char fKeyValue = 0;

    Q_DISABLE_COPY(TSynEditPlugin)
};
