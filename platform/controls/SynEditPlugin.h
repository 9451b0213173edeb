#pragma once

#include <QPointer>
#include <QRect>

class QPainter;
class TSynEdit;

// The base class of objects that follow the edits in one editor and can paint over its text. The editor and
// the plug-in can be deleted in any order.
class TSynEditPlugin {
public:
    explicit TSynEditPlugin(TSynEdit *editor);
    virtual ~TSynEditPlugin();

    TSynEdit *Editor() const { return m_Editor; }

    // Returns the key that was pressed last before a selection was deleted: the low byte of its virtual-key
    // code (8: Backspace, 46: Delete), or the first UTF-8 byte of the typed character. 0 if no selection has
    // been deleted yet.
    char GetKeyValue() const { return fKeyValue; }
    void SetKeyValue(char key) { fKeyValue = key; }

    // Line numbers start at 1. AfterPaint() is called after the editor has painted some lines; the canvas
    // covers the whole editor, including the gutter. LinesDeleted() is called with a count of 0 if the user
    // deletes a selection within one line.
    virtual void AfterPaint(QPainter & /*canvas*/, const QRect & /*clip*/, int /*firstLine*/,
                            int /*lastLine*/) {}
    virtual void LinesInserted(int /*firstLine*/, int /*count*/) {}
    virtual void LinesDeleted(int /*firstLine*/, int /*count*/) {}

private:
    QPointer<TSynEdit> m_Editor;
    char fKeyValue = 0;

    Q_DISABLE_COPY(TSynEditPlugin)
};
