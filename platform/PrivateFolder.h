#pragma once

#include <QString>

// For locks, sockets and shared memory: a folder that only this user can enter. It ends with "/"; "" when
// there is none.
QString PrivateFolder();

// Stands for any text as a file name.
QString HashedFileName(const QString &text);
