#include "server/Call.h"

namespace duskvale::server {

engine::Json Call::Body() const {
    engine::Json body = engine::Json::parse(text, nullptr, false);
    if (body.is_discarded()) throw BadRequest("请求无法识别");
    return body;
}

engine::Json Call::Object() const {
    engine::Json body = Body();
    if (!body.is_object()) throw BadRequest("请求无法识别");
    return body;
}

int Call::Integer() const {
    const engine::Json body = Body();
    if (!body.is_number_integer()) throw BadRequest("请求无法识别");
    return body.get<int>();
}

}  // namespace duskvale::server
