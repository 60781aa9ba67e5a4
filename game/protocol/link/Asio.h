#pragma once

#include <boost/asio/dispatch.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/write.hpp>

// The library of sockets under its short name.
namespace asio {
using namespace boost::asio;
using boost::system::error_code;
}  // namespace asio
