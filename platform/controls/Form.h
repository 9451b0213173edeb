#pragma once

#include "platform/Dialogs.h"

#include <QDialog>

// The base class of dialogs. A form can be shown several times and keeps its controls. Each time, it is
// centred on the screen of the active window. Esc and the close box close the form with the result mrCancel.
class TForm : public QDialog {
    Q_OBJECT
public:
    explicit TForm(QWidget *parent = nullptr);

    // Shows the form, waits until it is closed, and returns a TModalResult. Uses TDialogs, so that a test can
    // answer instead of the user.
    int ShowModal();
    void accept() override { done(mrOk); }
    void reject() override { done(mrCancel); }

protected:
    // Called each time before the form appears. Sets the captions in the current language, and fills the
    // controls with their values.
    virtual void FormShow() {}
    // Called for each key press before a control receives it. Returns true if the key has been handled, so
    // that no control receives it.
    virtual bool FormShortCut(const QKeyEvent &key);

    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

    // If this is true, the form is only centred the first time. After that, it opens where it was closed.
    bool m_bKeepsPosition = false;

private:
    int Run();
    void FitScreen();
    void Centre();
};

// Returns the window that should own "window": the active window, or the main window if none is active.
// Returns null if neither is visible. A form always stays in front of its owner and opens on the same screen.
// Pass null if the new window has not been created yet.
QWidget *OwnerOf(const QWidget *window);

// Sets the accessible name of each field, which screen readers read aloud: the text of the label before it,
// unless that label already belongs to another field.
void SetAccessibleNames(const QWidget &window);
