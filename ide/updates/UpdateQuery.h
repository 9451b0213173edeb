#pragma once

#include <QDate>

// Determines whether the IDE asks the user to update its data. The settings file contains the date on which
// the current period began.
// - IsDue is true if this date is at least 30 days ago.
// - IsSuppressed is true if the user does not want to see the question again in this period.
// - After 60 days, a new period begins: the date moves forward by 30 days, so the question is still due, but
//   no longer suppressed.
struct TUpdateQueryState {
    bool IsDue = false, IsSuppressed = false;
};

// Returns today's state, and updates the period in the IDE's settings file. If this file cannot be written,
// IsDue is false.
TUpdateQueryState ReadUpdateQueryState(const QString &settings, QDate today);
[[nodiscard]] bool WriteUpdateQueryNoShow(const QString &settings, bool noShow);
