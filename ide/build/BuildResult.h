#pragma once

#include <QString>

// Errors and warnings among the lines of the output list.
struct TMessageCount {
    int Errors = 0, Warnings = 0;

    void Add(const QStringList &lines);
    QString Summary() const; // "2 Error(s), 0 Warning(s)"
};

// What is known of a build afterwards.
struct TBuildResult {
    TMessageCount Messages; // at least one error when the build failed
    int CodeSize = 0;       // in words
    QString CheckSum;       // four digits; "" without an image
    int StartAddress = 0;   // where the linker began to place the variables
};
