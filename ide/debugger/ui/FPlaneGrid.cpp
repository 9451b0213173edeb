#include "ide/debugger/ui/FPlaneGrid.h"

#include "platform/Numbers.h"
#include "platform/controls/Color.h"
#include "platform/controls/StringGrid.h"

#include <QHeaderView>
#include <QKeyEvent>
#include <QScrollBar>

#include <algorithm>
#include <cstring>

static constexpr int CellSize = 20;

static QChar HexDigit(QChar key) { return IsHexString(QStringView(&key, 1)) ? key.toUpper() : QChar(); }

TFPlaneGrid::TFPlaneGrid() {
    PrevImage.fill(0xFF);
    CurImage.fill(0xFF);
    QObject::connect(&MarkTimer, &TTimer::timeout, &MarkTimer, [this] { RefreshTimer(); });
}

TFPlaneGrid::~TFPlaneGrid() {
    if (Grid) Grid->OnKeyDown = nullptr;
}

void TFPlaneGrid::AttachGrid(TStringGrid *grid) {
    if (!grid) return;
    Grid = grid;
    Grid->horizontalHeader()->hide();
    Grid->horizontalHeader()->setMinimumSectionSize(CellSize);
    Grid->horizontalHeader()->setSectionResizeMode(QHeaderView::Stretch);
    Grid->setTextElideMode(Qt::ElideNone);
    Grid->verticalHeader()->setSectionResizeMode(QHeaderView::Fixed);
    Grid->verticalHeader()->setDefaultSectionSize(CellSize);
    Grid->OnKeyPress = HexDigit;
    Grid->OnKeyDown = [this](const QKeyEvent &key) { return KeyDown(key); };
    // MarkTimer is the context of these connections, so that they end when this object is destroyed.
    QObject::connect(grid, &TStringGrid::cellPressed, &MarkTimer,
                     [this](int row, int column) { MarkCell(row, column); });
    QObject::connect(Grid->verticalHeader(), &QHeaderView::sectionPressed, &MarkTimer,
                     [this] { RefreshTimer(); });
    QObject::connect(grid, &TStringGrid::Resized, &MarkTimer, [this] { FitColumnsToWidth(); });
    FitColumnsToWidth();
}

void TFPlaneGrid::MarkInvalidRange(int from, int to) {
    if (from >= 0 && from <= to && to <= 255)
        std::fill(InvalidMarks.begin() + from, InvalidMarks.begin() + to + 1, true);
}

void TFPlaneGrid::SetReadOnly(bool readOnly) {
    if (!Grid) return;
    Grid->setEditTriggers(readOnly ? TStringGrid::NoEditTriggers
                                   : TStringGrid::DoubleClicked | TStringGrid::EditKeyPressed |
                                         TStringGrid::AnyKeyPressed);
    UpdateData(CurImage.data(), 128, true);
}

void TFPlaneGrid::UpdateData(const uint8_t *image, int size, bool keepTopRow) {
    if (!Grid || !image) return;
    size = std::clamp(size, 0, 256);
    std::copy_n(CurImage.begin(), size, PrevImage.begin());
    std::memmove(CurImage.data(), image, size);

    ShowBytes();
    if (keepTopRow && Grid->verticalScrollBar()->value()) return;
    const auto first = std::find(InvalidMarks.begin(), InvalidMarks.end(), false);
    const int missing = first == InvalidMarks.end() ? 0 : int(first - InvalidMarks.begin());
    if (missing) Grid->doItemsLayout(); // updates the range of the scroll bar
    Grid->verticalScrollBar()->setValue(missing / Grid->columnCount());
}

void TFPlaneGrid::ShowBytes() {
    const int count = Grid->columnCount();
    for (int i = 0; i < Grid->rowCount() * count; ++i) {
        const bool present = i < 256 && !InvalidMarks[i];
        QTableWidgetItem &cell =
            Grid->SetCell(i / count, i % count, present ? HexText(CurImage[i], 2) : "--");
        cell.setTextAlignment(Qt::AlignCenter);
        cell.setForeground(present && CurImage[i] != PrevImage[i] ? QBrush(Qt::red) : QBrush());
        const auto flags =
            Qt::ItemIsEnabled | Qt::ItemIsSelectable | (present ? Qt::ItemIsEditable : Qt::NoItemFlags);
        if (cell.flags() != flags) cell.setFlags(flags); // setFlags() always repaints the cell
    }
    ShowAddresses();
}

void TFPlaneGrid::ShowAddresses() {
    const int count = Grid->columnCount();
    for (int row = 0; row < Grid->rowCount(); ++row) {
        const bool marked = m_nMarkedByte >= 0 && m_nMarkedByte / count == row;
        if (!Grid->verticalHeaderItem(row)) Grid->setVerticalHeaderItem(row, new QTableWidgetItem);
        QTableWidgetItem &header = *Grid->verticalHeaderItem(row);
        header.setText(HexText(marked ? m_nMarkedByte : row * count, 2));
        header.setForeground(marked ? QBrush(ShownText(Qt::red)) : QBrush());
    }
}

void TFPlaneGrid::MarkCell(int row, int column) {
    const int byte = row * Grid->columnCount() + column;
    m_nMarkedByte = byte < 256 ? byte : -1;
    ShowAddresses();
    MarkTimer.SetEnabled(MarkTimer.Enabled() || m_nMarkedByte >= 0);
}

void TFPlaneGrid::RefreshTimer() {
    MarkTimer.SetEnabled(false);
    m_nMarkedByte = -1;
    if (Grid) ShowAddresses();
}

// At the end of a row, the arrow keys continue in the next row. At the end of a column, they continue at the
// other end of the same column.
bool TFPlaneGrid::KeyDown(const QKeyEvent &key) {
    const int columns = Grid->columnCount(), rows = Grid->rowCount();
    const int row = Grid->currentRow(), column = Grid->currentColumn(), byte = row * columns + column;
    const auto go = [&](int target) { Grid->setCurrentCell(target / columns, target % columns); };
    if (key.key() == Qt::Key_Left && column == 0)
        go(byte ? byte - 1 : 255);
    else if (key.key() == Qt::Key_Right && column == columns - 1)
        go(byte < 255 ? byte + 1 : 0);
    else if (key.key() == Qt::Key_Up && row == 0)
        go((rows - 1) * columns + column);
    else if (key.key() == Qt::Key_Down && row == rows - 1)
        go(column);
    else
        return false;
    return true;
}

void TFPlaneGrid::FitColumnsToWidth() {
    const int room = Grid->width() - CellSize - 40;
    const int cell = std::max(CellSize, Grid->fontMetrics().horizontalAdvance("DD"));
    const int columns = std::max(room / (cell * 8) * 8, 8);
    if (columns == Grid->columnCount()) return;
    const int selected = Grid->currentRow() * Grid->columnCount() + Grid->currentColumn();
    Grid->setRowCount((256 + columns - 1) / columns);
    Grid->setColumnCount(columns);
    ShowBytes();
    // The selected byte is in another cell now. Select this cell, because the user may type a value next.
    if (selected >= 0) Grid->setCurrentCell(selected / columns, selected % columns);
}
