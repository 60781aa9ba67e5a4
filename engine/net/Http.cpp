#include "engine/net/Http.h"

#include <curl/curl.h>

#include <cstdint>
#include <map>
#include <memory>
#include <stdexcept>
#include <utility>
#include <vector>

#include "engine/base/Log.h"

namespace engine {
namespace {

struct Transfer {
    CURL* easy = nullptr;
    curl_slist* headers = nullptr;
    HttpRequest request;
    HttpResponse response;
    HttpClient::Done done;
    char error[CURL_ERROR_SIZE] = {};
    bool hasBegun = false;  // as its onPiece knows

    ~Transfer() {
        curl_easy_cleanup(easy);
        curl_slist_free_all(headers);
    }
};

std::size_t Receive(char* data, std::size_t size, std::size_t count, void* user) {
    auto& transfer = *static_cast<Transfer*>(user);
    if (transfer.response.body.size() + size * count > transfer.request.maxBodyBytes) return 0;
    transfer.response.body.append(data, size * count);
    return size * count;
}

class CurlHttpClient final : public HttpClient {
  public:
    CurlHttpClient() {
        static const CURLcode ready = curl_global_init(CURL_GLOBAL_DEFAULT);
        multi = ready == CURLE_OK ? curl_multi_init() : nullptr;
        if (!multi) throw std::runtime_error("the HTTP client could not start");
    }
    ~CurlHttpClient() override {
        for (auto& [id, transfer] : transfers) curl_multi_remove_handle(multi, transfer->easy);
        transfers.clear();
        curl_multi_cleanup(multi);
    }

    int Send(HttpRequest request, Done done) override {
        auto transfer = std::make_unique<Transfer>();
        transfer->request = std::move(request);
        transfer->done = std::move(done);
        Prepare(*transfer);
        const int id = ++lastId;
        curl_easy_setopt(transfer->easy, CURLOPT_PRIVATE, reinterpret_cast<void*>(static_cast<std::intptr_t>(id)));
        curl_multi_add_handle(multi, transfer->easy);
        transfers.emplace(id, std::move(transfer));
        // Connects, and says what it wants: a server does not wait for a slow frame.
        int running = 0;
        curl_multi_perform(multi, &running);
        curl_multi_perform(multi, &running);
        return id;
    }

    void Cancel(int id) override {
        const auto found = transfers.find(id);
        if (found == transfers.end()) return;
        curl_multi_remove_handle(multi, found->second->easy);
        transfers.erase(found);
    }

    void Poll() override {
        int running = 0;
        curl_multi_perform(multi, &running);
        std::vector<int> open;
        for (const auto& [id, transfer] : transfers) open.push_back(id);
        for (const int id : open) HandOverPieces(id);
        int left = 0;
        while (CURLMsg* message = curl_multi_info_read(multi, &left)) {
            if (message->msg == CURLMSG_DONE) Finish(message->easy_handle, message->data.result);
        }
    }

  private:
    static void Prepare(Transfer& transfer) {
        const HttpRequest& request = transfer.request;
        CURL* easy = transfer.easy = curl_easy_init();
        for (const auto& [name, value] : request.headers) {
            transfer.headers = curl_slist_append(transfer.headers, (name + ": " + value).c_str());
        }
        // Do not wait for a "100 Continue" that plain servers never send.
        transfer.headers = curl_slist_append(transfer.headers, "Expect:");
        curl_easy_setopt(easy, CURLOPT_URL, request.url.c_str());
        curl_easy_setopt(easy, CURLOPT_PROTOCOLS_STR, "http,https");
        curl_easy_setopt(easy, CURLOPT_HTTPHEADER, transfer.headers);
        // Packed pieces would wait for more.
        if (!request.onPiece) curl_easy_setopt(easy, CURLOPT_ACCEPT_ENCODING, "");
        curl_easy_setopt(easy, CURLOPT_NOSIGNAL, 1L);
        curl_easy_setopt(easy, CURLOPT_ERRORBUFFER, transfer.error);
        curl_easy_setopt(easy, CURLOPT_TIMEOUT_MS, static_cast<long>(request.timeoutSeconds * 1000));
        if (request.idleSeconds > 0) {
            curl_easy_setopt(easy, CURLOPT_LOW_SPEED_LIMIT, 1L);
            curl_easy_setopt(easy, CURLOPT_LOW_SPEED_TIME, static_cast<long>(request.idleSeconds));
            curl_easy_setopt(easy, CURLOPT_CONNECTTIMEOUT, static_cast<long>(request.idleSeconds));
        }
        curl_easy_setopt(easy, CURLOPT_WRITEFUNCTION, Receive);
        curl_easy_setopt(easy, CURLOPT_WRITEDATA, &transfer);
        // A proxy of the network must not see what this machine says to itself.
        if (IsLoopbackUrl(request.url)) curl_easy_setopt(easy, CURLOPT_PROXY, "");
        if (request.method != "GET") {
            curl_easy_setopt(easy, CURLOPT_POST, 1L);
            curl_easy_setopt(easy, CURLOPT_POSTFIELDS, request.body.data());
            curl_easy_setopt(easy, CURLOPT_POSTFIELDSIZE_LARGE, static_cast<curl_off_t>(request.body.size()));
            curl_easy_setopt(easy, CURLOPT_CUSTOMREQUEST, request.method.c_str());
        }
    }

