#pragma once

#include "pixmira/PatStore.h"

#include <QWidget>

class QLabel;
class QListWidget;
class QPushButton;

// Where the user chooses a pattern file, and in it the pattern that is placed next.
class TPatternPanel : public QWidget {
    Q_OBJECT
public:
    explicit TPatternPanel(const QString &folder);

    const CPatStore &Patterns() const { return m_Store; }
    bool GetCurrent(Patmap &pattern) const { return m_Store.GetPattern(m_Current, pattern); }
    int CurrentNumber() const { return m_Current; } // 0 while there are no patterns
    void SelectPattern(int number);

    QListWidget *Pat_DirectoryList, *Pat_FileList;
    QLabel *Pat_Folder, *PatImage, *PatProp, *SeriesLabel;
    QPushButton *BtnPreviousPat, *BtnNextPat;

signals:
    void FileLoaded();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override; // the picture can be dragged onto the panel

private:
    void ShowFolder(const QString &folder);
    void Pat_FileListDblClick();
    void ShowPattern();

    QString m_Folder;
    CPatStore m_Store;
    int m_Current = 0;
};
