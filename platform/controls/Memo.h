#pragma once

#include <QMimeData>
#include <QPlainTextEdit>

// A field of several lines. Qt's crashes when somebody pastes from an empty clipboard.
class TMemo : public QPlainTextEdit {
protected:
    void insertFromMimeData(const QMimeData *source) override {
        if (!source->formats().isEmpty()) QPlainTextEdit::insertFromMimeData(source);
    }
};
