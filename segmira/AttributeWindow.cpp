#include "segmira/AttributeWindow.h"

#include "platform/Numbers.h"
#include "platform/controls/Form.h"
#include "segmira/PanelView.h"

#include <QBoxLayout>
#include <QComboBox>
#include <QDir>
#include <QFontDatabase>
#include <QGroupBox>
#include <QHeaderView>
#include <QLabel>
#include <QLineEdit>
#include <QPainter>
#include <QRadioButton>
#include <QRegularExpressionValidator>
#include <QScreen>
#include <QShowEvent>
#include <QToolButton>
#include <QTreeWidget>
#include <QWindow>

#include <algorithm>

constexpr int BytesInRow = 4, MemoryColumns = 1 + BytesInRow;
constexpr QSize PatternItem(140, 34);

TAttributeWindow::TAttributeWindow(QWidget *editor, TPanelSettings &settings)
    : QDialog(editor), m_Settings(settings), m_pSeg(new QLineEdit), m_pCom(new QLineEdit),
      m_pPatternSource(new QRadioButton("Pattern Editor")), m_pBitmapSource(new QRadioButton("Bitmap File")),
      m_pPatterns(new QComboBox), m_pMemory(new QTreeWidget) {
    setAttribute(Qt::WA_ShowWithoutActivating);

    auto *lines = new QGroupBox(" Segment / Common");
    auto *lineRow = new QHBoxLayout(lines);
    for (const auto &[caption, edit] : {std::pair{"Seg :", m_pSeg}, {"Com :", m_pCom}}) {
        lineRow->addWidget(new QLabel(caption));
        lineRow->addWidget(edit);
        edit->setFixedWidth(50);
        // The user may paste a number that is followed by a space or a line break.
        edit->setValidator(new QRegularExpressionValidator(QRegularExpression("[0-9]*\\s*"), edit));
        connect(edit, &QLineEdit::textEdited, this, &TAttributeWindow::ReadLines);
    }
    auto *source = new QGroupBox(" Pattern Source ");
    auto *sourceRow = new QHBoxLayout(source);
    sourceRow->addWidget(m_pPatternSource);
    sourceRow->addWidget(m_pBitmapSource);
    m_pPatternSource->setChecked(true);

    m_pPatterns->setIconSize(PatternItem);
    m_pPatterns->setMaxVisibleItems(12);
    // A click must not move the keyboard focus to the list of patterns. Otherwise, F4 would open the list
    // instead of pausing the program.
    m_pPatterns->setFocusPolicy(Qt::TabFocus);
    connect(m_pPatterns, &QComboBox::activated, this, &TAttributeWindow::PatternChosen);
    auto *browse = new QToolButton;
    browse->setIcon(QIcon::fromTheme("document-open"));
    browse->setToolTip("Pattern Files (*.pat)");
    connect(browse, &QToolButton::clicked, this, &TAttributeWindow::PatternFileRequested);
    auto *patternRow = new QHBoxLayout;
    patternRow->addWidget(new QLabel("Patterns :"));
    patternRow->addWidget(m_pPatterns, 1);
    patternRow->addWidget(browse);

    m_pMemory->setColumnCount(MemoryColumns);
    m_pMemory->setRootIsDecorated(false);
    m_pMemory->setUniformRowHeights(true);
    m_pMemory->setFont(QFontDatabase::systemFont(QFontDatabase::FixedFont));
    m_pMemory->header()->setSectionsClickable(true);
    m_pMemory->header()->setStretchLastSection(false);
    connect(m_pMemory->header(), &QHeaderView::sectionClicked, this, &TAttributeWindow::SwitchNotation);
    FitColumns();

    auto *top = new QHBoxLayout;
    top->addWidget(lines);
    top->addWidget(source);
    auto *all = new QVBoxLayout(this);
    all->addLayout(top);
    all->addLayout(patternRow);
    all->addWidget(new QLabel("LCD data :"));
    all->addWidget(m_pMemory, 1);
    SetAccessibleNames(*this);
    browse->setAccessibleName(browse->toolTip());
    m_pSeg->setFocus();
    resize(480, 340);
}

void TAttributeWindow::showEvent(QShowEvent *event) {
    // restoreGeometry() returns false the first time, and if the screen has changed.
    if (!event->spontaneous() && !restoreGeometry(m_Geometry)) {
        const QRect room = screen()->availableGeometry();
        move(room.center().x() - frameGeometry().width() / 2, room.bottom() - height() - 40);
    }
    QDialog::showEvent(event);
}

void TAttributeWindow::hideEvent(QHideEvent *event) {
    QDialog::hideEvent(event);
    if (event->spontaneous()) return;
    m_Geometry = saveGeometry();
    windowHandle()->destroy(); // GNOME would show the same native window in a different position
    emit Hidden();
}

void TAttributeWindow::Leave() { hide(); }

