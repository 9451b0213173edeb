#include "platform/controls/Form.h"

#include <QAbstractItemView>
#include <QAbstractSpinBox>
#include <QApplication>
#include <QComboBox>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QScreen>
#include <QScrollArea>
#include <QStyle>
#include <QVBoxLayout>
#include <QWindow>

#include <algorithm>

TForm::TForm(QWidget *parent) : QDialog(parent) {}

int TForm::ShowModal() {
    // Removes the keyboard focus. Otherwise, Enter would press the button that was used last.
    if (focusWidget()) focusWidget()->clearFocus();
    FormShow();
    return TDialogs::Current().RunForm(*this, [this] { return Run(); });
}

// Returns the active window if possible. If the user is working in another program, no window of this program
// is active, so the function returns the main window, if it is visible. The LCD editor inside the IDE is not
// a main window: closing it does not end the program.
//
// Hidden windows are excluded: without a display, Qt may report a hidden window as the active one, and two
// forms could then own each other. Splash screens are excluded, because they close by themselves.
QWidget *OwnerOf(const QWidget *window) {
    const auto isOwner = [=](const QWidget *other) {
        return other && other != window && other->isVisible() && other->windowType() != Qt::SplashScreen;
    };
    if (isOwner(QApplication::activeWindow())) return QApplication::activeWindow();
    for (QWidget *other : QApplication::topLevelWidgets())
        if (isOwner(other) && other->windowType() == Qt::Window && other->testAttribute(Qt::WA_QuitOnClose))
            return other;
    return nullptr;
}

int TForm::Run() {
    // Most forms have no parent, which would also be their owner. Without an owner, a form could open behind
    // the main window.
    const QWidget *owner = OwnerOf(this);
    winId();
    windowHandle()->setTransientParent(owner ? owner->windowHandle() : nullptr);
    return exec();
}

void TForm::showEvent(QShowEvent *event) {
    if (!event->spontaneous()) {
        if (!isModal()) FormShow();
        SetAccessibleNames(*this);
        const bool isPlaced = m_bKeepsPosition && testAttribute(Qt::WA_Moved);
        if (const QWidget *owner = OwnerOf(this); owner && !isPlaced) setScreen(owner->screen());
        FitScreen();
        if (!isPlaced) Centre();
        qApp->installEventFilter(this);
    }
}

void TForm::hideEvent(QHideEvent *event) {
    if (!event->spontaneous()) qApp->removeEventFilter(this);
    QDialog::hideEvent(event);
}

// Makes the form small enough for the screen. If its controls need more height, it gets a scroll bar.
void TForm::FitScreen() {
    const int title = style()->pixelMetric(QStyle::PM_TitleBarHeight);
    // Leaves room for the title bar above the form. The form is centred, so the same room remains below it.
    const QSize room = screen()->availableSize() - QSize(0, 2 * title);
    if (layout() && layout()->totalMinimumSize().height() > room.height()) {
        QWidget *focused = focusWidget();
        auto *controls = new QWidget;
        controls->setLayout(layout());
        auto *area = new QScrollArea;
        area->setFrameShape(QFrame::NoFrame);
        // The scroll area must not get the keyboard focus before the controls. But if no control accepts the
        // focus, the area keeps it, so that the user can scroll with the keyboard.
        if (std::ranges::any_of(controls->findChildren<QWidget *>(),
                                [](const QWidget *control) { return control->focusPolicy() & Qt::TabFocus; }))
            area->setFocusPolicy(Qt::NoFocus);
        area->setWidgetResizable(true);
        area->setWidget(controls);
        auto *rows = new QVBoxLayout(this);
        rows->setContentsMargins({});
        rows->addWidget(area);
        area->show();
        rows->activate();
        if (focused) focused->setFocus(); // "controls" was a separate window for a moment
        resize(width() + style()->pixelMetric(QStyle::PM_ScrollBarExtent), height());
    }
    resize(size().boundedTo(room));
}

void TForm::Centre() {
    const QRect room = screen()->availableGeometry();
    const QPoint corner = room.center() - rect().center();
    move(std::max(corner.x(), room.left()), std::max(corner.y(), room.top()));
}

bool TForm::eventFilter(QObject *watched, QEvent *event) {
    // The mouse wheel scrolls the form, but does not change the combo box or number below the mouse.
    // Otherwise, users could order the wrong chip without noticing it.
    const bool isChoice = qobject_cast<QComboBox *>(watched) || qobject_cast<QAbstractSpinBox *>(watched);
    if (event->type() == QEvent::Wheel && isChoice && isAncestorOf(static_cast<QWidget *>(watched))) {
        event->ignore();
        return true;
    }
    // Qt sends a key press to the control with the keyboard focus, and then to the parents of this control.
    // FormShortCut() is only called once, for the control with the focus.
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

static bool IsField(const QWidget *control) {
    return qobject_cast<const QLineEdit *>(control) || qobject_cast<const QComboBox *>(control) ||
           qobject_cast<const QAbstractSpinBox *>(control) ||
           qobject_cast<const QAbstractScrollArea *>(control);
}

void SetAccessibleNames(const QWidget &window) {
    for (const QLayout *layout : window.findChildren<QLayout *>())
        for (int i = 1; i < layout->count(); ++i) {
            auto *label = qobject_cast<QLabel *>(layout->itemAt(i - 1)->widget());
            QWidget *field = layout->itemAt(i)->widget();
            if (label && !label->buddy() && IsField(field)) label->setBuddy(field);
        }
    // Qt does not report the label of a list to screen readers, so the label's text also becomes the name of
    // the list.
    for (const QLabel *label : window.findChildren<QLabel *>())
        if (auto *list = qobject_cast<QAbstractItemView *>(label->buddy()))
            list->setAccessibleName(label->text());
}
