#pragma once
#include <curl/curl.h>

#include <map>
#include <memory>
#include <string>

namespace duskvale::server {

// Asks the server and waits for its answer, over one connection that it keeps.
class WebClient {
  public:
    using Headers = std::map<std::string, std::string>;
    struct Answer {
        // 0 when there is none.
        int status = 0;
        std::string type, body;
    };

    // Takes the address of GameServer::Address; the paths begin at its host.
    explicit WebClient(const std::string& address)
        : host(address.substr(0, address.find("/server/"))), curl(curl_easy_init(), curl_easy_cleanup) {}

    Answer Get(const std::string& path, const Headers& headers = {}) {
        Set(CURLOPT_HTTPGET, 1L);
        return Ask(path, headers);
    }
    Answer Post(const std::string& path, const Headers& headers, const std::string& body) {
        Set(CURLOPT_POSTFIELDSIZE, static_cast<long>(body.size()));
        Set(CURLOPT_COPYPOSTFIELDS, body.data());
        return Ask(path, headers);
    }

  private:
    template <class Value>
    void Set(CURLoption option, Value value) {
        curl_easy_setopt(curl.get(), option, value);
    }
    Answer Ask(const std::string& path, const Headers& headers) {
        std::unique_ptr<curl_slist, void (*)(curl_slist*)> lines(nullptr, curl_slist_free_all);
        for (const auto& [name, value] : headers)
            lines.reset(curl_slist_append(lines.release(), (name + ": " + value).c_str()));
        Answer answer;
        Set(CURLOPT_URL, (host + path).c_str());
        Set(CURLOPT_PROXY, "");
        Set(CURLOPT_NOSIGNAL, 1L);
        Set(CURLOPT_HTTPHEADER, lines.get());
        Set(CURLOPT_WRITEDATA, &answer.body);
        Set(
            CURLOPT_WRITEFUNCTION, +[](char* data, std::size_t size, std::size_t count, std::string* body) {
                body->append(data, size * count);
                return size * count;
            });
        if (curl_easy_perform(curl.get()) != CURLE_OK) return {};
        long status = 0;
        const char* type = nullptr;
        curl_easy_getinfo(curl.get(), CURLINFO_RESPONSE_CODE, &status);
        curl_easy_getinfo(curl.get(), CURLINFO_CONTENT_TYPE, &type);
        answer.status = static_cast<int>(status);
        answer.type = type ? type : "";
        return answer;
    }

    const std::string host;
    const std::unique_ptr<CURL, void (*)(CURL*)> curl;
};

}  // namespace duskvale::server
