#pragma once

#include "ide/lcd/ui/LcdView.h"
#include "pixmira/Pixmira.h"
#include "platform/controls/Timer.h"

#include <QDeadlineTimer>

#include <vector>

// Pixmira, the LCD editor that runs as a separate program. This class starts it, finds its window by the
// title, and sends messages to it. Texts and memory contents are passed in blocks of shared memory: see
// Pixmira.h.
class TPixmiraLink : public TLcdView {
public:
    TPixmiraLink();

    bool IsOpen() const override; // also true while Pixmira is starting: see m_WaitingMessages
    // Returns true if an instance of Pixmira is running, even if Close() was called: Pixmira may still be
    // asking whether to save the panel, or the user may have decided to keep it open.
    static bool IsRunning();
    void Open(bool visible) override;
    void SetProject(const TConfigObject &chip, const QString &folder) override;
    void OpenFile(const QString &path) override;
    void Show() override;
    void Hide() override;
    void Close() override;
    void StartDebug() override;
    // Pixmira has no message for a pause. EndDebug() is sufficient, because Pixmira then keeps showing the
    // lit segments until the user clicks on the panel.
    void Pause() override { EndDebug(); }
    void EndDebug() override;
    void ShowMemory(const TRamImages &images) override;

private:
    void Send(unsigned message, std::uint64_t value = 0);
    void WaitForWindow();

    TLcdBlocks m_Blocks;
    TTimer m_StartTimer;         // enabled while Pixmira starts
    QDeadlineTimer m_StartLimit; // how long to wait for Pixmira's window
    bool m_IsWanted = false;     // true after Open(), until Close() is called
    // The messages that were sent while Pixmira was starting. It receives them as soon as its window exists.
    std::vector<std::pair<unsigned, std::uint64_t>> m_WaitingMessages;
};
