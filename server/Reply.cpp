#include "server/Reply.h"

#include "game/framework/base/Tools.h"

namespace duskvale::server {

void Reply::Add(int code, engine::Json data) {
    envelopes.push_back({code, 0, "", std::move(data)});
}

void Reply::Fail(int code, int status, const std::string& message, engine::Json data) {
    envelopes.push_back({code, status, message, std::move(data)});
}

std::string Reply::Body() const {
    engine::Json body = engine::Json::array();
    for (const Envelope& envelope : envelopes) {
        body.push_back({{"event", envelope.code},
                        {"code", envelope.status},
                        {"msg", envelope.message},
                        {"data", envelope.data.is_null() ? "" : Tools::EncodeStringData(envelope.data, true)}});
    }
    return body.dump();
}

std::string Reply::Summary() const {
    std::string text;
    for (const Envelope& envelope : envelopes) {
        text += (text.empty() ? "" : " ") + std::to_string(envelope.code);
        if (envelope.status) text += "(" + std::to_string(envelope.status) + ")";
    }
    return text.empty() ? "[]" : text;
}

}  // namespace duskvale::server
