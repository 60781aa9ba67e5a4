#include "game/protocol/link/Frames.h"

#include <cstdio>
#include <stdexcept>
#include <utility>

#include "engine/base/Log.h"

namespace duskvale {
namespace {

constexpr std::size_t mostRubbish = 1024;

std::uint32_t Number(std::string_view bytes) {
    std::uint32_t number = 0;
    for (const char byte : bytes) number = number << 8 | static_cast<unsigned char>(byte);
    return number;
}

void AppendNumber(std::string& out, std::uint32_t number, int bytes) {
    while (bytes-- > 0) out += static_cast<char>(number >> 8 * bytes & 0xFF);
}

}  // namespace

std::string Frame::Pack(std::int16_t type, std::string_view text) {
    std::string packed(2, BeginFlag);
    packed.reserve(HeaderLength + text.size());
    AppendNumber(packed, static_cast<std::uint16_t>(type), 2);
    AppendNumber(packed, static_cast<std::uint32_t>(text.size()), 4);
    packed += text;
    return packed;
}

void FrameReader::Add(std::string_view received) {
    held.erase(0, begin);
    begin = 0;
    held += received;
}

std::optional<Frame> FrameReader::Next() {
    while (held.size() - begin >= Frame::HeaderLength) {
        const std::string_view rest = std::string_view(held).substr(begin);
        if (rest[0] != Frame::BeginFlag || rest[1] != Frame::BeginFlag) {
            if (!std::exchange(isRubbishTold, true)) {
                char bytes[6];
                std::snprintf(bytes, sizeof bytes, "%02X-%02X", Number(rest.substr(0, 1)), Number(rest.substr(1, 1)));
                engine::Log::Warning(std::string("Invalid header data: ") + bytes);
            }
            if (++skipped > mostRubbish) throw std::runtime_error("no frame begins");
            ++begin;
            continue;
        }
        // A negative length reads as a huge one.
        const std::size_t length = Number(rest.substr(4, 4));
        if (length > longestText) throw std::runtime_error("a frame cannot be so long");
        if (rest.size() < Frame::HeaderLength + length) break;
        begin += Frame::HeaderLength + length;
        skipped = 0;
        return Frame{static_cast<std::int16_t>(Number(rest.substr(2, 2))),
                     std::string(rest.substr(Frame::HeaderLength, length))};
    }
    return std::nullopt;
}

}  // namespace duskvale
