#include "game/protocol/HttpEventConfig.h"

#include <utility>

namespace duskvale {
namespace {

std::vector<const HttpEventConfig*>& Known() {
    static std::vector<const HttpEventConfig*> known;
    return known;
}

}  // namespace

HttpEventConfig::HttpEventConfig(std::string name, Method method, std::string path, unsigned traits)
    : name(std::move(name)), method(method), path(std::move(path)), traits(traits) {
    Known().push_back(this);
}

const HttpEventConfig* HttpEventConfig::Find(const std::string& name) {
    for (const HttpEventConfig* config : Known()) {
        if (name == config->name) return config;
    }
    return nullptr;
}

const std::vector<const HttpEventConfig*>& HttpEventConfig::All() {
    return Known();
}

}  // namespace duskvale
