/*
 * Makes a uniquely named folder in the system's temporary directory and removes it with its
 * contents when the object goes.
 */
#pragma once
#include <unistd.h>

#include <filesystem>
#include <string>

namespace duskvale {

// An empty folder for one test, deleted with it.
class TestFolder {
  public:
    TestFolder() {
        std::string name = (std::filesystem::temp_directory_path() / "duskvale-XXXXXX").string();
        // Writes the final name over the X's, so it needs the string's own buffer.
        if (!mkdtemp(name.data())) throw std::runtime_error("cannot create a folder");
        path = name + "/";
    }
    ~TestFolder() {
        // Keeps a failed removal from throwing out of the destructor.
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
    TestFolder(const TestFolder&) = delete;
    TestFolder& operator=(const TestFolder&) = delete;

    std::string path;
};

}  // namespace duskvale
