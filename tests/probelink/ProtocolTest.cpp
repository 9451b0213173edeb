#include "probelink/UsbBoard.h"

#include <gtest/gtest.h>

#include <cstring>

// Tests of the bytes that the library sends to the USB board, and of how it decodes the answers.

using TBytes = std::vector<uint8_t>;

// Records what the library sends, and contains the board's answer.
struct TRecord {
    std::vector<THidReport> Commands;
    std::vector<std::pair<TDriveCommand, TBytes>> Pieces;
    THidReport Answer{};
    bool HasDrive = true;
    int OpenDevices = 0;
};

struct TOpenDevice {
    explicit TOpenDevice(TRecord &record) : Record(record) { ++Record.OpenDevices; }
    ~TOpenDevice() { --Record.OpenDevices; }
    TRecord &Record;
};

struct TRecordingHid : THidDevice, TOpenDevice {
    using TOpenDevice::TOpenDevice;
    bool Write(const THidReport &report) override { return Record.Commands.push_back(report), true; }
    bool Read(uint8_t *report) override {
        std::copy(Record.Answer.begin(), Record.Answer.end(), report);
        return true;
    }
};

struct TRecordingDrive : TDriveDevice, TOpenDevice {
    using TOpenDevice::TOpenDevice;
    bool Send(const TDriveCommand &command, const uint8_t *data, size_t length) override {
        Record.Pieces.push_back({command, TBytes(data, data + length)});
        return true;
    }
    bool Fetch(const TDriveCommand &command, uint8_t *data, size_t length) override {
        Record.Pieces.push_back({command, {}});
        std::fill_n(data, length, uint8_t(Record.Pieces.size()));
        return true;
    }
};

struct TRecordingDevices : TBoardDevices {
    explicit TRecordingDevices(TRecord &record) : Record(record) {}
    const TBoardIdentity &Identity() const override { return Own; }
    std::unique_ptr<THidDevice> OpenHidInterface() override {
        return std::make_unique<TRecordingHid>(Record);
    }
    std::unique_ptr<TDriveDevice> OpenDrive() override {
        return Record.HasDrive ? std::make_unique<TRecordingDrive>(Record) : nullptr;
    }
    TRecord &Record;
    TBoardIdentity Own{1, 2, "ABCDEFG", {1, 2, 3, 4, 5}, "none.bit"};
};

struct Protocol : testing::Test {
    Protocol() { Board.Open(); }
    // Returns the code and the four parameters of the last command.
    TBytes Last() const { return {Record.Commands.back().begin() + 7, Record.Commands.back().begin() + 12}; }

    TRecord Record;
    IceChipState Chip;
    TUsbBoard Board{Chip, [this] { return std::make_unique<TRecordingDevices>(Record); }};
};

TEST_F(Protocol, ParametersAreSentLowByteFirst) {
    Board.WriteConfig(0x3F8A);
    EXPECT_EQ(Last(), (TBytes{0x1A, 0x8A, 0x3F, 0, 0}));
    EXPECT_EQ(TBytes(Record.Commands[0].begin(), Record.Commands[0].begin() + 7),
              (TBytes{'U', 'S', 'B', 'C', 0, 0, 0}));
    Chip.Frame.BreakPointSpace = 0x40;
    Board.SetBreakPoint(0x1234);
    EXPECT_EQ(Last(), (TBytes{0x16, 0x40, 0, 0x34, 0x12}));
    const uint8_t byte = 0x5A;
    Board.WriteBytes(TBoardMemory::FPlane, 0x21, 1, &byte);
    EXPECT_EQ(Last(), (TBytes{0x16, 0x21, 25, 0x5A, 0x5A}));
    Board.Halt(); // only sets two of the four parameters
    EXPECT_EQ(Last(), (TBytes{0x15, 0, 4, 0x5A, 0x5A}));
    uint16_t words[256];
    Board.ReadBlock(TBoardMemory::RPlane, 0, 255, words);
    EXPECT_EQ(Last(), (TBytes{0x21, 0, 28, 255, 28}));
}

