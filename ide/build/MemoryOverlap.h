#pragma once

#include <QStringList>

#include <vector>

// An address of the program that source lines claim more than once.
struct OverLapNode {
    QString FileName; // full path
    QString Address;  // hexadecimal
    QStringList Lines;
};

// The linker's conflict file, whose path a line of the build output holds; "" when it names none.
QString ConflictFileOf(const QString &outputLine);
std::vector<OverLapNode> ReadConflictFile(const QString &path);
