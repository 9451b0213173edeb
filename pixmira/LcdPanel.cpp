#include "pixmira/LcdPanel.h"

#include <algorithm>
#include <cstring>

QRect RectOf(const _LCD &item) { return {item.X, item.Y, item.Width, item.Height}; }

// Returns true if the position is inside the rectangle, or directly to the right of it or below it.
static bool IsInside(const QRect &rect, QPoint position) {
    return !rect.isEmpty() && rect.adjusted(0, 0, 1, 1).contains(position);
}

// ---- Files

bool TLcdPanel::Load(const QString &fileName, const QString &chip) {
    if (m_Store.LoadLcdFile(fileName, chip) != 0) return false;
    m_CurrentItem = 0;
    m_Drag = Nothing;
    m_CanCopy = m_bModified = false;
    return true;
}

bool TLcdPanel::Save(const QString &fileName) {
    if (!m_Store.Save(fileName)) return false;
    m_bModified = false;
    return true;
}

void TLcdPanel::Clear() {
    m_Store.Clear();
    m_CurrentItem = 0;
    m_Drag = Nothing;
    m_CanCopy = m_bModified = false;
}

// ---- The selection

int TLcdPanel::HitTestItem(QPoint position, bool onlySelected) const {
    const auto &items = m_Store.Items();
    const auto hit = std::find_if(items.begin(), items.end(), [&](const _LCD &i) {
        return IsInside(RectOf(i), position) && (i.Select || !onlySelected);
    });
    return hit == items.end() ? 0 : int(hit - items.begin()) + 1;
}

QRect TLcdPanel::SelectionRect() const {
    QRect around;
    for (const _LCD &item : m_Store.Items())
        if (item.Select) around |= RectOf(item);
    return around;
}

void TLcdPanel::DeselectAllItems() {
    m_Store.ClearSelection();
    m_CurrentItem = 0;
    m_CanCopy = false;
}

void TLcdPanel::SelectItem(int number) {
    DeselectAllItems();
    m_CurrentItem = number;
    m_Store.SetLcdSelect(number, true);
    m_CanCopy = number > 0;
}

void TLcdPanel::SelectItemsInRect(const QRect &band) {
    DeselectAllItems();
    for (int number = 1; number <= m_Store.GetCount(); ++number) {
        const _LCD &item = m_Store.Items()[number - 1];
        if (!band.contains(item.X, item.Y)) continue;
        m_Store.SetLcdSelect(number, true);
        m_CanCopy = true;
    }
}

void TLcdPanel::SetSelectMode(bool on) {
    m_IsSelectMode = on;
    if (!on || !m_CurrentItem) return;
    m_Store.SetLcdSelect(m_CurrentItem, false);
    m_CurrentItem = 0;
    m_CanCopy &= !SelectionRect().isEmpty();
}

// ---- The mouse

void TLcdPanel::Pick(QPoint position) {
    const bool isInSelection = m_IsSelectMode && IsInside(SelectionRect(), position);
    if (!isInSelection) DeselectAllItems();
    m_CurrentItem = HitTestItem(position, isInSelection);
    if (!m_CurrentItem) return;
    m_Store.SetLcdSelect(m_CurrentItem, m_IsSelectMode);
    m_CanCopy = true;
}

void TLcdPanel::Press(QPoint position, const Patmap *pattern) {
    const bool isInSelection = IsInside(SelectionRect(), position);
    Pick(position);
    m_DragOrigin = position;
    if (m_CurrentItem || (m_IsSelectMode && isInSelection)) {
        m_Drag = Moving;
        m_CanCopy = true;
    } else if (m_IsSelectMode) {
        m_Drag = Banding;
        m_Band = {};
    } else if (pattern) {
        PlacePattern(position, *pattern);
    }
}

void TLcdPanel::Drag(QPoint position) {
    if (m_Drag == Banding) {
        const auto [left, right] = std::minmax({m_DragOrigin.x(), position.x()});
        const auto [top, bottom] = std::minmax({m_DragOrigin.y(), position.y()});
        m_Band = {QPoint(left, top), QPoint(right, bottom)};
    } else if (m_Drag == Moving && position != m_DragOrigin) {
        MoveBy(position - m_DragOrigin);
        m_DragOrigin = position;
    }
}

void TLcdPanel::Release() {
    if (m_Drag == Banding) SelectItemsInRect(m_Band);
    m_Drag = Nothing;
    m_Band = {};
}

// ---- Changes

template <class TChange> void TLcdPanel::ForSelected(TChange change) {
    for (int number = 1; number <= m_Store.GetCount(); ++number)
        if (const _LCD &item = m_Store.Items()[number - 1]; item.Select) change(number, item);
}

void TLcdPanel::MoveBy(QPoint distance) {
    const auto move = [&](int number, const _LCD &item) {
        m_Store.SetLcdPosition(number, item.X + distance.x(), item.Y + distance.y());
    };
    if (m_IsSelectMode)
        ForSelected(move);
    else if (m_CurrentItem)
        move(m_CurrentItem, m_Store.Items()[m_CurrentItem - 1]);
    m_bModified = true;
}

static _LCD ItemOf(const Patmap &pattern, QPoint position) {
    _LCD item;
    item.X = position.x();
    item.Y = position.y();
    item.Width = pattern.Width;
    item.Height = pattern.Height;
    item.SetImage(pattern.Bits);
    return item;
}

