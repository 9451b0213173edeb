#pragma once

#include "probelink/SoftwareBoard.h"

#include <QProcess>
#include <QTemporaryDir>

#include <gtest/gtest.h>

// An emulator board on this test's desk; the emulator library finds it while the object lives. The test's
// CMake line needs "NEEDS SoftwareBoard sample_chips toolchain".
class TSoftwareBoard {
public:
    explicit TSoftwareBoard(const QString &chip) {
        qputenv("ZENTRA_HOME", PROGRAM_FOLDER);
        qputenv(SoftwareBoard::FolderVariable, m_Folder.path().toUtf8());
        m_Process.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        m_Process.start(PROGRAM_FOLDER "/SoftwareBoard", {chip, m_Folder.path()});
        Answer();
    }
    ~TSoftwareBoard() {
        m_Process.kill();
        m_Process.waitForFinished();
        qunsetenv(SoftwareBoard::FolderVariable);
    }

    void FailTransfer(int number) { Tell("fail " + QByteArray::number(number)); } // 1: the next one
    void FallSilent(int number) { Tell("silent " + QByteArray::number(number)); }
    void IgnoreHalt() { Tell("ignore halt"); }
    void Vanish() { Tell("vanish"); }
    void Return() { Tell("return"); }

private:
    void Tell(const QByteArray &order) {
        m_Process.write(order + "\n");
        Answer();
    }
    void Answer() {
        while (!m_Process.canReadLine() && m_Process.waitForReadyRead(10000)) {
        }
        EXPECT_EQ(m_Process.readLine(), "ok\n");
    }

    QTemporaryDir m_Folder;
    QProcess m_Process;
};
