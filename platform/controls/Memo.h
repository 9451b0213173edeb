#pragma once

#include <QMimeData>
#include <QPlainTextEdit>

// A text field with several lines. Unlike QPlainTextEdit, it does not crash if the user pastes while the
// clipboard is empty.
class TMemo : public QPlainTextEdit {
protected:
    void insertFromMimeData(const QMimeData *source) override {
        if (!source->formats().isEmpty()) QPlainTextEdit::insertFromMimeData(source);
    }
};
