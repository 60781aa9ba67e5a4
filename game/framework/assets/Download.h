#pragma once
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "game/framework/base/Callback.h"

namespace duskvale {

// Fetches one file over HTTP on a background thread, into a temporary file. A file whose MD5 is known is checked, and
// an interrupted transfer of it goes on where it stopped. The callbacks run on the main thread.
class Download {
  public:
    Download() = default;
    ~Download() { Dispose(); }
    Download(const Download&) = delete;
    Download& operator=(const Download&) = delete;

    // Set both before Load.
    std::function<void(const std::string& bytes)> Success;
    std::function<void()> Error;

    // Does nothing while a transfer runs. `code` is the file's MD5 as 32 lower-case hexadecimal digits, or empty.
    void Load(const std::string& url, const std::string& code = {});
    // Stops the transfer; no callback will run.
    void Dispose();

    // 1 when the server answers within a second and tells how long the file is, which `total` holds then; else -1.
    // Waits for the answer, so it is for other threads than the main one.
    int CheckNetState(const std::string& url);
    std::int64_t total = 0;

    bool isLoad() const { return transfer != nullptr; }

  private:
    struct Transfer;
    static std::optional<std::string> Fetch(const Transfer& transfer);
    static void Finish(const std::shared_ptr<Transfer>& transfer, std::optional<std::string> bytes);

    std::shared_ptr<Transfer> transfer;
};

// Receives the bytes, or none after a failure.
using DownloadCallback = BasicCallback<const std::string& /*url*/, const std::string* /*bytes*/>;

// One download after another. Requests for the same address share one transfer.
class ListDownload {
  public:
    static void Load(const std::string& url, const DownloadCallback& complete);
    static bool IsLoading();
};

}  // namespace duskvale
