#include "platform/TraceSink.h"
#include "platform/ProgramLink.h"
#include "tests/Printers.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QTemporaryDir>

TEST(TraceSink, SendsLinesWithoutWaitingForTheViewer) {
    QTemporaryDir runtime;
    qputenv("XDG_RUNTIME_DIR", runtime.path().toUtf8());
    int count = 1;
    char name[] = "test", *arguments = name;
    QCoreApplication application(count, &arguments);
    SendTraceString("nobody listens");

    QList<QByteArray> lines;
    TProgramWindowServer viewer(
        "TMainForm", "TRACE Window",
        [&](unsigned message, std::uint64_t, auto &data) { lines << QByteArray::number(message) + data; });
    QElapsedTimer timer;
    timer.start(); // the viewer cannot respond yet, because it runs in this thread
    SendTraceText("100% %s ---in FormCreate");
    SendTraceString(QString(300, 'x'));
    EXPECT_LT(timer.elapsed(), 3000);
    while (lines.size() < 2 && timer.elapsed() < 10000)
        QCoreApplication::processEvents();
    qunsetenv("XDG_RUNTIME_DIR");
    EXPECT_EQ(lines, QList<QByteArray>({QByteArray("74100% %s ---in FormCreate").leftJustified(257, '\0'),
                                        "74" + QByteArray(255, 'x')}));
}
