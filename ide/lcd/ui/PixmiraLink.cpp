#include "ide/lcd/ui/PixmiraLink.h"

#include "ide/chip/ConfigObject.h"
#include "ide/debugger/RamImages.h"
#include "platform/Paths.h"
#include "platform/Process.h"

#include <QApplication>

static TProgramWindow Window() { return TProgramWindow::Find({}, LcdEditorTitle); }

TPixmiraLink::TPixmiraLink() : m_StartTimer(nullptr, 50) {
    QObject::connect(&m_StartTimer, &QTimer::timeout, &m_StartTimer, [this] { WaitForWindow(); });
}

// ---- The program

bool TPixmiraLink::IsOpen() const { return m_StartTimer.Enabled() ? m_IsWanted : Window().IsValid(); }

bool TPixmiraLink::IsRunning() { return TProgramWindow::Find(LcdEditorClass, {}).IsValid(); }

// Ignores its parameter: Pixmira always starts hidden, and Show() makes its window visible.
void TPixmiraLink::Open(bool) {
    m_IsWanted = true;
    if (m_StartTimer.Enabled() || Window().IsValid()) return;
    if (!StartProgram(FindProgram(ProgramFolder() + "Segmira", "Pixmira.exe"), {"--hidden"})) return;
    m_StartLimit.setRemainingTime(30000);
    m_StartTimer.SetEnabled(true);
}

void TPixmiraLink::WaitForWindow() {
    if (QApplication::activeModalWidget()) return; // Pixmira's window would cover the open dialog
    const TProgramWindow window = Window();
    if (!window.IsValid() && !m_StartLimit.hasExpired()) return;
    m_StartTimer.SetEnabled(false);
    if (!m_IsWanted) Close();
    for (const auto &[message, value] : std::exchange(m_WaitingMessages, {}))
        window.Post(message, value);
}

void TPixmiraLink::Send(unsigned message, std::uint64_t value) {
    if (m_StartTimer.Enabled())
        m_WaitingMessages.emplace_back(message, value);
    else
        Window().Post(message, value);
}

// There is no need to raise Pixmira's window, because it usually stays on top anyway.
void TPixmiraLink::Show() { Send(ProgramMessage::Restore); }
void TPixmiraLink::Hide() { Send(ProgramMessage::Hide); }

void TPixmiraLink::Close() {
    m_IsWanted = false;
    m_WaitingMessages.clear();
    // Pixmira changes the title of its window and answers the message before it asks whether to save. So when
    // Send() returns, Window() no longer finds the closing window.
    if (!m_StartTimer.Enabled()) Window().Send(ProgramMessage::Close, 0, {}, 1000);
}

// ---- The project

void TPixmiraLink::SetProject(const TConfigObject &chip, const QString &folder) {
    QByteArray info = chip.ChipName.toUtf8() + ';';
    for (int number : {chip.SegMax, chip.ComMax, chip.LCDStartAddress})
        info += QByteArray::number(number) + ';';
    m_Blocks.ChipInfo.Write(info.constData(), info.size());
    Send(LcdMessage::ChipInfo, info.size());

    const QByteArray path = folder.toUtf8();
    if (path.size() >= int(sizeof _ShareData::Data)) return;
    m_Blocks.ProjectPath.Write(path.constData(), path.size());
    Send(LcdMessage::ProjectPath, path.size() + 1);
}

void TPixmiraLink::OpenFile(const QString &path) {
    _ShareData *block = m_Blocks.FileName.GetData();
    const QByteArray name = path.toUtf8();
    if (!block || name.size() >= int(sizeof block->Data)) return;
    m_Blocks.FileName.Write(name.constData(), name.size() + 1); // including the terminating 0
    block->Length = name.size();
    Send(LcdMessage::OpenFile, name.size());
}

// ---- Runs

void TPixmiraLink::StartDebug() { Send(LcdMessage::StartDebug); }
void TPixmiraLink::EndDebug() { Send(LcdMessage::EndDebug); }

void TPixmiraLink::ShowMemory(const TRamImages &images) {
    constexpr int size = 256;
    m_Blocks.RPlane.Write(images.RPlane.data(), size);
    m_Blocks.FPlane.Write(images.FPlane.data(), size);
    Send(LcdMessage::Memory, size);
}
