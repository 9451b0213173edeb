#pragma once

#include "ide/variables/WatchValue.h"

#include <QStringList>

#include <memory>

class QListWidgetItem;
class TForm_MainWindow;
class TVariable;

// Shows the C variables and the watch list. The values are read from the target's images.
class TVariableCommands {
public:
    explicit TVariableCommands(TForm_MainWindow &window);
    ~TVariableCommands();
    void BindCommands();

    void InitWatchList();    // loads the watch list; call this after a project has been opened
    void InitialVariables(); // loads the variables; call this after a program has been loaded into the target
    void ClearVariables();   // call this when the project is closed
    // Updates the values. Call this after each stop, when the images have been read. "address" is the address
    // at which the program is stopped. It determines which local variables exist.
    void UpdateVariables(int address);
    // Returns a summary of how much of the F-plane the program uses, and writes a map of it to the folder
    // DEBUGFILE. Call InitialVariables() first.
    QStringList RamUsageReport();
    // Returns the word or C expression under the mouse with its value, such as "count: [0x0013]", or "" if it
    // has no value.
    QString ValueHint(const QString &expression, const TScope &scope) const;

    QStringList WatchNames() const;
    void AppendWatch(const QString &name, TWatchKind kind = TWatchKind::Undecided);

    void EditWatchClick();
    void AddWatchClick();
    void InsertWatchClick();
    void DeleteWatchClick();
    void PopupMenu_AddToWatchClick();

private:
    void FitColumns();
    void AskWatch(int row, bool isNew);
    void SetWatch(int row, bool isNew, const QString &name, TWatchKind kind);
    void UpdateWatchValues();
    int LastRow() const; // the index of the empty last row, which the user double-clicks to add a watch

    TForm_MainWindow &m_Window;
    std::unique_ptr<TVariable> m_pCVariable;
    int m_nAddress = 0;        // the address at which the program is stopped
    bool m_bHasValues = false; // true if UpdateVariables() has been called since ClearVariables()
};
