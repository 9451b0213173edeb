#pragma once

#include "pixmira/PatStore.h"

#include <QWidget>

class QLabel;
class QListWidget;
class QPushButton;

// Lets the user choose a pattern file, and the pattern in it that he wants to place next.
class TPatternPanel : public QWidget {
    Q_OBJECT
public:
    explicit TPatternPanel(const QString &folder);

    const CPatStore &Patterns() const { return m_Store; }
    bool GetCurrent(Patmap &pattern) const { return m_Store.GetPattern(m_Current, pattern); }
    int CurrentNumber() const { return m_Current; } // 0 if no pattern file is loaded
    void SelectPattern(int number);

    QListWidget *Pat_DirectoryList, *Pat_FileList;
    QLabel *Pat_Folder, *PatImage, *PatProp, *SeriesLabel;
    QPushButton *BtnPreviousPat, *BtnNextPat;

signals:
    void FileLoaded();

protected:
    bool eventFilter(QObject *watched, QEvent *event) override; // lets the user drag the picture to the panel

private:
    void ShowFolder(const QString &folder);
    void Pat_FileListDblClick();
    void ShowPattern();

    QString m_Folder;
    CPatStore m_Store;
    int m_Current = 0;
};
