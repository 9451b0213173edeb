#pragma once

#include "platform/Dialogs.h"

// A message box with the caption of notices, for forms and cores. Command groups tell through Messages.h,
// which minds the LCD view.
int ShowNotice(const QString &text, const QList<int> &buttons = {mrOk});
