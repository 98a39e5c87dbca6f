#pragma once

#include "App/Scene/Objects/Object3D.h"

#include <vector>

// Takes flags off objects and all their parts for as long as it exists.
class WithoutFlags {
public:
    explicit WithoutFlags(uint32_t flags) : flags(flags) {}
    ~WithoutFlags()
    {
        for (const auto& [object, bits] : taken)
            object->flags |= bits;
    }
    WithoutFlags(const WithoutFlags&) = delete;
    WithoutFlags& operator=(const WithoutFlags&) = delete;

    void TakeFrom(Object3D& root)
    {
        root.Visit([this](Object3D& object) {
            taken.emplace_back(&object, object.flags & flags);
            object.flags &= ~flags;
            return kVisitParts;
        });
    }

private:
    const uint32_t flags;
    std::vector<std::pair<Object3D*, uint32_t>> taken;
};
