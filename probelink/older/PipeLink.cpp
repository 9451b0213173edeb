#include "probelink/older/OlderLink.h"

#include <algorithm>
#include <array>

namespace {

// The connection by USB driver. Each operation sends a header and the data in blocks, and then reads the
// answer and a status record.
class TPipeLink : public TOlderLink {
    using TBytes = std::vector<uint8_t>;

public:
    explicit TPipeLink(TPipes &pipes) : m_Pipes(pipes) {}

    TFlags Flags() override {
        std::array<uint8_t, 6> status{};
        Transfer(4, {}, status.data(), status.size());
        const uint8_t bits = status[0];
        return {bits, (bits & 4) != 0, !(bits & 0x10), (bits & 8) != 0, (bits & 2) != 0, status[3] == 'U'};
    }
    void Configure(const std::vector<uint8_t> &logic) override {
        if (Flags().IsConfigured) return;
        for (const uint8_t control : {15, 4})
            Transfer(0, {uint8_t(control ^ 0x0B)}); // as on a parallel port, which inverts these bits
        Transfer(22, logic);
    }
    uint8_t ChipCode() override {
        uint8_t code = 0xFF;
        Transfer(33, {}, &code, 1);
        return HasLatches ? code & 15 : code >> 4;
    }
    void WriteControl(uint8_t code, uint8_t value) override { Transfer(23, {code, value}); }
    void WriteData(uint8_t high, uint8_t low) override { Transfer(24, {high, low}); }
    void WriteRam(uint8_t code, uint8_t address, uint8_t value) override {
        uint8_t answer = 0;
        Transfer(31, {uint8_t(code | 24), address, value}, &answer, 1);
    }
    uint16_t ReadRegister(uint8_t code, uint8_t address) override { return Word(29, {code, address}); }
    std::optional<TCpu> ReadCpu() override {
        // 0x40 and 0x50 are the addresses of W and of the stack.
        const TBytes request = HasLatches ? TBytes{29, 28, 0x40, 0x50} : TBytes{30};
        const size_t stack = HasLatches ? 4 : 6, levels = HasLatches ? 8 : 6;
        TBytes state(HasLatches ? 21 : 20);
        Transfer(32, request, state.data(), state.size());
        const auto word = [&](size_t at) { return uint16_t(state[at] << 8 | state[at + 1]); };
        TCpu cpu{word(0), state[3], state[2]};
        for (size_t i = 0; i < levels; ++i)
            cpu.Stack[i] = word(stack + 2 * i);
        return cpu;
    }
    TBytes ReadFPlane() override {
        TBytes image(HasLatches ? 512 : 308);
        Transfer(30, {uint8_t(HasLatches ? 28 : 30), 0}, image.data(), image.size());
        return image;
    }
    void WriteRom(const uint8_t *image, size_t size) override { Transfer(27, {image, image + size}); }
    void ReadRom(uint8_t *image, size_t size) override {
        Transfer(28, {}, image, size);
        for (size_t i = 1; i < size; i += 2)
            image[i] &= 0x3F; // words have 14 bits
    }
    void WriteConfig(uint16_t config) override {
        m_Config = Word(34, {uint8_t(config >> 8), uint8_t(config)});
    }
    uint16_t ReadConfig() override { return m_Config; } // the board's answer to WriteConfig()

private:
    void Transfer(uint8_t code, const TBytes &data, uint8_t *answer = nullptr, size_t size = 0) {
        constexpr size_t piece = 512, stateSize = 13;
        const size_t length = answer ? size : data.size();
        TBytes head{'U', 'S', 'B', 'C', 0, 0, 0, 0};
        for (int shift = 0; shift < 32; shift += 8)
            head.push_back(length >> shift);
        head.push_back(code);
        if (!m_Pipes.Write(head.data(), head.size())) {
            HasFailed = true;
            return;
        }
        for (size_t at = 0; at < data.size(); at += piece)
            m_Pipes.Write(data.data() + at, std::min(piece, data.size() - at));
        for (size_t at = 0; at < size; at += piece)
            m_Pipes.Read(answer + at, std::min(piece, size - at));
        std::array<uint8_t, stateSize> state;
        if (!m_Pipes.Read(state.data(), state.size())) HasFailed = true;
    }
    uint16_t Word(uint8_t code, const TBytes &data) {
        std::array<uint8_t, 2> answer{};
        Transfer(code, data, answer.data(), answer.size());
        return answer[0] << 8 | answer[1];
    }

    TPipes &m_Pipes;
    uint16_t m_Config = 0;
};

} // namespace

std::unique_ptr<TOlderLink> OnPipes(TPipes &pipes) { return std::make_unique<TPipeLink>(pipes); }
