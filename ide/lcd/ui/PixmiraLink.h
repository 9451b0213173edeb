#pragma once

#include "ide/lcd/ui/LcdView.h"
#include "pixmira/Pixmira.h"
#include "platform/controls/Timer.h"

#include <QDeadlineTimer>

#include <vector>

// The LCD pattern editor Pixmira, a program of its own that is found by the title of its window. It reads
// from the shared blocks what a message tells it to.
class TPixmiraLink : public TLcdView {
public:
    TPixmiraLink();

    bool IsOpen() const override; // also while it starts: what it is told then reaches it later
    static bool IsOnScreen();     // also one that was closed and asks whether to save, or has stayed
    void Open(bool visible) override;
    void SetProject(const TConfigObject &chip, const QString &folder) override;
    void OpenFile(const QString &path) override;
    void Show() override;
    void Hide() override;
    void Close() override;
    void StartDebug() override;
    void Pause() override { EndDebug(); } // it keeps the picture until the user clicks on it
    void EndDebug() override;
    void ShowMemory(const TRamImages &images) override;

private:
    void Send(unsigned message, std::uint64_t value = 0);
    void WaitForWindow();

    TLcdBlocks m_Blocks;
    TTimer m_StartTimer; // enabled while the program starts
    QDeadlineTimer m_StartLimit;
    bool m_IsWanted = false; // no longer when it is closed before it has started
    std::vector<std::pair<unsigned, std::uint64_t>> m_Waiting;
};
