#include "ide/settings/ui/KeyAssignmentsPage.h"

#include "ide/shell/ui/MainWindowControls.h"
#include "ide/texts/Notice.h"
#include "ide/texts/ui/FormParts.h"
#include "platform/controls/WindowDialogs.h"

#include <QAction>
#include <QComboBox>
#include <QGridLayout>
#include <QKeyEvent>
#include <QLabel>
#include <QListWidget>
#include <QMenu>
#include <QMenuBar>
#include <QPushButton>

// Returns all shortcuts that a command can have. The first entry is empty, for commands without a shortcut.
static const QList<QKeySequence> &Keystrokes() {
    static const QList<QKeySequence> keys = [] {
        QList<QKeySequence> list{QKeySequence()};
        const Qt::KeyboardModifiers ctrl = Qt::ControlModifier, alt = Qt::AltModifier,
                                    shift = Qt::ShiftModifier;
        for (const Qt::KeyboardModifiers modifiers : {ctrl, ctrl | alt})
            for (int letter = Qt::Key_A; letter <= Qt::Key_Z; ++letter)
                list << QKeyCombination(modifiers, Qt::Key(letter));
        for (const Qt::KeyboardModifiers modifiers : {Qt::KeyboardModifiers(), ctrl, shift, shift | ctrl})
            for (int key = Qt::Key_F1; key <= Qt::Key_F12; ++key)
                list << QKeyCombination(modifiers, Qt::Key(key));
        return list;
    }();
    return keys;
}

static QString TextOf(const QKeySequence &key) {
    return key.isEmpty() ? QString("(None)") : key.toString(QKeySequence::NativeText);
}

// Returns the captions of the menus that contain a command, and the caption of the command itself, such as
// "File", "New", "Project".
static QStringList PathOf(const QAction *command) {
    const QStringList path(WithoutAccessKey(command->text()));
    const QObjectList parents = command->associatedObjects();
    // If the window is too narrow for all menus, Qt also adds the last menus to a popup menu. Ignore this
    // popup menu.
    for (const QObject *parent : parents)
        if (qobject_cast<const QMenuBar *>(parent)) return path;
    for (const QObject *parent : parents)
        if (const auto *menu = qobject_cast<const QMenu *>(parent)) return PathOf(menu->menuAction()) + path;
    return path;
}

TKeyAssignmentsPage::TKeyAssignmentsPage()
    : Label_Menu(new QLabel), Label_Item(new QLabel), Label_Keystrokes(new QLabel),
      ComboBox_Menu(new QComboBox), ComboBox_Keystrokes(new QComboBox), ListBox_Item(new QListWidget),
      Button_AssignNewKey(new QPushButton), Button_DeleteAssignment(new QPushButton) {
    for (const QKeySequence &key : Keystrokes())
        ComboBox_Keystrokes->addItem(TextOf(key));

    auto *grid = new QGridLayout(this);
    grid->addWidget(Label_Menu, 0, 0);
    grid->addWidget(ComboBox_Menu, 0, 1, 1, 3);
    grid->addWidget(Label_Item, 1, 0, Qt::AlignTop);
    grid->addWidget(ListBox_Item, 1, 1, 1, 3);
    grid->addWidget(Label_Keystrokes, 2, 0);
    grid->addWidget(ComboBox_Keystrokes, 2, 1);
    grid->addWidget(Button_AssignNewKey, 2, 2);
    grid->addWidget(Button_DeleteAssignment, 2, 3);
    grid->setColumnStretch(1, 1);

    using T = TKeyAssignmentsPage;
    connect(ComboBox_Menu, &QComboBox::activated, this, &T::ComboBox_MenuChange);
    connect(ListBox_Item, &QListWidget::currentRowChanged, this, &T::ListBox_ItemClick);
    connect(Button_AssignNewKey, &QPushButton::clicked, this, &T::Button_AssignNewKeyClick);
    connect(Button_DeleteAssignment, &QPushButton::clicked, this, &T::Button_DeleteAssignmentClick);
}

void TKeyAssignmentsPage::ShowLanguage() {
    QList<QWidget *> controls(33, nullptr);
    ShowTexts(GetLangOptionsDialog, controls << Label_Menu << Label_Item << Label_Keystrokes
                                             << Button_AssignNewKey << Button_DeleteAssignment);
}

