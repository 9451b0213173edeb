#pragma once

#include <QStringList>

// A chip and its successor, which runs the same program with another configuration block.
struct TChipRevision {
    enum TKind {
        FirstRecord, // one configuration record is changed
        EachRecord,  // each record at the place is changed
        Block,       // the whole block is written anew, with a checksum and a stamp
        MovedBlock   // ... and lies in the middle of the former ROM
    } Kind;
    const char *From, *To;
    int ConfigAddress;
    int OldId, NewId; // the ten lowest bits of the record there

    QString OutputPath(const QString &source) const;
};

struct TConvertedHex {
    QStringList Lines;         // none when the file is not one of the chip
    bool IsBlockInUse = false; // because the program lies where the successor has its configuration
};

// The stamp tells the version of the IDE, "V1.2.3", and the time, "yyyymmddhhnnss".
TConvertedHex ConvertHex(const TChipRevision &revision, const QStringList &lines, const QString &version,
                         const QString &time);
