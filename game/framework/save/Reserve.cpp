#include "game/framework/save/Reserve.h"

#include <filesystem>
#include <fstream>
#include <string>

#include "game/framework/base/Global.h"

namespace duskvale {
namespace {

constexpr std::uintmax_t wanted = 256u << 10;

std::string Path() {
    return Global::savePath + "reserve";
}

std::uintmax_t Size() {
    std::error_code error;
    const std::uintmax_t size = std::filesystem::file_size(Path(), error);
    return error ? 0 : size;
}

}  // namespace

void Reserve::Fill() {
    const std::uintmax_t held = Size();
    if (held >= wanted) return;
    std::ofstream file(Path(), std::ios::binary | std::ios::app);
    const std::string page(4096, '.');
    for (std::uintmax_t size = held; size < wanted && file; size += page.size())
        file.write(page.data(), static_cast<std::streamsize>(page.size())).flush();
}

bool Reserve::Release() {
    std::error_code error;
    return Size() > 0 && std::filesystem::remove(Path(), error);
}

}  // namespace duskvale
