#pragma once

#include "PlugIns/Raster/Library/Geometry/ViewBox.h"
#include "PlugIns/Raster/Library/Rays/Ray.h"
#include "PlugIns/Raster/Library/Scene/Lights.h"
#include "PlugIns/Raster/Library/Scene/ProcList.h"
#include "PlugIns/Raster/Library/Scene/Renderer.h"
#include "PlugIns/Raster/Library/Scene/ShadeContext.h"
#include "PlugIns/Raster/Shaders/Support/Arithmetic.h"
#include "PlugIns/Raster/Tables/Context.h"
#include "PlugIns/Raster/Tables/Table.h"

#include <gtest/gtest.h>
#include <vector>

using Descriptors = std::vector<const char*>; // the first may link to the others

// Procedures without a scan: one batch of samples that face the eye at the origin of a parallel view.
class ShadingBench {
public:
    explicit ShadingBench(uint32_t options = 0);
    ShadingBench(const ShadingBench&) = delete;

    NiShadeEnv& Environment() const { return renderer->environment; }

    // Made and prepared, as far as that goes; `reported` tells what failed.
    NiRef<NiProcInstance> Make(const Descriptors& descriptors);
    // Replaces the batch's lights.
    void Light(const Descriptors& descriptors);

    NiStatus ShadeBatch(NiProcInstance& surface, int count = 1);
    // Sample 0 of a surface, which is expected to shade.
    NiColorSample Shade(const Descriptors& descriptors);
    // What one light gives sample 0.
    NiColor Arriving(const char* light);

    // Into the cache. A height of 0 makes a row.
    NiTable* AddTable(const char* name, const char* subName, NiDataType type, int32_t width, int32_t height,
                      const void* texels);
    // Red and green above blue and white of the opacity 0.2, as a texture finds it.
    NiTable* AddQuarters(const char* name, const char* subName = "");

    static inline std::vector<NiStatus> reported; // the codes

    NiOwnedContext context;
    NiRef<NiRenderer> renderer;
    NiMatrix toWorld;
    NiViewBox viewBox;
    NiShdrContext batch;
    NiRay rays[kNiBatch];
    NiHitRecord hits[kNiBatch];
};

testing::AssertionResult Near(const NiColor& actual, const NiColor& expected, float tolerance = 1e-3f);
testing::AssertionResult Near(const NiColorSample& actual, const NiColorSample& expected, float tolerance = 1e-3f);
testing::AssertionResult Near(const NiVector& actual, const NiVector& expected, float tolerance = 1e-3f);

constexpr NiColor Grey(float level, float opacity = 1)
{
    return {level, level, level, opacity};
}
