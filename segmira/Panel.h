#pragma once

#include "segmira/Patterns.h"
#include "segmira/Pictures.h"

#include <QRect>

// A segment of the LCD, at its place on the panel.
struct PanelComponent {
    uint8_t Seg, Com;
    int16_t X, Y, Pattern; // the pattern counts when there is no picture
    int16_t Bitmap;        // the number of its picture, or 0

    // What it is while the panel is shown.
    bool InBlock = false; // the block that is selected
    bool IsLit = false;   // in the debug display

    QPoint Place() const { return {X, Y}; }
    void MoveBy(QPoint distance);
};

// What the user draws. It is a value: a copy keeps all of it, pictures too.
struct TPanel {
    static constexpr size_t MaxComponents = 2048;

    std::vector<PanelComponent> Components;
    TPictures Pictures;
    int Selected = 0; // one that attributes and keys act on

    PanelComponent *SelectedComponent() { return Components.empty() ? nullptr : &Components[Selected]; }
    void Sort(); // by segment line, then by common line
};

TMessageBox TooManyComponents();
