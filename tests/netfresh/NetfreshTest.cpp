#include "netfresh/Netfresh.h"
#include "netfresh/Download.h"
#include "platform/Files.h"
#include "platform/WebRequest.h"
#include "tests/Printers.h"
#include "tests/WebServer.h"
#include "tests/Windows.h"

#include <QElapsedTimer>
#include <QMessageBox>
#include <QPushButton>
#include <QScopedValueRollback>
#include <QTemporaryDir>
#include <QTest>

#include <csignal>
#include <sys/resource.h>

namespace {

using TPage = TWebServer::TPage;

// The key pair with which the maker signs updates.
class TUpdateKey {
public:
    QByteArray Public() const {
        unsigned char *bytes = nullptr;
        const int length = i2d_PUBKEY(m_Key.get(), &bytes);
        const QByteArray text = QByteArray(reinterpret_cast<char *>(bytes), length).toBase64();
        OPENSSL_free(bytes);
        return text;
    }
    QByteArray Sign(const QByteArray &content) const {
        const std::unique_ptr<EVP_MD_CTX, decltype(&EVP_MD_CTX_free)> sign(EVP_MD_CTX_new(), EVP_MD_CTX_free);
        QByteArray signature(64, 0);
        std::size_t length = 64;
        EVP_DigestSignInit(sign.get(), nullptr, nullptr, nullptr, m_Key.get());
        EVP_DigestSign(sign.get(), reinterpret_cast<unsigned char *>(signature.data()), &length,
                       reinterpret_cast<const unsigned char *>(content.constData()), content.size());
        return signature;
    }

private:
    std::unique_ptr<EVP_PKEY, decltype(&EVP_PKEY_free)> m_Key{EVP_PKEY_Q_keygen(nullptr, nullptr, "ED25519"),
                                                              EVP_PKEY_free};
};

// Clicks the buttons with these texts one after the other, each as soon as it is shown and enabled.
class TUser {
public:
    explicit TUser(const QStringList &buttons) : m_Buttons(buttons) {
        QObject::connect(&m_Timer, &QTimer::timeout, [this] { ClickNextButton(); });
        m_Timer.start(5);
    }
    bool IsDone() const { return m_Buttons.isEmpty(); }
    QStringList Messages; // the texts of the message boxes
    std::function<void()> BeforePress = [] {};

private:
    void ClickNextButton() {
        QWidget *window = QApplication::activeModalWidget();
        if (!window || m_Buttons.isEmpty()) return;
        for (QAbstractButton *button : window->findChildren<QAbstractButton *>())
            if (button->text().remove('&') == m_Buttons.first() && button->isEnabled()) {
                const auto *box = qobject_cast<QMessageBox *>(window);
                if (box) Messages << box->text();
                SavePicture(*window, box ? "Failure" : "Update" + m_Buttons.first());
                m_Buttons.removeFirst();
                BeforePress();
                // The click may open the next dialog and wait for it. If this function waited, too, the timer
                // would not call it again.
                QMetaObject::invokeMethod(button, &QAbstractButton::click, Qt::QueuedConnection);
                return;
            }
    }
    QStringList m_Buttons;
    QTimer m_Timer;
};

class Netfresh : public Windows {
protected:
    Netfresh() {
        qputenv("ZENTRA_HOME", Home.path().toUtf8());
        QDir().mkpath("pictures"); // kept when the temporary folder is deleted
        QFile::link(QDir("pictures").absolutePath(), Folder.filePath("pictures"));
        QDir::setCurrent(Folder.path());
        g_iWebTimeLimit = 10'000; // enough for a busy machine; shorter in tests without an answer
        g_iWebTextLimit = 10'000;
        UseService(Server.Address("service"));
        Offer("setup.run");
    }
    ~Netfresh() override {
        QDir::setCurrent(Before);
        qunsetenv("ZENTRA_HOME");
    }

