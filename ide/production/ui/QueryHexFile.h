#pragma once

#include "platform/controls/Form.h"

class QComboBox;
class QLabel;
class QLineEdit;
class QPushButton;

// Returns the names of all chips in the chip list, sorted. If the list is damaged, shows a message that
// contains "caller", and returns an empty list.
QStringList ReadChipNames(const QString &caller);

// The window that asks the user for a finished HEX file and its chip.
class TForm_QueryHexFile : public TForm {
    Q_OBJECT
public:
    TForm_QueryHexFile();
    QString GetHexFileName() const;
    QString GetChipName() const;

    QLabel *Label_ICSerialNo;
    QComboBox *ComBox_ChipList;
    QLabel *Label_Note;
    QLineEdit *Edit_HexFileName;
    QPushButton *Button1, *Button2, *Button3; // the buttons "...", OK and Cancel

protected:
    void FormShow() override;

private:
    void Button1Click();
    void Button2Click();
    void Button3Click();
};
extern TForm_QueryHexFile *Form_QueryHexFile;
