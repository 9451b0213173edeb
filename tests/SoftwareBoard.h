#pragma once

#include "probelink/SoftwareBoard.h"

#include <QProcess>
#include <QTemporaryDir>

#include <csignal>
#include <gtest/gtest.h>

// Starts a software board, which Probelink uses in place of an emulator board until the object is deleted.
// The test's CMake line must contain "NEEDS SoftwareBoard sample_chips toolchain".
class TSoftwareBoard {
public:
    explicit TSoftwareBoard(const QString &chip) {
        qputenv("ZENTRA_HOME", PROGRAM_FOLDER);
        qputenv(SoftwareBoard::FolderVariable, m_Folder.path().toUtf8());
        m_Process.setProcessChannelMode(QProcess::ForwardedErrorChannel);
        m_Process.start(PROGRAM_FOLDER "/SoftwareBoard", {chip, m_Folder.path()});
        EXPECT_EQ(Answer(), "ok");
    }
    ~TSoftwareBoard() {
        m_Process.kill();
        m_Process.waitForFinished();
        qunsetenv(SoftwareBoard::FolderVariable);
    }

    // These functions control the software board. Most of them cause an error, so that tests can check how
    // the error is handled. The commands are explained in sample/board/SoftwareBoard.cpp.
    void FailTransfer(int number) { Tell("fail " + QByteArray::number(number)); } // 1: the next transfer
    void FallSilent(int number) { Tell("silent " + QByteArray::number(number)); }
    void IgnoreHalt() { Tell("ignore halt"); }
    void IgnoreConfigWord() { Tell("ignore config"); }
    void IgnoreTrim() { Tell("ignore trim"); }
    void BeRude() { Tell("be rude"); }
    void PressReset() { Tell("press reset"); }
    void SpoilRom() { Tell("spoil rom"); }
    void Vanish() { Tell("vanish"); }
    void Return() { Tell("return"); }
    void Replug() { Tell("replug"); }
    void Freeze() const { ::kill(pid_t(m_Process.processId()), SIGSTOP); } // the board no longer answers
    int Transfers() { return Ask("transfers").toInt(); }                   // number of transfers so far
    QByteArray Supply() { return Ask("supply"); }                          // "3V" or "5V"

private:
    void Tell(const QByteArray &order) { EXPECT_EQ(Ask(order), "ok"); }
    QByteArray Ask(const QByteArray &order) {
        m_Process.write(order + "\n");
        return Answer();
    }
    QByteArray Answer() {
        while (!m_Process.canReadLine() && m_Process.waitForReadyRead(10000)) {
        }
        return m_Process.readLine().trimmed();
    }

    QTemporaryDir m_Folder;
    QProcess m_Process;
};
