#pragma once

#include <QDate>

// Determines whether the IDE asks the user to update its data. IsDue is true if the current period began at
// least 30 days ago. IsSuppressed is true if the user does not want to see the question again in this period.
// After 60 days, a new period begins, which is dated 30 days after the beginning of the previous one.
struct TUpdateQueryState {
    bool IsDue = false, IsSuppressed = false;
};

// Returns today's state, and updates the period in the IDE's settings file. If this file cannot be written,
// IsDue is false.
TUpdateQueryState ReadUpdateQueryState(const QString &settings, QDate today);
[[nodiscard]] bool WriteUpdateQueryNoShow(const QString &settings, bool noShow);
