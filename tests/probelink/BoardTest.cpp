#include "ide/board/ChipFrame.h"
#include "platform/Files.h"
#include "probelink/DeviceFile.h"
#include "probelink/Probelink.h"
#include "probelink/UsbBoard.h"
#include "tests/SoftwareBoard.h"
#include "tests/ide/DebugSession.h"

#include <QDir>
#include <QElapsedTimer>

#include <sys/fsuid.h>
#include <sys/stat.h>
#include <thread>

// Tests of the exported functions. They use the software board in the same way as the IDE uses a real one.

using TBytes = std::vector<uint8_t>;

static TBytes RomImage(const TDebugSession &session) {
    TBytes image;
    for (int address = 0; address < session.Chip.RomSize; ++address) {
        const bool isProgrammed = uint32_t(address) < session.Listing.GetCount();
        const int word = isProgrammed ? session.Listing.GetOPCode(address) : int(LST::Unprogrammed);
        image.insert(image.end(), {uint8_t(word), uint8_t(word >> 8)});
    }
    return image;
}

static IceBoardStatus Status() {
    IceBoardStatus status;
    EXPECT_EQ(FalxDLLBoardReadStatus(&status), 1);
    return status;
}

static bool WaitForStop() {
    for (int i = 0; i < 500 && !FalxDLLIsBreak(); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
    return FalxDLLIsBreak();
}

// A software board that is configured and reset. Its ROM contains the session's program.
struct TLoadedBoard : TSoftwareBoard {
    TLoadedBoard(const TDebugSession &session, const QString &chip) : TSoftwareBoard(chip) {
        FalxDLLChipFrameInfo(MakeChipFrame(session.Chip, chip));
        EXPECT_EQ(FalxDLLBoardInit(0, nullptr, &EvChip, nullptr, 1, 0), 1);
        TBytes image = RomImage(session), read(image.size());
        EXPECT_EQ(FalxDLLWritePromramROM(image.data(), image.size()), 1);
        EXPECT_EQ(FalxDLLReadPromramROM(read.data(), read.size()), 1);
        EXPECT_EQ(image, read);
        EXPECT_EQ(FalxDLLBoardReset(), 0);
    }
    uint16_t EvChip = 0;
};

class BoardAndSimulator : public testing::TestWithParam<std::pair<const char *, const char *>> {};
INSTANTIATE_TEST_SUITE_P(Board, BoardAndSimulator,
                         testing::Values(std::pair("DigitCounter", "Corvo01"),
                                         std::pair("ReactionTimer", "Brant02")));

TEST_P(BoardAndSimulator, HaveSameStateAfterEachStep) {
    const auto [project, chip] = GetParam();
    TDebugSession session(project, chip);
    session.ListMode = true;
    TLoadedBoard board(session, chip);
    EXPECT_EQ(board.EvChip, session.Chip.Config->EVBoardID);

    ASSERT_EQ(FalxDLLSetStepRunMode(), 1);
    for (int step = 0; step < 500; ++step) {
        session.Simulator.Step();
        ASSERT_EQ(FalxDLLStepNext(), 1);
        const SimRegisterState expected = session.Simulator.GetRegisterState();
        const IceBoardStatus status = Status();
        ASSERT_EQ(status.PC, expected.PC) << "after step " << step;
        ASSERT_EQ(status.W, uint8_t(expected.W)) << "at " << status.PC;
        ASSERT_EQ(status.Status[2].Value, expected.Z) << "at " << status.PC;
        ASSERT_EQ(status.Status[4].Value, expected.C) << "at " << status.PC;
        ASSERT_EQ(status.Stack[0], uint16_t(expected.Stack[0])) << "at " << status.PC;
    }

    std::array<uint16_t, 256> words{};
    ASSERT_EQ(Zentra_DLLReadDataByWordFastBlock(words.data(), 0, 255, 1), 1);
    const QByteArray expected = session.Simulator.ReadMemory(TMemorySpace::FPlane);
    for (int address = 3; address < 256; ++address)
        ASSERT_EQ(words[address], uint8_t(expected[address])) << "F-plane " << address;
}

TEST(Board, StopsAtBreakpointAndWhenHalted) {
    TDebugSession session("DigitCounter", "Corvo01");
    TLoadedBoard board(session, "Corvo01");
    const int address = session.AddressOf("incfsz total,F");
    FalxDLLClearBreakPoint();
    ASSERT_EQ(FalxDLLSetBreakPoint(address), 1);
    FalxDLLSetFreeRunMode();
    FalxDLLStepNext();
    ASSERT_TRUE(WaitForStop());
    EXPECT_EQ(Status().PC, address);

    FalxDLLClearBreakPoint();
    FalxDLLSetFreeRunMode();
    FalxDLLStepNext();
    EXPECT_FALSE(FalxDLLIsBreak());
    FalxDLLSetStepRunMode();
    EXPECT_TRUE(FalxDLLIsBreak());

    ASSERT_EQ(FalxDLLGoToPCMode(address), 1); // also executes the instruction there
    EXPECT_EQ(Status().PC, address + 1);
}

// The oscillator of one chip is trimmed by a register, and that of the other chip by its configuration word.
TEST(Board, MeasuredFrequencyFollowsOscillatorTrim) {
    const auto best = [](const char *chip, int first, int end, const std::function<void(int)> &trim) {
        TSoftwareBoard board(chip);
        uint16_t evChip, measured = 0;
        EXPECT_EQ(FalxDLLBoardInit(0, nullptr, &evChip, nullptr, 1, 0), 1);
        std::map<int, int> byDistance;
        for (int value = first; value < end; ++value) {
            trim(value);
            EXPECT_EQ(FalxDLL_ZentraICE_TRIM_IRC(&measured), 1);
            byDistance.try_emplace(std::abs(measured - 0x1F40), value);
        }
        return byDistance.begin()->second;
    };
    const auto byRegister = [](int value) {
        uint8_t byte = value;
        FalxDLLWriteDataRAM(&byte, 0x1B, 1);
    };
    EXPECT_EQ(best("Corvo01", 0, 0x80, byRegister), 0x58);
    EXPECT_EQ(best("Brant02", 0x100, 0x120, [](int value) { FalxDLLBoardWriteConfig(value); }), 0x116);
}

TEST(Board, MemoryCheckRestoresContents) {
    TDebugSession session("DigitCounter", "Corvo01");
    TLoadedBoard board(session, "Corvo01");
    ChipFrameInfo frame = MakeChipFrame(session.Chip, "Corvo01");
    frame.FPlaneStart = 0x20; // after the special registers
    FalxDLLChipFrameInfo(frame);
    uint8_t bytes[] = {1, 2, 3}, read[3] = {};
    FalxDLLWriteDataRAM(bytes, 0x30, 3);
    const QString folder = QDir::currentPath();
    QTemporaryDir reports;
    QDir::setCurrent(reports.path());
    EXPECT_EQ(FalxDLLBoardMemoryCheck(1), 0);
    QDir::setCurrent(folder);
    FalxDLLReadDataRAM(read, 0x30, 3);
    EXPECT_TRUE(std::equal(bytes, bytes + 3, read));
    TBytes image = RomImage(session), rom(image.size() - 8);
    FalxDLLReadPromramROM(rom.data(), rom.size());
    EXPECT_TRUE(std::equal(rom.begin(), rom.end(), image.begin()));
    const QStringList lines = ReadLines(reports.filePath("RAMver.dat"), 0).value_or(QStringList());
    EXPECT_EQ(lines.value(2), "0020  55  55   Y");
}

// ---- Errors of the connection

struct TOperation {
    const char *Name;
    std::function<bool()> Run;
    int Retried = 0; // how many of the first transfers may fail, because the library then reconnects
};

static std::vector<TOperation> Operations() {
    static std::array<uint16_t, 256> words;
    static TBytes image(1200, 0x12);
    static uint16_t word = 0;
    static uint8_t bytes[3] = {1, 2, 3};
    static IceBoardStatus status;
    return {
        {"initialise", [] { return FalxDLLBoardInit(0, nullptr, &word, nullptr, 1, 0) == 1; }, 2},
        {"check", [] { return FalxDLL_CheckDeviceStatus(&word) == 1; }},
        {"status", [] { return FalxDLLBoardReadStatus(&status) == 1; }},
        {"write ROM", [] { return FalxDLLWritePromramROM(image.data(), image.size()) == 1; }},
        {"read ROM", [] { return FalxDLLReadPromramROM(image.data(), image.size()) == 1; }},
        {"read range", [] { return Zentra_DLLReadDataByWordFastBlock(words.data(), 0, 255, 1) == 1; }},
        {"read bytes", [] { return FalxDLLReadDataRAM(bytes, 0x30, 3) == 1; }},
        {"write bytes", [] { return FalxDLLR_planeWriteDataRAM(bytes, 0x60, 3) == 1; }},
        {"break point", [] { return FalxDLLSetBreakPoint(7) == 1; }},
        {"write config", [] { return FalxDLLBoardWriteConfig(0x0100) == 1; }},
        {"read config", [] { return FalxDLLBoardReadConfig(&word) == 1; }},
        {"chip number", [] { return FalxDLL_ReadEVchipNumber() != 0xFF; }},
        {"measure", [] { return FalxDLL_ZentraICE_TRIM_IRC(&word) == 1; }},
    };
}

TEST(BoardErrors, EachFailedTransferIsReported) {
    TSoftwareBoard board("Corvo01");
    uint16_t evChip;
    for (const TOperation &operation : Operations()) {
        ASSERT_EQ(FalxDLLBoardInit(0, nullptr, &evChip, nullptr, 1, 0), 1);
        const int before = board.Transfers();
        ASSERT_TRUE(operation.Run()) << operation.Name;
        const int count = board.Transfers() - before;
        for (int number = operation.Retried + 1; number <= count; ++number) {
            ASSERT_EQ(Zentra_CheckUSB_HIDMode(nullptr), 1);
            board.FailTransfer(number);
            EXPECT_FALSE(operation.Run()) << operation.Name << ", transfer " << number << " of " << count;
        }
    }
}

TEST(BoardErrors, FailedResetIsReported) {
    TDebugSession session("DigitCounter", "Corvo01");
    TLoadedBoard board(session, "Corvo01");
    for (int number = 1; number <= 8; ++number) {
        ASSERT_EQ(Zentra_CheckUSB_HIDMode(nullptr), 1);
        FalxDLLSetStepRunMode();
        FalxDLLStepNext();
        board.FailTransfer(number);
        const int result = FalxDLLBoardReset();
        ASSERT_EQ(Zentra_CheckUSB_HIDMode(nullptr), 1);
        EXPECT_TRUE(result == plNoBoard || Status().PC == 0) << "transfer " << number;
    }
}

TEST(BoardErrors, MissingBoardIsReportedUntilItReturns) {
    TSoftwareBoard board("Corvo01");
    uint16_t evChip = 0, config = 0x1234;
    ASSERT_EQ(FalxDLLBoardInit(0, nullptr, &evChip, nullptr, 1, 0), 1);
    board.Vanish();
    EXPECT_TRUE(FalxDLLIsBreak()); // otherwise, callers would wait for a stop forever
    EXPECT_EQ(FalxDLL_CheckDeviceStatus(nullptr), plNoBoard);
    EXPECT_EQ(FalxDLLBoardReadConfig(&config), 0);
    EXPECT_EQ(config, 0x1234);
    EXPECT_EQ(Zentra_CheckUSB_HIDMode(nullptr), plNoBoard);
    EXPECT_EQ(FalxDLLBoardInit(0, nullptr, &evChip, nullptr, 1, 0), plNoBoard);
    EXPECT_EQ(evChip, 0xFF);

    board.Return();
    EXPECT_EQ(Zentra_CheckUSB_HIDMode(nullptr), 1);
    EXPECT_EQ(FalxDLL_CheckDeviceStatus(nullptr), plNotConfigured);
    EXPECT_EQ(FalxDLLBoardInit(0, nullptr, &evChip, nullptr, 1, 0), 1);
}

TEST(BoardErrors, BoardWithoutAnswerIsDisconnected) {
    TSoftwareBoard board("Corvo01");
    uint16_t evChip, config;
    ASSERT_EQ(FalxDLLBoardInit(0, nullptr, &evChip, nullptr, 1, 0), 1);
    board.FallSilent(2); // the board accepts the command, but does not answer
    QElapsedTimer clock;
    clock.start();
    EXPECT_EQ(FalxDLLBoardReadConfig(&config), 0);
    EXPECT_NEAR(clock.restart(), 2000, 500);
    EXPECT_EQ(FalxDLLBoardReadConfig(&config), 0);
    EXPECT_EQ(FalxDLL_CheckDeviceStatus(nullptr), plNoBoard);
    EXPECT_LT(clock.elapsed(), 200);
}

TEST(BoardErrors, ConnectingToHangingBoardDoesNotBlock) {
    TSoftwareBoard board("Corvo01");
    board.Freeze();
    const auto devices = FindBoardDevices();
    int attempts = 0;
    while (attempts < 100 && devices->OpenHidInterface())
        ++attempts;
    EXPECT_LT(attempts, 100);
}

// Callers compare this number to find out whether the board may contain another program.
TEST(BoardErrors, ReplugIncreasesBoardOpenings) {
    TSoftwareBoard board("Corvo01");
    ASSERT_EQ(Zentra_CheckUSB_HIDMode(nullptr), 1);
    const int openings = Zentra_BoardOpenings();
    EXPECT_EQ(Zentra_CheckUSB_HIDMode(nullptr), 1);
    EXPECT_EQ(Zentra_BoardOpenings(), openings);
    board.Replug();
    EXPECT_EQ(Zentra_CheckUSB_HIDMode(nullptr), 1);
    EXPECT_EQ(Zentra_BoardOpenings(), openings + 1);
}

TEST(BoardErrors, MissingBoardIsExplainedToUser) {
    qputenv("ZENTRA_HOME", PROGRAM_FOLDER);
    EXPECT_EQ(Zentra_CheckUSB_HIDMode(nullptr), plNoBoard);
    EXPECT_TRUE(std::string(Zentra_BoardObstacle()).starts_with("To use an emulator board, enter"));

    const QTemporaryDir folder;
    const std::string path = folder.filePath("device").toStdString();
    EXPECT_EQ(TDeviceFile(path).ConnectionError(), ""); // the board is not plugged in
    ASSERT_TRUE(WriteFile(folder.filePath("device"), ""));
    TDeviceFile first(path), second(path);
    EXPECT_TRUE(first.Reserve());
    EXPECT_FALSE(second.Reserve());
    EXPECT_TRUE(second.ConnectionError().starts_with("Another program is using the emulator board."));
    ::chmod(path.c_str(), 0);
    const int user = ::setfsuid(65534); // necessary because root may open every file
    const std::string error = TDeviceFile(path).ConnectionError();
    ::setfsuid(user);
    EXPECT_EQ(error, "You need read and write access to the emulator board (" + path + ").");
}

// If two programs could open the board, each of them would also receive the answers to the other
// program's commands.
TEST(BoardErrors, SecondProgramCannotOpenBoard) {
    TSoftwareBoard board("Corvo01");
    IceChipState chip;
    TUsbBoard first(chip), second(chip);
    ASSERT_TRUE(first.Open());
    EXPECT_FALSE(second.Open());
    EXPECT_EQ(first.CheckStatus(nullptr), plNotConfigured);
    first.Close();
    EXPECT_TRUE(second.Open());
}
