#pragma once

#include "ide/editor/LineHistory.h"

#include <QElapsedTimer>
#include <QList>
#include <QString>

#include <functional>

class QTabWidget;
class TBuildInputTracker;
class TEditor;
class TOpenProject;

// Opens, finds and closes the editor pages. The page control owns the pages and has the only list of them.
class TEditorPages {
public:
    TEditorPages(QTabWidget &pages, const TOpenProject &open, const TBuildInputTracker &inputs)
        : m_Pages(pages), m_Open(open), m_Inputs(inputs) {}

    TEditor *GetEditor(int page = -1) const; // -1: the active page; returns null if there is no such page
    QList<TEditor *> Editors() const;        // in tab order
    // Returns the page that shows a file, or null. Takes an absolute path, a path relative to the project
    // folder, or the name of a page without a file, such as "Unit1".
    TEditor *FindEditor(const QString &file) const;
    // Returns the absolute path that the build tools use for a file of the project. The user may have opened
    // the file through a symbolic link, but the debugger only recognises the path of the build tools. If no
    // project is open, returns "name".
    QString BuildPathOf(const QString &name) const;

    // Activates the page that shows a file, or opens the file in a new page. Always use this function to open
    // a file, so that no file has two pages. If the file cannot be opened, shows a message and returns null.
    TEditor *OpenFileInPage(const QString &name);
    bool OpenFileAtLine(const QString &file, int line); // if "line" is -1, the caret does not move
    TEditor *NewPage(const QString &fileName);          // adds an empty page, but does not create the file
    // Returns the smallest number n for which "Unit<n>" is not yet the name of a page, a project entry or a
    // file in the project folder.
    QString GetNewUnitName() const;

    // Updates everything that depends on the file name of a page, such as the caption, the colours and the
    // breakpoints. Call this after the file name has changed, or after a project has been opened.
    void RegisterEditor(TEditor *editor);
    // Calls "changes", which opens or closes several pages, and hides the tabs until it returns. Otherwise,
    // all tabs would be rearranged after each page, which is slow.
    void ChangeWithHiddenTabs(const std::function<void()> &changes);
    bool CloseEditor(int page) { return CloseEditor(GetEditor(page)); }
    // Closes a page without asking, even if it has unsaved edits. Returns false if there is no such page.
    bool CloseEditor(TEditor *editor);
    // Reloads a page whose file another program has changed. Returns false if the file cannot be read.
    [[nodiscard]] bool Reload(TEditor &editor);
    // Build products are files that a build writes, such as listings. These functions reload changed build
    // products without asking, but never discard unsaved edits.
    void ReloadBuildProducts();             // checks all pages
    void ReloadBuildProduct(TEditor &page); // does nothing if the page shows another kind of file
    void ReloadProjectFileEditor();         // if the project file is open in a page, reloads this page
    bool IsTyping() const; // true while an input method is composing text, and for a second after typing
    // Returns true if a question that the user does not expect may open now. Returns false while the user is
    // typing, because his next key press could answer the question. Also returns false while an input field
    // has the keyboard focus, while a dialog or a menu is open, or while the user is working in another
    // program.
    bool CanInterruptUser() const;
    bool IsAnyPageModified() const;
    // Returns true if the project lists the page's file, or if a build reads it as an included file.
    bool IsSource(const TEditor &page) const;
    bool HasUnsavedSourceEdits() const; // checks the pages for which IsSource() returns true

    TLineHistory LineHistory;      // the line changes in all pages
    QElapsedTimer TimeSinceTyping; // restarts when the user types or deletes text, but not when he pastes it
    bool TakesFocus = true;        // if true, a page gets the keyboard focus when it becomes active

    // The main window sets these callbacks, because this class must not depend on it. OnOpened is called for
    // each new page, OnRegistered by RegisterEditor(), and OnReloaded by Reload().
    std::function<void(TEditor &)> OnOpened, OnRegistered;
    // Called before a page closes or switches to another file. The changes are the result of
    // TEditor::ChangesToFile() for the old file.
    std::function<void(TEditor &, const TLineChanges &)> OnFileLeft;
    std::function<void(const TEditor &)> OnReloaded;

private:
    void AttachEditor(TEditor *editor);
    void LeaveFile(TEditor &editor);

    QTabWidget &m_Pages;
    const TOpenProject &m_Open;
    const TBuildInputTracker &m_Inputs;
};
