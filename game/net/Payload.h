#pragma once
#include <optional>
#include <string>

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/net/NetEventManager.h"
#include "game/net/ReceiveEventLogic.h"

namespace duskvale {

// The payload of a successful envelope as T. Nothing for an error, which is handled here, and for an empty payload,
// which is logged as `emptyLog`.
template <class T>
std::optional<T> PayloadOf(const NetEventData& event, const char* emptyLog = "") {
    if (event.code != 0) {
        ReceiveEventLogic::DoErrorCodeHandle(event);
        return std::nullopt;
    }
    const engine::Json json = event.data.empty() ? engine::Json() : engine::Json::parse(event.data);
    if (json.is_null()) {
        if (*emptyLog) engine::Log::Warning(emptyLog);
        return std::nullopt;
    }
    return engine::FromJson<T>(json);
}

}  // namespace duskvale
