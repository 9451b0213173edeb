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

// The window for ordering chips from the factory. The chips are either blank, or contain the program from a
// HEX file. OK creates a document from the order.
class TQtpQueryForm : public TForm {
    Q_OBJECT
public:
    TQtpQueryForm();
    ~TQtpQueryForm() override;

    // Builds the image of a blank chip. Returns its checksum, or "" if the build fails. isFilled: all words
    // are 0x3FFF instead of 0.
    using TBuildBlank =
        std::function<QString(const QString &hexFile, int configValue, const QString &chip, bool isFilled)>;

    // Returns the configuration word of a HEX file. If the file is not for this chip, shows a message and
    // returns nothing.
    using TConfigOf = std::function<std::optional<int>(const QString &hexFile, const QString &chipName,
                                                       const TConfigObject &chip)>;

    // Set these callbacks and folders, and call SetChipName(), each time before you show the window.
    TBuildBlank BuildBlank;
    TConfigOf ConfigOf;
    // If the program is outdated, asks the user whether to build it again. Returns false if the program must
    // not be ordered.
    std::function<bool(const QString &hexFile)> ConfirmOrder;
    QString BlankFolder;                   // the folder for images of blank chips
    QString ProgramFiles;                  // the folder that the file dialog for HEX files shows first
    void SetChipName(const QString &chip); // "": selects the first chip in the list

    TRadioGroup *ChipType; // 0 for blank chips, 1 for programmed chips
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
    // Returns nothing if the HEX file is for another chip.
    std::optional<TQtpImage> ProgramImage(const QString &hexFile) const;
    QString BuiltImage() const { return m_Folder->filePath("blank.hex"); }
    bool StoreBlankOrder(const QString &draft, const QString &document) const;
    void ShowImage(const TQtpImage &image);
    _QtpFormData FormData() const;

    std::optional<QTemporaryDir> m_Folder; // contains the image of a blank chip until the user presses OK
    QString m_ChipName;                    // the chip that m_Chip describes
    std::unique_ptr<TConfigObject> m_Chip;
    int m_ShownChipType = 0;
    TQtpImage m_Image; // its CheckSum may differ from the checksum that the user has entered
};
extern TQtpQueryForm *QtpQueryForm;
