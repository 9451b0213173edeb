#pragma once

#include <QString>

// The number of errors and warnings in the output list.
struct TMessageCount {
    int Errors = 0, Warnings = 0;

    void Add(const QStringList &lines); // counts the errors and warnings in these lines
    QString Summary() const;            // returns a text such as "2 Error(s), 0 Warning(s)"
};

struct TBuildResult {
    TMessageCount Messages; // at least one error if the build has failed
    int CodeSize = 0;       // in words
    QString CheckSum;       // four hexadecimal digits; "" if there is no image
    int StartAddress = 0;   // the first RAM address that the linker has used for variables
};
