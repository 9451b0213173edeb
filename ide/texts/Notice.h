#pragma once

#include "platform/Dialogs.h"

// Shows a message box with the title "Notice" and returns the result of the pressed button. This function is
// for dialogs and for classes without a window. The commands of the main window should use Messages.h
// instead, so that the LCD view pauses while the message is open.
int ShowNotice(const QString &text, const QList<int> &buttons = {mrOk});
