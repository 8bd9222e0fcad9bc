#include "platform/system/Memory.h"

#if !__has_feature(address_sanitizer) && !__has_feature(thread_sanitizer)  // they bring their own memory

#include <mimalloc.h>
#include <sys/mman.h>

#include <cstdint>

void ombrik::UseLargePages() {
    mi_option_enable(mi_option_large_os_pages);
    // What there is already lies in a segment that was taken before.
    constexpr std::uintptr_t segment = 32 << 20;
    const auto there = reinterpret_cast<std::uintptr_t>(mi_malloc(1));
    madvise(reinterpret_cast<void*>(there & ~(segment - 1)), segment, MADV_HUGEPAGE);
    mi_free(reinterpret_cast<void*>(there));
}

#else

void ombrik::UseLargePages() {}

#endif
