#pragma once

#include <QString>

#include <functional>

// Throw this to end a command if the user has already seen a message about the error.
struct TReportedError {
    QString Reason;
};

// Runs an event handler and catches all exceptions, because none may leave a Qt slot. Each exception is
// reported in two message boxes: "catch in <where>" and the text of the exception. A TReportedError is not
// reported again.
void RunGuarded(const QString &where, const std::function<void()> &handler);
