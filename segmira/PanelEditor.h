#pragma once

#include "segmira/Panel.h"

#include <deque>

// The commands that change a panel. This class does not depend on the window. All points are relative to the
// panel's top left corner.
class TPanelEditor {
public:
    TPanel Panel;
    std::vector<TPattern> Patterns; // the patterns in the current pattern file
    int CurrentPattern = 0;
    QSize Grid{12, 12}, Area; // Area: the size of the widget that shows the panel
    int Seg = 0, Com = 0;     // the lines for new components, as shown in the attribute window
    bool IsModified = false;

    void Replace(TPanel panel); // starts to edit another panel, and clears the undo history

    QSize SizeOf(const PanelComponent &component) const;
    QRect RectOf(const PanelComponent &component) const { return {component.Position(), SizeOf(component)}; }
    const PanelComponent *ComponentAt(QPoint point) const; // null if there is none

    // ---- one component
    enum TRoom { Free, Outside, Full, Overlap }; // Full: the panel cannot contain more components
    // Snaps the point to the grid, and returns whether the current pattern can be placed there.
    TRoom FindRoom(QPoint &point) const;
    void Add(QPoint position, int picture); // picture: its number in Panel.Pictures; 0 if there is none
    // Selects the component that has a dot at this point. Returns false if there is no such component.
    // betweenDots: also accepts a point between the dots of a component.
    bool Pick(QPoint point, bool betweenDots = false);
    void MoveSelected(QPoint distance);
    bool StepSelected(QPoint distance); // returns false if the component would leave the area
    void DeleteSelected();
    void SetLines(int seg, int com); // sets Seg and Com, and the lines of the selected component

    // ---- a block of selected components: BlockEditing.cpp
    bool HasBlock() const;
    QRect BlockRect() const;
    QRect Band() const { return m_Band; } // the rubber band with which the user selects a block, or null
    // Starts to move the block. If the point is outside of the block, starts to draw a rubber band instead.
    void PressBlock(QPoint point);
    void DragBlock(QPoint point);
    void ReleaseBlock();
    // Moves the block after a key press. isRepeat: the key is being held down, so Undo() reverts this step
    // together with the previous one.
    void StepBlock(QPoint distance, bool isRepeat);
    void EndBlock();

    void CopyBlock();
    void CutBlock();
    void DeleteBlock();
    enum TPaste { Pasted, Nothing, Duplicate, TooMany };
    TPaste PasteBlock();
    bool CanPaste() const { return !m_Clipboard.Components.empty(); }

    // Undo() and Redo() restore the whole panel. The undo history starts when the user moves, cuts or deletes
    // a block. As long as it is not empty, it also records all other changes.
    bool CanUndo() const { return !m_Undo.empty(); }
    bool CanRedo() const { return !m_Redo.empty(); }
    void Undo() { Restore(m_Undo, m_Redo); }
    void Redo() { Restore(m_Redo, m_Undo); }

private:
    using THistory = std::deque<TPanel>;
    // Successive changes to the lines of the same component are undone together, and so are successive
    // changes to its position. All other changes (Single) are undone one at a time.
    enum TChange { Single, Lines, Position };
    static void Push(THistory &history, const TPanel &panel);
    void BeforeChange(TChange change = Single); // stores the panel for Undo(), and calls MarkModified()
    void MarkModified(TChange change);          // marks the panel as modified, and clears the redo history
    // Restores the last panel in "from", and stores the current one in "to".
    void Restore(THistory &from, THistory &to);
    bool HasDotAt(const PanelComponent &component, QPoint point) const;
    void CopySelectedLines();

    QRect m_Band, m_BlockBefore; // m_BlockBefore: where the block was before the user dragged it, or null
    QPoint m_Anchor;             // where the user pressed the mouse button
    TPanel m_PanelBefore, m_Clipboard; // m_PanelBefore: the panel before the drag, for Undo()
    THistory m_Undo, m_Redo;
    TChange m_LastChange = Single;
};
