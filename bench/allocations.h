#pragma once

#include "bench.h"

#include <cstdlib>

// Replaces the program's operator new by one that counts: for the one source file of a benchmark.
namespace bench {

/// Of this thread, so far.
inline thread_local std::size_t allocations = 0;

/// Prints how often `work` allocates, which it should never do.
template <class Work>
void ReportAllocations(const std::string& what, Work&& work)
{
    const std::size_t before = allocations;
    work();
    const std::size_t count = allocations - before;
    Report(what, {.ours = static_cast<double>(count)}, "", {}, Unit::Pieces);
}

}   // namespace bench

[[gnu::noinline]] void* operator new(std::size_t size)
{
    ++bench::allocations;
    return std::malloc(size);
}
[[gnu::noinline]] void operator delete(void* memory) noexcept
{
    std::free(memory);
}
[[gnu::noinline]] void operator delete(void* memory, std::size_t) noexcept
{
    std::free(memory);
}
