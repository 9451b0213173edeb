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

TForm::TForm(QWidget *parent) : QDialog(parent) {}

int TForm::ShowModal() {
    if (focusWidget()) focusWidget()->clearFocus(); // else Enter would press the button that was used last
    FormShow();
    return TDialogs::Current().RunForm(*this, [this] { return Run(); });
}

// Without a display Qt can call a hidden window active, and two forms would own each other. A splash screen
// goes by itself. And a program can have to ask while another one has the keyboard.
QWidget *OwnerOf(const QWidget *window) {
    const auto isOwner = [=](const QWidget *other) {
        return other && other != window && other->isVisible() && other->windowType() != Qt::SplashScreen;
    };
    if (isOwner(QApplication::activeWindow())) return QApplication::activeWindow();
    for (QWidget *other : QApplication::topLevelWidgets())
        if (isOwner(other) && other->windowType() == Qt::Window) return other;
    return nullptr;
}

int TForm::Run() {
    // Forms live as long as the program and have no parent; without an owner window they could open
    // behind the main window.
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

// On a low screen a form gets smaller, and one that cannot is scrolled.
void TForm::FitScreen() {
    const int title = style()->pixelMetric(QStyle::PM_TitleBarHeight);
    const QSize room =
        screen()->availableSize() - QSize(0, 2 * title); // centred, it has room above and below
    if (layout() && layout()->totalMinimumSize().height() > room.height()) {
        auto *controls = new QWidget;
        controls->setLayout(layout());
        auto *area = new QScrollArea;
        area->setFrameShape(QFrame::NoFrame);
        area->setWidgetResizable(true);
        area->setWidget(controls);
        auto *rows = new QVBoxLayout(this);
        rows->setContentsMargins({});
        rows->addWidget(area);
        area->show();
        rows->activate();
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
    for (const QLabel *label : window.findChildren<QLabel *>()) // Qt looks for no label of a list
        if (auto *list = qobject_cast<QAbstractItemView *>(label->buddy()))
            list->setAccessibleName(label->text());
}
