#pragma once
#include <string>
#include <utility>
#include <vector>

#include "engine/base/Json.h"
#include "engine/net/Http.h"
#include "game/framework/base/Tools.h"

namespace duskvale {

// A network in a test's hands: keeps what is sent until the test answers it.
class FakeHttp : public engine::HttpClient {
  public:
    int Send(engine::HttpRequest request, Done done) override {
        sent.push_back(request);
        waiting = std::move(done);
        return ++lastId;
    }
    void Cancel(int id) override {
        if (id == lastId) waiting = nullptr;
    }
    void Poll() override {}

    bool IsWaiting() const { return waiting != nullptr; }
    void Answer(int status, const std::string& body = "[]") {
        // Taken out first: the answer's handler mostly sends the next request.
        const Done done = std::exchange(waiting, nullptr);
        engine::HttpResponse response;
        response.status = status;
        response.body = body;
        response.date = date;
        if (done) done(response);
    }
    void Fail() { Answer(0, ""); }
    // Answers with envelopes of these codes and payloads.
    void Reply(const std::vector<std::pair<int, engine::Json>>& events) {
        engine::Json body = engine::Json::array();
        for (const auto& [code, data] : events) {
            body.push_back(
                {{"event", code}, {"code", 0}, {"data", data.is_null() ? "" : Tools::EncodeStringData(data, true)}});
        }
        Answer(200, body.dump());
    }

    std::vector<engine::HttpRequest> sent;
    // What the server's clock says, in Unix seconds.
    std::int64_t date = -1;

  private:
    Done waiting;
    int lastId = 0;
};

}  // namespace duskvale
