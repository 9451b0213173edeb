#pragma once

#include <QString>

#include <functional>

// Thrown to leave a command whose failure the user has been told.
struct TToldFault {};

// Runs a handler. What it throws is shown in two message boxes, "catch in <where>" and the failure's own
// text, and goes no further: no exception ever leaves a Qt slot.
void Guarded(const QString &where, const std::function<void()> &handler);
