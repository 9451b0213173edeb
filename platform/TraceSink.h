#pragma once

#include <QString>

// Hands a line to the trace viewer, an outside program; nothing happens when none is running.
void SendTraceText(const char *text);
void SendTraceString(const QString &text);
