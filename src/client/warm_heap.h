#pragma once

#include <cstdint>
#include <cstdlib>
#include <malloc.h>
#include <sys/mman.h>

namespace client {

/// Has the system back the next megabytes of the heap at once, with large pages where it can. The start fills that much
/// with class records and the scripts' tables, and page by page a third of its time went into faults.
inline void WarmHeap()
{
    constexpr std::uintptr_t size = 6 << 20, page = 4096;
    mallopt(M_MMAP_THRESHOLD, 2 * size);   // the block comes from the heap,
    mallopt(M_TRIM_THRESHOLD, 2 * size);   // and stays there
    void* block = std::malloc(size + page);
    void* first = reinterpret_cast<void*>((reinterpret_cast<std::uintptr_t>(block) + page - 1) & ~(page - 1));
    madvise(first, size, MADV_HUGEPAGE);
    madvise(first, size, MADV_POPULATE_WRITE);
    std::free(block);
}

}   // namespace client
