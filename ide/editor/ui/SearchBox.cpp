#include "ide/editor/ui/SearchBox.h"

#include <QLineEdit>

TSearchBox::TSearchBox() {
    setEditable(true);
    setInsertPolicy(NoInsert);
    setCompleter(nullptr); // a completer would change the entered "abc" to "ABCD" from an earlier search
    setSizeAdjustPolicy(AdjustToMinimumContentsLengthWithIcon);
    setMinimumContentsLength(40);
}

QStringList TSearchBox::List() const {
    QStringList texts;
    for (int i = 0; i < count(); ++i)
        texts << itemText(i);
    return texts;
}

void TSearchBox::SetList(const QStringList &texts) {
    const QString typed = currentText();
    clear();
    addItems(texts);
    setCurrentIndex(-1);
    setEditText(typed);
}

void TSearchBox::Focus() {
    setFocus();
    lineEdit()->selectAll();
}
