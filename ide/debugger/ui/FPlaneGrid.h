#pragma once

#include "platform/controls/Timer.h"

#include <QPointer>

#include <array>
#include <cstdint>

class QKeyEvent;
class TStringGrid;

// Shows the 256 bytes of a data memory plane in a grid, as many bytes a row as fit its width. The byte in a
// cell is row * columnCount() + column. Bytes that changed at the last update are red.
class TFPlaneGrid {
public:
    TFPlaneGrid();
    ~TFPlaneGrid();

    void AttachGrid(TStringGrid *grid);
    void MarkInvalidRange(int from, int to); // bytes that the plane does not have, shown as "--"
    void SetReadOnly(bool readOnly);
    // The first size bytes are taken from image. Keeps its place when keepTopRow is set, else scrolls to the
    // first byte that the plane has.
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
    int m_nMarkedByte = -1; // its row shows the byte's own address for a while
};
