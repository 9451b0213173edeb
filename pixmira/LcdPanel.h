#pragma once

#include "pixmira/LcdStore.h"
#include "pixmira/PatStore.h"

#include <QPoint>
#include <QRect>

// Many items that are placed together in rows and columns: one item for each combination of a SEG line and a
// COM line.
struct TDotMatrix {
    // The direction in which the lines follow each other. Up: the line numbers increase; Down: they decrease.
    enum TDirection : std::uint8_t { LeftToRightDown, LeftToRightUp, TopToBottomDown, TopToBottomUp };
    struct TLines {
        int Min = 0, Max = 0;
        TDirection Direction = LeftToRightDown;
        bool RunsRight() const { return Direction <= LeftToRightUp; }
        int Count() const { return std::max(Max - Min + 1, 0); }
        int At(int index) const { return Direction % 2 ? Min + index : Max - index; }
    };
    TLines Seg, Com{.Direction = TopToBottomDown};
    int Gap = 1; // pixels between two items
};

enum THorizontalAlign { NoHorizontal, LeftSides, RightSides };
enum TVerticalAlign { NoVertical, Tops, Bottoms };

// The panel that is being edited, and the changes that the user can make with the mouse and the menus. Item
// numbers start at 1; 0 means no item.
class TLcdPanel {
public:
    const CLcdStore &Store() const { return m_Store; }
    // If Load() or Save() fails, it returns false, and Store().GetErrorText() returns the reason.
    bool Load(const QString &fileName, const QString &chip);
    bool Save(const QString &fileName);
    void Clear();
    void SetChipName(const QString &chip) { m_Store.SetChipName(chip); }
    bool m_bModified = false;

    // ---- the mouse. In edit mode, the user moves the item under the mouse, or places a pattern if there is
    // no item. In select mode, he draws a rubber band to select items, or moves all selected items.
    void SetSelectMode(bool on); // false: edit mode
    bool IsSelectMode() const { return m_IsSelectMode; }
    void Press(QPoint position, const Patmap *pattern); // pattern: what the user wants to place, or null
    void Drag(QPoint position);
    void Release();
    // Makes the item at this position the current item. In select mode, also selects it and deselects all
    // other items. But if the position is inside SelectionRect(), the selection stays, and only selected
    // items can become the current item.
    void Pick(QPoint position);

    // ---- the selection
    int CurrentItem() const { return m_CurrentItem; }
    void SelectItem(int number);               // selects only this item
    QRect SelectionRect() const;               // the rectangle around all selected items
    QRect Band() const { return m_Band; }      // the rubber band; empty if there is none
    bool CanCopy() const { return m_CanCopy; } // false if there is nothing to copy, or it is already copied

    // ---- changes
    void PlacePattern(QPoint position, const Patmap &pattern);
    void PlaceDotMatrix(QPoint position, const Patmap &pattern, const TDotMatrix &matrix);
    void SetComSeg(int number, int com, int seg);
    void SetPosition(int number, QPoint position); // also selects the item
    void Delete(); // deletes the selected items, or the current item in edit mode
    // Copy() and Cut() return the selected items for the clipboard, or the current item if none is selected.
    // The result is empty if there is no such item.
    QByteArray Copy();
    QByteArray Cut();
    bool Paste(const QByteArray &copied); // returns false if the data contains no valid items
    void Align(THorizontalAlign horizontal, TVerticalAlign vertical);

private:
    int HitTestItem(QPoint position, bool onlySelected) const; // the item at this position, or 0
    void DeselectAllItems();
    void SelectItemsInRect(const QRect &band);
    void MoveBy(QPoint distance);
    template <class TChange> void ForSelected(TChange change);

    CLcdStore m_Store;
    bool m_IsSelectMode = false, m_CanCopy = false;
    // m_PasteCount: how often the items have been pasted since Copy(). Each time, they are placed further to
    // the right and further down.
    int m_CurrentItem = 0, m_PasteCount = 0;
    enum { Nothing, Moving, Banding } m_Drag = Nothing;
    QPoint m_DragOrigin;
    QRect m_Band;
};

// Returns the rectangle of the item's picture.
QRect RectOf(const _LCD &item);
