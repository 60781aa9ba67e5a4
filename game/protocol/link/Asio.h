#pragma once

// The library of sockets is included here alone. By itself it chooses how to allocate by the standard headers that
// came before it, and two files that choose apart free each other's memory in the wrong way.
#define ASIO_DISABLE_STD_ALIGNED_ALLOC

#include <asio/io_context.hpp>
#include <asio/ip/tcp.hpp>
#include <asio/ssl.hpp>
#include <asio/steady_timer.hpp>
#include <asio/write.hpp>
