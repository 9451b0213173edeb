#pragma once

#include <QString>

#include <functional>

// Throw this to end a command if the user has already seen a message about the error.
struct TReportedError {
    QString Reason;
};

// Runs an event handler and catches all its exceptions, because none may leave a Qt slot. Shows two message
// boxes: "catch in <where>" and the text of the exception. Shows nothing for a TReportedError.
void Guarded(const QString &where, const std::function<void()> &handler);
