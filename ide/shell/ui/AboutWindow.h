#pragma once

#include "platform/controls/Form.h"

class QLabel;
class TUiProcess;

// Shows the versions of the IDE and its toolchain, and the name of the maker.
class TForm_AboutWindow : public TForm {
    Q_OBJECT
public:
    TForm_AboutWindow();
    // Shows the brand's banner, title, maker and copyright. Call this before the window is shown.
    void SetBrand(const TUiProcess &ui);

    QLabel *Image_banner;
    QLabel *Label_IDEProductNameAndVersion;
    QLabel *Label_FennasmProductNameAndVersion, *Label_FennccProductNameAndVersion,
        *Label_FennlinkProductNameAndVersion; // hidden if the version is unknown
    QLabel *Label_Velmor, *Label_VelmorSite, *Label_Notice;

protected:
    void FormShow() override;
};
extern TForm_AboutWindow *Form_AboutWindow;
