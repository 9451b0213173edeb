#pragma once

#include <QString>

#include <functional>

// Runs a handler. What it throws is shown in two message boxes, "catch in <where>" and the failure's own
// text, and goes no further: no exception ever leaves a Qt slot. A fault of the target was told already.
void Guarded(const QString &where, const std::function<void()> &handler);
