#include "probelink/older/OlderBoard.h"
#include "platform/Files.h"
#include "probelink/Probelink.h"

#include <QTemporaryDir>

#include <map>

#include <gtest/gtest.h>

// The older board needs a parallel port or a USB driver that this system does not have. The tests replace
// them with classes that record what is sent.

using TBytes = std::vector<uint8_t>;

struct TRecordingPort : TParallelPort {
    void WriteData(uint8_t value) override { Log += " d" + std::to_string(value), ++DataWrites; }
    void WriteControl(uint8_t value) override { Log += " c" + std::to_string(value); }
    uint8_t ReadData() override { return Log += " r", ++Answer; }
    uint8_t ReadStatus() override { return 0x80; }
    std::string Log;
    int DataWrites = 0;
    uint8_t Answer = 0;
};

TEST(OlderBoard, ParallelPortTransfersBytesWithPulses) {
    TRecordingPort port;
    const auto link = OnParallelPort(port);
    link->WriteConfig(0x3D00);
    EXPECT_EQ(port.Log, " d4 c1 d0 c0 c2 d0 c3 d61 c2 c0 d4 c1 d0 c0");
    port.Log.clear();
    EXPECT_EQ(link->ReadConfig(), 0x0102);
    EXPECT_EQ(port.Log, " d4 c1 d1 c0 c2 c35 r c34 r c0 d4 c1 d0 c0");
    port.Log.clear();
    link->HasLatches = false;
    link->WriteData(0x12, 0x34);
    EXPECT_EQ(port.Log, " c8 d18 c9 d52 c8 c9 c8 c0");

    port.DataWrites = 0;
    link->Configure(TBytes(10, 0xA5));
    EXPECT_EQ(port.DataWrites, 160);
    EXPECT_TRUE(link->Flags().IsRunning);
}

struct TRecordingPipes : TPipes {
    bool Write(const uint8_t *data, size_t size) override {
        Written.push_back(TBytes(data, data + size));
        return true;
    }
    bool Read(uint8_t *data, size_t size) override {
        std::fill_n(data, size, Answer);
        return ReadSizes.push_back(size), !IsBroken;
    }
    bool IsBroken = false;
    uint8_t Answer = 0x12;
    std::vector<TBytes> Written;
    std::vector<size_t> ReadSizes;
};

TEST(OlderBoard, UsbOperationSendsHeaderAndBlocks) {
    TRecordingPipes pipes;
    const auto link = OnPipes(pipes);
    link->WriteRom(TBytes(1300).data(), 1300);
    ASSERT_EQ(pipes.Written.size(), 4);
    EXPECT_EQ(pipes.Written[0], (TBytes{'U', 'S', 'B', 'C', 0, 0, 0, 0, 0x14, 0x05, 0, 0, 27}));
    EXPECT_EQ(pipes.Written[1].size(), 512);
    EXPECT_EQ(pipes.Written[3].size(), 276);
    EXPECT_EQ(link->ReadRegister(29, 2), 0x1212);
    EXPECT_EQ(pipes.ReadSizes, (std::vector<size_t>{13, 2, 13}));
}

TEST(OlderBoard, FailedUsbTransferKeepsOldState) {
    TRecordingPipes pipes;
    IceChipState chip;
    TOlderBoard board(chip, OnPipes(pipes), {});
    EXPECT_TRUE(board.ReadStatus());
    EXPECT_EQ(pipes.Written[1], (TBytes{29, 28, 0x40, 0x50}));
    EXPECT_EQ(chip.Status.PC, 0x1211);
    EXPECT_EQ(chip.Status.W, 0x12);
    EXPECT_EQ(chip.Status.Stack[5], 0x1212 & chip.PCMask);

    pipes.Written.clear();
    const uint8_t value = 0x5A;
    EXPECT_TRUE(board.WriteBytes(TBoardMemory::FPlane, 0x20, 1, &value));
    EXPECT_EQ(pipes.Written[1], (TBytes{25, 0x20, 0x5A}));

    EXPECT_TRUE(board.IsStopped());
    pipes.Answer = 0x02;
    EXPECT_FALSE(board.IsStopped());

    pipes.IsBroken = true;
    EXPECT_TRUE(board.IsStopped()); // otherwise, callers would wait for a stop forever
    chip.Status.W = 7;
    EXPECT_FALSE(board.ReadStatus());
    EXPECT_EQ(chip.Status.W, 7);
    EXPECT_FALSE(board.WriteBytes(TBoardMemory::FPlane, 0x20, 1, &value));
    EXPECT_FALSE(board.Halt());
}

