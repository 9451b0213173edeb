#include "ide/variables/ui/WatchVarDlg.h"

#include "ide/texts/Notice.h"
#include "ide/texts/ui/FormParts.h"

#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>

TWatchVarDlg *WatchVarDlg = nullptr;

TWatchVarDlg::TWatchVarDlg()
    : Lab_Var(new QLabel), Lab_value(new QLabel), Var_name(new QLineEdit), Var_value(new QLineEdit),
      But_OK(new QPushButton), But_Cancel(new QPushButton) {
    Var_name->setMinimumWidth(240);
    Var_value->setEnabled(false);
    auto *grid = new QGridLayout(this);
    grid->addWidget(Lab_Var, 0, 0, Qt::AlignRight);
    grid->addWidget(Var_name, 0, 1);
    grid->addWidget(Lab_value, 1, 0, Qt::AlignRight);
    grid->addWidget(Var_value, 1, 1);
    grid->addLayout(ButtonRow({But_OK, But_Cancel}), 2, 0, 1, 2);
    connect(But_OK, &QPushButton::clicked, this, &TWatchVarDlg::But_OKClick);
    connect(But_Cancel, &QPushButton::clicked, this, &TForm::reject);
}

void TWatchVarDlg::SetTexts(const QString &name, const QString &value) {
    Var_name->setText(name);
    Var_value->setText(value);
}
QString TWatchVarDlg::GetText() const { return Var_name->text(); }

void TWatchVarDlg::FormShow() {
    ShowTexts([](quint32 language, int index) { return GetLangSmallDialogs(language, index + 7); },
              {But_Cancel, this, Lab_Var, Lab_value, But_OK});
    Var_name->selectAll();
    Var_name->setFocus();
    But_OK->setDefault(true);
}

void TWatchVarDlg::But_OKClick() {
    if (!Var_name->text().trimmed().isEmpty()) return accept();
    ShowNotice("No variable entered.");
}
