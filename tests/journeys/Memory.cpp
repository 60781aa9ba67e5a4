#include "tests/journeys/Memory.h"

#include <atomic>
#include <cstdlib>
#include <new>

namespace {
std::atomic<std::int64_t> taken{0}, returned{0};
}

std::int64_t Memory::Taken() {
    return taken;
}
std::int64_t Memory::Held() {
    return taken - returned;
}

void* operator new(std::size_t size) {
    ++taken;
    if (void* memory = std::malloc(size ? size : 1)) return memory;
    throw std::bad_alloc();
}
void* operator new(std::size_t size, const std::nothrow_t&) noexcept {
    void* memory = std::malloc(size ? size : 1);
    if (memory) ++taken;
    return memory;
}
void operator delete(void* memory) noexcept {
    if (memory) ++returned;
    std::free(memory);
}
void operator delete(void* memory, std::size_t) noexcept {
    operator delete(memory);
}
void operator delete(void* memory, const std::nothrow_t&) noexcept {
    operator delete(memory);
}
