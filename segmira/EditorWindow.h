#pragma once

#include "segmira/AttributeWindow.h"
#include "segmira/PanelView.h"

#include <QMainWindow>

class QLabel;

// What there is with and without the window.
struct TLcdState {
    LcdChipInfo Chip{0x2707, "Corvo07", 20, 8, 0x20, 0};
    TLcdMemory Memory{};
    bool IsDebugDisplay = false;
};

// The window in which a panel is drawn, and which shows the lit segments while a program is debugged.
// The user cannot close it: it goes with the project.
class TEditorWindow : public QMainWindow {
    Q_OBJECT
public:
    explicit TEditorWindow(TLcdState &state);

    void ShowChip();                    // of the state
    bool OpenFile(const QString &path); // false when it was refused, which was told
    void ShowDebugDisplay(bool computeAnew);
    void ShowMemory();
    void EndDebugDisplay();

signals:
    void Closed();                    // it is still there for a moment
    void FunctionKeyPressed(int key); // 112 for F1 to 123 for F12

protected:
    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;
    void closeEvent(QCloseEvent *event) override;
    bool eventFilter(QObject *window, QEvent *event) override; // keys that no control wants

private:
    // ---- commands: EditorCommands.cpp
    void CreateCommands();
    QAction *Command(const char *text, const char *icon, void (TEditorWindow::*run)(),
                     QKeySequence shortcut = {});
    QAction *ModeCommand(const char *text, const char *icon, TEditMode mode);
    QList<QAction *> FileCommands();
    QList<QAction *> ModeCommands();
    QList<QAction *> GridCommands();
    void CreateMenus(const QList<QAction *> &files, const QList<QAction *> &modes,
                     const QList<QAction *> &grid);
    void CreateToolBars(const QList<QAction *> &files, const QList<QAction *> &modes,
                        const QList<QAction *> &grid);
    void UpdateCommands();
    void LookAtClipboard();
    void ShowPanel(); // after a change
    void SetMode(TEditMode mode);
    void SetGrid();
    void EditPatterns();
    void Paste();
    void Undo();
    void Redo();
    void Copy();
    void Cut();

    // ---- files
    void New();
    void Open();
    void Save() { SaveAs(m_Path); }
    void SaveAsked() { SaveAs({}); }
    bool SaveAs(QString path); // asks for a name when it is empty
    bool SaveOrDiscardPanel(bool mayCancel);
    bool IsLcdChip() const; // else that was told
    bool ConfirmOverwrite(const QString &path, const QString &question);
    void SetPath(const QString &path);
    void ShowTitle();
    void ShowLines();

    // ---- components
    void Place(QPoint point);
    void PlacePicture(QPoint point, const std::function<int()> &addPicture);
    int AddPatternPicture();
    int AddFilePicture();
    int AddClipboardPicture();
    void LoadPatterns(const QString &path, bool isChosen);
    void ChoosePatternFile();
    void ComputeLitSegments();

    TLcdState &m_State;
    TPanelSettings m_Settings = TPanelSettings::Load();
    TPanelEditor m_Editor;
    QString m_Path;      // of the panel; "" for one that has no file yet
    QByteArray m_OnDisk; // its content there
    QString m_Folder;    // of the last panel that had one
    TPanelView *m_pView;
    TAttributeWindow *m_pAttributes;
    QLabel *m_pStatus;
    bool m_bPictureCopied = false; // by any program
    std::map<TEditMode, QAction *> m_Modes;
    QAction *m_pSave, *m_pSaveAs, *m_pCut, *m_pCopy, *m_pPaste, *m_pUndo, *m_pRedo, *m_pShowAttributes;
};
