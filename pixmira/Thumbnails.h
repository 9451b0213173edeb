#pragma once

#include <QRect>

// How an overview of patterns is laid out: cells of 22 by 22 pixels, in each a picture of at most 16 by 16.
struct TThumbnails {
    static constexpr int Margin = 6, Cell = 22, Box = 16;

    int Columns = 0, Rows = 0;
    int Height = 0; // of the whole overview; 0 when all fit into the room

    static TThumbnails ForRoom(QSize room, int count);
    QPoint CornerOf(int index) const;        // of the cell's box
    int IndexAt(QPoint place) const;         // -1 left of and above the first cell
    static QRect Fit(int width, int height); // the picture's place in its box, with its proportions
};
