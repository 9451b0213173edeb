#pragma once

#include <QString>

#include <functional>

// The result of a download.
struct TDownload {
    int Failure = 0;       // the TNetfreshResult of a failed download; 0 if the file was saved
    QString Reason{};      // why the download failed, or why the saved file must not be started
    bool IsSigned = false; // true if the signature is valid; only then may the file be started
};

// Called for each block of data that arrives. "total" is 0 if the server does not send the size.
using TDownloadProgress = std::function<void(qint64 received, qint64 total)>;

// Downloads a file and saves it under "path". Any existing file is only replaced when the download is
// complete. The signature is downloaded from the same address with ".sig" appended. A file with a wrong
// signature is not saved. A file without a signature is only saved if the server reported its length or sent
// it in chunks. Otherwise, nobody would notice if the end of the file were missing.
TDownload DownloadUrlToFile(const QString &address, const QString &path,
                            const TDownloadProgress &progress = {});
