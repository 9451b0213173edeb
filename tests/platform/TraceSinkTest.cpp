#include "platform/TraceSink.h"
#include "platform/ProgramLink.h"
#include "tests/Printers.h"

#include <QCoreApplication>
#include <QTemporaryDir>
#include <QThread>

TEST(TraceSink, SendsLinesOfOneSizeToTheViewer) {
    QTemporaryDir runtime;
    qputenv("XDG_RUNTIME_DIR", runtime.path().toUtf8());
    int count = 1;
    char name[] = "test", *arguments = name;
    QCoreApplication application(count, &arguments);
    SendTraceString("nobody listens");

    QThread other;
    QObject there;
    there.moveToThread(&other);
    other.start();
    QList<QByteArray> lines;
    TProgramWindowServer *viewer = nullptr;
    auto onOther = [&](std::function<void()> act) {
        QMetaObject::invokeMethod(&there, act, Qt::BlockingQueuedConnection);
    };
    onOther([&] {
        viewer = new TProgramWindowServer("TMainForm", "TRACE Window",
                                          [&](unsigned message, std::uint64_t, auto &data) {
                                              lines << QByteArray::number(message) + data;
                                          });
    });
    SendTraceText("100% %s ---in FormCreate");
    SendTraceString(QString(300, 'x'));
    onOther([&] { delete viewer; });
    other.quit();
    other.wait();
    qunsetenv("XDG_RUNTIME_DIR");
    EXPECT_EQ(lines, QList<QByteArray>({QByteArray("74100% %s ---in FormCreate").leftJustified(257, '\0'),
                                        "74" + QByteArray(255, 'x')}));
}
