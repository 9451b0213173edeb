#pragma once

#include <QMap>
#include <QString>

// Files of the outside C compiler's installation that ours take the place of while it compiles. What was
// there is first written down in the program folder, and comes back when the object goes. Whatever ended the
// program before that, the next start puts it back.
class TLentFiles {
public:
    ~TLentFiles() { PutBack(); }

    // By the file's path, the one that takes its place; a missing one takes none. False: m_Fault names the
    // file that could not be read or written.
    bool Replace(const QMap<QString, QString> &files);
    bool PutBack(); // also what another object has left

    QString m_Fault;
};
