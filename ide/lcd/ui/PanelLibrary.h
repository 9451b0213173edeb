#pragma once

#include "ide/lcd/ui/LcdView.h"

#include <QPointer>
#include <QWidget>

// Segmira, the LCD editor that is built into the IDE as a library.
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
    void Pause() override {} // nothing to do, because the lit segments stay visible anyway
    void EndDebug() override;
    void ShowMemory(const TRamImages &images) override;

private:
    QWidget &m_Owner;
    QPointer<QWidget> m_pEditor;
    int m_LcdStart = 0; // the R-plane address of the LCD memory
};
