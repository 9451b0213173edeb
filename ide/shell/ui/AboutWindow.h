#pragma once

#include "platform/controls/Form.h"

class QLabel;
class TUiProcess;

// The versions of the IDE and of the toolchain beside it, and who made them.
class TForm_AboutWindow : public TForm {
    Q_OBJECT
public:
    TForm_AboutWindow();
    void SetBrand(const TUiProcess &ui); // call it before the first showing

    QLabel *Image_banner;
    QLabel *Label_IDEProductNameAndVersion;
    QLabel *Label_FennasmProductNameAndVersion, *Label_FennccProductNameAndVersion,
        *Label_FennlinkProductNameAndVersion; // empty for a tool that tells no version
    QLabel *Label_Velmor, *Label_VelmorSite, *Label_Notice;

protected:
    void FormShow() override;
};
extern TForm_AboutWindow *Form_AboutWindow;
