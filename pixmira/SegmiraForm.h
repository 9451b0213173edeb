#pragma once

#include "pixmira/LcdConfig.h"
#include "pixmira/LcdMapping.h"
#include "pixmira/LcdPanel.h"
#include "pixmira/Pixmira.h"

#include <QMainWindow>

#include <deque>

class QLabel;
class QLineEdit;
class QMenu;
class QTableView;
class TAlignmentDlg;
class TFrm_DotMatrix;
class TFrm_PatternBrowser;
class TLcdImage;
class TLcdItemEditor;
class TLcdItemList;
class TPatternPanel;
class TTimer;

// The window of the LCD pattern editor: the panel, its items as a list, and the patterns. The IDE finds it by
// its title and tells it about the chip, the project and the memory of the running program.
class TSegmiraForm : public QMainWindow {
    Q_OBJECT
public:
    explicit TSegmiraForm(const QString &programFolder);
    ~TSegmiraForm() override;
    void LoadLcdConfigure(); // tells the user when that fails

    // ---- file commands: FileCommands.cpp
    void New1Click();
    void Open1Click();
    void Save1Click() { (void)Save(); }
    void SaveAs1Click() { (void)SaveAs(); }

    // ---- what the IDE sends: IdeLink.cpp. A message waits while the user is being asked something.
    void Receive(unsigned message, std::uint64_t value);

    const TLcdPanel &Panel() const { return m_Panel; }

    QAction *New1, *Open1, *Save1, *SaveAs1, *Edit_Cut, *Edit_Copy, *Edit_Paste, *DotMatrix_Menu, *Pop_Delete,
        *Align1, *SpBut_Edit, *SpBut_Select, *PatternBrowser, *PatterEditor;
    TLcdImage *LCDImage;
    QTableView *StrGrid_LCDList;
    TPatternPanel *PatternPanel;
    QLineEdit *Tool_Com, *Tool_Seg;
    QMenu *PopupMenu_Edit;

signals:
    void Closed();

protected:
    void changeEvent(QEvent *event) override;
    void closeEvent(QCloseEvent *event) override;
    void hideEvent(QHideEvent *event) override;
    void moveEvent(QMoveEvent *event) override;
    bool eventFilter(QObject *watched, QEvent *event) override; // keys before any control sees them

private:
    // ---- controls: SegmiraForm.cpp
    QAction *AddItem(const char *text, const char *icon, void (TSegmiraForm::*handler)(),
                     QKeySequence key = {});
    void MakeMenus();
    void MakeToolBar();
    QWidget *MakeItemList();
    void ShowPanel(); // after each change
    void UpdateCommands();
    void OpenCell(const QModelIndex &cell);
    void ShowCurrentItem(); // in the list
    bool FormKeyDown(const QKeyEvent &event);

    // ---- edit commands: EditCommands.cpp
    void LCDImageMouseDown(QPoint place, Qt::MouseButton button);
    void LCDImageMouseMove(QPoint place);
    void ShowMousePlace(QPoint place);
    void LCDImageMouseUp();
    void LCDImageDragDrop(QPoint place);
    void SetSelectMode(bool on);
    void SpBut_EditClick() { SetSelectMode(false); }
    void SpBut_SelectClick() { SetSelectMode(true); }
    void LcdItemDeleteClick();
    void LookAtClipboard();
    void Edit_CutClick();
    void Edit_CopyClick();
    void Edit_PasteClick();
    void DotMatrix_MenuClick();
    void Align1Click();
    void PatternsLoaded();
    void PatternBrowserClick();
    void PatterEditorClick();

    // ---- files
    bool SaveOrDiscardPanel(); // asks when something is not saved
    bool Save();               // false when the panel is not saved
    bool SaveAs();
    bool LoadPanel(const QString &fileName);
    bool SavePanel(const QString &fileName);
    QString PanelFolder(); // where the user looks for panels at first
    QString AskForSaveName();
    void ShowFileName();

    // ---- the IDE
    void HandleMessages();
    void Handle(unsigned message, std::uint64_t value);
    void LookForIde();
    void OnBeginDebug();
    void OnEndDebug();
    void OnUpdateRam(int size);
    void OnLoadLcdFile();
    void OnGetChipInfo();
    void OnGetPrjPath(int size);
    void SendKeyToIde(int number); // 1 to 12, a function key

    const QString m_ProgramFolder;
    TLcdPanel m_Panel;
    TConfigManager m_Config;
    TLcdMapping m_Mapping;
    TDotMatrix m_DotMatrix;
    bool m_bDotMatrixPending = false; // the next press on this panel says where it begins
    QPoint m_DotMatrixPlace;
    bool m_bItemsCopied = false; // here or in another copy of this program
    bool m_bFollowing = false;   // the list shows what was chosen on the panel

    QString m_ChipType, m_LcdFileName, m_ProjectPath;
    int m_SegCount = 0, m_ComCount = 0, m_LcdStart = 0;
    bool m_bDebugging = false;

    TLcdBlocks m_Blocks;
    TProgramWindowServer m_Server;
    std::deque<std::pair<unsigned, std::uint64_t>> m_Messages;
    TTimer *m_MessageTimer, *m_IdeWatch;

    TLcdItemList *m_pItemList;
    TLcdItemEditor *m_pItemEditor;
    TFrm_PatternBrowser *m_pPatternBrowser = nullptr;
    TFrm_DotMatrix *m_pDotMatrix;
    TAlignmentDlg *m_pAlignment;
    QLabel *m_StatusPanels[3];
};