// ---- Lines

static int Last(int count) { return std::max(0, count - 1); }

void TAttributeWindow::ReadLines() {
    const auto read = [](QLineEdit &edit, int count) {
        const int typed = edit.text().toInt(), value = std::clamp(typed, 0, Last(count));
        if (value != typed) edit.setText(QString::number(value));
        return value;
    };
    const int seg = read(*m_pSeg, m_Chip.SegCount), com = read(*m_pCom, m_Chip.ComCount);
    emit LinesEdited(seg, com);
}

void TAttributeWindow::ShowLines(int seg, int com) {
    m_pSeg->setText(QString::number(seg));
    m_pCom->setText(QString::number(com));
}

void TAttributeWindow::EditLines() {
    show();
    activateWindow();
    m_pSeg->setFocus();
    m_pSeg->selectAll();
}

void TAttributeWindow::EnableLines(bool enable) {
    // Qt would move the focus to "Pattern Source", where the arrow keys choose another source.
    if (!enable && qobject_cast<QLineEdit *>(focusWidget())) m_pMemory->setFocus();
    m_pSeg->setEnabled(enable);
    m_pCom->setEnabled(enable);
}

// ---- Patterns

bool TAttributeWindow::WantsBitmapFile() const { return m_pBitmapSource->isChecked(); }

static QPixmap PatternPixmap(const TPattern &pattern, QColor dots, QColor back) {
    QPixmap pixmap(PatternItem);
    pixmap.fill(back);
    QPainter(&pixmap).drawImage(6, 1, PatternImage(pattern, dots.rgb()));
    return pixmap;
}

void TAttributeWindow::ShowPatterns(const std::vector<TPattern> &patterns, int current) {
    m_pPatterns->clear();
    for (const TPattern &pattern : patterns) {
        QIcon icon(PatternPixmap(pattern, palette().color(QPalette::Text), Qt::transparent));
        icon.addPixmap(PatternPixmap(pattern, Qt::yellow, Qt::blue), QIcon::Selected);
        m_pPatterns->addItem(icon, {});
    }
    m_pPatterns->setCurrentIndex(current);
    setWindowTitle("LCD Attributes -- " + QDir::toNativeSeparators(m_Settings.PatternFile));
}

// ---- The LCD's memory

void TAttributeWindow::SetChip(const LcdChipInfo &chip, const TLcdMemory &memory) {
    m_Chip = chip;
    m_pSeg->setMaxLength(QString::number(chip.SegCount).size());
    m_pCom->setMaxLength(QString::number(chip.ComCount).size());
    m_pMemory->clear();
    for (int i = 0; i < UsedLcdMemory(chip); i += BytesInRow) {
        auto *row = new QTreeWidgetItem(m_pMemory, {HexText(uint16_t(chip.LcdRamStart + i), 4)});
        for (int column = 1; column < MemoryColumns; ++column)
            row->setTextAlignment(column, Qt::AlignCenter);
    }
    ShowMemory(memory);
}

void TAttributeWindow::ShowMemory(const TLcdMemory &memory) {
    m_Memory = memory;
    FillMemory();
}

void TAttributeWindow::FillMemory() {
    for (int i = 0; i < UsedLcdMemory(m_Chip); ++i)
        m_pMemory->topLevelItem(i / BytesInRow)
            ->setText(1 + i % BytesInRow, m_Settings.IsBinary
                                              ? QString::number(m_Memory[i], 2).rightJustified(8, '0')
                                              : HexText(m_Memory[i], 2));
}

void TAttributeWindow::SwitchNotation(int column) {
    if (column != 0) return;
    m_Settings.IsBinary = !m_Settings.IsBinary;
    m_Settings.StoreIsBinary();
    FitColumns();
    FillMemory();
}

// Sets the widths that the user has chosen, but makes each column wide enough for its content.
void TAttributeWindow::FitColumns() {
    m_pMemory->setHeaderLabels({m_Settings.IsBinary ? "Addr   BIN" : "Addr   HEX", "0", "1", "2", "3"});
    const QFontMetrics font(m_pMemory->font());
    for (int column = 0; column < MemoryColumns; ++column) {
        const QString byte = m_Settings.IsBinary ? "00000000" : "00";
        const QString widest = column == 0 ? "Addr   HEX" : byte;
        m_pMemory->headerItem()->setTextAlignment(column, column ? Qt::AlignCenter : Qt::AlignLeft);
        m_pMemory->setColumnWidth(
            column, std::max(m_Settings.ColumnWidths[column], font.horizontalAdvance(widest) + 20));
    }
}

void TAttributeWindow::StoreColumnWidths() {
    for (int column = 0; column < MemoryColumns; ++column)
        m_Settings.ColumnWidths[column] = m_pMemory->columnWidth(column);
    m_Settings.StoreColumnWidths(MemoryColumns);
}
