#pragma once

#include "App/Scene/Objects/Object3D.h"

class Camera;
class NativeReader;
class ShadeContext;
struct RenderJob;

// The leaves of a scene: solids and placed artwork.
class GObjectBase : public Object3D {
public:
    int AddSelectionEntry(Selection& selection, uint32_t bits, bool onlySelected) override;
    int CollectSelected(PtrList<Object3D>& list) override;
    int CopySelectedInto(GGroup& target, bool onlyFree) const override;

    // The steps of progress that rendering the object will report.
    virtual int32_t CountMappedArt(const Camera& camera, uint32_t renderFlags, const ShadeContext& shading) = 0;
    bool ReadNative(NativeReader& reader, PaintAttributeTable& attributes);

    Vector3 center; // as the generator or the placing command has left it

protected:
    bool IsBeforeNearPlane(const Camera& camera) const; // wholly
};
