#pragma once
#include <functional>
#include <memory>
#include <string>

#include "engine/base/JsonMembers.h"

namespace duskvale {

// One envelope of a server reply. Its code selects the handler.
struct NetEventData {
    // The code of an envelope that answers no request in particular: it only says why one was refused.
    static constexpr int Refusal = 0;

    int eventCode = 0;
    // 0 is success; anything else is an error, mostly with a message for the player.
    int code = 0;
    std::string msg;
    // The payload as JSON text; empty when there is none.
    std::string data;
    // What was asked: the text of the request that this answers. Not part of the envelope.
    std::string request = {};

    void Members(engine::JsonMembers& json) {
        json("event", eventCode);
        json("code", code);
        json("msg", msg);
        json("data", data);
    }
};

class INetEventSender {
  public:
    virtual ~INetEventSender() = default;
    virtual void Send(const std::string& name, const std::string& data, bool isByItself) = 0;
    // Forgets every request and every answer that is still to come. For the end of a login.
    virtual void Clear() = 0;
};

// The hub of the server protocol: requests go out by name, replies come in by code.
class NetEventManager {
  public:
    using Handler = std::function<void(const NetEventData&)>;

    // The proof of the login; empty before it. A secret: it never reaches the log.
    static std::string LoginToken;
    // Without a sender requests are dropped, as simulated runs and rule tests want it.
    static std::unique_ptr<INetEventSender> sender;

    // `data` is the request's text; SendEventLogic::Ask makes it from a typed request. Nobody waits for what the game
    // sends by itself.
    static void SendEvent(const std::string& name, const std::string& data = {}, bool isByItself = false);

    // Sets the handler of a response code in place of an earlier one; NetTables does so for all.
    static void RegisterEvent(int eventCode, Handler handler);
    // Runs the handler. Without one the player sees the message of an error, and a success is reported in the log.
    static void ReceiveEvent(const NetEventData& event);
};

}  // namespace duskvale
