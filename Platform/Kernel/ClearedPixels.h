#pragma once

#include <cstddef>
#include <cstdint>
#include <cstdlib>
#include <memory>
#include <new>

// Pixels that are all 0. The system hands out clear memory, and takes the time for it only where it is used.
class ClearedPixels {
public:
    ClearedPixels() = default;
    explicit ClearedPixels(size_t count) : pixels(static_cast<uint32_t*>(std::calloc(count, sizeof(uint32_t))))
    {
        if (!pixels && count > 0)
            throw std::bad_alloc();
    }

    uint32_t* Data() const { return pixels.get(); }

private:
    struct Free {
        void operator()(uint32_t* block) const { std::free(block); }
    };
    std::unique_ptr<uint32_t[], Free> pixels;
};