void TLcdPanel::PlacePattern(QPoint position, const Patmap &pattern) {
    if (pattern.Bits.isEmpty()) return;
    _LCD item = ItemOf(pattern, position);
    item.Number = m_Store.GetCount();
    if (m_Store.Add(item)) m_bModified = true;
    DeselectAllItems();
}

void TLcdPanel::PlaceDotMatrix(QPoint position, const Patmap &pattern, const TDotMatrix &matrix) {
    if (pattern.Bits.isEmpty()) return;
    const auto &[seg, com, gap] = matrix;
    const TDotMatrix::TLines &across = seg.RunsRight() ? seg : com, &down = seg.RunsRight() ? com : seg;
    for (int row = 0; row < down.Count(); ++row)
        for (int column = 0; column < across.Count(); ++column) {
            const QPoint step(column * (pattern.Width + gap), row * (pattern.Height + gap));
            _LCD item = ItemOf(pattern, position + step);
            item.Seg = std::int8_t(seg.At(seg.RunsRight() ? column : row));
            item.Com = std::int8_t(com.At(com.RunsRight() ? column : row));
            if (m_Store.Add(item)) m_bModified = true;
        }
    DeselectAllItems();
}

void TLcdPanel::SetComSeg(int number, int com, int seg) {
    const _LCD item = m_Store.GetLcdData(number);
    if (item.Com == com && item.Seg == seg) return;
    m_Store.SetLcdComSeg(number, com, seg);
    m_bModified = true;
}

void TLcdPanel::SetPosition(int number, QPoint position) {
    const _LCD item = m_Store.GetLcdData(number);
    if (QPoint(item.X, item.Y) == position) return;
    m_Store.SetLcdPosition(number, position.x(), position.y());
    m_bModified = true;
    SelectItem(number);
}

void TLcdPanel::Delete() {
    const int before = m_Store.GetCount();
    if (m_IsSelectMode)
        m_Store.DeleteSelected();
    else
        m_Store.Delete(m_CurrentItem);
    if (m_Store.GetCount() == before) return;
    m_CurrentItem = 0;
    m_Drag = Nothing;
    m_CanCopy = false;
    m_bModified = true;
}

void TLcdPanel::Align(THorizontalAlign horizontal, TVerticalAlign vertical) {
    const QRect around = SelectionRect();
    if (around.isEmpty() || (horizontal == NoHorizontal && vertical == NoVertical)) return;
    ForSelected([&](int number, const _LCD &item) {
        int x = item.X, y = item.Y;
        if (horizontal == LeftSides) x = around.left();
        if (horizontal == RightSides) x = around.left() + around.width() - item.Width;
        if (vertical == Tops) y = around.top();
        if (vertical == Bottoms) y = around.top() + around.height() - item.Height;
        m_Store.SetLcdPosition(number, x, y);
    });
    m_bModified = true;
}

// ---- The clipboard. It contains the number of items as 32 bits, followed by the items.

QByteArray TLcdPanel::Copy() {
    // In edit mode, the current item is usually not selected. Select it for GetSelect().
    if (SelectionRect().isEmpty()) m_Store.SetLcdSelect(m_CurrentItem, true);
    const std::vector<_LCD> items = m_Store.GetSelect();
    if (items.empty()) return {};
    const auto count = std::uint32_t(items.size());
    QByteArray copied(reinterpret_cast<const char *>(&count), sizeof count);
    copied.append(reinterpret_cast<const char *>(items.data()), qsizetype(count * sizeof(_LCD)));
    m_PasteCount = 0;
    m_CanCopy = false;
    return copied;
}

QByteArray TLcdPanel::Cut() {
    const QByteArray copied = Copy();
    if (copied.isEmpty()) return copied;
    m_Store.DeleteSelected();
    m_CurrentItem = 0;
    m_bModified = true;
    return copied;
}

static std::vector<_LCD> ItemsIn(const QByteArray &copied) {
    std::uint32_t count = 0;
    if (copied.size() < qsizetype(sizeof count)) return {};
    std::memcpy(&count, copied.data(), sizeof count);
    const std::size_t held = (copied.size() - sizeof count) / sizeof(_LCD);
    std::vector<_LCD> items(std::min<std::size_t>(count, held));
    if (!items.empty())
        std::memcpy(static_cast<void *>(items.data()), copied.data() + sizeof count,
                    items.size() * sizeof(_LCD));
    const bool areValid = std::all_of(items.begin(), items.end(), [](const _LCD &item) {
        return item.HasValidSize() && std::abs(std::int64_t(item.X)) < 1 << 24 &&
               std::abs(std::int64_t(item.Y)) < 1 << 24;
    });
    return areValid ? items : std::vector<_LCD>();
}

bool TLcdPanel::Paste(const QByteArray &copied) {
    std::vector<_LCD> items = ItemsIn(copied);
    if (items.empty()) return false;
    ++m_PasteCount;
    DeselectAllItems();
    const auto left =
        std::min_element(items.begin(), items.end(), [](auto &a, auto &b) { return a.X < b.X; })->X;
    const auto top =
        std::min_element(items.begin(), items.end(), [](auto &a, auto &b) { return a.Y < b.Y; })->Y;
    for (_LCD &item : items) {
        item.X += 12 * m_PasteCount - left;
        item.Y += 12 * m_PasteCount - top;
        if (m_Store.Add(item)) m_Store.SetLcdSelect(m_Store.GetCount(), true);
    }
    m_CanCopy = m_bModified = true;
    return true;
}
