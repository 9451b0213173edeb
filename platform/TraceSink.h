#pragma once

#include <QString>

// These functions send a line to the trace viewer, an external program, if it is running. They never wait for
// the viewer, so lines may get lost if it does not respond.
void SendTraceText(const char *text);
void SendTraceString(const QString &text);
