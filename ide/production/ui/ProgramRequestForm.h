#pragma once

#include "platform/controls/Form.h"

class QGroupBox;
class QLabel;
class QLineEdit;
class QPlainTextEdit;
class QPushButton;
class QRadioButton;
class TRadioGroup;
struct TPackageRequest;

// The window for a request to the factory to program and package chips. OK creates a document from it.
class TForm_ProgramRequestForm : public TForm {
    Q_OBJECT
public:
    TForm_ProgramRequestForm();

    // Set these values and the texts of the read-only fields before you show the window.
    QString HexFilePath;    // the image that the request is for
    bool IsOwnBrand = true; // false: shows the captions for other brands, which are always English
    int ConfigProtectValue = 1, ConfigReuseValue = 1; // see TPackageRequest
    void SetSystemConfigValues(int protect, int reuse);

    QLabel *Label_ChipName, *Label_PackageType, *Label_FileName, *Label_Customer,
        *Label_ContactWindowCustomer, *Label_TelephoneCustomer, *Label_ProgramAmount, *Label_Checksum,
        *Label_App, *Label_AppNote, *Label_ConfigOptions, *Label_RequiredNote;
    QLineEdit *Edit_ChipName, *Edit_PackageType, *Edit_FileName, *Edit_App, *Edit_ProgramAmount,
        *Edit_Checksum, *Edit_Customer, *Edit_ContactWindowCustomer, *Edit_TelephoneCustomer;
    TRadioGroup *TTP_Selection, *Protection_Selection;
    QGroupBox *GroupBox_Customer, *GroupBox_SerialNumberProgram;
    QPlainTextEdit *Memo_ConfigOptions;

    QRadioButton *RadioButton_SerialNumberProgramYes, *RadioButton_SerialNumberProgramNo;
    QWidget *Panel_SerialNumberProgram;
    QLabel *Label_SNLength, *Label_SNStartAddress, *Label_StartSerialNO, *Label_SNAmount, *Label_Direction;
    QLineEdit *Edit_SNLength, *Edit_SNStartAddress, *Edit_StartSerialNO, *Edit_SNAmount;
    QRadioButton *RadioButton_DirectionLowByte, *RadioButton_DirectionHighByte;
    QPushButton *Button_Default, *Button_OK, *Button_Cancel;

protected:
    void FormShow() override;

private:
    void CreateSerialNumberGroup();
    void ResetFields();
    void SetLanguage();
    TPackageRequest Request() const;
    void Button_DefaultClick();
    void Button_OKClick();
};
extern TForm_ProgramRequestForm *Form_ProgramRequestForm;
