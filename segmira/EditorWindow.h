#pragma once

#include "segmira/AttributeWindow.h"
#include "segmira/PanelView.h"

#include <QMainWindow>

class QLabel;

// The state of the library. It is kept when the editor window is closed.
struct TLcdState {
    LcdChipInfo Chip{0x2707, "Corvo07", 20, 8, 0x20, 0};
    TLcdMemory Memory{};
    bool IsDebugDisplay = false;
};

// The editor window, in which the user draws a panel. While a program is being debugged, the window shows the
// lit segments. The user cannot close the window himself; the IDE closes it together with the project.
class TEditorWindow : public QMainWindow {
    Q_OBJECT
public:
    explicit TEditorWindow(TLcdState &state);

    void ShowChip(); // call this after each change to TLcdState::Chip
    // Returns false if the path is empty, or if the file cannot be opened. In the second case, a message has
    // been shown. Returns true if the file is open, or if the previous panel stays open because its changes
    // have not been saved.
    bool OpenFile(const QString &path);
    bool IsModified() const { return m_Editor.IsModified && !m_Editor.Panel.Components.empty(); }
    void ShowDebugDisplay(bool recompute); // recompute: first finds out which segments are lit
    void ShowMemory();                     // call this after each change to TLcdState::Memory
    void EndDebugDisplay();

signals:
    void Closed();                    // sent before the window is deleted
    void FunctionKeyPressed(int key); // key: 112 for F1, up to 123 for F12

protected:
    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;
    void closeEvent(QCloseEvent *event) override;
    bool eventFilter(QObject *window, QEvent *event) override; // receives keys that no control has used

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
    void UpdatePasteState();
    void ShowPanel(); // call this after each change to the panel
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
    void SaveAsNewFile() { SaveAs({}); }
    bool SaveAs(QString path); // asks for a path if it is empty; returns false if the panel was not saved
    // If the panel has unsaved changes, asks the user whether to save or discard them. If he cancels or
    // saving fails, returns false, and the panel must stay open. But if mayCancel is false, asks again until
    // the panel is saved or discarded.
    bool SaveOrDiscardPanel(bool mayCancel);
    bool CheckLcdChip() const; // shows a message if the chip has no LCD
    bool ConfirmOverwrite(const QString &path, const QString &question);
    void SetPath(const QString &path);
    void ShowTitle();
    void ShowLines();

    // ---- components
    void Place(QPoint point);
    void PlacePicture(QPoint point, const std::function<int()> &addPicture);
    // These functions add a picture for a new component and return its number. They return 0 if the picture
    // could not be added; the component is then placed without a picture. They return -1 if no component
    // should be placed.
    int AddPatternPicture();
    int AddFilePicture();
    int AddClipboardPicture();

    // isChosen: the user has chosen this file, so its path is stored in the settings.
    void LoadPatterns(const QString &path, bool isChosen);
    void ChoosePatternFile();
    void ComputeLitSegments();

    TLcdState &m_State;
    TPanelSettings m_Settings = TPanelSettings::Load();
    TPanelEditor m_Editor;
    QString m_Path;      // the panel's file, or "" if it has never been saved
    QByteArray m_OnDisk; // the content of this file when it was last opened or saved
    QString m_Folder;    // the folder of the last panel that was opened or saved
    TPanelView *m_pView;
    TAttributeWindow *m_pAttributes;
    QLabel *m_pStatus;
    bool m_bPictureCopied = false; // the clipboard contains a picture, maybe from another program
    std::map<TEditMode, QAction *> m_Modes;
    QAction *m_pSave, *m_pSaveAs, *m_pCut, *m_pCopy, *m_pPaste, *m_pUndo, *m_pRedo, *m_pShowAttributes;
};
