#pragma once

#include <QString>

class TLSTObject;
class TSCDObject;

// Finds the next source line that the program will reach. To do so, a second simulator executes the program,
// starting with a copy of the target's registers and memory. The target itself does not change. The debugger
// uses this class if the debug tables do not show where the program continues.
class TLookAhead {
public:
    virtual ~TLookAhead() = default;
    virtual void SetLSTObject(const TLSTObject &listing) = 0;
    virtual void SetSCDObject(const TSCDObject &correlation) = 0;

    // These functions return the address of the line that they find, or -1 if the program does not reach such
    // a line.

    // Finds a line other than the current one, in any file that exists. "file" is the current line's file.
    // stopsInCalls: false skips lines in called functions. atProgramEnd: the return value if the program ends
    // before it reaches such a line.
    virtual int GetNextSourceCodeAddress(const QString &file, int atProgramEnd, bool stopsInCalls) = 0;
    // Finds a line in any file, even if the file is missing. Call this if the program is stopped in code
    // without source.
    virtual int GetNextSourceCodeAddressWithoutLine() = 0;
    // Finds a line in any ".C" file that exists. The result can also be the current line.
    virtual int GetNextCSourceCodeAddress() = 0;
};
