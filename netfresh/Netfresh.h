#pragma once

class QWidget;

// The interface of the update library. A call returns when everything is done; one thread calls at a time.
// The service's address and the key of signed updates stand in "WebSites.ini" of the program folder.
// All texts are UTF-8 and end with a zero. What is too long for a caller's buffer is cut; a buffer that is
// null is left out.

constexpr int NetfreshTextSize = 1024;    // of the buffers for a file name, a version and a build
constexpr int NetfreshAddressSize = 2048; // of the buffer for an address

// What the functions return.
enum TNetfreshResult {
    nfExecuted = 0,  // the user had the file fetched and started
    nfCancelled = 1, // by the user
    nfNewer = 3,     // there is a newer file; where it was to be saved, it is
    nfNone = 4,      // there is no newer file

    // The service could not be asked.
    nfRefused = 1,     // it answered with a status below 500 that is not 200
    nfNoXml = 2,       // its answer cannot be read
    nfServerError = 5, // it answered with a status of 500 or more
    nfNoText = 6,      // its answer broke off
    nfNoAnswer = 9,    // no safe connection, no answer in time, or the answer could not be kept

    // The file could not be fetched; nothing is left of it.
    nfNoFile = 11,         // no safe connection, no answer in time, or an error page
    nfCannotWrite = 12,    // where it was to be saved
    nfBrokenOff = 13,      // on the way
    nfWrongSignature = 14, // somebody else made it

    nfNotStarted = 15, // the file is saved, but was not started: it has no signature, or is no program
};

#define NETFRESH_EXPORT extern "C" __attribute__((visibility("default")))

// Asks the service whether there is a newer file. The buffers are filled for nfNewer alone.
NETFRESH_EXPORT int CallWebCheckNewVersion(const char *request, QWidget *owner, const void *ignored,
                                           char *fileName, const void *alsoIgnored, char *version,
                                           char *build, char *address);
// ... and offers it to the user, who may have it started or saved.
NETFRESH_EXPORT int CallNetfresh(const char *request, QWidget *owner);
// ... and saves it in a folder, whose name ends with a separator.
NETFRESH_EXPORT int CallNetfresh_2(const char *request, QWidget *owner, const void *ignored, char *fileName,
                                   const char *folder, char *version, char *build);

// Save the file of an address: 1 when it is saved. -1: no path, or no record. -2: no address.
struct TNetfreshDownload {
    const char *Path, *Ignored, *Address;
};
NETFRESH_EXPORT int downloadfiles(const void *ignored, const void *alsoIgnored,
                                  const TNetfreshDownload *download);
NETFRESH_EXPORT int downloadfiles_char(const void *ignored, const void *alsoIgnored, const char *path,
                                       const char *address);
