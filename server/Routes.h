#pragma once
#include <string>

namespace duskvale::server {

struct Call;

struct Route {
    const char* method;
    const char* path;
    // The request belongs to a player who has logged in.
    bool needsPlayer;
    void (*handle)(Call&);
};

// Null for a request that this server does not answer.
const Route* FindRoute(const std::string& method, const std::string& path);

}  // namespace duskvale::server
