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

// The editor pages. The page control owns them and is the only list of them.
class TEditorPages {
public:
    TEditorPages(QTabWidget &pages, const TOpenProject &open, const TBuildInputTracker &inputs)
        : m_Pages(pages), m_Open(open), m_Inputs(inputs) {}

    TEditor *GetEditor(int page = -1) const; // -1: the active page; null when there is none
    QList<TEditor *> Editors() const;        // in tab order
    // The page that shows the file, or null. A relative name lies in the project folder, or is that of a page
    // without a file.
    TEditor *FindEditor(const QString &file) const;
    // As the build's tools name the file, by whatever links it was chosen: the debugger compares the names.
    QString PathOf(const QString &name) const;

    // The one way to a page of a file: the page that shows it becomes the active one, else a new page is
    // made. Null when it cannot be opened, which was told then.
    TEditor *OpenFileInPage(const QString &name);
    bool OpenFileAtLine(const QString &file, int line); // line -1 leaves the caret
    TEditor *NewPage(const QString &fileName);          // nothing loaded, never saved
    QString GetNewUnitName() const; // the first free n of "Unit<n>": no page, project entry or file has it

    void RegisterEditor(TEditor *editor); // after a page got its file name, or its project
    // For pages that come or go together: while the tabs are seen, all are arranged anew for each of them.
    void ChangeMany(const std::function<void()> &changes);
    bool CloseEditor(int page) { return CloseEditor(GetEditor(page)); }
    bool CloseEditor(TEditor *editor);          // without a question; false when there is no such page
    [[nodiscard]] bool Reload(TEditor &editor); // its file, which another program has changed
    void ReloadBuildProducts();                 // those that have changed
    void ReloadBuildProduct(TEditor &page);     // if it is one, and has changed
    void ReloadProjectFileEditor(); // the page that shows the project file itself, if there is one
    bool IsTyping() const;          // somebody, in any page
    // For a question that nobody called: it would take the keys of somebody who types.
    bool CanInterruptUser() const;
    bool IsAnyPageModified() const;
    bool IsSource(const TEditor &page) const; // listed in the project, or taken by the last build
    bool HasUnsavedSourceEdits() const;       // and not saved

    TLineHistory LineHistory; // in all pages
    QElapsedTimer LastKey;    // that changed a text
    bool TakesFocus = true;   // a page that comes to the front

    std::function<void(TEditor &)> OnOpened, OnRegistered;
    // The page closes, or goes on with another file. The changes lead back to the lines of the one before.
    std::function<void(TEditor &, const TLineChanges &)> OnFileLeft;
    std::function<void(const TEditor &)> OnReloaded;

private:
    void AttachEditor(TEditor *editor);
    void LeaveFile(TEditor &editor);

    QTabWidget &m_Pages;
    const TOpenProject &m_Open;
    const TBuildInputTracker &m_Inputs;
};