void TKeyAssignmentsPage::LoadMainMenu(const QList<QAction *> &commands) {
    m_Commands = commands;
    m_Pending.clear();
    ComboBox_Menu->clear();
    for (const QAction *command : commands)
        if (const QStringList path = PathOf(command);
            path.size() > 1 && ComboBox_Menu->findText(path.first()) < 0)
            ComboBox_Menu->addItem(path.first());
    ComboBox_MenuChange();
}

static QAction *CommandOf(const QListWidgetItem &item) {
    return static_cast<QAction *>(item.data(Qt::UserRole).value<QObject *>());
}

QAction *TKeyAssignmentsPage::SelectedCommand() const {
    const QListWidgetItem *item = ListBox_Item->currentItem();
    return item ? CommandOf(*item) : nullptr;
}

void TKeyAssignmentsPage::ComboBox_MenuChange() {
    ListBox_Item->clear();
    for (QAction *command : m_Commands)
        if (PathOf(command).first() == ComboBox_Menu->currentText())
            (new QListWidgetItem(ListBox_Item))
                ->setData(Qt::UserRole, QVariant::fromValue(static_cast<QObject *>(command)));
    RefreshItemList();
    ListBox_Item->setCurrentRow(0);
}

void TKeyAssignmentsPage::RefreshItemList() {
    for (int i = 0; i < ListBox_Item->count(); ++i) {
        QAction *command = CommandOf(*ListBox_Item->item(i));
        ListBox_Item->item(i)->setText(PathOf(command).mid(1).join(" / ") + " : " + TextOf(KeyOf(command)));
    }
    ListBox_ItemClick();
}

void TKeyAssignmentsPage::ListBox_ItemClick() {
    QAction *command = SelectedCommand();
    ComboBox_Keystrokes->setCurrentIndex(command ? std::max(0, int(Keystrokes().indexOf(KeyOf(command))))
                                                 : 0);
}

QKeySequence TKeyAssignmentsPage::CurrentKey(const QAction *command) { return command->shortcut(); }

QAction *TKeyAssignmentsPage::FindKeystrokeOwner(const QKeySequence &key) const {
    for (QAction *command : m_Commands)
        if (!key.isEmpty() && KeyOf(command) == key) return command;
    return nullptr;
}

void TKeyAssignmentsPage::AssignKeystroke(QAction *command, const QKeySequence &key) {
    if (command) m_Pending[command] = key;
    RefreshItemList();
}

// Selects the next command after each change, so that the user can edit the shortcuts one after another.
void TKeyAssignmentsPage::SelectNextItem() {
    if (ListBox_Item->count())
        ListBox_Item->setCurrentRow((ListBox_Item->currentRow() + 1) % ListBox_Item->count());
}

void TKeyAssignmentsPage::Button_AssignNewKeyClick() {
    const QKeySequence key = Keystrokes()[ComboBox_Keystrokes->currentIndex()];
    QAction *command = SelectedCommand(), *owner = FindKeystrokeOwner(key);
    if (owner && owner != command) {
        const QString question =
            "Do you want to remove that duplicate keystroke from the \"" + PathOf(owner).join(" / ") + "\"?";
        if (ShowNotice(question, {mrOk, mrCancel}) != mrOk) return;
        m_Pending[owner] = {};
    }
    if (owner != command) AssignKeystroke(command, key);
    SelectNextItem();
}

void TKeyAssignmentsPage::Button_DeleteAssignmentClick() {
    AssignKeystroke(SelectedCommand(), {});
    SelectNextItem();
}

bool TKeyAssignmentsPage::HandleKey(const QKeyEvent &key) {
    if (key.key() == Qt::Key_Delete) {
        if (ListBox_Item->hasFocus())
            Button_DeleteAssignmentClick();
        else
            ComboBox_Keystrokes->setCurrentIndex(0);
        return true;
    }
    const int index = int(Keystrokes().indexOf(QKeySequence(key.keyCombination())));
    if (index > 0) ComboBox_Keystrokes->setCurrentIndex(index);
    // If the list received a letter or digit, it would select an entry that begins with this character.
    return index > 0 || (!key.text().isEmpty() && key.text()[0].isLetterOrNumber());
}

void TKeyAssignmentsPage::SetDefaultKeyAssignments() {
    for (QAction *command : m_Commands)
        m_Pending[command] = QKeySequence(command->property(TMainWindowControls::DefaultShortcut).toString());
    RefreshItemList();
}

void TKeyAssignmentsPage::ApplyKeyAssignments() {
    for (const auto &[command, key] : m_Pending.asKeyValueRange())
        command->setShortcut(key);
    m_Pending.clear();
}
