#pragma once

#include <QStringList>

// A chip and its successor. The successor can run the same program, but needs other configuration records.
struct TChipRevision {
    enum TKind {
        FirstRecord, // changes the first record at ConfigAddress
        EachRecord,  // changes all records at ConfigAddress
        Block,       // writes a new configuration block with a checksum and a stamp
        MovedBlock   // like Block, but the new block is in the middle of the old ROM, not at its end
    } Kind;
    const char *From, *To;
    int ConfigAddress;
    int OldId, NewId; // the values of the record's ten lowest bits, which identify the chip

    QString OutputPath(const QString &source) const;
};

struct TConvertedHex {
    // Empty if the file is incomplete or for another chip, or if IsBlockInUse is set.
    QStringList Lines;
    bool IsBlockInUse = false; // error: the program uses the addresses of the new configuration block
};

// Converts the lines of an Intel HEX file. If the successor needs a stamp, the stamp contains the version of
// the IDE, such as "V1.2.3", and the time, such as "20260131235959".
TConvertedHex ConvertHex(const TChipRevision &revision, const QStringList &lines, const QString &version,
                         const QString &time);
