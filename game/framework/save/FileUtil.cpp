#include "game/framework/save/FileUtil.h"

#include <fcntl.h>
#include <unistd.h>

#include <cerrno>
#include <filesystem>
#include <system_error>

namespace duskvale {
namespace {

[[noreturn]] void Fail(const std::string& what) {
    throw std::system_error(errno, std::generic_category(), what);
}

class File {
  public:
    File(const std::string& path, int flags) : path(path), descriptor(open(path.c_str(), flags | O_CLOEXEC, 0644)) {}
    ~File() {
        if (descriptor >= 0) close(descriptor);
    }
    File(const File&) = delete;
    File& operator=(const File&) = delete;

    bool IsOpen() const { return descriptor >= 0; }

    void Write(std::string_view text) {
        while (!text.empty()) {
            ssize_t written = write(descriptor, text.data(), text.size());
            if (written < 0 && errno != EINTR) Fail("cannot write " + path);
            if (written > 0) text.remove_prefix(static_cast<std::size_t>(written));
        }
    }

    std::string Read() {
        std::string text;
        char buffer[65536];
        while (true) {
            ssize_t count = read(descriptor, buffer, sizeof buffer);
            if (count == 0) return text;
            if (count < 0 && errno != EINTR) Fail("cannot read " + path);
            if (count > 0) text.append(buffer, static_cast<std::size_t>(count));
        }
    }

    // Waits until the device holds what was written.
    void Sync() {
        if (fsync(descriptor) != 0) Fail("cannot store " + path);
    }

  private:
    std::string path;
    int descriptor;
};

}  // namespace

void FileUtil::SaveFile(const std::string& folder, const std::string& fileName, std::string_view text) {
    if (!folder.empty()) std::filesystem::create_directories(folder);
    std::string path = folder + fileName;
    std::string newPath = path + ".new";
    {
        File file(newPath, O_WRONLY | O_CREAT | O_TRUNC);
        if (!file.IsOpen()) Fail("cannot create " + newPath);
        file.Write(text);
        file.Sync();
    }
    if (std::rename(newPath.c_str(), path.c_str()) != 0) Fail("cannot replace " + path);
    // The new name itself lies in the folder. Some file systems cannot store a folder by itself; they need not.
    File directory(folder.empty() ? "." : folder, O_RDONLY | O_DIRECTORY);
    if (directory.IsOpen()) {
        try {
            directory.Sync();
        } catch (const std::system_error&) {
        }
    }
}

std::optional<std::string> FileUtil::ReadFile(const std::string& path) {
    File file(path, O_RDONLY);
    if (!file.IsOpen()) {
        if (errno == ENOENT || errno == ENOTDIR) return std::nullopt;
        Fail("cannot open " + path);
    }
    std::string text = file.Read();
    if (text.starts_with("\xEF\xBB\xBF")) text.erase(0, 3);
    return text;
}

void FileUtil::DelDirectory(const std::string& path) {
    std::filesystem::remove_all(path);
}

void FileUtil::DelFile(const std::string& path) {
    std::filesystem::remove(path);
}

}  // namespace duskvale
