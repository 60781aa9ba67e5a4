#pragma once
#include <cstddef>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/Geometry.h"
#include "engine/base/JsonFwd.h"

namespace engine {
class Object;
struct HttpResponse;
}  // namespace engine

namespace duskvale {

// How busy a game server is.
enum class ServerStatus { Hot, Warn, Comfortable, Unavailable };

// Small helpers for texts, numbers and lists that many screens share.
class Tools {
  public:
    // The packed text of saves and of the server: the object's JSON, compressed with `autoZip` when it is long.
    static std::string EncodeStringData(const engine::Json& object, bool autoZip);
    // The JSON text of a packed object. Throws when the text is damaged.
    static std::string DecodeStringData(std::string_view text);
    // The same, parsed.
    static engine::Json DecodeStringDataJson(std::string_view text);

    // A short counter: 999, 1K, 12.3K, 1.23M. Digits are cut, never rounded.
    static std::string GetNumStr(std::int32_t number);
    // "2.4.0" is 20400, "" is 0. Throws when a piece is no number.
    static std::int32_t VersionToInt(std::string_view version);
    // The numbers from 0 to len - 1 in an order that nobody can replay.
    static std::vector<std::int32_t> GetRandomIndexArray(std::int32_t len);
    static std::string RandomNumStr(std::int32_t len);
    // Today's number followed by eight random digits.
    static std::int64_t GenUid();
    // Cuts a name of more than 8 characters to 6 and "...".
    static std::string FilterName(const std::string& name);
    // Consecutive pieces of `chunkSize` characters; the last holds the rest.
    static std::vector<std::string> SplitString(std::string_view text, std::size_t chunkSize);
    // The size at which a picture of the shape 750 x 1334 covers the whole canvas and keeps its shape.
    static std::pair<float, float> GetSize(float width, float height, float canvasWidth, float canvasHeight);
    static engine::Color GetSeverStatusColor(ServerStatus status);

    // The order of all particles of the object and below it.
    static void SetParticleLayer(engine::Object& object, int layer);

    // Asks an address that has a query already for something fresh. `done` runs in a later tick, after a failure too.
    static void GetFromUrl(const std::string& url, double timeoutSeconds,
                           std::function<void(const engine::HttpResponse&)> done);
    // A key of 8 characters for a user's texts, as SerializeUtils::DesEncryption wants it.
    static std::string GenDesKey(std::int32_t userId);
    // Whoever changes it cannot read what was enciphered before.
    static inline std::string desSalt = "dusk%vale";

    // Swaps two elements; nothing when an index is outside the list.
    template <class T>
    static void ExchangeListElement(std::vector<T>& list, std::int32_t first, std::int32_t second) {
        auto size = static_cast<std::int32_t>(list.size());
        if (first < 0 || second < 0 || first >= size || second >= size) return;
        std::swap(list[static_cast<std::size_t>(first)], list[static_cast<std::size_t>(second)]);
    }
};

}  // namespace duskvale
