#include "segmira/GridWindow.h"

#include <QDialogButtonBox>
#include <QFormLayout>
#include <QLineEdit>
#include <QPushButton>

#include <algorithm>

constexpr int MinStep = 1, MaxStep = 32;

static int Step(const QLineEdit &edit) { return std::clamp(edit.text().toInt(), MinStep, MaxStep); }

static QLineEdit *StepEdit(int value) {
    auto *edit = new QLineEdit(QString::number(value));
    edit->setMaxLength(2);
    QObject::connect(edit, &QLineEdit::textEdited, edit, [edit](const QString &text) {
        // Leave an empty field alone, because the user is about to type a number.
        if (!text.isEmpty() && text.toInt() != Step(*edit)) edit->setText(QString::number(Step(*edit)));
    });
    return edit;
}

TGridWindow::TGridWindow(QSize grid) : m_pWidth(StepEdit(grid.width())), m_pHeight(StepEdit(grid.height())) {
    setWindowTitle("Set grid size of LCD window");
    auto *buttons = new QDialogButtonBox;
    buttons->addButton("OK (Enter)", QDialogButtonBox::AcceptRole)->setDefault(true);
    buttons->addButton("Cancel (Esc)", QDialogButtonBox::RejectRole);
    connect(buttons, &QDialogButtonBox::accepted, this, &QDialog::accept);
    connect(buttons, &QDialogButtonBox::rejected, this, &QDialog::reject);
    auto *rows = new QFormLayout(this);
    rows->addRow("Grid width (1..32)", m_pWidth);
    rows->addRow("Grid height (1..32)", m_pHeight);
    rows->addRow(buttons);
}

QSize TGridWindow::Grid() const { return {Step(*m_pWidth), Step(*m_pHeight)}; }
