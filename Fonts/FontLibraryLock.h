#pragma once

#include <mutex>

// Held by every call that touches what clients share: the list of fonts, their scalers, and the caches.
class FontLibraryLock {
public:
    FontLibraryLock() { mutex.lock(); }
    ~FontLibraryLock() { mutex.unlock(); }
    FontLibraryLock(const FontLibraryLock&) = delete;

private:
    static inline std::recursive_mutex mutex;
};