    void UseService(const QString &address) const { UseService(address, Key.Public()); }
    void UseService(const QString &address, const QByteArray &key) const {
        EXPECT_TRUE(WriteFile(Home.filePath("WebSites.ini"),
                              "[Updates]\nService=" + address.toUtf8() + "\nPublicKey=" + key + "\n"));
    }
    // Lets the update service offer this file as a newer version.
    void Offer(const QByteArray &fileName, const QString &address = {}) {
        Server.Pages["service"] = {
            "<s:Envelope xmlns:s='soap'><s:Body><Response><Result><IsNewVersion>True</IsNewVersion>"
            "<FileName>" +
            fileName + "</FileName><VerNo>2.7</VerNo><BuildNo>31</BuildNo><FileURL>\n  " +
            (address.isEmpty() ? Server.Address("setup") : address).toUtf8() +
            "</FileURL></Result></Response></s:Body></s:Envelope>"};
    }
    QStringList Files() const { return QDir().entryList(QDir::Files | QDir::Hidden); }

    const QString Before = QDir::currentPath();
    QTemporaryDir Home, Folder; // the program folder and the current folder
    TWebServer Server;
    TUpdateKey Key;
};

TEST_F(Netfresh, ReturnsAnswerOfService) {
    char name[NetfreshTextSize] = "old", version[NetfreshTextSize], build[NetfreshTextSize],
         address[NetfreshAddressSize];
    EXPECT_EQ(CallWebCheckNewVersion("<ask/>", nullptr, nullptr, name, nullptr, version, build, address),
              nfNewer);
    EXPECT_TRUE(Server.Received.startsWith("POST /service "));
    EXPECT_TRUE(Server.Received.endsWith("\r\n\r\n<ask/>"));
    EXPECT_TRUE(Server.Received.toLower().contains("content-type: text/xml\r\n"));
    EXPECT_EQ(QStringList({name, version, build, address}),
              QStringList({"setup.run", "2.7", "31", Server.Address("setup")}));
    EXPECT_EQ(ReadFile(Home.filePath("c.xml")), Server.Pages["service"].Content);

    // Texts that are too long are truncated, but never in the middle of a character.
    Offer("x" + QByteArray("\xC3\xA9").repeated(600), "https://" + QString(3000, 'a'));
    EXPECT_EQ(CallWebCheckNewVersion("", nullptr, nullptr, name, nullptr, nullptr, nullptr, address),
              nfNewer);
    EXPECT_EQ(QByteArray(name), "x" + QByteArray("\xC3\xA9").repeated(511));
    EXPECT_EQ(std::strlen(address), 2047);

    // Fields are found at any depth of the body, but not outside of it.
    Server.Pages["service"] = {"<E><Head><IsNewVersion>TRUE</IsNewVersion></Head><Body/></E>"};
    EXPECT_EQ(CallNetfresh("", nullptr), nfNone);
}

TEST_F(Netfresh, FailedRequestReturnsReasonInTime) {
    QTcpServer silent; // accepts connections, but never answers
    silent.listen();
    const struct {
        TPage Page;
        QString Address;
        int Result;
    } cases[] = {
        {{"gone", 404}, {}, nfRefused},
        {{"broken", 500}, {}, nfServerError},
        {{Server.Pages["service"].Content, 200, TPage::BreaksOff}, {}, nfNoText},
        {{QByteArray(10'001, ' ')}, {}, nfNoText},
        {{{}, 200, TPage::NeverComes}, {}, nfNoAnswer},
        {{}, Server.Address("service", "127.0.0.1"), nfNoAnswer}, // the certificate is for another name
        {{}, Server.Address("service").replace("https", "http"), nfNoAnswer},
        {{}, QString("https://localhost:%1/").arg(silent.serverPort()), nfNoAnswer},
        {{}, "", nfNoAnswer}};
    for (const auto &[page, address, result] : cases) {
        SCOPED_TRACE(result);
        const QScopedValueRollback limit(g_iWebTimeLimit);
        if (result == nfNoAnswer) g_iWebTimeLimit = 400;
        Server.Pages["service"] = page;
        UseService(address.isNull() ? Server.Address("service") : address);
        char name[NetfreshTextSize] = "old";
        QElapsedTimer time;
        time.start();
        EXPECT_EQ(CallWebCheckNewVersion("", nullptr, nullptr, name, nullptr, nullptr, nullptr, nullptr),
                  result);
        EXPECT_LT(time.elapsed(), 5000);
        EXPECT_STREQ(name, "old");
        EXPECT_FALSE(QFile::exists(Home.filePath("c.xml")));
    }
    UseService(Server.Address("service"));
    Server.Pages["service"] = {"<html>Welcome<br>"};
    TUser user({"OK"});
    EXPECT_EQ(CallNetfresh("", nullptr), nfNoXml);
    EXPECT_EQ(user.Messages, QStringList("FAILED 2"));
}

const QByteArray Program = "#!/bin/sh\necho started > proof\n";

TEST_F(Netfresh, StartsOnlySignedPrograms) {
    Server.Pages["setup"] = {Program, 200, TPage::WithoutLength}; // the signature proves that it is complete
    Server.Pages["setup.sig"] = {Key.Sign(Program)};
    Offer("../../setup.run"); // the folders are ignored
    {
        TUser user({"Execute"});
        EXPECT_EQ(CallNetfresh("", nullptr), nfExecuted);
    }
    EXPECT_TRUE(QTest::qWaitFor([] { return ReadFile("proof") == "started\n"; }));
    EXPECT_EQ(Files(), QStringList({"proof", "setup.run"}));
    QFile::remove("proof");

    Server.Pages["setup"] = {Program};
    Server.Pages.erase("setup.sig");
    TUser user({"Execute", "Yes", "OK"}); // "Yes" replaces the first file
    EXPECT_EQ(CallNetfresh("", nullptr), nfNotStarted);
    EXPECT_TRUE(user.Messages.value(1).contains("setup.run, but was not started"))
        << user.Messages.join("|").toStdString();
    EXPECT_EQ(ReadFile("setup.run"), Program);
    EXPECT_FALSE(QTest::qWaitFor([] { return QFile::exists("proof"); }, 200));

    Server.Pages["setup.sig"] = {"busy", 503};
    TUser later({"Execute", "Yes", "OK"});
    EXPECT_EQ(CallNetfresh("", nullptr), nfNotStarted);
    EXPECT_TRUE(later.Messages.value(1).contains("signature could not be downloaded"))
        << later.Messages.join("|").toStdString();

    Server.Pages["setup"] = {"data"};
    Server.Pages["setup.sig"] = {Key.Sign("data")};
    Offer("chips.dat");
    TUser other({"Execute", "OK"});
    EXPECT_EQ(CallNetfresh("", nullptr), nfNotStarted);
    EXPECT_TRUE(other.Messages.value(0).contains("chips.dat, but could not be started"));

    UseService(Server.Address("service"), {});
    TUser third({"Execute", "Yes", "OK"});
    EXPECT_EQ(CallNetfresh("", nullptr), nfNotStarted);
    EXPECT_TRUE(third.Messages.value(1).contains("no public key")) << third.Messages.join("|").toStdString();
}

TEST_F(Netfresh, SavesFileUnderSelectedPath) {
    const QByteArray content = QByteArray("0123456789abcdef").repeated(100'000);
    Server.Pages["setup"] = {content};
    {
        TUser user({"Save as...", "Cancel", "Save as...", "Save"});
        EXPECT_EQ(CallNetfresh("", nullptr), nfNewer);
        EXPECT_TRUE(user.IsDone());
    }
    EXPECT_EQ(ReadFile("setup.run"), content);
    Server.Pages["setup"] = {"newer"};
    TUser user({"Save as...", "Save", "No", "Cancel"});
    EXPECT_EQ(CallNetfresh("", nullptr), nfCancelled);
    EXPECT_EQ(ReadFile("setup.run"), content);

    char name[NetfreshTextSize];
    Server.Pages["new%20%7C%20setup"] = {"newer"};
    Offer("../setup.run", Server.Address("new | setup")); // characters that must be encoded
    EXPECT_EQ(
        CallNetfresh_2("", nullptr, nullptr, name, (Folder.path() + "/sub-").toUtf8(), nullptr, nullptr),
        nfNewer);
    EXPECT_EQ(ReadFile("sub-setup.run"), "newer");
    EXPECT_STREQ(name, "setup.run");
}

// The file is neither started nor left behind, and the user sees the reason.
TEST_F(Netfresh, FailedDownloadLeavesNoFile) {
    const struct {
        TPage File;
        QByteArray Signature;
        QString Host;
        int Result;
        QString Message;
    } cases[] = {{{Program}, Key.Sign(Program), "127.0.0.1", nfNoFile, "host name"},
                 {{Program}, Key.Sign("another"), "localhost", nfWrongSignature, "signature"},
                 {{Program}, "no signature", "localhost", nfWrongSignature, "signature"},
                 {{Program, 500}, Key.Sign(Program), "localhost", nfNoFile, "server replied"},
                 {{Program, 200, TPage::BreaksOff}, Key.Sign(Program), "localhost", nfBrokenOff, "closed"},
                 {{Program, 200, TPage::WithoutLength}, {}, "localhost", nfBrokenOff, "complete"},
                 {{{}, 200, TPage::NeverComes}, {}, "localhost", nfNoFile, "does not answer"}};
    for (const auto &[file, signature, host, result, message] : cases)
        for (const QStringList &buttons : {QStringList{"Execute", "OK"}, {"Save as...", "Save", "OK"}}) {
            SCOPED_TRACE((message + buttons[0]).toStdString());
            Server.Pages["setup"] = file;
            Server.Pages["setup.sig"] = {signature};
            Offer("setup.run", Server.Address("setup", host));
            TUser user(buttons);
            const QScopedValueRollback limit(g_iWebTimeLimit);
            // Only the download has the short limit: the service has answered before the dialog opens.
            if (file.Way == TPage::NeverComes) user.BeforePress = [] { g_iWebTimeLimit = 400; };
            EXPECT_EQ(CallNetfresh("", nullptr), result);
            EXPECT_TRUE(user.Messages.value(0).contains(message)) << user.Messages.join("|").toStdString();
            EXPECT_EQ(Files(), QStringList());
        }

    Server.Pages["setup"] = {"gone", 404};
    Offer("setup.run");
    ASSERT_TRUE(WriteFile("mine", "before"));
    EXPECT_EQ(downloadfiles_char(nullptr, nullptr, "mine", Server.Address("setup").toUtf8()), nfNoFile);
    EXPECT_EQ(ReadFile("mine"), "before");
    EXPECT_EQ(CallNetfresh_2("", nullptr, nullptr, nullptr, "./", nullptr, nullptr), nfNoFile);
    for (const char *name : {"..", ".profile", "a/", ""}) {
        Offer(name);
        EXPECT_EQ(CallNetfresh_2("", nullptr, nullptr, nullptr, "./", nullptr, nullptr), nfCannotWrite);
    }
    EXPECT_EQ(Files(), QStringList({"c.xml", "mine"}));
}

TEST_F(Netfresh, ReportsFullDisk) {
    Server.Pages["data"] = {QByteArray(100'000, ' ')};
    ASSERT_TRUE(WriteFile("mine", "before"));
    // A limit for the size of each file has the same effect as a full disk.
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    const rlimit full{50'000, before.rlim_max};
    const auto handler = std::signal(SIGXFSZ, SIG_IGN);
    setrlimit(RLIMIT_FSIZE, &full);
    const TDownload download = DownloadUrlToFile(Server.Address("data"), "mine");
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, handler);
    EXPECT_EQ(download.Failure, nfCannotWrite);
    EXPECT_TRUE(download.Reason.contains("may be full")) << download.Reason.toStdString();
    EXPECT_EQ(ReadFile("mine"), "before");
    EXPECT_EQ(Files(), QStringList("mine"));
}

TEST_F(Netfresh, DownloadFunctionsAskNoQuestions) {
    Server.Pages["data"] = {"content", 200, TPage::Chunked};
    const QByteArray address = Server.Address("data").toUtf8();
    const TNetfreshDownload download{"first", nullptr, address};
    EXPECT_EQ(downloadfiles(nullptr, nullptr, &download), 1);
    EXPECT_EQ(downloadfiles_char(nullptr, nullptr, "none/second", address), nfCannotWrite);
    EXPECT_EQ(downloadfiles(nullptr, nullptr, nullptr), -1);
    EXPECT_EQ(downloadfiles_char(nullptr, nullptr, nullptr, nullptr), -1);
    EXPECT_EQ(downloadfiles_char(nullptr, nullptr, "second", nullptr), -2);
    EXPECT_EQ(Files(), QStringList("first"));
    EXPECT_EQ(ReadFile("first"), "content");
    ASSERT_TRUE(WriteFile("usual", ""));
    EXPECT_EQ(QFile::permissions("first"), QFile::permissions("usual")); // a temporary file has fewer
}

} // namespace
