#pragma once
#include <httplib.h>

namespace duskvale::server {

// The library's server with limits. By itself it reads requests of any length for any time, so that one stranger could
// fill the memory or keep everybody waiting.
class HttpServer : public httplib::Server {
  public:
    HttpServer();

  private:
    // Answers the requests of a connection until it ends, or one goes beyond the limits.
    bool process_and_close_socket(socket_t socket) override;
};

}  // namespace duskvale::server
