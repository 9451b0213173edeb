#pragma once

#include <QString>

class TForm_MainWindow;
class TProjectManager;

// The road of a project: create, open, store, close.
class TProjectCommands {
public:
    explicit TProjectCommands(TForm_MainWindow &window) : m_Window(window) {}
    void BindCommands();

    TProjectManager *m_pProjectManager = nullptr; // null while no project is open
    bool LibraryMode = false;                     // the open project makes a library
    bool m_bProjectModified = false;              // its settings, since it was saved

    // True when the project is open afterwards; what went wrong was told. With open, the path of the project
    // file counts, else the other three.
    bool NewOrOpenProject(bool /*open*/, const QString & /*path*/, const QString & /*chip*/,
                          const QString & /*name*/, const QString & /*location*/) {
        return false;
    }

private:
    TForm_MainWindow &m_Window;
};
