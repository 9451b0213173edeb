#include "ide/tools/PatternEditor.h"

#include "ide/debugger/RamImages.h"
#include "platform/ProgramLink.h"
#include "platform/SharedStruct.h"

enum : unsigned {
    lcdStartDebug = ProgramMessage::User + 1,
    lcdEndDebug,
    lcdMemoryChanged,
    lcdOpenFile,
};

static TProgramWindow Window() { return TProgramWindow::Find({}, "LCD Editor"); }

bool TPatternEditor::IsOpen() const { return Window().IsValid(); }
void TPatternEditor::Open(bool) {}
void TPatternEditor::SetProject(const TConfigObject &, const QString &) {}

void TPatternEditor::OpenFile(const QString &path) {
    static TSharedStruct<_ShareData> shareLCDFileName("shareLCDFileName"); // the editor reads it later
    _ShareData *block = shareLCDFileName.GetData();
    const QByteArray name = path.toUtf8();
    if (!block || name.size() >= int(sizeof block->Data)) return;
    shareLCDFileName.Write(name.constData(), name.size() + 1); // with the zero at its end
    block->Length = name.size();
    Window().Post(lcdOpenFile, name.size());
}

void TPatternEditor::Show() { Window().Post(ProgramMessage::BringToFront); }
void TPatternEditor::Hide() { Window().Post(ProgramMessage::Hide); }
void TPatternEditor::Close() { Window().Post(ProgramMessage::Close); }

void TPatternEditor::StartDebug() { Window().Post(lcdStartDebug); }
void TPatternEditor::EndDebug() { Window().Post(lcdEndDebug); }

void TPatternEditor::ShowMemory(const TRamImages &images) {
    const TProgramWindow editor = Window();
    if (!editor.IsValid()) return;
    constexpr int size = 256;
    static TSharedStruct<_ShareData> rPlane("shareRPlaneRameData"), fPlane("shareFPlaneRameData");
    rPlane.Write(images.RPlane.data(), size);
    fPlane.Write(images.FPlane.data(), size);
    editor.Post(lcdMemoryChanged, size);
}
