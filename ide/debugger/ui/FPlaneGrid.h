#pragma once

#include "platform/controls/Timer.h"

#include <QPointer>

#include <array>
#include <cstdint>

class QKeyEvent;
class TStringGrid;

// Shows the 256 bytes of a data memory plane in a grid. The number of columns depends on the width of the
// grid. A cell shows the byte at the address row * columnCount() + column. Bytes that have changed since the
// previous update are red.
class TFPlaneGrid {
public:
    TFPlaneGrid();
    ~TFPlaneGrid();

    void AttachGrid(TStringGrid *grid);
    // Marks the addresses from "from" to "to" as missing in this plane. Their cells show "--".
    void MarkInvalidRange(int from, int to);
    void SetReadOnly(bool readOnly);
    // Shows the first "size" bytes of the image. Then scrolls to the first byte that exists in the plane.
    // With keepTopRow, does not scroll if the user has already scrolled the grid.
    void UpdateData(const uint8_t *image, int size, bool keepTopRow);

private:
    void FitColumnsToWidth();
    void ShowBytes();
    void ShowAddresses();
    void MarkCell(int row, int column);
    void RefreshTimer();
    bool KeyDown(const QKeyEvent &key);

    std::array<uint8_t, 256> PrevImage, CurImage;
    std::array<bool, 256> InvalidMarks{};
    QPointer<TStringGrid> Grid;
    TTimer MarkTimer{nullptr, 2000};
    // The byte that was clicked last; -1: none. For up to two seconds, the header of its row shows the
    // address of this byte instead of the row's first address.
    int m_nMarkedByte = -1;
};
