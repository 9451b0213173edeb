// Part of TSegmiraForm: the messages from the IDE.
#include "pixmira/LcdImage.h"
#include "pixmira/LcdItemList.h"
#include "pixmira/SegmiraForm.h"
#include "platform/Dialogs.h"
#include "platform/Guard.h"
#include "platform/controls/FocusKeeper.h"
#include "platform/controls/Timer.h"
#include "platform/controls/WindowMessages.h"
#include "tools/common/Numbers.h"

#include <QApplication>
#include <QFileInfo>
#include <QLabel>

// The window gets this title when the IDE closes it. It may then ask whether to save the panel, and the user
// may take a long time to answer. The IDE does not find a window with this title, so it starts another
// instance of Pixmira for its next project. The new instance waits until this window is closed. Otherwise, it
// would cover the question, and might open a panel that is still being saved.
static const char ClosingTitle[] = "LCD Editor, closing";

static bool MustWait(unsigned message) {
    return message != ProgramMessage::Close && TProgramWindow::Find({}, ClosingTitle).IsValid();
}

void TSegmiraForm::Receive(unsigned message, std::uint64_t value) {
    if (message == ProgramMessage::Close) {
        m_Server.SetTitle(ClosingTitle);
        m_Messages.clear();
    }
    m_Messages.emplace_back(message, value);
    m_MessageTimer->SetInterval(1);
    m_MessageTimer->SetEnabled(true);
}

void TSegmiraForm::HandleMessages() {
    m_MessageTimer->SetInterval(100);
    while (!m_Messages.empty() && !QApplication::activeModalWidget() && !MustWait(m_Messages.front().first)) {
        const auto [message, value] = m_Messages.front();
        m_Messages.pop_front();
        Handle(message, value);
    }
    if (m_Messages.empty()) m_MessageTimer->SetEnabled(false);
}

void TSegmiraForm::Handle(unsigned message, std::uint64_t value) {
    const auto guarded = [](const char *handler, const std::function<void()> &act) {
        RunGuarded(QString("TSegmiraForm::") + handler, act);
    };
    const int size = int(std::min<std::uint64_t>(value, 1024));
    switch (message) {
    case LcdMessage::StartDebug:
        return guarded("OnBeginDebug", [&] { OnBeginDebug(); });
    case LcdMessage::EndDebug:
        return guarded("OnEndDebug", [&] { OnEndDebug(); });
    case LcdMessage::Memory:
        return guarded("OnUpdateRam", [&] { OnUpdateRam(size); });
    case LcdMessage::OpenFile:
        return guarded("OnLoadLcdFile", [&] { OnLoadLcdFile(); });
    case LcdMessage::ChipInfo:
        return guarded("OnGetChipInfo", [&] { OnGetChipInfo(); });
    case LcdMessage::ProjectPath:
        return guarded("OnGetPrjPath", [&] { OnGetPrjPath(size); });
    case ProgramMessage::Close:
        if (close()) return;
        OnEndDebug(); // the IDE does not send EndDebug after Close
        // The user keeps this window open, so it gets its normal title back. But if the IDE has started a new
        // instance in the meantime, the IDE should only find the new window, so this window gets another
        // title.
        m_Server.SetTitle(TProgramWindow::Find({}, windowTitle()).IsValid() ? "LCD Editor, kept"
                                                                            : windowTitle());
        return;
    default:
        CarryOutWindowMessage(*this, message);
    }
}

static TProgramWindow Ide() { return TProgramWindow::Find("TApplication", "ZentraIDE"); }

// Called every two seconds. If the IDE is no longer running, ends the debug display, and closes the window if
// it is hidden, because only the IDE could show it again.
void TSegmiraForm::HandleIdeExit() {
    if (Ide().IsValid()) return;
    if (m_bDebugging) OnEndDebug();
    if (isHidden() && m_Messages.empty() && !QApplication::activeModalWidget()) close();
}

// ---- Runs

void TSegmiraForm::OnBeginDebug() {
    m_bDebugging = m_Panel.Store().GetCount() > 0; // an empty panel can still be edited
    m_pItemEditor->Close();
    UpdateCommands();
    RaiseWithoutFocus(*this); // the IDE keeps the keyboard focus
}

void TSegmiraForm::OnEndDebug() {
    m_bDebugging = false;
    if (!m_Mapping.IsLcdOn()) ShowPanel(); // otherwise the lit segments stay visible until the next click
    UpdateCommands();
}

void TSegmiraForm::OnUpdateRam(int size) {
    const QByteArray rPlane = m_Blocks.RPlane.Read().left(size), fPlane = m_Blocks.FPlane.Read();
    if (m_ChipType.isEmpty()) OnGetChipInfo();
    const ConfigureObject *chip = m_Config.FindChipConfig(m_ChipType);
    if (!chip) return;
    m_Mapping.Update(*chip, m_LcdStart, rPlane, fPlane);
    // Also updates the lit segments that are still visible after the end of the debug display.
    if (!LCDImage->IsLit && !(m_bDebugging && m_Mapping.IsLcdOn())) return;
    LCDImage->IsLit = [this](int com, int seg) { return m_Mapping.IsLit(com, seg); };
    LCDImage->Refresh();
}

// ---- The project

// Returns the text in a shared block, which ends at the first 0.
static QString TextIn(const QByteArray &block) { return QString::fromUtf8(block.constData()); }

void TSegmiraForm::OnLoadLcdFile() {
    const _ShareData *block = m_Blocks.FileName.GetData();
    const QString name = block ? TextIn(QByteArray(block->Data, sizeof block->Data)) : QString();
    if (name.trimmed().isEmpty()) return;
    if (!QFileInfo::exists(name))
        ShowMessageBox("Notice", QString("LCD File - \"%1\" does not exist? ").arg(name));
    else if (SaveOrDiscardPanel())
        LoadPanel(name);
}

void TSegmiraForm::OnGetChipInfo() {
    const QStringList fields = TextIn(m_Blocks.ChipInfo.Read()).split(';', Qt::SkipEmptyParts);
    if (fields.isEmpty()) return;
    m_ChipType = fields[0];
    if (m_LcdFileName.isEmpty()) m_Panel.SetChipName(m_ChipType); // panels from a file keep their chip
    int *const numbers[] = {&m_SegCount, &m_ComCount, &m_LcdStart};
    for (int i = 0; i < 3; ++i)
        if (const auto number = ReadNumber(fields.value(i + 1).toStdString())) *numbers[i] = *number;
    m_pItemEditor->m_ComCount = std::clamp(m_ComCount, 0, 128);
    m_pItemEditor->m_SegCount = std::clamp(m_SegCount, 0, 128);
    m_StatusPanels[1]->setText(m_ChipType);
}

void TSegmiraForm::OnGetPrjPath(int size) {
    m_ProjectPath = TextIn(m_Blocks.ProjectPath.Read().left(std::max(size - 1, 0)));
}

// ---- Keys

void TSegmiraForm::SendKeyToIde(int number) { Ide().Post(ProgramMessage::KeyDown, 111 + number); }
