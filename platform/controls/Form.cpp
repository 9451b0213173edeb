#include "platform/controls/Form.h"

#include <QApplication>
#include <QKeyEvent>
#include <QScreen>
#include <QWindow>

TForm::TForm(QWidget *parent) : QDialog(parent) {}

int TForm::ShowModal() {
    FormShow();
    return TDialogs::Current().RunForm(*this, [this] { return Run(); });
}

int TForm::Run() {
    // Forms live as long as the program and have no parent; without an owner window they could open
    // behind the main window.
    if (QWidget *active = QApplication::activeWindow(); active && active != this) {
        winId();
        windowHandle()->setTransientParent(active->windowHandle());
    }
    return exec();
}

void TForm::showEvent(QShowEvent *event) {
    if (!event->spontaneous()) {
        if (!isModal()) FormShow();
        Centre();
        qApp->installEventFilter(this);
    }
}

void TForm::hideEvent(QHideEvent *event) {
    if (!event->spontaneous()) qApp->removeEventFilter(this);
    QDialog::hideEvent(event);
}

void TForm::Centre() {
    const QRect room = screen()->availableGeometry();
    const QPoint corner = room.center() - rect().center();
    move(std::max(corner.x(), room.left()), std::max(corner.y(), room.top()));
}

bool TForm::eventFilter(QObject *watched, QEvent *event) {
    // A key goes to the control with the focus first and then up through its parents: ask once.
    QWidget *first = focusWidget() ? focusWidget() : this;
    if (event->type() == QEvent::KeyPress && watched == first && !QApplication::activePopupWidget())
        return FormShortCut(static_cast<QKeyEvent &>(*event));
    return QDialog::eventFilter(watched, event);
}

bool TForm::FormShortCut(const QKeyEvent &key) {
    if (key.key() != Qt::Key_Escape) return false;
    reject();
    return true;
}
