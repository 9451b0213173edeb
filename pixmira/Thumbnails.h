#pragma once

#include <QRect>

// The layout of the pattern overview: cells of 22 x 22 pixels that contain pictures of up to 16 x 16 pixels.
struct TThumbnails {
    static constexpr int Margin = 6, Cell = 22, Box = 16;

    int Columns = 0, Rows = 0;
    int Height = 0; // the height of the whole overview if it has to be scrolled, otherwise 0

    static TThumbnails ForRoom(QSize room, int count); // the layout for this number of patterns
    QPoint CornerOf(int index) const; // the top left corner of the space for a cell's picture
    // Returns the index of the cell at this position, or -1 if the position is above or beside the cells.
    int IndexAt(QPoint position) const;
    // Returns where a picture of this size is drawn, relative to CornerOf(). It is centred, and scaled down
    // if it is too large.
    static QRect Fit(int width, int height);
};
