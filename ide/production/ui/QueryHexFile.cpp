#include "ide/production/ui/QueryHexFile.h"

#include "ide/project/ChipList.h"
#include "ide/texts/ui/FormParts.h"
#include "platform/Paths.h"

#include <QComboBox>
#include <QDir>
#include <QFileInfo>
#include <QGridLayout>
#include <QLabel>
#include <QLineEdit>
#include <QPushButton>

TForm_QueryHexFile *Form_QueryHexFile = nullptr;

QStringList ReadChipNames(const QString &caller) {
    const QString path = TUiProcess::ChipListPath();
    TChipList list;
    if (!path.isEmpty() && !list.Read(path)) {
        ShowMessageBox({}, "catch in " + caller);
        return {};
    }
    QStringList names;
    for (const _ChipList &chip : list.m_ChipList)
        names << chip.Name;
    names.sort(Qt::CaseInsensitive);
    return names;
}

TForm_QueryHexFile::TForm_QueryHexFile()
    : Label_ICSerialNo(new QLabel("IC Serial No.")), ComBox_ChipList(new QComboBox),
      Label_Note(new QLabel("Please input Hex file name to generate Package Request Form")),
      Edit_HexFileName(new QLineEdit), Button1(new QPushButton("...")), Button2(new QPushButton("OK")),
      Button3(new QPushButton("Cancel")) {
    setWindowTitle("Query Hex and IC Serial No");
    ComBox_ChipList->setEditable(true);
    ComBox_ChipList->setInsertPolicy(QComboBox::NoInsert);
    Edit_HexFileName->setMinimumWidth(420);
    Button1->setAutoDefault(false);
    Button2->setDefault(true);

    auto *grid = new QGridLayout(this);
    grid->addWidget(Label_ICSerialNo, 0, 0);
    grid->addWidget(ComBox_ChipList, 0, 1, Qt::AlignLeft);
    grid->addWidget(Label_Note, 1, 0, 1, 3);
    grid->addWidget(Edit_HexFileName, 2, 0, 1, 2);
    grid->addWidget(Button1, 2, 2);
    grid->addLayout(ButtonRow({Button2, Button3}), 3, 0, 1, 3);
    grid->setColumnStretch(1, 1);

    connect(Button1, &QPushButton::clicked, this, &TForm_QueryHexFile::Button1Click);
    connect(Button2, &QPushButton::clicked, this, &TForm_QueryHexFile::Button2Click);
    connect(Button3, &QPushButton::clicked, this, &TForm_QueryHexFile::Button3Click);
}

QString TForm_QueryHexFile::GetHexFileName() const {
    return QDir::fromNativeSeparators(Edit_HexFileName->text());
}
QString TForm_QueryHexFile::GetChipName() const { return ComBox_ChipList->currentText(); }

void TForm_QueryHexFile::FormShow() {
    ComBox_ChipList->clear();
    ComBox_ChipList->addItems(ReadChipNames("TForm_QueryHexFile::ReadChipList"));
    ComBox_ChipList->setCurrentIndex(std::max(ComBox_ChipList->findText("Corvo07"), 0));
}

void TForm_QueryHexFile::Button1Click() {
    const QString path = AskForFile({.Folder = FolderOf(GetHexFileName()), .Filters = "hex file (*.hex)"});
    if (!path.isEmpty()) Edit_HexFileName->setText(QDir::toNativeSeparators(path));
}

void TForm_QueryHexFile::Button2Click() {
    const bool hasFile = QFileInfo(GetHexFileName()).isFile();
    if (hasFile && !GetChipName().isEmpty()) return accept();
    ShowMessageBox({}, hasFile ? "IC Serial No is empty, Please recheck it !"
                               : "Hex File Not Found, Please recheck it !");
    if (hasFile)
        ComBox_ChipList->setFocus();
    else
        Edit_HexFileName->setFocus();
}

void TForm_QueryHexFile::Button3Click() {
    Edit_HexFileName->clear();
    ComBox_ChipList->clearEditText();
    done(mrNo);
}
