#pragma once

#include "segmira/Patterns.h"
#include "segmira/Pictures.h"

#include <QRect>

// A segment of the LCD: the SEG and COM lines that drive it, its position on the panel and its picture.
struct PanelComponent {
    uint8_t Seg, Com;
    int16_t X, Y, Pattern; // Pattern: an index in the pattern file; this pattern is shown if Bitmap is 0
    int16_t Bitmap;        // the number of its picture in TPanel::Pictures; 0 if there is none

    // The state in the editor window. It is not saved.
    bool InBlock = false; // the component belongs to the selected block
    bool IsLit = false;   // the debugged program has lit the segment

    QPoint Position() const { return {X, Y}; }
    void MoveBy(QPoint distance);
};

// The panel that the user draws. A copy of this structure contains everything, including the pictures, so the
// undo history simply stores copies.
struct TPanel {
    static constexpr size_t MaxComponents = 2048;

    std::vector<PanelComponent> Components;
    TPictures Pictures;
    int Selected = 0; // the index of the component that the attribute window and the keys change

    PanelComponent *SelectedComponent() { return Components.empty() ? nullptr : &Components[Selected]; }
    void Sort(); // by SEG line, then by COM line
};

TMessageBox TooManyComponents();
