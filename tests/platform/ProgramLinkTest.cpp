#include "platform/ProgramLink.h"
#include "platform/PrivateFolder.h"
#include "platform/SharedStruct.h"
#include "tests/Printers.h"

#include <QCoreApplication>
#include <QDir>
#include <QTemporaryDir>
#include <QThread>

#include <cstring>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

// Each test starts with an empty runtime folder, as after a login.
class ProgramLink : public testing::Test {
protected:
    void SetUp() override { qputenv("XDG_RUNTIME_DIR", m_Runtime.path().toUtf8()); }
    void TearDown() override { qunsetenv("XDG_RUNTIME_DIR"); }

    // A long path of 67 characters, because the path of a socket cannot have more than 107 bytes.
    QTemporaryDir m_Runtime{QDir::temp().filePath("run").leftJustified(60, 'n') + "-XXXXXX"};
    int m_Count = 1;
    char m_Name[5] = "test", *m_Arguments = m_Name;
    QCoreApplication m_Application{m_Count, &m_Arguments};
};

TEST_F(ProgramLink, MessagesArriveInOrderAndSendWaits) {
    QByteArray got;
    int count = 0;
    TProgramWindowServer *server = nullptr;
    QThread other;
    QObject there;
    there.moveToThread(&other);
    other.start();
    auto onOther = [&](std::function<void()> act) {
        QMetaObject::invokeMethod(&there, act, Qt::BlockingQueuedConnection);
    };
    onOther([&] {
        server = new TProgramWindowServer(
            "TForm", "LCD/Editor", [&](unsigned message, std::uint64_t value, auto &data) {
                got += QByteArray::number(message) + ":" + QByteArray::number(quint64(value)) + data + " ";
                ++count;
            });
    });

    EXPECT_FALSE(TProgramWindow::Find("TForm", "Other").IsValid());
    EXPECT_FALSE(TProgramWindow::Find("TOther", "LCD/Editor").IsValid());
    TProgramWindow window = TProgramWindow::Find("TForm", "LCD/Editor");
    ASSERT_TRUE(window.IsValid());
    onOther([&] { server->SetTitle("New"); });
    EXPECT_FALSE(TProgramWindow::Find({}, "LCD/Editor").IsValid());
    EXPECT_TRUE(TProgramWindow::Find({}, "New").IsValid());

    for (int i = 0; i < 50; ++i)
        EXPECT_TRUE(window.Post(ProgramMessage::User + 1));
    EXPECT_TRUE(window.Send(ProgramMessage::CopyData, 1ull << 40, QByteArray("a\0b", 3)));
    EXPECT_EQ(count, 51);
    EXPECT_TRUE(got.endsWith(QByteArray("1025:0 74:1099511627776a\0b ", 27)));

    onOther([&] { QThread::msleep(1); });
    std::function<void()> busy = [] { QThread::msleep(300); };
    QMetaObject::invokeMethod(&there, busy, Qt::QueuedConnection);
    EXPECT_FALSE(window.Send(ProgramMessage::User, 0, {}, 50));

    onOther([&] { delete server; });
    EXPECT_FALSE(window.Post(ProgramMessage::User));
    EXPECT_TRUE(
        QDir(PrivateFolder()).entryList(QDir::AllEntries | QDir::System | QDir::NoDotAndDotDot).isEmpty());
    other.quit();
    other.wait();
}

TEST_F(ProgramLink, SecondProgramDoesNotReceiveTheMessagesOfTheFirst) {
    for (int i = 0; i < 10; ++i) { // several times, because the names of the sockets are random
        int received = 0;
        TProgramWindowServer first("TForm", "LCD Editor", [&](auto, auto, auto &) { ++received; });
        QThread::msleep(20); // the system measures times in steps of up to 10 ms
        TProgramWindowServer second("TForm", "LCD Editor", [](auto, auto, auto &) {});
        TProgramWindow::Find({}, "LCD Editor").Post(ProgramMessage::User);
        QCoreApplication::processEvents(QEventLoop::AllEvents, 1000);
        EXPECT_EQ(received, 1);
    }
}

// Runs "act" in another process, which then ends like a crashed program: without calling any destructors.
void RunInCrashingProcess(const std::function<void()> &act) {
    pid_t child = ::fork();
    if (child == 0) {
        act();
        ::_exit(0);
    }
    ::waitpid(child, nullptr, 0);
}

TEST_F(ProgramLink, RemovesTheFilesOfACrashedProgram) {
    RunInCrashingProcess([] {
        new TProgramWindowServer("TForm", "Title", [](unsigned, std::uint64_t, const QByteArray &) {});
        new TInstanceLock("Zentra");
    });
    const QDir folder(PrivateFolder());
    const auto entries = [&] { return folder.entryList(QDir::Files | QDir::System).size(); };
    EXPECT_EQ(entries(), 3);
    {
        TProgramWindowServer next("TForm", "Other", [](unsigned, std::uint64_t, const QByteArray &) {});
        EXPECT_EQ(entries(), 3) << "expected the new socket, its link, and the old lock file";
    }
    EXPECT_FALSE(TProgramWindow::Find("TForm", "Title").IsValid());
    TInstanceLock first("Zentra"), second("Zentra"), other("Other");
    EXPECT_TRUE(first.IsFirst());
    EXPECT_FALSE(second.IsFirst());
    EXPECT_TRUE(other.IsFirst());
}

TEST_F(ProgramLink, DoesNotUseAFolderThatOtherUsersCanEnter) {
    ASSERT_TRUE(PrivateFolder().startsWith(m_Runtime.path()));
    ::chmod(PrivateFolder().toUtf8(), 0777);
    EXPECT_FALSE(PrivateFolder().startsWith(m_Runtime.path()));
}

TEST_F(ProgramLink, EachDisplayHasItsOwnInstance) {
    const QByteArray display = qgetenv("DISPLAY");
    const auto isFirstOn = [](const char *name) {
        qputenv("DISPLAY", name);
        return TInstanceLock("Zentra").IsFirst();
    };
    qputenv("DISPLAY", ":0");
    const TInstanceLock first("Zentra");
    EXPECT_FALSE(isFirstOn(":0.0"));
    EXPECT_TRUE(isFirstOn("localhost:10.0"));
    qputenv("DISPLAY", display);
}

TEST_F(ProgramLink, SharedMemoryTruncatesLongData) {
    TSharedStruct<_ShareData> ours("shareProjectPath"), theirs("shareProjectPath"), other("shareChipInfo");
    ASSERT_TRUE(ours.GetData());
    ours.Write("C:/a", 4);
    EXPECT_EQ(theirs.Read(), "C:/a");
    EXPECT_EQ(other.Read(), "");

    QByteArray tooLong(600, 'x');
    ours.Write(tooLong.constData(), tooLong.size());
    EXPECT_EQ(theirs.GetData()->Length, 512u);
    theirs.GetData()->Length = 1u << 31;
    EXPECT_EQ(ours.Read(), tooLong.left(512));

    ours.Close();
    EXPECT_EQ(TSharedStruct<_ShareData>("shareProjectPath").Read().size(), 512);
    theirs.Close();
    EXPECT_EQ(TSharedStruct<_ShareData>("shareProjectPath").Read(), "");
    ours.Write("x", 1);
}

} // namespace
