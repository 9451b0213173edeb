#pragma once

#include <QString>

class TLSTObject;
class TSCDObject;

// Finds where the program reaches its next source line by executing it ahead, from the target's present
// state. For what the tables alone cannot tell. -1: it reaches none.
class TLookAhead {
public:
    virtual ~TLookAhead() = default;
    virtual void SetLSTObject(const TLSTObject &listing) = 0;
    virtual void SetSCDObject(const TSCDObject &correlation) = 0;

    // Another line than the present one, which belongs to this file; atProgramEnd if the program ends first.
    virtual int GetNextSourceCodeAddress(const QString &file, int atProgramEnd, bool stopsInCalls) = 0;
    virtual int GetNextSourceCodeAddressWithoutLine() = 0; // any line of any file
    virtual int GetNextCSourceCodeAddress() = 0;           // any line of a ".C" file that exists
};
