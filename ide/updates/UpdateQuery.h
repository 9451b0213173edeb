#pragma once

#include <QDate>

// Whether the user is asked about newer data. Asking goes by periods: 30 days after a period began the
// question is due, 60 days after its begin the next one begins, and the user's "don't show" has ended.
struct TUpdateQueryState {
    bool IsDue = false, IsSuppressed = false;
};

// The state is kept in the IDE's settings file. One that cannot be written is never due.
TUpdateQueryState ReadUpdateQueryState(const QString &settings, QDate today);
[[nodiscard]] bool WriteUpdateQueryNoShow(const QString &settings, bool noShow);
