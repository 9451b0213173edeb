#pragma once

#include <QString>

#include <functional>

// How a download ended.
struct TDownload {
    int Failure = 0;       // a TNetfreshResult; 0 when the file is saved
    QString Reason{};      // of the failure, or why the saved file may not be started
    bool IsSigned = false; // by the maker: only then may the file be started
};

// Called for each piece that arrives. The total is 0 when the server does not tell it.
using TDownloadProgress = std::function<void(qint64 received, qint64 total)>;

// Saves the content of an address. It goes into a new file of the same folder, which takes the path's place
// when all is there. The signature lies beside the file, under its address with ".sig" added; a file with a
// wrong one is refused. One without is saved all the same when it is complete for sure.
TDownload DownloadUrlToFile(const QString &address, const QString &path,
                            const TDownloadProgress &progress = {});
