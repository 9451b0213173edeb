#pragma once

#include "segmira/Panel.h"

#include <deque>

// The steps by which a panel is drawn, without the window that shows them. Points are those of the panel.
class TPanelEditor {
public:
    TPanel Panel;
    std::vector<TPattern> Patterns; // of the current pattern file
    int CurrentPattern = 0;
    QSize Grid{12, 12}, Area; // the area that shows the panel
    int Seg = 0, Com = 0;     // as shown in the attributes; a new component gets them
    bool IsModified = false;

    void Replace(TPanel panel); // by a new one or one from a file; nothing is left to undo

    QSize SizeOf(const PanelComponent &component) const;
    QRect RectOf(const PanelComponent &component) const { return {component.Place(), SizeOf(component)}; }
    const PanelComponent *ComponentAt(QPoint point) const; // whose rectangle holds the point

    // ---- one component
    enum TRoom { Free, Outside, Full, Overlap };
    TRoom FindRoom(QPoint &point) const; // for the current pattern; moves the point onto the grid
    void Add(QPoint place, int picture);
    bool Pick(QPoint point); // selects the component that has a dot there
    void MoveSelected(QPoint distance);
    bool StepSelected(QPoint distance); // false when it would leave the area
    void DeleteSelected();
    void SetLines(int seg, int com); // of the selected component

    // ---- a block of components: BlockEditing.cpp
    bool HasBlock() const;
    QRect BlockRect() const;
    QRect Band() const { return m_Band; } // while one is drawn around components
    void PressBlock(QPoint point);        // on the block: to move it; beside it: to draw a band
    void DragBlock(QPoint point);
    void ReleaseBlock();
    void StepBlock(QPoint distance, bool goesOn); // steps that go on are undone with the first one
    void EndBlock();

    void CopyBlock();
    void CutBlock();
    void DeleteBlock();
    enum TPaste { Pasted, Nothing, Duplicate, TooMany };
    TPaste PasteBlock();
    bool CanPaste() const { return !m_Clipboard.Components.empty(); }

    // Cuts and moves of blocks, and since the first of them every other change, too: what is taken back is
    // the whole panel.
    bool CanUndo() const { return !m_Undo.empty(); }
    bool CanRedo() const { return !m_Redo.empty(); }
    void Undo() { TakeBack(m_Undo, m_Redo); }
    void Redo() { TakeBack(m_Redo, m_Undo); }

private:
    using THistory = std::deque<TPanel>;
    enum TChange { Whole, Lines, Place }; // the latter two go on while the same component is selected
    static void Push(THistory &history, const TPanel &panel);
    void BeforeChange(TChange change = Whole);
    void Changes(TChange change);
    void TakeBack(THistory &from, THistory &to);
    bool HasDotAt(const PanelComponent &component, QPoint point) const;
    void ShowSelected();

    QRect m_Band, m_BlockBefore; // the block as the drag began; null when none is dragged
    QPoint m_Anchor;
    TPanel m_PanelBefore, m_Clipboard;
    THistory m_Undo, m_Redo;
    TChange m_LastChange = Whole;
};
