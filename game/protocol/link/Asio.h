#pragma once

// The library of sockets is included here alone. By itself it chooses how to allocate by the standard headers that
// came before it, and two files that choose apart free each other's memory in the wrong way.
#define BOOST_ASIO_DISABLE_STD_ALIGNED_ALLOC

#include <boost/asio/dispatch.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/write.hpp>

namespace asio {
using namespace boost::asio;
using boost::system::error_code;
}  // namespace asio