    // Outside of the library's own calls, so that whoever gets them may send and cancel.
    void HandOverPieces(int id) {
        const auto found = transfers.find(id);
        if (found == transfers.end() || !found->second->request.onPiece) return;
        Transfer& transfer = *found->second;
        long status = 0;
        curl_easy_getinfo(transfer.easy, CURLINFO_RESPONSE_CODE, &status);
        if (status / 100 != 2) return;
        const auto onPiece = transfer.request.onPiece;
        const std::string piece = std::exchange(transfer.response.body, {});
        const bool isFirst = !std::exchange(transfer.hasBegun, true);
        if (isFirst) Log::Guard([&] { onPiece({}); });
        if (!piece.empty() && transfers.contains(id)) Log::Guard([&] { onPiece(piece); });
    }

    void Finish(CURL* easy, CURLcode result) {
        void* stored = nullptr;
        curl_easy_getinfo(easy, CURLINFO_PRIVATE, &stored);
        const int id = static_cast<int>(reinterpret_cast<std::intptr_t>(stored));
        // Whoever has sent something since has also brought the last of this one.
        HandOverPieces(id);
        const auto found = transfers.find(id);
        if (found == transfers.end()) return;
        // Taken out first: the callback may send, cancel or throw.
        const std::unique_ptr<Transfer> transfer = std::move(found->second);
        transfers.erase(found);
        long status = 0;
        if (result == CURLE_OK) {
            curl_easy_getinfo(easy, CURLINFO_RESPONSE_CODE, &status);
            curl_header* date = nullptr;
            if (curl_easy_header(easy, "Date", 0, CURLH_HEADER, -1, &date) == CURLHE_OK)
                transfer->response.date = curl_getdate(date->value, nullptr);
        } else {
            transfer->response.error = transfer->error[0] ? transfer->error : curl_easy_strerror(result);
            transfer->response.body.clear();
        }
        transfer->response.status = static_cast<int>(status);
        curl_multi_remove_handle(multi, easy);
        if (transfer->done) Log::Guard([&] { transfer->done(transfer->response); });
    }

    CURLM* multi = nullptr;
    std::map<int, std::unique_ptr<Transfer>> transfers;
    int lastId = 0;
};

}  // namespace

std::unique_ptr<HttpClient> MakeHttpClient() {
    return std::make_unique<CurlHttpClient>();
}

bool IsLoopbackUrl(const std::string& url) {
    CURLU* parts = curl_url();
    char* host = nullptr;
    bool loopback = false;
    if (curl_url_set(parts, CURLUPART_URL, url.c_str(), 0) == CURLUE_OK &&
        curl_url_get(parts, CURLUPART_HOST, &host, 0) == CURLUE_OK) {
        const std::string name = host;
        const bool numeric = name.find_first_not_of("0123456789.") == std::string::npos;
        loopback = name == "localhost" || name == "[::1]" || (numeric && name.rfind("127.", 0) == 0);
    }
    curl_free(host);
    curl_url_cleanup(parts);
    return loopback;
}

std::string UrlEncode(const std::string& text) {
    const std::unique_ptr<char, void (*)(void*)> encoded(
        curl_easy_escape(nullptr, text.data(), static_cast<int>(text.size())), curl_free);
    return encoded.get();
}

}  // namespace engine
