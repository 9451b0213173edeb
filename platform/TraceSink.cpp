#include "platform/TraceSink.h"

#include "platform/ProgramLink.h"

void SendTraceText(const char *text) {
    // The viewer expects exactly 255 bytes, and shows the text before the first zero byte.
    QByteArray line = QByteArray(text).left(255).leftJustified(255, '\0');
    TProgramWindow::Find("TMainForm", "TRACE Window").Post(ProgramMessage::CopyData, 0, line);
}

void SendTraceString(const QString &text) { SendTraceText(text.toLocal8Bit().constData()); }
