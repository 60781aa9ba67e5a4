#include "game/framework/assets/Download.h"

#include <curl/curl.h>

#include <algorithm>
#include <atomic>
#include <filesystem>
#include <fstream>
#include <list>
#include <stdexcept>
#include <vector>

#include "engine/base/Clock.h"
#include "engine/base/Log.h"
#include "game/framework/base/Global.h"
#include "game/framework/base/Guid.h"
#include "game/framework/base/Session.h"
#include "game/framework/save/FileUtil.h"
#include "game/framework/text/Des.h"
#include "game/framework/time/FM.h"
#include "game/framework/time/ThreadTools.h"

namespace duskvale {
namespace {

using engine::Log;

constexpr long timeoutMs = 4000;
// A transfer that moves no byte for this long has failed.
constexpr long idleSeconds = 10;
constexpr curl_off_t maxFileBytes = curl_off_t{256} << 20;

bool IsDigest(const std::string& code) {
    return code.size() == 32 && code.find_first_not_of("0123456789abcdef") == std::string::npos;
}

template <class Value>
void SetOption(CURL* curl, CURLoption option, Value value) {
    if (curl_easy_setopt(curl, option, value) != CURLE_OK) throw std::runtime_error("cannot set up a download");
}

void SetAddress(CURL* curl, const std::string& url) {
    SetOption(curl, CURLOPT_URL, url.c_str());
    SetOption(curl, CURLOPT_PROTOCOLS_STR, "http,https");
    SetOption(curl, CURLOPT_REDIR_PROTOCOLS_STR, "http,https");
    SetOption(curl, CURLOPT_FOLLOWLOCATION, 1L);
    SetOption(curl, CURLOPT_MAXREDIRS, 10L);
    SetOption(curl, CURLOPT_FAILONERROR, 1L);
    SetOption(curl, CURLOPT_NOSIGNAL, 1L);
}

// One request that appends to a file, or starts it afresh when the server sends the whole again.
class FileRequest {
  public:
    FileRequest(const std::string& url, const std::string& path, const std::atomic<bool>& isCancelled)
        : curl(curl_easy_init()), path(path), isCancelled(isCancelled) {
        if (!curl) throw std::runtime_error("cannot start a download");
        std::error_code none;
        auto held = std::filesystem::file_size(path, none);
        fileLen = none ? 0 : static_cast<curl_off_t>(held);
        SetAddress(curl, url);
        Set(CURLOPT_CONNECTTIMEOUT_MS, timeoutMs);
        Set(CURLOPT_LOW_SPEED_LIMIT, 1L);
        Set(CURLOPT_LOW_SPEED_TIME, idleSeconds);
        Set(CURLOPT_MAXFILESIZE_LARGE, maxFileBytes);
        // Not curl's own way to resume: it fails where a server sends the whole file again.
        if (fileLen > 0) Set(CURLOPT_RANGE, (std::to_string(fileLen) + "-").c_str());
        Set(CURLOPT_WRITEFUNCTION, &FileRequest::OnData);
        Set(CURLOPT_WRITEDATA, this);
        Set(CURLOPT_NOPROGRESS, 0L);
        Set(CURLOPT_XFERINFOFUNCTION, &FileRequest::OnProgress);
        Set(CURLOPT_XFERINFODATA, this);
    }
    ~FileRequest() { curl_easy_cleanup(curl); }
    FileRequest(const FileRequest&) = delete;
    FileRequest& operator=(const FileRequest&) = delete;

    // True when the file has become whole.
    bool Run() {
        startMs = engine::Clock::MonotonicMs();
        CURLcode result = curl_easy_perform(curl);
        file.close();
        // The server has nothing after the end: an earlier transfer got everything.
        if (Status() == 416 && fileLen > 0) return true;
        if (result != CURLE_OK && !isCancelled) Log::Error("download: " + std::string(curl_easy_strerror(result)));
        return result == CURLE_OK && file && total > 0 && fileLen == total;
    }

    std::string Progress() const { return "fileLen:" + std::to_string(fileLen) + " total:" + std::to_string(total); }

  private:
    template <class Value>
    void Set(CURLoption option, Value value) {
        SetOption(curl, option, value);
    }

    long Status() const {
        long status = 0;
        curl_easy_getinfo(curl, CURLINFO_RESPONSE_CODE, &status);
        return status;
    }

    void Open() {
        bool continues = Status() == 206;
        if (!continues) fileLen = 0;
        file.open(path, std::ios::binary | (continues ? std::ios::app : std::ios::trunc));
        curl_off_t announced = -1;
        curl_easy_getinfo(curl, CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &announced);
        total = announced < 0 ? -1 : fileLen + announced;
    }

    static std::size_t OnData(char* data, std::size_t size, std::size_t count, void* self) {
        auto& request = *static_cast<FileRequest*>(self);
        std::size_t length = size * count;
        if (!request.file.is_open()) request.Open();
        request.fileLen += static_cast<curl_off_t>(length);
        if (request.fileLen > maxFileBytes) return 0;
        request.file.write(data, static_cast<std::streamsize>(length));
        return request.file ? length : 0;
    }

    static int OnProgress(void* self, curl_off_t, curl_off_t, curl_off_t, curl_off_t) {
        const auto& request = *static_cast<FileRequest*>(self);
        bool isLate = request.Status() == 0 && engine::Clock::MonotonicMs() > request.startMs + timeoutMs;
        return request.isCancelled || isLate ? 1 : 0;
    }

