#pragma once

#include <QString>

// Returns a folder that only this user can enter, for locks, sockets and shared memory. Each display has its
// own folder. The path ends with "/". Returns "" if no such folder can be created.
QString PrivateFolder();

// Returns a hash of the text that can be used as a file name.
QString HashedFileName(const QString &text);
