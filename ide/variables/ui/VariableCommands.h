#pragma once

#include "ide/variables/WatchValue.h"

#include <QStringList>

#include <memory>

class QListWidgetItem;
class TForm_MainWindow;
class TVariable;

// The C variables and the watch list. Values come from the target's images.
class TVariableCommands {
public:
    explicit TVariableCommands(TForm_MainWindow &window);
    ~TVariableCommands();
    void BindCommands();

    void InitWatchList();    // a project was opened: the watches that it has stored
    void InitialVariables(); // the target has got the program of the last build
    void ClearVariables();   // the project closes
    // After each stop, once the images are read. The address decides which locals exist.
    void UpdateVariables(int address);
    // Which byte belongs to whom; after the first UpdateVariables. Writes the map of it into DEBUGFILE, too.
    QStringList RamUsageReport();
    // The value of the word or C expression under the mouse; "" when there is none.
    QString ValueHint(const QString &expression, const TScope &scope) const;

    QStringList WatchNames() const;
    void AppendWatch(const QString &name, TWatchKind kind = TWatchKind::Undecided); // at the end

    void EditWatchClick();
    void AddWatchClick();
    void InsertWatchClick();
    void DeleteWatchClick();
    void PopupMenu_AddToWatchClick();

private:
    void ShowWholeNames();
    void AskWatch(int row, bool isNew);
    void SetWatch(int row, bool isNew, const QString &name, TWatchKind kind);
    void UpdateWatchValues();
    int LastRow() const; // the empty one, on which a new watch is entered

    TForm_MainWindow &m_Window;
    std::unique_ptr<TVariable> m_pCVariable;
    int m_nAddress = 0;        // of the last stop
    bool m_bHasValues = false; // there has been one with this program
};
