#pragma once

#include "pixmira/LcdStore.h"
#include "pixmira/PatStore.h"

#include <QPoint>
#include <QRect>

// Many items at once: one for each pair of lines, beside and below each other.
struct TDotMatrix {
    // Along which axis the lines run, and whether they count up.
    enum TDirection : std::uint8_t { LeftToRightDown, LeftToRightUp, TopToBottomDown, TopToBottomUp };
    struct TLines {
        int Min = 0, Max = 0;
        TDirection Direction = LeftToRightDown;
        bool RunsRight() const { return Direction <= LeftToRightUp; }
        int Count() const { return std::max(Max - Min + 1, 0); }
        int At(int place) const { return Direction % 2 ? Min + place : Max - place; }
    };
    TLines Seg, Com{.Direction = TopToBottomDown};
    int Gap = 1;
};

enum THorizontalAlign { NoHorizontal, LeftSides, RightSides };
enum TVerticalAlign { NoVertical, Tops, Bottoms };

// The panel that is being edited: its items, and what mouse and menus do with them. Item numbers count from
// 1, and 0 is none.
class TLcdPanel {
public:
    const CLcdStore &Store() const { return m_Store; }
    bool Load(const QString &fileName, const QString &chip); // false: see the store's error text
    bool Save(const QString &fileName);
    void Clear();
    void SetChipName(const QString &chip) { m_Store.SetChipName(chip); }
    bool m_bModified = false;

    // ---- the mouse. In edit mode it moves the item below it or places the pattern, when there is one; in
    // select mode it draws a band around items, and moves all that are selected.
    void SetSelectMode(bool on);
    bool IsSelectMode() const { return m_IsSelectMode; }
    void Press(QPoint place, const Patmap *pattern);
    void Drag(QPoint place);
    void Release();
    void Pick(QPoint place); // the item there; within the selection only one of that

    // ---- what is marked
    int CurrentItem() const { return m_CurrentItem; }
    void SelectItem(int number); // that one alone
    QRect SelectionRect() const; // around all that are selected
    QRect Band() const { return m_Band; }
    bool MayCopy() const { return m_MayCopy; } // not twice the same

    // ---- changes
    void PlacePattern(QPoint place, const Patmap &pattern);
    void PlaceDotMatrix(QPoint place, const Patmap &pattern, const TDotMatrix &matrix);
    void SetComSeg(int number, int com, int seg);
    void SetPosition(int number, QPoint place); // and selects it
    void Delete();                              // the selected ones, or in edit mode the current one
    QByteArray Copy();                          // of the same, for the clipboard; empty without any
    QByteArray Cut();
    bool Paste(const QByteArray &copied);
    void Align(THorizontalAlign horizontal, TVerticalAlign vertical);

private:
    int HitTestItem(QPoint place, bool isInSelection) const;
    void DeselectAllItems();
    void SelectItemsInRect(const QRect &band);
    void MoveBy(QPoint way);
    template <class TChange> void ForSelected(TChange change);

    CLcdStore m_Store;
    bool m_IsSelectMode = false, m_MayCopy = false;
    int m_CurrentItem = 0, m_PasteCount = 0;
    enum { Nothing, Moving, Banding } m_Drag = Nothing;
    QPoint m_DragOrigin;
    QRect m_Band;
};

// All of an item's picture; its right and bottom edges belong to the item, too.
QRect RectOf(const _LCD &item);
