#pragma once

#include <QString>

// Hands a line to the trace viewer, an outside program, and never waits for it. Nothing happens when none is
// running; one that hangs loses lines.
void SendTraceText(const char *text);
void SendTraceString(const QString &text);
