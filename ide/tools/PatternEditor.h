#pragma once

#include "ide/tools/LcdView.h"

// The LCD pattern editor, a program of its own that is found by the title of its window.
class TPatternEditor : public TLcdView {
public:
    bool IsOpen() const override;
    void Open(bool visible) override;
    void SetProject(const TConfigObject &chip, const QString &folder) override;
    void OpenFile(const QString &path) override;
    void Show() override;
    void Hide() override;
    void Close() override;
    void StartDebug() override;
    void EndDebug() override;
    void ShowMemory(const TRamImages &images) override;
};
