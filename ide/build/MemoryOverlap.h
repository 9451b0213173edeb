#pragma once

#include <QStringList>

#include <vector>

// A program address that several source lines use for their machine code. If the lines are in different
// source files, there is one node for each file.
struct OverLapNode {
    QString FileName; // absolute path
    QString Address;  // hexadecimal
    QStringList Lines;
};

// Returns the path of the linker's conflict file (".CFT") that a line of the build output mentions. Returns
// "" if the line contains no such path, or if the file is missing.
QString ConflictFileOf(const QString &outputLine);
std::vector<OverLapNode> ReadConflictFile(const QString &path);
