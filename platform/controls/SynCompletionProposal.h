#pragma once

#include <QObject>
#include <QPointer>
#include <QStringList>
#include <QTimer>

class TSynEdit;
struct TBufferCoord;

// The completion list, which opens while the user types in one of its editors. It shows the items that begin
// with the word before the caret, ignoring case. Tab inserts the current item. Enter and characters such as
// ")" and ";" only insert it if the user has selected it with an arrow key or the mouse. Otherwise they are
// typed into the text.
class TSynCompletionProposal : public QObject {
    Q_OBJECT
public:
    explicit TSynCompletionProposal(QObject *parent = nullptr);

    const QStringList &ItemList() const { return m_Items; } // sorted
    void SetItemList(const QStringList &items);

    void AddEditor(TSynEdit *editor);
    void RemoveEditor(TSynEdit *editor);
    int EditorsCount() const { return int(m_Editors.size()); }
    TSynEdit *Editor(int index) const { return m_Editors.value(index); }

    bool IsOpen() const;
    void CancelCompletion();

signals:
    // Emitted each time the word before the caret has been compared with the items. "typed" is this word,
    // "matches" the number of items that begin with it.
    void Changed(const QString &typed, int matches);

private:
    void CharacterTyped(TSynEdit *editor, int character);
    void Show();
    void BeforeKey(int key); // called for key presses while the list is open
    void SetChosen(bool chosen);
    bool IsChosenTyped() const; // true if the selected item has been typed completely
    bool IsInCommentOrString(TBufferCoord caret) const;
    bool IsWordOnScreen(TBufferCoord caret) const;

    QStringList m_Items; // sorted, ignoring case
    QList<TSynEdit *> m_Editors;
    QPointer<TSynEdit> m_Editor; // the editor in which the user typed last
    QString m_TypedWord;
    // The items in the open list: the index of the first one, and the index after the last one.
    std::pair<qsizetype, qsizetype> m_ShownItems;
    bool m_bChosen = false; // true if the user has selected an item with a key or the mouse
    QTimer m_Delay;
};
