#pragma once
#include <deque>
#include <functional>
#include <map>
#include <string>

#include "game/framework/base/Callback.h"
#include "game/framework/base/Session.h"
#include "game/net/NetEventManager.h"

namespace engine {
class HttpClient;
struct HttpResponse;
}  // namespace engine

namespace duskvale {

class HttpEventConfig;

// What became of a request. Denied: the answer only says that the server will not do it. Refused: nobody is logged in,
// another device has the login, or the server's address is unsafe. Lost: there was no answer. Such a request is not
// repeated by itself, since the server may have carried it out. Failed: the server could not carry it out, for instance
// because its disk is full, and may do so later.
enum class RequestEnd { Answered, Denied, Refused, Lost, Failed };

// Sends the game's requests over HTTP, strictly one after another, and hands the envelopes of each answer to their
// handlers before the next request goes out.
class HttpEventSender : public INetEventSender {
  public:
    // A request that is answered by a broken gateway or the like is tried this many times more.
    static constexpr int MaxError = 3;

    static std::string Host;

    // Hears of the end of each request.
    using Ended = std::function<void(const HttpEventConfig& at, const std::string& data, RequestEnd end)>;

    // Installs a new sender. The client is polled by its owner and must outlive the sender.
    static void Init(const std::string& host, engine::HttpClient& client, Ended ended = {});

    HttpEventSender(engine::HttpClient& client, Ended ended) : client(client), ended(std::move(ended)) {}
    ~HttpEventSender() override { Clear(); }

    void Send(const std::string& name, const std::string& data, bool isByItself) override;
    void Clear() override;

  private:
    struct SendNode {
        const HttpEventConfig* at;
        std::string dataStr;
        // The player waits for the answer.
        bool isAwaited = false;
        // Stays the same when the request is tried again, so that the server carries it out once.
        std::string requestId = {};
        // The player asks again for what got no answer: the server may have done it then.
        bool isRepeated = false;
        // Failed attempts.
        int times = 0;
    };

    void StartSendData();
    void TrySend(SendNode node);
    void Receive(SendNode node, const engine::HttpResponse& response);
    void Dispatch(SendNode node, const std::string& body);
    // Asks what has become of each request whose answer got lost.
    void AskForLostAnswers();
    void Retry(SendNode node);
    void End(const SendNode& node, RequestEnd end);
    // Covers the screen while something awaited has still to go out.
    void CoverForWaiting() const;

    engine::HttpClient& client;
    Ended ended;
    std::deque<SendNode> _waitSend;
    // What may have taken or given something, but got no answer. By their numbers.
    PerPlayer<std::map<std::string, SendNode>> unanswered;
    // A request is out or being handled.
    bool _isSending = false;
    int transfer = 0;
    // Grows with each Clear: what was sent before it is nobody's business any more.
    int generation = 0;
    // The player knows that the connection is gone.
    bool isOffline = false;
    // He knows that the server fails.
    bool isFailing = false;
    Lifetime life;
};

}  // namespace duskvale
