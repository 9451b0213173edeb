#pragma once

#include <QDate>

// Whether to ask the user if he wants to update the data of the IDE. IsDue: the current period began at least
// 30 days ago. IsSuppressed: the user does not want to see the question again in this period. After 60 days,
// the next period begins, which is dated 30 days after the beginning of the last period.
struct TUpdateQueryState {
    bool IsDue = false, IsSuppressed = false;
};

// Returns today's state, and updates the period in the IDE's settings file. If the file cannot be written,
// the question is not due.
TUpdateQueryState ReadUpdateQueryState(const QString &settings, QDate today);
[[nodiscard]] bool WriteUpdateQueryNoShow(const QString &settings, bool noShow);
