#pragma once
#include <functional>
#include <stdexcept>
#include <string>
#include <tuple>
#include <type_traits>
#include <utility>
#include <vector>

#include "engine/base/JsonMembers.h"
#include "game/protocol/HttpEventConfig.h"

// A request of Requests.h as the text that is sent, and back.
namespace duskvale {

namespace requesttext {
template <class Request>
concept WithBody = requires(Request& request) {
    request.Body();
};
template <WithBody Request>
using Body = std::remove_cvref_t<decltype(std::declval<Request&>().Body())>;
template <class Body>
concept Tied = requires {
    std::tuple_size<Body>::value;
};

std::string WriteText(const std::function<void(engine::Json&)>& write);
// Throws when the text is no JSON.
void ReadText(const std::string& text, const std::function<void(const engine::Json&)>& read);
}  // namespace requesttext

template <class Request>
std::string WriteRequest(const Request& constant) {
    // One description serves both directions and therefore takes the request as changeable; writing changes nothing.
    [[maybe_unused]] auto& request = const_cast<Request&>(constant);
    if constexpr (engine::json::WithMembers<Request>) {
        return requesttext::WriteText([&](engine::Json& out) { engine::WriteJson(out, request); });
    } else if constexpr (!requesttext::WithBody<Request>) {
        return {};
    } else if constexpr (std::is_same_v<requesttext::Body<Request>, std::string>) {
        return request.Body();
    } else if constexpr (requesttext::Tied<requesttext::Body<Request>>) {
        const auto numbers = std::apply([](auto&... each) { return std::vector<int>{each...}; }, request.Body());
        return requesttext::WriteText([&](engine::Json& out) { engine::WriteJson(out, numbers); });
    } else {
        return requesttext::WriteText([&](engine::Json& out) { engine::WriteJson(out, request.Body()); });
    }
}

// `query` has the members of a GET, whose values are texts. Throws when the content does not fit the request.
template <class Request>
Request ReadRequest(const std::string& text, const engine::Json& query) {
    Request request;
    [[maybe_unused]] const auto readJson = [&](const std::function<void(const engine::Json&)>& read) {
        Request::at.method == HttpEventConfig::Get ? read(query) : requesttext::ReadText(text, read);
    };
    if constexpr (engine::json::WithMembers<Request>) {
        readJson([&](const engine::Json& in) { engine::FromJson(in, request); });
    } else if constexpr (!requesttext::WithBody<Request>) {
        return request;
    } else if constexpr (std::is_same_v<requesttext::Body<Request>, std::string>) {
        request.Body() = text;
    } else if constexpr (requesttext::Tied<requesttext::Body<Request>>) {
        std::vector<int> numbers;
        readJson([&](const engine::Json& in) { engine::FromJson(in, numbers); });
        std::apply(
            [&](auto&... each) {
                if (numbers.size() != sizeof...(each)) throw std::invalid_argument("a list of another length");
                std::size_t next = 0;
                ((each = numbers[next++]), ...);
            },
            request.Body());
    } else {
        readJson([&](const engine::Json& in) { engine::FromJson(in, request.Body()); });
    }
    return request;
}

}  // namespace duskvale
