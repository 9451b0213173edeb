#include "ide/variables/ui/EQUWatchSelectData.h"

#include "ide/texts/ui/FormParts.h"

#include <QBoxLayout>
#include <QHash>
#include <QKeyEvent>
#include <QLabel>
#include <QLineEdit>
#include <QListWidget>
#include <QPushButton>

TForm_EQUWatchSelectData *Form_EQUWatchSelectData = nullptr;

static QVBoxLayout *Column(QBoxLayout *row, const QList<QWidget *> &controls) {
    auto *column = new QVBoxLayout;
    for (QWidget *control : controls)
        column->addWidget(control);
    row->addLayout(column);
    return column;
}

TForm_EQUWatchSelectData::TForm_EQUWatchSelectData()
    : Label_CodeDefined(new QLabel), Label_Selected(new QLabel), Edit_Find(new QLineEdit),
      ListBox_CodeDefined(new QListWidget), ListBox_Selected(new QListWidget), Button_Find(new QPushButton),
      Button_Add(new QPushButton), Button_AddAll(new QPushButton), Button_Remove(new QPushButton),
      Button_RemoveAll(new QPushButton), Button_OK(new QPushButton), Button_Cancel(new QPushButton) {
    auto *rows = new QVBoxLayout(this);
    auto *row = new QHBoxLayout;
    rows->addLayout(row);
    Column(row, {Label_CodeDefined, Edit_Find, ListBox_CodeDefined});
    Column(row, {Button_Find, Button_Add, Button_AddAll})->addStretch();
    Column(row, {Label_Selected, ListBox_Selected});
    Column(row, {Button_Remove, Button_RemoveAll})->addStretch();
    rows->addLayout(OkCancelRow(*this, Button_OK, Button_Cancel));
    resize(628, 346);

    for (QListWidget *list : {ListBox_CodeDefined, ListBox_Selected})
        list->setSelectionMode(QAbstractItemView::ExtendedSelection);
    Label_CodeDefined->setBuddy(ListBox_CodeDefined);
    ListBox_Selected->setDragDropMode(QAbstractItemView::InternalMove);

    using T = TForm_EQUWatchSelectData;
    connect(Button_Find, &QPushButton::clicked, this, &T::Button_FindClick);
    connect(Button_Add, &QPushButton::clicked, this, &T::Button_AddClick);
    connect(ListBox_CodeDefined, &QListWidget::itemDoubleClicked, this, &T::Button_AddClick);
    connect(Button_AddAll, &QPushButton::clicked, this, &T::Button_AddAllClick);
    connect(Button_Remove, &QPushButton::clicked, this, &T::Button_RemoveClick);
    connect(Button_RemoveAll, &QPushButton::clicked, ListBox_Selected, &QListWidget::clear);
}

static QStringList TextsOf(const QListWidget &list) {
    QStringList texts;
    for (int i = 0; i < list.count(); ++i)
        texts << list.item(i)->text();
    return texts;
}

void TForm_EQUWatchSelectData::SetCodeDefinedList(const QStringList &names) {
    ListBox_CodeDefined->clear();
    ListBox_CodeDefined->addItems(names);
}
void TForm_EQUWatchSelectData::SetSelectedList(const QStringList &names) {
    ListBox_Selected->clear();
    for (const QString &name : names)
        Append(name);
}
QStringList TForm_EQUWatchSelectData::SelectedList() const { return TextsOf(*ListBox_Selected); }

void TForm_EQUWatchSelectData::FormShow() {
    ShowTexts(GetLangSelectDataDialog,
              {this, Label_CodeDefined, Button_Find, Button_Add, Button_AddAll, Label_Selected, Button_Remove,
               Button_RemoveAll, nullptr, nullptr, Button_OK, Button_Cancel});
    Edit_Find->setAccessibleName(Button_Find->text());
    Edit_Find->setFocus();
}

// In the search field, Enter searches for the text, and the arrow keys move through the list below it.
bool TForm_EQUWatchSelectData::FormShortCut(const QKeyEvent &key) {
    int step = 0;
    if (key.key() == Qt::Key_Up) step = -1;
    if (key.key() == Qt::Key_Down) step = 1;
    const bool isEnter = key.key() == Qt::Key_Return || key.key() == Qt::Key_Enter;
    if (!Edit_Find->hasFocus() || (!step && !isEnter)) return TForm::FormShortCut(key);
    const int row = ListBox_CodeDefined->currentRow() + step;
    if (isEnter)
        Button_FindClick();
    else if (row >= 0 && row < ListBox_CodeDefined->count())
        ListBox_CodeDefined->setCurrentRow(row);
    return true;
}

void TForm_EQUWatchSelectData::Append(const QString &name) {
    auto *item = new QListWidgetItem(name);
    item->setFlags(item->flags() & ~Qt::ItemIsDropEnabled); // dropped items must not replace this one
    ListBox_Selected->addItem(item);
}

// Adds the names that are not in the list yet. Then selects all these names in the list, including those that
// it already contained, so that the user sees the result.
void TForm_EQUWatchSelectData::Add(const QStringList &names) {
    QHash<QString, int> rows;
    for (int row = ListBox_Selected->count() - 1; row >= 0; --row)
        rows[ListBox_Selected->item(row)->text()] = row;
    QItemSelection selection;
    int row = -1;
    for (const QString &name : names) {
        row = rows.value(name, ListBox_Selected->count());
        if (!rows.contains(name)) {
            rows[name] = row;
            Append(name);
        }
        const QModelIndex index = ListBox_Selected->model()->index(row, 0);
        // Consecutive rows become one range, because Qt compares each range with all others.
        if (!selection.isEmpty() && selection.last().bottom() == row - 1)
            selection.last() = QItemSelectionRange(selection.last().topLeft(), index);
        else
            selection.select(index, index);
    }
    if (row >= 0) ListBox_Selected->setCurrentRow(row, QItemSelectionModel::NoUpdate);
    ListBox_Selected->selectionModel()->select(selection, QItemSelectionModel::ClearAndSelect);
}

void TForm_EQUWatchSelectData::Button_AddClick() {
    QStringList names;
    for (int i = 0; i < ListBox_CodeDefined->count(); ++i)
        if (ListBox_CodeDefined->item(i)->isSelected()) names << ListBox_CodeDefined->item(i)->text();
    Add(names);
}

void TForm_EQUWatchSelectData::Button_AddAllClick() {
    Add(TextsOf(*ListBox_CodeDefined));
    ListBox_Selected->clearSelection();
}

void TForm_EQUWatchSelectData::Button_RemoveClick() {
    int row = -1; // the first removed row
    for (int i = ListBox_Selected->count() - 1; i >= 0; --i)
        if (ListBox_Selected->item(i)->isSelected()) delete ListBox_Selected->takeItem(row = i);
    if (row >= 0) ListBox_Selected->setCurrentRow(std::min(row, ListBox_Selected->count() - 1));
}

// Selects the next name that starts with the text. After the last name, the search continues with the first.
void TForm_EQUWatchSelectData::Button_FindClick() {
    QListWidget &list = *ListBox_CodeDefined;
    const QString text = Edit_Find->text();
    if (text.isEmpty() || !list.count()) return;
    const int current = std::max(list.currentRow(), 0);
    list.clearSelection();
    for (int i = 1; i <= list.count(); ++i) {
        const int row = (current + i) % list.count();
        if (list.item(row)->text().startsWith(text, Qt::CaseInsensitive)) return list.setCurrentRow(row);
    }
    ShowMessageBox({}, "No Data.");
}
