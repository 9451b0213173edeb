#pragma once

class QWidget;

// The interface of the update library. All functions block until they are done, and are not thread-safe.
// "WebSites.ini" in the program folder contains the address of the update service and the public key that
// checks signatures.
//
// All texts are UTF-8 and end with a zero byte. Texts that are too long for the caller's buffer are
// truncated. The caller may pass a null pointer for each buffer that it does not need.

constexpr int NetfreshTextSize = 1024;    // size of the buffers for a file name, a version or a build number
constexpr int NetfreshAddressSize = 2048; // size of the buffer for a download address

// The results of the CallWeb... and CallNetfresh... functions. Only CallNetfresh() returns nfExecuted,
// nfCancelled and nfNotStarted. If it returns 1, this can mean either nfCancelled or nfRefused.
enum TNetfreshResult {
    nfExecuted = 0,  // the new version was downloaded and started
    nfCancelled = 1, // the user cancelled the dialog
    nfNewer = 3,     // a newer file exists; CallNetfresh() and CallNetfresh_2() have also saved it
    nfNone = 4,      // no newer file exists

    // The request to the update service failed:
    nfRefused = 1,     // the service returned an HTTP status other than 200, below 500
    nfNoXml = 2,       // the answer is not valid XML
    nfServerError = 5, // the service returned an HTTP status of 500 or more
    nfNoText = 6,      // the answer is incomplete or too long
    nfNoAnswer = 9,    // no secure connection, a timeout, or the answer could not be saved as "c.xml"

    // The download failed, and no partial file was left behind:
    nfNoFile = 11,         // no secure connection, a timeout, or an HTTP status other than 200
    nfCannotWrite = 12,    // the file could not be written, or the service sent no usable file name
    nfBrokenOff = 13,      // the connection was lost during the download
    nfWrongSignature = 14, // the signature does not match the public key

    nfNotStarted = 15, // the file was saved, but not started: it has no signature or is not a program
};

#define NETFRESH_EXPORT extern "C" __attribute__((visibility("default")))

// Sends "request", a SOAP request, to the update service to find out whether there is a newer file. The
// buffers are only filled if the result is nfNewer.
NETFRESH_EXPORT int CallWebCheckNewVersion(const char *request, QWidget *owner, const void *ignored,
                                           char *fileName, const void *alsoIgnored, char *version,
                                           char *build, char *address);
// Like CallWebCheckNewVersion(), but then offers to download the newer file and to start or save it.
NETFRESH_EXPORT int CallNetfresh(const char *request, QWidget *owner);
// Like CallWebCheckNewVersion(), but then saves the newer file without asking. "folder" must end with "/".
NETFRESH_EXPORT int CallNetfresh_2(const char *request, QWidget *owner, const void *ignored, char *fileName,
                                   const char *folder, char *version, char *build);

// These functions download a file. They return 1 if the file was saved, -1 if "path" or "download" is null,
// -2 if "address" is null, otherwise a TNetfreshResult from nfNoFile to nfWrongSignature.
struct TNetfreshDownload {
    const char *Path, *Ignored, *Address;
};
NETFRESH_EXPORT int downloadfiles(const void *ignored, const void *alsoIgnored,
                                  const TNetfreshDownload *download);
NETFRESH_EXPORT int downloadfiles_char(const void *ignored, const void *alsoIgnored, const char *path,
                                       const char *address);
