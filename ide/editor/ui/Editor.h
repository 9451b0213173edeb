#pragma once

#include "ide/project/FileChangeDetector.h"
#include "platform/controls/SynEdit.h"

class QTabWidget;
class QsciPrinter;

// One page of the main window's PageControl_Edit: a source editor and the file that it shows. The pages
// belong to the page control. Use TEditorPages::OpenFileInPage() to open a file.
class TEditor : public TSynEdit {
    Q_OBJECT
public:
    // Adds a page and activates it. If "load" is true, loads the file; returns null if it cannot be read. If
    // "load" is false, the page is empty, and IsNeverSaved() is true. An empty font name and a font size or
    // tab width of 0 select the default.
    static TEditor *Create(QTabWidget *pages, const QString &caption, const QString &fileName, bool load,
                           const QString &fontName, int fontSize, int tabWidth);

    // Saves the text. If a path is given, the page shows this file from now on. If the function returns
    // false, the file could not be written, and the page still shows its previous file.
    [[nodiscard]] bool SaveToFile(const QString &path = {});
    // Loads or reloads a file. The caret and the visible part of the text stay at the same lines, and undo
    // restores the old text with its unsaved edits. If the function returns false, the file cannot be read or
    // is too large, and the text has not changed.
    [[nodiscard]] bool LoadFromFile(const QString &path);
    // Returns the line changes that lead from the text of the page to the current text of its file. If the
    // page is closed without saving, breakpoints and bookmarks need them to find their lines in the file.
    TLineChanges ChangesToFile();
    // Reloads the file without asking, unless the page is modified. Clears the undo history: if undo restored
    // the old text, the page would be modified, and Refresh() would never reload it again.
    void Refresh();

    // Returns an absolute path, or a name such as "Unit1" if there is no file yet.
    QString GetFileName() const { return m_asFileName; }
    void SetFileName(const QString &fileName);
    // Returns the path of the file without symbolic links. So it is the same for all paths that lead to this
    // file. Returns "" if the page has not loaded or saved a file yet.
    QString GetRealFile() const { return m_asRealFile; }
    // A name or a path. The tab shows the end of a long path, and a "*" if the page is modified.
    QString GetCaption() const { return m_asCaption; }
    void SetCaption(const QString &caption);
    void ShowCaption(); // updates the tab; call this if the file may have been deleted or restored
    // Returns true if the text of the page differs from the file: because of unsaved edits, because another
    // program has deleted the file, or because the user did not want to reload a changed file.
    bool IsModified() const { return HasUnsavedEdits() || m_bTextKept || IsFileDeleted(); }
    bool HasUnsavedEdits() const { return isModified(); }
    bool IsFileDeleted() const; // another program has deleted the file

    // Returns true if the user has not chosen a file name yet. Saving the page then asks for one.
    bool IsNeverSaved() const { return m_bNeverSaved; }
    // Creates an empty file with the provisional name of the page, such as "Unit1", so that a project can
    // list it. When the page is saved under another name, this file is deleted if it is still empty.
    [[nodiscard]] bool CreatePlaceholder();
    // Like CreatePlaceholder(), for a page that shows such an empty file from an earlier session.
    void AdoptAsPlaceholder();

    // Returns true if another program has changed the file, but false if it was deleted. If the file now
    // contains exactly the text of the page, returns false and marks the page as not modified.
    bool DetectFileChange();
    // Returns true if saving the page would overwrite an external change: DetectFileChange() returns true, or
    // the user has reloaded a changed file and then restored the old text with undo.
    bool DetectSaveConflict();
    // Like DetectSaveConflict(), but returns true only once for each new version of the file.
    bool TakeFileChange();
    // Call this if the user does not want to reload a changed file. The page is then treated as modified.
    void KeepText();
    void ReportFileChangeAgain() { m_File.ReportAgain(); } // lets TakeFileChange() return true once more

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
    void SetSelText(const QString &text); // replaces the selected text; does nothing if there is none
    QString GetSelectedOrCaretWord() const;
    void GotoLine(int line) { SetCaretXY({1, line}); }

    bool Print(QsciPrinter &printer);

signals:
    void FileLeft(); // emitted when the text is saved to another file, before the page shows that file

private:
    explicit TEditor(QTabWidget *pages);
    void RememberFile(const QString &path, const TFileChangeDetector &file);

    QTabWidget *m_pPages;
    QString m_asFileName, m_asRealFile, m_asCaption, m_asPlaceholder;
    bool m_bNeverSaved = true;
    TFileChangeDetector m_File;
    bool m_bTextKept = false;   // see KeepText()
    int m_iFileReloadCount = 0; // the ReloadCount() when the text was last equal to the file
};
