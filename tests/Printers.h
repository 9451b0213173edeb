#pragma once

#include <QByteArray>
#include <QString>
#include <gtest/gtest.h>

// Without these functions, GoogleTest prints Qt's strings as lists of numbers.
QT_BEGIN_NAMESPACE
inline void PrintTo(const QString &text, std::ostream *out) { *out << '"' << text.toStdString() << '"'; }
inline void PrintTo(const QByteArray &bytes, std::ostream *out) {
    *out << '"' << bytes.toPercentEncoding(" \n").toStdString() << '"';
}
QT_END_NAMESPACE
