#include "engine/draw/TextureMemory.h"

#include <cstddef>
#include <cstdlib>
#include <future>
#include <utility>

#ifdef __GLIBC__
#include <malloc.h>
#endif

#include "engine/draw/GraphicsDevice.h"

namespace {

// A page of the atlas, or a picture as large as a screen, with its smaller copies.
constexpr size_t Size = size_t{24} << 20;

struct Reserve {
    void* Block = nullptr;
    std::future<void> IsTouched;
};

Reserve& The() {
    static Reserve& reserve = *new Reserve;
    return reserve;
}

// Otherwise blocks of this size go back to the system when they are freed, and the driver gets untouched ones. With one
// heap for all threads it also gets those into which workers have decoded pictures.
void KeepFreedMemory() {
#ifdef __GLIBC__
    mallopt(M_ARENA_MAX, 1);
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    mallopt(M_TRIM_THRESHOLD, 64 << 20);
#endif
}

void Touch(void* block) {
    constexpr size_t SystemPage = 4096;
    auto* bytes = static_cast<volatile char*>(block);
    for (size_t i = 0; i < Size; i += SystemPage)
        bytes[i] = 0;
}

}  // namespace

void TextureMemory::Give() {
    Reserve& reserve = The();
    if (!reserve.Block)
        return;
    reserve.IsTouched.wait();
    std::free(std::exchange(reserve.Block, nullptr));
}

void TextureMemory::Refill() {
    Reserve& reserve = The();
    if (reserve.Block || !GraphicsDevice::Current().IsSoftware)
        return;
    KeepFreedMemory();
    reserve.Block = std::malloc(Size);
    if (reserve.Block)
        reserve.IsTouched = std::async(std::launch::async, Touch, reserve.Block);
}
