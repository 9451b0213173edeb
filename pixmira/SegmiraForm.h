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

// The main window of Pixmira. It shows the panel, a list of its items, and the patterns. The IDE finds the
// window by its title, and sends it the chip, the project's folder and panel, and the memory after each stop.
class TSegmiraForm : public QMainWindow {
    Q_OBJECT
public:
    explicit TSegmiraForm(const QString &programFolder);
    ~TSegmiraForm() override;
    void LoadLcdConfigure(); // reads LcdConfig.xml; shows a message if this fails

    // ---- file commands: FileCommands.cpp
    void New1Click();
    void Open1Click();
    void Save1Click() { (void)Save(); }
    void SaveAs1Click() { (void)SaveAs(); }

    // ---- messages from the IDE: IdeLink.cpp. They wait while a dialog or message box is open.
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
    bool eventFilter(QObject *watched, QEvent *event) override; // receives keys before the controls do

private:
    // ---- controls: SegmiraForm.cpp
    QAction *AddItem(const char *text, const char *icon, void (TSegmiraForm::*handler)(),
                     QKeySequence key = {});
    void MakeMenus();
    void MakeToolBar();
    QWidget *MakeItemList();
    void ShowPanel(); // call this after each change to the panel
    void UpdateCommands();
    void OpenCell(const QModelIndex &cell);
    void ShowCurrentItem(); // selects the current item in the list, and opens its COM cell
    bool FormKeyDown(const QKeyEvent &event);

    // ---- edit commands: EditCommands.cpp
    void LCDImageMouseDown(QPoint position, Qt::MouseButton button);
    void LCDImageMouseMove(QPoint position);
    void ShowMousePosition(QPoint position);
    void LCDImageMouseUp();
    void LCDImageDragDrop(QPoint position);
    void SetSelectMode(bool on);
    void SpBut_EditClick() { SetSelectMode(false); }
    void SpBut_SelectClick() { SetSelectMode(true); }
    void LcdItemDeleteClick();
    void UpdatePasteState();
    void Edit_CutClick();
    void Edit_CopyClick();
    void Edit_PasteClick();
    void DotMatrix_MenuClick();
    void Align1Click();
    void PatternsLoaded();
    void PatternBrowserClick();
    void PatterEditorClick();

    // ---- files
    // If the panel has unsaved changes, asks the user whether to save or discard them. Returns false if he
    // cancels or saving fails. The panel must then stay open.
    bool SaveOrDiscardPanel();
    bool Save(); // Save() and SaveAs() return false if the panel was not saved
    bool SaveAs();
    bool LoadPanel(const QString &fileName);
    bool SavePanel(const QString &fileName);
    QString PanelFolder(); // the folder that file dialogs show first
    QString AskForSaveName();
    void ShowFileName();

    // ---- the IDE
    void HandleMessages();
    void Handle(unsigned message, std::uint64_t value);
    void HandleIdeExit();
    void OnBeginDebug();
    void OnEndDebug();
    void OnUpdateRam(int size); // size: how many bytes of the R-plane the IDE has sent
    void OnLoadLcdFile();
    void OnGetChipInfo();
    void OnGetPrjPath(int size);
    void SendKeyToIde(int number); // number: 1 for F1, up to 12 for F12

    const QString m_ProgramFolder;
    TLcdPanel m_Panel;
    TConfigManager m_Config;
    TLcdMapping m_Mapping;
    TDotMatrix m_DotMatrix;
    bool m_bDotMatrixPending = false; // the next click on the panel places m_DotMatrix
    QPoint m_DotMatrixPosition;
    bool m_bItemsCopied = false;  // the clipboard contains items, maybe from another instance of Pixmira
    bool m_bUpdatingList = false; // the list is being updated, so changes to its current cell are ignored

    QString m_ChipType, m_LcdFileName, m_ProjectPath;
    int m_SegCount = 0, m_ComCount = 0, m_LcdStart = 0; // m_LcdStart: the R-plane address of the LCD memory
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
