#pragma once

#include "platform/Dialogs.h"

#include <QDialog>

// A form keeps its controls between showings. Each showing begins with FormShow and opens centred on the
// screen of the window in use, or where the user put it. Esc and the close box end it with mrCancel.
class TForm : public QDialog {
    Q_OBJECT
public:
    explicit TForm(QWidget *parent = nullptr);

    int ShowModal(); // gives the TModalResult; goes through TDialogs, so that a test can answer
    void accept() override { done(mrOk); }
    void reject() override { done(mrCancel); }

protected:
    virtual void FormShow() {} // sets captions in the language of the moment, fills the controls
    // A key before any control sees it; true when it is used up.
    virtual bool FormShortCut(const QKeyEvent &key);

    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override;

    bool m_bKeepsPosition = false; // centred only when it is first shown

private:
    int Run();
    void FitScreen();
    void Centre();
};

// The window in use, to which a new one belongs: the new one is never covered by it, and opens on its screen.
QWidget *OwnerOf(const QWidget *window);

// Tells screen readers what to call a window's fields: each by the label before it, unless that has a buddy.
void SetAccessibleNames(const QWidget &window);