    CURL* curl;
    std::string path;
    const std::atomic<bool>& isCancelled;
    std::ofstream file;
    curl_off_t fileLen = 0;
    // The length of the whole file, or -1 when the server does not tell.
    curl_off_t total = 0;
    std::int64_t startMs = 0;
};

}  // namespace

struct Download::Transfer {
    std::string url;
    std::string code;
    // Holds the temporary file.
    std::string folder;
    std::atomic<bool> isCancelled = false;
    // Main thread only; none once the download was disposed of.
    Download* owner;
};

void Download::Load(const std::string& url, const std::string& code) {
    if (transfer) return;
    transfer = std::make_shared<Transfer>();
    transfer->url = url;
    transfer->code = code;
    transfer->owner = this;
    transfer->folder = Global::CachePath.empty() ? Global::savePath + "temp_cache/" : Global::CachePath;
    ThreadTools::Run([running = transfer] {
        std::optional<std::string> bytes;
        Log::Guard([&] { bytes = Fetch(*running); }, "download: ");
        FM::Nextframe([running, bytes = std::move(bytes)]() mutable { Finish(running, std::move(bytes)); });
    });
}

std::optional<std::string> Download::Fetch(const Transfer& transfer) {
    // The digest becomes a file name.
    if (!transfer.code.empty() && !IsDigest(transfer.code)) throw std::invalid_argument("not an MD5: " + transfer.code);
    std::filesystem::create_directories(transfer.folder);
    std::string filePath = transfer.folder + (transfer.code.empty() ? NewGuid() : transfer.code);
    FileRequest request(transfer.url, filePath, transfer.isCancelled);
    bool isComplete = request.Run();
    std::optional<std::string> bytes;
    if (isComplete) {
        bytes = FileUtil::ReadFile(filePath);
        std::string digest = transfer.code.empty() ? "" : Des::md5bytes(*bytes);
        if (digest != transfer.code) {
            Log::Error("文件md5:" + digest + "  传入md5:" + transfer.code + "\n" + transfer.url);
            bytes = std::nullopt;
        }
    } else if (!transfer.isCancelled) {
        Log::Error(request.Progress() + "\n" + transfer.url);
    }
    // Only an unfinished file with a known digest can be continued later.
    if (isComplete || transfer.code.empty()) FileUtil::DelFile(filePath);
    return bytes;
}

void Download::Finish(const std::shared_ptr<Transfer>& transfer, std::optional<std::string> bytes) {
    Download* owner = transfer->owner;
    if (!owner) return;
    // Free again before the callback, which may load the next file or destroy the download.
    owner->transfer = nullptr;
    if (bytes) {
        if (auto success = owner->Success) success(*bytes);
    } else if (auto error = owner->Error) {
        error();
    }
}

int Download::CheckNetState(const std::string& url) {
    constexpr long patienceMs = 1000;
    const std::unique_ptr<CURL, void (*)(CURL*)> curl(curl_easy_init(), curl_easy_cleanup);
    if (!curl) return -1;
    SetAddress(curl.get(), url);
    SetOption(curl.get(), CURLOPT_NOBODY, 1L);
    SetOption(curl.get(), CURLOPT_TIMEOUT_MS, patienceMs);
    const CURLcode result = curl_easy_perform(curl.get());
    if (result != CURLE_OK) {
        Log::Error("check net " + std::string(curl_easy_strerror(result)));
        return -1;
    }
    curl_off_t announced = -1;
    curl_easy_getinfo(curl.get(), CURLINFO_CONTENT_LENGTH_DOWNLOAD_T, &announced);
    total = announced;
    return announced >= 1 ? 1 : -1;
}

void Download::Dispose() {
    if (transfer) {
        transfer->isCancelled = true;
        transfer->owner = nullptr;
    }
    transfer = nullptr;
    Success = nullptr;
    Error = nullptr;
}

namespace {

struct DownloadData {
    std::string url;
    std::vector<DownloadCallback> complete;
};

struct Queue {
    // The first one is being fetched by the loader.
    std::list<DownloadData> waitList;
    std::unique_ptr<Download> loader;

    // The threads outlive it, so that it need not wait for a transfer but can cancel it.
    Queue() { ThreadTools::Prepare(); }
};
PerGame<Queue> queue;

void StartNext();

void Complete(const std::string* bytes) {
    // Taken out first: a callback may ask for the same address again, which is a new request then.
    DownloadData done = std::move(queue->waitList.front());
    queue->waitList.pop_front();
    for (const DownloadCallback& callback : done.complete) {
        Log::Guard([&] { callback(done.url, bytes); });
    }
    StartNext();
}

void StartNext() {
    auto& [waitList, loader] = *queue;
    if (waitList.empty() || (loader && loader->isLoad())) return;
    if (!loader) {
        loader = std::make_unique<Download>();
        loader->Success = [](const std::string& bytes) { Complete(&bytes); };
        loader->Error = [] { Complete(nullptr); };
    }
    loader->Load(waitList.front().url);
}

}  // namespace

void ListDownload::Load(const std::string& url, const DownloadCallback& complete) {
    std::list<DownloadData>& waitList = queue->waitList;
    auto known = std::find_if(waitList.begin(), waitList.end(), [&url](const auto& entry) { return entry.url == url; });
    if (known == waitList.end()) {
        waitList.push_back({url, {complete}});
    } else if (std::find(known->complete.begin(), known->complete.end(), complete) == known->complete.end()) {
        known->complete.push_back(complete);
    }
    StartNext();
}

bool ListDownload::IsLoading() {
    return !queue->waitList.empty();
}

}  // namespace duskvale