TEST_F(Protocol, AnswersAreReadHighByteFirst) {
    Record.Answer = {0x12, 0x34};
    uint16_t result = 0;
    EXPECT_TRUE(Board.MeasureOscillator(result));
    EXPECT_EQ(result, 0x1234);
    uint8_t byte = 0;
    EXPECT_TRUE(Board.ReadBytes(TBoardMemory::Eeprom, 0, 1, &byte));
    EXPECT_EQ(byte, 0x34);
}

TEST_F(Protocol, RomIsTransferredInBlocks) {
    struct {
        size_t Size;
        std::vector<size_t> Pieces;
    } const cases[] = {{100, {100}}, {512, {512}}, {513, {512, 512}}, {1000, {512, 512}}};
    for (const auto &row : cases) {
        Record.Pieces.clear();
        EXPECT_TRUE(Board.WriteRom(TBytes(row.Size, 0xAB).data(), row.Size));
        TBytes sent;
        std::vector<size_t> sizes;
        for (const auto &[command, data] : Record.Pieces) {
            EXPECT_EQ(command,
                      (TDriveCommand{0xDA, 1, 2, 3, 4, 5, uint8_t(data.size() >> 8), uint8_t(data.size())}));
            sizes.push_back(data.size());
            sent.insert(sent.end(), data.begin(), data.end());
        }
        EXPECT_EQ(sizes, row.Pieces);
        TBytes expected(row.Size, 0xAB);
        expected.resize(sent.size());
        EXPECT_EQ(sent, expected);
    }

    TBytes image(1000);
    Record.Pieces.clear();
    EXPECT_TRUE(Board.ReadRom(image.data(), 600));
    EXPECT_EQ(TBytes(image.begin() + 510, image.begin() + 514), (TBytes{1, 1, 2, 2}));
    EXPECT_EQ(image[599], 2);
    EXPECT_EQ(image[600], 0);
}

TEST_F(Protocol, MissingDriveLeavesNoDeviceOpen) {
    Record.HasDrive = false;
    Board.Close();
    for (int i = 0; i < 3; ++i)
        EXPECT_FALSE(Board.Open());
    EXPECT_EQ(Record.OpenDevices, 1);
    EXPECT_TRUE(Board.Halt()); // commands do not need the drive
    Board.Close();
    EXPECT_EQ(Record.OpenDevices, 0);
    EXPECT_FALSE(Board.Halt());
}

TEST(Drive, SignatureIsPaddedWithBlanks) {
    struct TSigned : TRecordingDrive {
        using TRecordingDrive::TRecordingDrive;
        bool Fetch(const TDriveCommand &, uint8_t *data, size_t) override {
            return std::memcpy(data + 36, "ZBD10   ", 8);
        }
    };
    TRecord record;
    TSigned drive(record);
    for (const auto &[signature, isOwn] :
         {std::pair("ZBD10", true), {"ZBD10  ", true}, {"ZBD1", false}, {"ZBD10   ", false}, {"", false}})
        EXPECT_EQ(IsBoardDrive(drive, signature), isOwn) << signature;
}

TEST(ChipState, MasksSelectStatusFields) {
    IceBoardStatus status;
    SetStatusFields(status, 0x43, {0x60, 0, 0x04, 0x02, 0x01});
    EXPECT_EQ(status.Status[0].Value, 2);
    EXPECT_EQ(status.Status[1].Value, 0);
    EXPECT_EQ(status.Status[2].Value, 0);
    EXPECT_EQ(status.Status[3].Value, 1);
    EXPECT_EQ(status.Status[4].Value, 1);
}

TEST(ChipState, ShownPCIsAddressBeforeNextInstruction) {
    IceChipState chip; // without Frame, the register layout of the chip's family is used
    EXPECT_EQ(chip.ShownPC(0x0123), 0x0122);
    EXPECT_EQ(chip.ShownPC(0), 0x0FFF);
    EXPECT_EQ(chip.ShownPC(0x2001), 0);
    chip.Frame.ICType = 1;
    for (const int romSize : {0x0C00, 0x1800, 0x6000, 0x8000}) {
        chip.Frame.PCMask = romSize - 1;
        for (int bit = 1; bit < romSize; bit *= 2)
            EXPECT_EQ(chip.ShownPC(bit + 1), bit) << romSize;
    }
}
