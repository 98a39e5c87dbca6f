#pragma once

#include "PlugIns/Raster/Library/Geometry/ViewBox.h"
#include "PlugIns/Raster/Library/Rays/Ray.h"
#include "PlugIns/Raster/Library/Scan/Span.h"
#include "PlugIns/Raster/Library/Scene/ShadeContext.h"

struct NiProcInstance;

// Gathers samples of spans that look alike into one batch, and has their surface shade it.
class NiSpanShader {
public:
    explicit NiSpanShader(NiRenderer& renderer);

    void BeginRow(int frameRow)
    {
        row = frameRow;
        Clear();
    }
    void Clear() { context.sampleCount = 0; }

    int Count() const { return context.sampleCount; }
    bool Accepts(const NiSpan& span, int count) const;
    void NiSampleRun(NiSpan& span, std::span<const NiFixed> places);

    // The results last until the next batch is shaded.
    NiStatus Shade();
    NiColorSample* Results() const { return context.results; }

    // Whether what lies behind the span has to be shaded too; rays that pass through a surface bring that with them.
    bool ShowsWhatIsBehind(const NiSpan& span) const;

    // Lays `layer` behind `front`, which is premultiplied. True if all of that is opaque now.
    bool NiCompositeLayer(std::span<NiColorSample> front, const NiColorSample* layer) const;

private:
    void NiShadeSetup(const NiSpan& span, std::span<const NiFixed> places, const float* pixels);
    void NiInterpRun(const NiSpan& span, const float* pixels, int count);
    void SampleFootprints(const NiSpan& span, const float* pixels, int count);
    void FinishDirections();
    NiStatus RunProcedures();

    NiRenderer& renderer;
    NiClipInfo view;
    int row = 0;
    NiProcInstance* surface = nullptr; // of the batch
    NiShdrContext context;
    NiRay rays[kNiBatch];
    NiHitRecord hits[kNiBatch];
};

// Multiplies colours by their opacity; a negative one weighs the colour and covers nothing. True if all are opaque.
bool NiPremultiply(std::span<NiColorSample> samples);

// The first span from this one on that has a colour, or null.
inline NiSpan* NiSkipOverlays(NiSpan* span)
{
    while (span && span->Has(SPAN_OVERLAY))
        span = span->next;
    return span;
}
