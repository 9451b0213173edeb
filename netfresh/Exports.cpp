#include "netfresh/Netfresh.h"

#include "netfresh/Download.h"
#include "netfresh/UpdateSelectDialog.h"
#include "platform/Paths.h"
#include "platform/controls/WindowDialogs.h"

#include <QDir>

#include <cstdio>
#include <cstring>

static void Copy(const QString &text, char *buffer, int size) {
    if (!buffer) return;
    const QByteArray bytes = text.toUtf8();
    qsizetype length = std::min<qsizetype>(bytes.size(), size - 1);
    while (length < bytes.size() && (bytes[length] & 0xC0) == 0x80) // does not cut a character in half
        --length;
    std::memcpy(buffer, bytes.constData(), std::size_t(length));
    buffer[length] = 0;
}

static void CopyNames(const TUpdateAnswer &answer, char *fileName, char *version, char *build) {
    Copy(answer.FileName, fileName, NetfreshTextSize);
    Copy(answer.VerNo, version, NetfreshTextSize);
    Copy(answer.BuildNo, build, NetfreshTextSize);
}

int CallWebCheckNewVersion(const char *request, QWidget *, const void *, char *fileName, const void *,
                           char *version, char *build, char *address) {
    InstallWindowDialogs();
    const TUpdateAnswer answer = AskUpdateService(request, ProgramFolder() + "c.xml");
    if (answer.Result != nfNewer) return answer.Result;
    CopyNames(answer, fileName, version, build);
    Copy(answer.FileURL, address, NetfreshAddressSize);
    return nfNewer;
}

int CallNetfresh(const char *request, QWidget *owner) {
    InstallWindowDialogs();
    const TUpdateAnswer answer = AskUpdateService(request);
    if (answer.Result == nfNoText) std::printf("FAILED !\n");
    if (answer.Result == nfServerError)
        std::printf("Status:%d \nStatus text: An error occurred on the server.\n", answer.Status);
    if (answer.Result != nfNewer) return answer.Result;
    TUpdateSelectDialog dialog(answer, owner);
    dialog.ShowModal();
    return dialog.Result;
}

int CallNetfresh_2(const char *request, QWidget *, const void *, char *fileName, const char *folder,
                   char *version, char *build) {
    InstallWindowDialogs();
    const TUpdateAnswer answer = AskUpdateService(request, QDir::current().filePath("c.xml"));
    if (answer.Result != nfNewer) return answer.Result;
    CopyNames(answer, fileName, version, build);
    if (!folder || answer.FileName.isEmpty()) return nfCannotWrite;
    const TDownload download = DownloadUrlToFile(answer.FileURL, QString::fromUtf8(folder) + answer.FileName);
    return download.Failure ? download.Failure : nfNewer;
}

int downloadfiles_char(const void *, const void *, const char *path, const char *address) {
    if (!path) return -1;
    if (!address) return -2;
    const TDownload download = DownloadUrlToFile(QString::fromUtf8(address), QString::fromUtf8(path));
    return download.Failure ? download.Failure : 1;
}

int downloadfiles(const void *, const void *, const TNetfreshDownload *download) {
    return download ? downloadfiles_char(nullptr, nullptr, download->Path, download->Address) : -1;
}
