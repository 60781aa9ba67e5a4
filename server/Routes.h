#pragma once
#include <string>

namespace duskvale {
class HttpEventConfig;
}

namespace duskvale::server {

struct Call;

struct Route {
    const HttpEventConfig* at;
    void (*answer)(Call&);
};

// Null for a request that this server does not answer.
const Route* FindRoute(const std::string& method, const std::string& path);

}  // namespace duskvale::server
