/*
 * Adds one flat colour to each sample, whatever its point or normal. Shade copies the colour
 * parameter itself, not the working colour, so what Attenuate takes has no effect here.
 */
#include "PlugIns/Raster/Shaders/Lights/LightData.h"

namespace {

// From everywhere, so that nothing shadows it.
struct NiAmbientData : NiLightData {
    NiStatus Create()
    {
        return NiNewParamTable(*instance, {{"color", color}, {"intensity", intensity}, {"flags", flags}});
    }
    void GetInfo(NiNeeds& needs) { needs |= PROC_AMBIENT_LIGHT; }
    NiStatus LightDirection(NiShadeContext&, NiVector*, int) { return LIGHT_HAS_NO_DIRECTION; }
    void Shade(NiShadeContext&, NiColor* out, int count) { std::fill_n(out, count, color); }
};

} // namespace

constinit const NiProcClass kNiAmbientClass = NiClassOf<NiAmbientData>("ambient");
