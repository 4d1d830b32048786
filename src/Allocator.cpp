// Linked into the client. The C library's own allocator keeps most of what was freed: after an evening that is a third
// of all. This one gives back what nobody has used for a second, on a thread of its own.

#include <sys/mman.h>

#include <cstdlib>

extern "C" {

extern const char* malloc_conf;

// Large blocks are treated as all others, because textures and decoded pictures come and go with each screen.
const char* malloc_conf = "background_thread:true,dirty_decay_ms:1000,muzzy_decay_ms:0,narenas:1,oversize_threshold:0";
}

// Where the processor draws, the textures of the first screens come to lie here, and are there at once in the system's
// large pages. Small ones would hold up the start for half a second.
[[gnu::constructor]] static void PrepareForTextures() {
    constexpr size_t LargePage = 2 << 20, Size = 96 * LargePage;
    if (void* block = std::aligned_alloc(LargePage, Size)) {
        madvise(block, Size, MADV_HUGEPAGE);
        std::free(block);
    }
}
