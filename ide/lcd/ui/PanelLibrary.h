#pragma once

#include "ide/lcd/ui/LcdView.h"

#include <QPointer>
#include <QWidget>

// The panel library Segmira, whose window is one of the IDE's.
class TPanelLibrary : public TLcdView {
public:
    explicit TPanelLibrary(QWidget &owner) : m_Owner(owner) {}
    ~TPanelLibrary() override;

    bool IsOpen() const override { return m_pEditor; }
    void Open(bool visible) override;
    void SetProject(const TConfigObject &chip, const QString &folder) override;
    void OpenFile(const QString &path) override;
    void Show() override;
    void Hide() override;
    void Close() override;
    void StartDebug() override;
    void Pause() override {} // as at any other stop
    void EndDebug() override;
    void ShowMemory(const TRamImages &images) override;

private:
    QWidget &m_Owner;
    QPointer<QWidget> m_pEditor;
    int m_LcdStart = 0; // where the LCD's memory begins
};
