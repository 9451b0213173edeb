#pragma once

#include <QHash>
#include <QKeySequence>
#include <QWidget>

class QAction;
class QComboBox;
class QKeyEvent;
class QLabel;
class QListWidget;
class QPushButton;

// The page for the keyboard shortcuts of the menu commands. Changes only take effect when
// ApplyKeyAssignments() is called.
class TKeyAssignmentsPage : public QWidget {
    Q_OBJECT
public:
    TKeyAssignmentsPage();
    void ShowLanguage();
    void LoadMainMenu(const QList<QAction *> &commands); // discards changes that have not been applied
    void SetDefaultKeyAssignments();
    void ApplyKeyAssignments();
    // Call this for each key press on the page. If the user has pressed a shortcut, selects it in
    // ComboBox_Keystrokes. The Delete key removes a shortcut. Returns true if the key press should not be
    // passed on to any control.
    bool HandleKey(const QKeyEvent &key);

    QLabel *Label_Menu, *Label_Item, *Label_Keystrokes;
    QComboBox *ComboBox_Menu, *ComboBox_Keystrokes;
    QListWidget *ListBox_Item;
    QPushButton *Button_AssignNewKey, *Button_DeleteAssignment;

private:
    void ComboBox_MenuChange();
    void ListBox_ItemClick();
    void Button_AssignNewKeyClick();
    void Button_DeleteAssignmentClick();
    void AssignKeystroke(QAction *command, const QKeySequence &key);
    void RefreshItemList();
    void SelectNextItem();
    QAction *SelectedCommand() const;
    QAction *FindKeystrokeOwner(const QKeySequence &key) const;
    QKeySequence KeyOf(QAction *command) const { return m_Pending.value(command, CurrentKey(command)); }
    static QKeySequence CurrentKey(const QAction *command);

    QList<QAction *> m_Commands;
    QHash<QAction *, QKeySequence> m_Pending;
};
