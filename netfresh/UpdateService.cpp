#include "netfresh/UpdateService.h"

#include "netfresh/Netfresh.h"
#include "platform/Dialogs.h"
#include "platform/Files.h"
#include "platform/IniFile.h"
#include "platform/Paths.h"
#include "platform/WebRequest.h"
#include "platform/Xml.h"

QString UpdateSetting(const QString &key) {
    return TIniFile(ProgramFolder() + "WebSites.ini").ReadString("Updates", key);
}

static QString LocalName(const QDomElement &element) { return element.tagName().section(':', -1); }

// Returns the first element with this name at any depth below "parent", in document order.
static QDomElement FindElementByName(const QDomElement &parent, const QString &name) {
    for (QDomElement child = parent.firstChildElement(); !child.isNull();
         child = child.nextSiblingElement()) {
        if (LocalName(child) == name) return child;
        if (const QDomElement found = FindElementByName(child, name); !found.isNull()) return found;
    }
    return {};
}

static QString FindElementText(const QDomDocument &answer, const QString &name) {
    QDomElement body = answer.documentElement().firstChildElement();
    while (!body.isNull() && LocalName(body) != "Body")
        body = body.nextSiblingElement();
    return FindElementByName(body, name).text().trimmed(); // long texts may be on a line of their own
}

static QString BareFileName(const QString &name) {
    const QString bare = FileNameOf(name);
    return bare.startsWith('.') ? QString() : bare; // rejects ".." and hidden files
}

static int ResultOf(const QNetworkReply &reply) {
    const int status = HttpStatus(reply);
    if (IsSuccessful(reply)) return nfNewer;
    if (status == 0) return nfNoAnswer;
    if (status >= 500) return nfServerError;
    return status == 200 ? nfNoText : nfRefused;
}

TUpdateAnswer AskUpdateService(const QByteArray &request, const QString &copy) {
    QNetworkAccessManager network;
    QNetworkRequest post = WebRequest(UpdateSetting("Service"));
    post.setHeader(QNetworkRequest::ContentTypeHeader, "text/xml");
    QNetworkReply &reply = *network.post(post, request);
    LimitLength(reply);
    WaitForReply(reply);

    const int status = HttpStatus(reply);
    if (const int result = ResultOf(reply); result != nfNewer) return {.Result = result, .Status = status};
    const QByteArray content = reply.readAll();
    const auto answer = ReadXml(content);
    if (!answer) {
        ShowMessageBox({}, "FAILED 2");
        return {.Result = nfNoXml, .Status = status};
    }
    if (!copy.isEmpty() && !WriteFile(copy, content)) return {.Result = nfNoAnswer, .Status = status};

    const bool isNewer = FindElementText(*answer, "IsNewVersion").toUpper() == "TRUE";
    return {isNewer ? nfNewer : nfNone,          BareFileName(FindElementText(*answer, "FileName")),
            FindElementText(*answer, "FileURL"), FindElementText(*answer, "VerNo"),
            FindElementText(*answer, "BuildNo"), status};
}
