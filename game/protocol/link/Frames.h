#pragma once
#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace duskvale {

// What travels between the game and its server during matches: a type and a text. On the wire two "@", the type (2
// bytes) and the length of the text in bytes (4 bytes), both signed with the highest byte first, and the text in UTF-8.
struct Frame {
    static constexpr char BeginFlag = 64;
    static constexpr std::size_t HeaderLength = 8;

    std::int16_t type = 0;
    std::string text;

    static std::string Pack(std::int16_t type, std::string_view text);
};

// Cuts what comes in over a connection into frames, however it was split on its way.
class FrameReader {
  public:
    explicit FrameReader(std::size_t longestText) : longestText(longestText) {}

    void Add(std::string_view received);
    // The next whole frame. What stands before the begin of a frame is skipped. Throws for a stream that cannot be
    // followed any further: a length that cannot be right, or nothing but rubbish.
    std::optional<Frame> Next();

  private:
    std::size_t longestText;
    std::string held;
    // Read already.
    std::size_t begin = 0;
    std::size_t skipped = 0;
    // Once, or a stranger could fill the log.
    bool isRubbishTold = false;
};

}  // namespace duskvale
