#include "pixmira/PatternPanel.h"

#include "pixmira/LcdImage.h"
#include "platform/Dialogs.h"
#include "platform/controls/PlainToolTip.h"

#include <QDir>
#include <QGridLayout>
#include <QLabel>
#include <QListWidget>
#include <QMouseEvent>
#include <QPushButton>

static QPushButton *StepButton(const char *text) {
    auto *button = new QPushButton(text);
    button->setEnabled(false);
    button->setAutoRepeat(true);
    button->setAutoRepeatDelay(400);
    button->setAutoRepeatInterval(400);
    button->setFocusPolicy(Qt::NoFocus);
    return button;
}

TPatternPanel::TPatternPanel(const QString &folder)
    : Pat_DirectoryList(new QListWidget), Pat_FileList(new QListWidget), Pat_Folder(new QLabel),
      PatImage(new QLabel), PatProp(new QLabel), SeriesLabel(new QLabel), BtnPreviousPat(StepButton("<")),
      BtnNextPat(StepButton(">")) {
    PatImage->setFixedSize(140, 140);
    PatImage->setAlignment(Qt::AlignCenter);
    PatImage->setStyleSheet("background: white; border: 1px solid gray");
    PatImage->installEventFilter(this);
    PatProp->setAlignment(Qt::AlignCenter);
    SeriesLabel->setAlignment(Qt::AlignCenter);
    Pat_Folder->setTextFormat(Qt::PlainText);
    Pat_Folder->setSizePolicy(QSizePolicy::Ignored, QSizePolicy::Fixed);

    Pat_DirectoryList->setAccessibleName("Folders");
    Pat_FileList->setAccessibleName("Pattern files");

    auto *grid = new QGridLayout(this);
    grid->setContentsMargins(0, 0, 0, 0);
    grid->addWidget(Pat_Folder, 0, 0);
    grid->addWidget(Pat_DirectoryList, 1, 0);
    grid->addWidget(Pat_FileList, 2, 0, 3, 1);
    grid->addWidget(PatImage, 0, 1, 3, 3, Qt::AlignHCenter | Qt::AlignTop);
    grid->addWidget(PatProp, 3, 1, 1, 3);
    grid->addWidget(BtnPreviousPat, 4, 1);
    grid->addWidget(SeriesLabel, 4, 2);
    grid->addWidget(BtnNextPat, 4, 3);
    grid->setColumnStretch(0, 1);
    grid->setRowStretch(1, 1);
    grid->setRowStretch(2, 1);
    SeriesLabel->setMinimumWidth(50);
    for (QPushButton *button : {BtnPreviousPat, BtnNextPat})
        button->setFixedWidth(40);

    connect(Pat_DirectoryList, &QListWidget::itemActivated, this,
            [this](QListWidgetItem *entry) { ShowFolder(QDir(m_Folder).filePath(entry->text())); });
    connect(Pat_DirectoryList, &QListWidget::currentTextChanged, Pat_DirectoryList,
            [this](const QString &name) { Pat_DirectoryList->setToolTip(PlainToolTip(name)); });
    connect(Pat_FileList, &QListWidget::itemActivated, this, &TPatternPanel::Pat_FileListDblClick);
    connect(BtnPreviousPat, &QPushButton::clicked, this, [this] { SelectPattern(m_Current - 1); });
    connect(BtnNextPat, &QPushButton::clicked, this, [this] { SelectPattern(m_Current + 1); });
    ShowFolder(folder);
}

void TPatternPanel::ShowFolder(const QString &folder) {
    const QDir current(QDir::cleanPath(folder));
    m_Folder = current.path();
    Pat_Folder->setText(fontMetrics().elidedText(m_Folder, Qt::ElideLeft, 200));
    Pat_Folder->setToolTip(PlainToolTip(m_Folder));
    Pat_DirectoryList->clear();
    Pat_DirectoryList->addItems(
        current.entryList(current.isRoot() ? QDir::Dirs | QDir::NoDotAndDotDot : QDir::Dirs | QDir::NoDot));
    Pat_FileList->clear();
    Pat_FileList->addItems(current.entryList({"*.pat"}, QDir::Files)); // also finds "*.PAT"
    Pat_FileList->setCurrentRow(0);
}

void TPatternPanel::Pat_FileListDblClick() {
    const QListWidgetItem *file = Pat_FileList->currentItem();
    if (!file) return;
    if (m_Store.LoadPatFile(QDir(m_Folder).filePath(file->text())) != 0) {
        ShowMessageBox({}, "load Pat file fail\n" + m_Store.GetErrorText());
        return;
    }
    m_Current = 1;
    ShowPattern();
    emit FileLoaded();
}

void TPatternPanel::SelectPattern(int number) {
    if (number < 1 || number > m_Store.GetPatCount()) return;
    m_Current = number;
    ShowPattern();
}

void TPatternPanel::ShowPattern() {
    Patmap pattern;
    GetCurrent(pattern);
    PatProp->setText(QString("%1 x %2").arg(pattern.Width).arg(pattern.Height));
    PatImage->setPixmap(QPixmap::fromImage(PictureOf(pattern)));
    SeriesLabel->setText(QString("%1 / %2").arg(m_Current).arg(m_Store.GetPatCount()));
    BtnPreviousPat->setEnabled(m_Current > 1);
    BtnNextPat->setEnabled(m_Current < m_Store.GetPatCount());
}

bool TPatternPanel::eventFilter(QObject *watched, QEvent *event) {
    Patmap pattern;
    if (event->type() == QEvent::MouseButtonPress &&
        static_cast<QMouseEvent *>(event)->button() == Qt::LeftButton && GetCurrent(pattern)) {
        DragPattern(*PatImage, pattern);
        return true;
    }
    return QWidget::eventFilter(watched, event);
}
