#pragma once

#include <QString>

#include <functional>

// Ends a command whose failure the user has been told.
struct TReportedError {
    QString Reason;
};

// Runs a handler. What it throws is shown in two message boxes, "catch in <where>" and the failure's own
// text, and goes no further: no exception ever leaves a Qt slot. A TReportedError just ends it.
void Guarded(const QString &where, const std::function<void()> &handler);
