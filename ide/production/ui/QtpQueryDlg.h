#pragma once

#include "ide/production/QtpRequest.h"
#include "platform/controls/Form.h"

#include <QTemporaryDir>

#include <functional>
#include <memory>
#include <optional>

class QCheckBox;
class QComboBox;
class QGridLayout;
class QLabel;
class QLineEdit;
class QPlainTextEdit;
class QPushButton;
class TRadioGroup;

// The order for chips that the factory programs: blank ones, or with the program of a HEX file. OK makes a
// document of it.
class TQtpQueryForm : public TForm {
    Q_OBJECT
public:
    TQtpQueryForm();
    ~TQtpQueryForm() override;

    // Builds the image of a blank chip and gives its checksum, "" when that failed.
    using TBuildBlank =
        std::function<QString(const QString &hexFile, int configValue, const QString &chip, bool isFilled)>;

    // Returns the configuration word of a HEX file. If the file is not for this chip, shows a message and
    // returns nothing.
    using TConfigOf = std::function<std::optional<int>(const QString &hexFile, const QString &chipName,
                                                       const TConfigObject &chip)>;

    // Set by the caller before each showing.
    TBuildBlank BuildBlank;
    TConfigOf ConfigOf;
    std::function<bool(const QString &hexFile)> ConfirmOrder; // asks when the program is outdated
    QString BlankFolder;                                      // for the images of blank chips
    QString ProgramFiles;                                     // where HEX files are looked for at first
    void SetChipName(const QString &chip);                    // "": the first one of the list

    TRadioGroup *ChipType; // 0 blank, 1 programmed
    QLineEdit *CustomerName, *CustomerTel, *CodeNo, *DicePKG;
    QComboBox *Cmb_ChipName;
    QLineEdit *HexFileName;
    QPushButton *But_HexBrowser;
    QLineEdit *WorkVoltage, *WorkFrequ, *Edit_Application, *ScrollCode, *CheckSumValue;
    QCheckBox *NeedWriteProtect;
    QLineEdit *DataTableVer, *ApNodeVer;
    QPlainTextEdit *DiceTray, *Memo_SysCFG, *Memo_Other;
    QPushButton *But_OK, *But_Cancel;

protected:
    void FormShow() override;

private:
    QGridLayout *CreateFields();
    bool LoadChip(const QString &chip);
    void ChipTypeClick();
    void ShowChipType();
    void Cmb_ChipNameChange();
    void But_HexBrowserClick();
    void But_OKClick();
    TQtpImage BlankImage() const;
    std::optional<TQtpImage> ProgramImage(const QString &hexFile) const; // nothing if it is for another chip
    QString BuiltImage() const { return m_Folder->filePath("blank.hex"); }
    bool StoreBlankImage() const;
    void ShowImage(const TQtpImage &image);
    _QtpFormData FormData() const;

    std::optional<QTemporaryDir> m_Folder; // for the image that this order would get
    QString m_ChipName;                    // whose description m_Chip is
    std::unique_ptr<TConfigObject> m_Chip;
    int m_ShownChipType = 0;
    TQtpImage m_Image; // as shown; the user may know another checksum
};
extern TQtpQueryForm *QtpQueryForm;
