#pragma once

#include "PlugIns/Raster/Library/Core/Array.h"
#include "PlugIns/Raster/Library/Scene/Lights.h"

// What a ray hits is shaded as sample 0, by lights and procedures that may be in the middle of the batch from which
// the ray left. This keeps what they hold for that batch's sample 0, and puts it back when it goes.
class NiViewState {
public:
    NiViewState() = default;
    NiViewState(const NiViewState&) = delete;
    ~NiViewState() { RestoreViewState(); }

    NiStatus SaveViewState(std::span<NiLightRecord> lights, const NiProcInstance& surface);

private:
    struct Kept {
        void* place;
        size_t size;
        std::byte value[sizeof(NiColorSample)];
    };
    static constexpr size_t kUsualCount = 24;

    bool Keep(void* place, size_t size);
    bool KeepLinked(const NiProcInstance& procedure);
    void RestoreViewState();

    Kept usual[kUsualCount];
    size_t usualCount = 0;
    NiArray<Kept> more;
};
