#include "platform/TraceSink.h"

#include "platform/ProgramLink.h"

void SendTraceText(const char *text) {
    // The viewer expects 255 bytes and reads up to the first zero.
    QByteArray line = QByteArray(text).left(255).leftJustified(255, '\0');
    TProgramWindow::Find("TMainForm", "TRACE Window").Post(ProgramMessage::CopyData, 0, line);
}

void SendTraceString(const QString &text) { SendTraceText(text.toLocal8Bit().constData()); }
