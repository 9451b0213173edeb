#pragma once

#include "ide/lcd/ui/LcdView.h"
#include "pixmira/Pixmira.h"
#include "platform/controls/Timer.h"

#include <QDeadlineTimer>

#include <vector>

// Pixmira, the LCD editor that is a separate program. This class starts it, finds its window by the title,
// and sends it messages. Texts and memory contents are passed in shared blocks: see Pixmira.h.
class TPixmiraLink : public TLcdView {
public:
    TPixmiraLink();

    bool IsOpen() const override; // also true while Pixmira starts: it gets its messages later then
    // Returns true if any instance is running, even one that was told to close: it may ask whether to save,
    // or the user may have kept it open.
    static bool IsOnScreen();
    void Open(bool visible) override;
    void SetProject(const TConfigObject &chip, const QString &folder) override;
    void OpenFile(const QString &path) override;
    void Show() override;
    void Hide() override;
    void Close() override;
    void StartDebug() override;
    void Pause() override { EndDebug(); } // Pixmira shows the lit segments until the user clicks on the panel
    void EndDebug() override;
    void ShowMemory(const TRamImages &images) override;

private:
    void Send(unsigned message, std::uint64_t value = 0);
    void WaitForWindow();

    TLcdBlocks m_Blocks;
    TTimer m_StartTimer;         // enabled while Pixmira starts
    QDeadlineTimer m_StartLimit; // how long to wait for its window
    bool m_IsWanted = false;     // false if Close() was called before Pixmira had started
    // The messages that Pixmira gets as soon as it has started.
    std::vector<std::pair<unsigned, std::uint64_t>> m_WaitingMessages;
};
