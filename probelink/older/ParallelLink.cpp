#include "probelink/older/OlderLink.h"

#include <chrono>
#include <initializer_list>
#include <thread>

using namespace std::chrono_literals;

namespace {

void Wait(std::chrono::microseconds time) { std::this_thread::sleep_for(time); }

// The connection by parallel port. The data lines contain a byte, which is transferred by pulses on the
// control lines.
class TParallelLink : public TOlderLink {
public:
    explicit TParallelLink(TParallelPort &port) : m_Port(port) {}

    TFlags Flags() override {
        const uint8_t status = m_Port.ReadStatus();
        return {status, !(status & 0x10), (status & 0x80) != 0, (status & 0x40) != 0, (status & 0x10) != 0};
    }

    void Configure(const std::vector<uint8_t> &logic) override {
        Control({15, 4});
        for (uint8_t byte : logic)
            for (int bit = 7; bit >= 0; --bit) {
                const uint8_t value = byte >> bit & 1 ? 2 : 0;
                m_Port.WriteData(value);
                m_Port.WriteData(value + 1);
            }
    }

    uint8_t ChipCode() override {
        if (HasLatches) {
            Latch(8, 0);
            const uint8_t code = Read({2, 0x23});
            Control({0});
            Latch(0, 0);
            return code & 15;
        }
        Control({4});
        WriteControl(0xFF, 4);
        Control({1, 9});
        m_Port.WriteData(3);
        Control({8, 9});
        const uint8_t code = Read({0x29, 0x2B});
        Control({9, 4});
        return code >> 4;
    }

    void WriteControl(uint8_t code, uint8_t value) override {
        Latch(2, 0);
        Control({0, 2});
        Pair(code, value);
        Control({2, 0});
        Latch(2, 0);
        Latch(2, 2);
        const bool isSlow = code == 2 || code == 4 || code == 6 || code == 8;
        if (isSlow) Wait(100ms);
        Latch(2, 0);
    }

    void WriteData(uint8_t high, uint8_t low) override {
        if (HasLatches) {
            Control({0, 2});
            Pair(high, low);
            Control({2, 0});
            for (uint8_t value : {1, 3, 1, 0})
                Latch(2, value);
            return;
        }
        Control({8});
        m_Port.WriteData(high);
        Control({9});
        m_Port.WriteData(low);
        Control({8, 9, 8, 0});
        Wait(150us);
    }

    uint16_t ReadRegister(uint8_t code, uint8_t address) override {
        WriteControl(code, address);
        if (!HasLatches) {
            const uint8_t high = Read({0x20, 0x28, 0x2A}), low = Read({0x2B});
            Control({0x2A, 0x28, 0x20});
            return high << 8 | low;
        }
        for (uint8_t value : {0, 1, 5, 0x15})
            Latch(2, value);
        const uint8_t high = Read({0, 2, 0x23}), low = Read({0x22});
        Control({0});
        Latch(2, 1);
        Latch(2, 0);
        return high << 8 | low;
    }

    void WriteRom(const uint8_t *image, size_t size) override {
        if (HasLatches) {
            Latch(1, 0x80);
            Latch(1, 2);
            for (size_t i = 0; i + 1 < size; i += 2) {
                if (i <= 2) Wait(1ms); // a pause before each of the first two words
                Pair(image[i], image[i + 1]);
            }
            Control({0, 0});
            Latch(1, 0x80);
            Latch(1, 0);
            return;
        }
        WriteControl(16, 0);
        Control({9});
        for (size_t i = 0; i < size; ++i) {
            Control({0x0B});
            m_Port.WriteData(image[i]);
            Control({0x0A, 0x0B});
        }
        Control({8, 0});
    }

    void ReadRom(uint8_t *image, size_t size) override {
        if (HasLatches) {
            Latch(1, 0x80);
            Latch(1, 3);
            Control({2});
            for (size_t i = 0; i < size; ++i)
                image[i] = i % 2 ? Read({0x22}) : Read({0x23}) & 0x3F;
            Control({0});
            Latch(1, 0);
            return;
        }
        WriteControl(18, 0);
        Control({0x29});
        for (size_t i = 0; i < size; ++i) {
            image[i] = Read({0x2B}) & (i % 2 ? 0x3F : 0xFF); // words have 14 bits
            Control({0x2A});
        }
        Control({0x0B, 8, 0});
    }

    void WriteConfig(uint16_t config) override {
        Latch(4, 0);
        Pair(config >> 8, config);
        Control({0});
        Latch(4, 0);
    }

    uint16_t ReadConfig() override {
        Latch(4, 1);
        const uint8_t high = Read({2, 0x23}), low = Read({0x22});
        Control({0});
        Latch(4, 0);
        return high << 8 | low;
    }

private:
    void Control(std::initializer_list<uint8_t> values) {
        for (uint8_t value : values)
            m_Port.WriteControl(value);
    }
    uint8_t Read(std::initializer_list<uint8_t> controls) {
        Control(controls);
        return m_Port.ReadData();
    }
    void Latch(uint8_t number, uint8_t value) {
        m_Port.WriteData(number);
        Control({1});
        m_Port.WriteData(value);
        Control({0});
    }
    void Pair(uint8_t first, uint8_t second) {
        Control({2});
        m_Port.WriteData(second);
        Control({3});
        m_Port.WriteData(first);
        Control({2});
    }

    TParallelPort &m_Port;
};

} // namespace

int InstallPortDriver(const std::function<void(const std::string &)> &showError) {
    showError("The driver for the parallel port is not supported on this system.");
    return -1;
}

std::unique_ptr<TOlderLink> OnParallelPort(TParallelPort &port) {
    return std::make_unique<TParallelLink>(port);
}
