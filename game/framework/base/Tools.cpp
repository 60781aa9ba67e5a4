#include "game/framework/base/Tools.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

#include "engine/base/Json.h"
#include "engine/base/Utf8.h"
#include "engine/net/Http.h"
#include "engine/particles/Particles.h"
#include "engine/scene/Object.h"
#include "game/framework/assets/Web.h"
#include "game/framework/base/GameColors.h"
#include "game/framework/base/Guid.h"
#include "game/framework/base/TinyMT32Random.h"
#include "game/framework/save/SerializeUtils.h"
#include "game/framework/text/Des.h"
#include "game/framework/text/PackedText.h"
#include "game/framework/time/TimeUtil.h"

namespace duskvale {
namespace {

// Shorter texts are not worth compressing.
constexpr std::size_t zipThreshold = 10240;

TinyMT32Random& Random() {
    static TinyMT32Random random;
    return random;
}

}  // namespace

std::string Tools::EncodeStringData(const engine::Json& object, bool autoZip) {
    std::string bytes = SerializeUtils::JsonSerialize(object);
    bool isZipped = autoZip && bytes.size() > zipThreshold;
    return packedtext::Pack(isZipped ? packedtext::Zip(bytes) : bytes, isZipped);
}

std::string Tools::DecodeStringData(std::string_view text) {
    bool isZipped;
    std::string bytes = packedtext::Unpack(text, isZipped);
    return engine::ValidUtf8(isZipped ? packedtext::Unzip(bytes) : std::move(bytes));
}

engine::Json Tools::DecodeStringDataJson(std::string_view text) {
    return SerializeUtils::JsonDeserialize(DecodeStringData(text));
}

std::string Tools::GetNumStr(std::int32_t number) {
    struct Unit {
        double size;
        const char* suffix;
    };
    Unit unit{1, ""};
    for (Unit larger : {Unit{1e3, "K"}, Unit{1e6, "M"}, Unit{1e9, "B"}}) {
        if (number >= larger.size) unit = larger;
    }
    char digits[64];
    auto [end, error] = std::to_chars(digits, digits + sizeof digits, number / unit.size, std::chars_format::fixed);
    std::string text(digits, end);
    if (text.size() > 4) text.resize(text[3] == '.' ? 5 : 4);
    return text + unit.suffix;
}

std::int32_t Tools::VersionToInt(std::string_view version) {
    if (version.empty()) return 0;
    std::int32_t result = 0;
    for (std::size_t start = 0; start <= version.size();) {
        std::size_t dot = std::min(version.find('.', start), version.size());
        std::int32_t piece;
        auto [end, error] = std::from_chars(version.data() + start, version.data() + dot, piece);
        if (error != std::errc() || end != version.data() + dot) {
            throw std::invalid_argument("not a version: " + std::string(version));
        }
        result = result * 100 + piece;
        start = dot + 1;
    }
    return result;
}

std::vector<std::int32_t> Tools::GetRandomIndexArray(std::int32_t len) {
    std::vector<std::pair<std::string, std::int32_t>> keyed;
    for (std::int32_t i = 0; i < len; ++i) keyed.emplace_back(NewGuid(), i);
    std::sort(keyed.begin(), keyed.end());
    std::vector<std::int32_t> indices;
    for (const auto& [key, index] : keyed) indices.push_back(index);
    return indices;
}

std::string Tools::RandomNumStr(std::int32_t len) {
    std::string digits;
    for (std::int32_t i = 0; i < len; ++i) digits.push_back(static_cast<char>('0' + Random().Next(10)));
    return digits;
}

std::int64_t Tools::GenUid() {
    return std::stoll(std::to_string(TimeUtil::GetNowDay()) + RandomNumStr(8));
}

std::string Tools::FilterName(const std::string& name) {
    std::u32string characters = engine::Utf8ToCodePoints(name);
    return characters.size() < 9 ? name : engine::CodePointsToUtf8(characters.substr(0, 6)) + "...";
}

std::vector<std::string> Tools::SplitString(std::string_view text, std::size_t chunkSize) {
    if (chunkSize < 1) throw std::invalid_argument("chunkSize");
    std::u32string characters = engine::Utf8ToCodePoints(text);
    std::vector<std::string> chunks;
    for (std::size_t at = 0; at < characters.size(); at += chunkSize) {
        chunks.push_back(engine::CodePointsToUtf8(characters.substr(at, chunkSize)));
    }
    return chunks;
}

std::pair<float, float> Tools::GetSize(float width, float height, float canvasWidth, float canvasHeight) {
    bool isWide = canvasWidth / canvasHeight > 750.0f / 1334.0f;
    float scale = isWide ? canvasWidth / width : canvasHeight / height;
    return {width * scale, height * scale};
}

engine::Color Tools::GetSeverStatusColor(ServerStatus status) {
    switch (status) {
        case ServerStatus::Hot:
            return GameColors::red;
        case ServerStatus::Warn:
            return GameColors::orange;
        case ServerStatus::Comfortable:
            return GameColors::green;
        case ServerStatus::Unavailable:
            return GameColors::gray;
    }
    return GameColors::white;
}

void Tools::SetParticleLayer(engine::Object& object, int layer) {
    for (const engine::Particles* particles : object.GetAllBelow<engine::Particles>())
        particles->object().SetOrder(layer);
}

void Tools::GetFromUrl(const std::string& url, double timeoutSeconds,
                       std::function<void(const engine::HttpResponse&)> done) {
    Web().Send({.url = url + "&r=" + std::to_string(TimeUtil::GetNowTime()), .timeoutSeconds = timeoutSeconds},
               std::move(done));
}

std::string Tools::GenDesKey(std::int32_t userId) {
    std::string text = std::to_string(userId) + desSalt;
    TinyMT32Random random(static_cast<std::uint32_t>(userId));
    const auto length = static_cast<std::int32_t>(text.size());
    for (std::size_t i = 0; i + 1 < text.size(); ++i)
        std::swap(text[i], text[static_cast<std::size_t>(random.Next(length))]);
    return Des::Md5(text).substr(8, 8);
}

}  // namespace duskvale
