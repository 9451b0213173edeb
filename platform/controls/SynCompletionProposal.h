#pragma once

#include <QObject>
#include <QPointer>
#include <QStringList>
#include <QTimer>

class TSynEdit;
struct TBufferCoord;

// The list of words that opens by itself while one types in any of its editors. It shows the items that begin
// with the text typed so far, in any letter case. Tab takes one; Enter and the closing characters do so only
// when it was chosen by key or mouse, for else they are meant for the text.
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
    void Changed(const QString &typed,
                 int matches); // the typed text, while the list is open or about to open

private:
    void Typed(TSynEdit *editor, int character);
    void Show();
    void BeforeKey(int key); // in the open list
    void SetChosen(bool chosen);
    bool IsChosenTyped() const;
    bool InCommentOrString(TBufferCoord caret) const;
    bool OnScreen(TBufferCoord caret) const;

    QStringList m_Items; // sorted, letter case aside
    QList<TSynEdit *> m_Editors;
    QPointer<TSynEdit> m_Editor; // the one typed in
    QString m_Current;
    std::pair<qsizetype, qsizetype> m_Shown; // the items in the open list
    bool m_bChosen = false;                  // one of them, by key or mouse
    QTimer m_Delay;
};
