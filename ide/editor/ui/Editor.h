#pragma once

#include "ide/project/FileChangeDetector.h"
#include "platform/controls/SynEdit.h"

class QTabWidget;
class QsciPrinter;

// One page of the main window's PageControl_Edit: a source editor and the file that it shows. The page
// control owns its pages. Use TEditorPages::OpenFileInPage() to open a file.
class TEditor : public TSynEdit {
    Q_OBJECT
public:
    // Adds a page and activates it. If "load" is true, loads the file, and returns null if the file cannot be
    // read. If "load" is false, the new page is empty, and IsNeverSaved() returns true. An empty font name
    // selects the default font, and 0 selects the default font size or tab width.
    static TEditor *Create(QTabWidget *pages, const QString &caption, const QString &fileName, bool load,
                           const QString &fontName, int fontSize, int tabWidth);

    // Saves the text. If a path is given, saves to that file, and the page shows it from now on. Returns
    // false if the file cannot be written. In this case, the page still shows its previous file.
    [[nodiscard]] bool SaveToFile(const QString &path = {});
    // Loads or reloads a file. The caret and the visible part of the text stay on the same lines, and undo
    // restores the old text with its unsaved edits. Returns false if the file cannot be read or is too large.
    // In this case, the text has not changed.
    [[nodiscard]] bool LoadFromFile(const QString &path);
    // Returns the line changes that lead from the text of the page to the current text of its file. If the
    // page is closed without saving, breakpoints and bookmarks need these changes to find their lines again.
    TLineChanges ChangesToFile();
    // If the page is not modified, reloads the file without asking. Also clears the undo history: if the user
    // restored the old text with undo, the page would be modified, and Refresh() would never reload it again.
    void Refresh();

    // Returns an absolute path, or a name such as "Unit1" if the page has no file yet.
    QString GetFileName() const { return m_asFileName; }
    void SetFileName(const QString &fileName);
    // Returns the path of the file with all symbolic links resolved, so that it is the same for every path
    // that leads to the file. Returns "" if the page has not loaded or saved a file yet.
    QString GetRealFile() const { return m_asRealFile; }
    // The name or path that the tab shows. The tab shortens long paths, and marks a modified page with "*".
    QString GetCaption() const { return m_asCaption; }
    void SetCaption(const QString &caption);
    void ShowCaption(); // updates the tab; call this if the file may have been deleted or restored
    // Returns true if the text of the page differs from the file: because of unsaved edits, because another
    // program has deleted the file, or because the user did not want to reload a changed file.
    bool IsModified() const { return HasUnsavedEdits() || m_bTextKept || IsFileDeleted(); }
    bool HasUnsavedEdits() const { return isModified(); }
    bool IsFileDeleted() const; // returns true if another program has deleted the file

    // Returns true if the user has not chosen a file name yet. In this case, he must be asked for a name
    // before the page is saved.
    bool IsNeverSaved() const { return m_bNeverSaved; }
    // Creates an empty file with the provisional name of the page, such as "Unit1", so that a project can
    // list the file. When the page is saved under another name, the empty file is deleted, unless another
    // program has written to it.
    [[nodiscard]] bool CreatePlaceholder();
    // Like CreatePlaceholder(), but for a page that already shows an empty file from an earlier session.
    void AdoptAsPlaceholder();

    // Returns true if another program has changed the file, and the new text differs from the page. If the
    // new text is equal to the page, marks the page as not modified. Returns false if the file has been
    // deleted.
    bool DetectFileChange();
    // Returns true if saving the page would overwrite an external change. This is the case if
    // DetectFileChange() returns true, or if the user has reloaded a changed file and then restored the old
    // text with undo.
    bool DetectSaveConflict();
    // Like DetectSaveConflict(), but returns true only once for each new version of the file.
    bool TakeFileChange();
    // Call this if the user does not want to reload a changed file. The page is then treated as modified.
    void KeepText();
    void ReportFileChangeAgain() { m_File.ReportAgain(); } // TakeFileChange() will return true again

    void Undo() { undo(); }
    void Redo() { redo(); }
    void CopyToClipboard() { copy(); }
    void CutToClipboard() { cut(); }
    void PasteFromClipboard() { paste(); }
    void ClearSelection() { removeSelectedText(); }
    void SelectAll() { selectAll(); }
    bool CanUndo() const { return isUndoAvailable(); }
    bool CanRedo() const { return isRedoAvailable(); }
    bool CanCopy() const { return !SendScintilla(SCI_GETSELECTIONEMPTY); }
    bool CanCut() const { return CanCopy(); }

    QString GetLineText() const { return LineText(CaretY()); }
    QString GetSelText() const { return selectedText(); }
    void SetSelText(const QString &text); // does nothing if no text is selected
    QString GetSelectedOrCaretWord() const;
    void GotoLine(int line) { SetCaretXY({1, line}); }

    bool Print(QsciPrinter &printer);

signals:
    // Emitted when the text is saved to another file. GetFileName() still returns the old file name.
    void FileLeft();

private:
    explicit TEditor(QTabWidget *pages);
    void RememberFile(const QString &path, const TFileChangeDetector &file);

    QTabWidget *m_pPages;
    QString m_asFileName, m_asRealFile, m_asCaption, m_asPlaceholder;
    bool m_bNeverSaved = true;
    TFileChangeDetector m_File;
    bool m_bTextKept = false;   // the user did not want to reload a changed file
    int m_iFileReloadCount = 0; // the ReloadCount() when the page last had the same text as the file
};
