// Part of TSegmiraForm: opening and saving panels.
#include "pixmira/LcdItemList.h"
#include "pixmira/SegmiraForm.h"
#include "platform/Dialogs.h"
#include "platform/Paths.h"
#include "platform/controls/KeyPause.h"
#include "platform/controls/PlainToolTip.h"

#include <QFileInfo>
#include <QLabel>

void TSegmiraForm::ShowFileName() {
    QLabel &panel = *m_StatusPanels[2];
    panel.setText(fontMetrics().elidedText(m_LcdFileName, Qt::ElideLeft, 440));
    panel.setToolTip(PlainToolTip(m_LcdFileName));
}

// The IDE may send another panel while this window is hidden, and while the user is typing in another window.
// So this function brings the window to the front before it asks. The question ignores key presses at first:
// see KeyPause.h.
bool TSegmiraForm::SaveOrDiscardPanel() {
    m_pItemEditor->Close(); // otherwise, the open cell would write its value into the next panel
    if (!m_Panel.m_bModified) return true;
    show();
    raise();
    activateWindow();
    const int answer = TDialogs::Current().ShowMessageBox(
        {"LCD Editor", "Do you want to save file ?", {mrYes, mrNo, mrCancel}, PauseHint});
    if (answer == mrYes) return Save();
    return answer == mrNo;
}

void TSegmiraForm::New1Click() {
    if (!SaveOrDiscardPanel()) return;
    m_Panel.Clear();
    m_Panel.SetChipName(m_ChipType);
    m_Panel.m_bModified = true;
    m_bDebugging = m_bDotMatrixPending = false;
    m_LcdFileName.clear();
    ShowFileName();
    m_StatusPanels[2]->setText("*new file*");
    SetSelectMode(false);
}

// Panels must have the extension .lcd, because the name of the picture file does not contain the extension.
// Otherwise, "clock.1" and "clock.2" would share the pictures in "clock_LCD.xml".
static bool IsPanelName(const QString &name) { return ExtensionOf(name).toUpper() == ".LCD"; }

static QString PanelName(const QString &name) {
    return name.isEmpty() ? name : AsOnDisk(IsPanelName(name) ? name : name + ".lcd");
}

void TSegmiraForm::Open1Click() {
    if (!SaveOrDiscardPanel()) return;
    QString name =
        AskForFile({.Caption = "Open", .Folder = PanelFolder(), .Filters = "Lcd files (*.lcd *.LCD)"});
    if (name.isEmpty()) return;
    if (!QFileInfo::exists(name)) name = PanelName(name);
    if (!QFileInfo::exists(name))
        ShowMessageBox("Notice", "File does not exist?");
    else
        LoadPanel(name);
}

bool TSegmiraForm::LoadPanel(const QString &fileName) {
    if (!m_Panel.Load(fileName, m_ChipType)) {
        ShowMessageBox({}, m_Panel.Store().GetErrorText());
        return false;
    }
    m_LcdFileName = fileName;
    m_bDotMatrixPending = false;
    ShowFileName();
    ShowPanel();
    if (const QString warning = m_Panel.Store().GetErrorText(); !warning.isEmpty())
        ShowMessageBox("Notice", warning);
    return true;
}

bool TSegmiraForm::SavePanel(const QString &fileName) {
    if (m_Panel.Store().GetChipName().isEmpty()) {
        OnGetChipInfo();
        m_Panel.SetChipName(m_ChipType);
    }
    if (!m_Panel.Save(fileName)) {
        ShowMessageBox({}, m_Panel.Store().GetErrorText());
        return false;
    }
    m_LcdFileName = fileName;
    ShowFileName();
    return true;
}

QString TSegmiraForm::PanelFolder() {
    if (!m_LcdFileName.isEmpty()) return FolderOf(m_LcdFileName);
    if (m_ProjectPath.isEmpty()) OnGetPrjPath(256);
    return m_ProjectPath;
}

QString TSegmiraForm::AskForSaveName() {
    const QString name = PanelName(AskForFile({.Caption = "Save As",
                                               .Folder = PanelFolder(),
                                               .Name = FileNameOf(m_LcdFileName),
                                               .Filters = "LCD files (*.lcd *.LCD)",
                                               .Kind = TFileQuestion::SaveFile}));
    // The user may press Return twice in the file dialog, so this question ignores keys at first (PauseHint).
    if (QFileInfo::exists(name) &&
        TDialogs::Current().ShowMessageBox(
            {"Notice", "Over Write Exist File?", {mrOk, mrCancel}, PauseHint}) != mrOk)
        return {};
    return name;
}

bool TSegmiraForm::Save() {
    // The message box ignores keys at first (PauseHint). So if the user has pressed Return twice to answer
    // the previous question, the second key press does not answer this question.
    const auto confirmReplace = [this] {
        return !m_Panel.Store().HasChanged(m_LcdFileName) ||
               TDialogs::Current().ShowMessageBox(
                   {"Notice",
                    m_LcdFileName + "\nAnother program has changed this file. Do you want to overwrite it?",
                    {mrYes, mrNo},
                    PauseHint}) == mrYes;
    };
    if (IsPanelName(m_LcdFileName) && confirmReplace()) return SavePanel(m_LcdFileName);
    return SaveAs();
}

bool TSegmiraForm::SaveAs() {
    const QString name = AskForSaveName();
    return !name.isEmpty() && SavePanel(name);
}