// Simulates a board that stores everything that is written to it. Its chip has the given code.
struct TSimulatedLink : TOlderLink {
    explicit TSimulatedLink(uint8_t chipCode) : Chip(chipCode) {}
    TFlags Flags() override { return {0x12, IsConfigured, false, false, true}; }
    void Configure(const TBytes &logic) override { IsConfigured = !logic.empty(); }
    uint8_t ChipCode() override { return Chip; }
    void WriteControl(uint8_t code, uint8_t value) override {
        Code = code;
        Address = value;
        if (code == 2) Planes[29][2] = 1; // code 2 resets the chip
    }
    void WriteData(uint8_t, uint8_t low) override { Planes[Code == 25 ? 29 : 28][Address] = low; }
    uint16_t ReadRegister(uint8_t code, uint8_t address) override { return Planes[code][address]; }
    void WriteRom(const uint8_t *image, size_t size) override { Rom.assign(image, image + size); }
    void ReadRom(uint8_t *image, size_t size) override {
        Rom.resize(size);
        std::copy(Rom.begin(), Rom.end(), image);
    }
    void WriteConfig(uint16_t config) override { Config = config; }
    uint16_t ReadConfig() override { return Config; }

    uint8_t Chip, Code = 0, Address = 0;
    bool IsConfigured = false;
    uint16_t Config = 0;
    std::map<int, std::array<uint8_t, 256>> Planes;
    TBytes Rom;
};

TEST(OlderBoard, InitializeIdentifiesChipOrShowsError) {
    QTemporaryDir home;
    qputenv("ZENTRA_HOME", home.path().toUtf8());
    std::string shown;
    const auto start = [&](uint8_t chipCode, IceChipState &chip) {
        TOlderBoard board(chip, std::make_unique<TSimulatedLink>(chipCode),
                          [&](const std::string &message, bool) {
                              shown = message;
                              return false;
                          });
        uint16_t code = 0;
        const int result = board.Initialize(code, false, true);
        EXPECT_EQ(code, result == 1 ? chipCode : 0xFFFF);
        return result;
    };
    IceChipState chip;
    EXPECT_EQ(start(3, chip), -1);
    EXPECT_EQ(shown, " OPEN FAIL : " + home.path().toStdString() + "/iceinit_Corvo.rbf ! ");

    shown.clear();
    ASSERT_TRUE(WriteFile(home.filePath("iceinit_Corvo.rbf"), "logic"));
    EXPECT_EQ(start(3, chip), 1);
    EXPECT_STREQ(chip.ChipName, "Corvo07");
    EXPECT_EQ(chip.Status.PC, 0);
    EXPECT_EQ(chip.Status.StackUnderFlow.Value, 1);
    EXPECT_EQ(shown, "");
    EXPECT_EQ(start(15, chip), -2); // no chip answers
    EXPECT_EQ(shown, "Board Initialize failure (12) !");
    qunsetenv("ZENTRA_HOME");
}

TEST(OlderBoard, IsNotSupportedOnThisSystem) {
    std::string shown;
    EXPECT_EQ(InstallPortDriver([&](const std::string &message) { shown = message; }), -1);
    EXPECT_NE(shown.find("not supported"), shown.npos);
    EXPECT_EQ(FalxDLLSelectBoard(59), 59);
    uint16_t chipCode = 0;
    EXPECT_EQ(FalxDLLBoardInit(0, nullptr, &chipCode, nullptr, 1, 0), -2);
    EXPECT_EQ(chipCode, 0xFFFF);
    EXPECT_EQ(Zentra_CheckUSB_HIDMode(nullptr), 0);
    EXPECT_EQ(FalxDLLStepNext(), 0);
    EXPECT_TRUE(FalxDLLIsBreak());
    EXPECT_EQ(FalxDLLSelectBoard(0), 99);
}
