#pragma once

#include "PlugIns/Raster/Plugin/ObjectMeasure.h"
#include "PlugIns/Raster/Plugin/RasterHost.h"
#include "PlugIns/Raster/Plugin/RenderProgress.h"
#include "PlugIns/Raster/Plugin/Tessellator.h"
#include "PlugIns/Raster/Plugin/Textures.h"

// Hands a scene to a renderer. Lights, materials and textures go at once; an object's polygons are made when the
// renderer asks for them, so this must live until the render is over.
class SceneExport {
public:
    SceneExport(NiRenderer& renderer, const ZVCamera* camera, float field, NiSampler artSampler,
                const NiTableCache* earlierTextures, RenderProgress& progress);

    NiStatus ExportScene(ZVObject* scene, bool selectedOnly);
    int32_t PolygonCount() const { return tessellator.PolygonCount(); }

private:
    struct RasterDeferredRecord {
        SceneExport* owner;
        ZVObject* object;
        int32_t firstTexture; // an attribute index; those of its further textures follow in the surfaces' order
    };

    NiStatus PrepareObject(ZVObject* object);
    NiStatus ExportObject(RasterDeferredRecord& record);

    static int32_t RasterPrimitiveSupply(void* record);
    NiStatus SupplyObject(const RasterDeferredRecord& record);
    NiStatus SupplySurface(ZVObject* surface, uint16_t attribute, const SolidCuts& cuts);

    NiRenderer& renderer;
    RenderProgress& progress;
    const ObjectMeasure measure;
    AttributeDescriptors attributes;
    Textures textures;
    Tessellator tessellator;
    NiArray<RasterDeferredRecord> records;
    CurveCuts cuts; // of all solids
};
