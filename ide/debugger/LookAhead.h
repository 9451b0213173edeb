#pragma once

#include <QString>

class TLSTObject;
class TSCDObject;

// Finds the next source line that the program will reach. For this, a second simulator executes the program,
// beginning with a copy of the target's registers and memory. The target itself does not change. The debugger
// uses this if the debug tables do not show where the program continues.
class TLookAhead {
public:
    virtual ~TLookAhead() = default;
    virtual void SetLSTObject(const TLSTObject &listing) = 0;
    virtual void SetSCDObject(const TSCDObject &correlation) = 0;

    // These return the address of the line, or -1 if the program does not reach one.

    // Finds a line other than the current one, in any file that exists. "file" is the current line's file.
    // stopsInCalls: false skips lines in called functions. atProgramEnd: the return value if the program ends
    // before it reaches such a line.
    virtual int GetNextSourceCodeAddress(const QString &file, int atProgramEnd, bool stopsInCalls) = 0;
    // For programs that are stopped in code without source: finds a line in any file, even in a missing one.
    virtual int GetNextSourceCodeAddressWithoutLine() = 0;
    // Finds a line of a ".C" file that exists. This can be the current line.
    virtual int GetNextCSourceCodeAddress() = 0;
};
