#pragma once
#include <gtest/gtest.h>

#include "engine/base/Json.h"
#include "engine/net/Http.h"
#include "game/framework/save/GlobalData.h"
#include "game/net/GameServerManagement.h"
#include "game/net/SendEventLogic.h"
#include "game/protocol/Requests.h"
#include "tests/journeys/Game.h"

// The same player on another device.
inline void LoginElsewhere(const Game& game) {
    duskvale::LoginVo login = duskvale::SendEventLogic::DeviceLogin();
    login.channelUserId = duskvale::GlobalData::NowPlatformUserId;
    login.sId = duskvale::GlobalData::NowSessionId;
    login.zoneId = duskvale::GameServerManagement::GetCurrentServerInfo()->zoneId;
    const auto client = engine::MakeHttpClient();
    int status = -1;
    client->Send({.method = "POST",
                  .url = game.ServerAddress() + duskvale::Requests::Login::at.path,
                  .body = engine::ToJson(login).dump()},
                 [&status](const engine::HttpResponse& answer) { status = answer.status; });
    while (status < 0) client->Poll();
    ASSERT_EQ(status, 200);
}
