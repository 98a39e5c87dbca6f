#pragma once

#include "App/Scene/Solids/Primitives.h"
#include "App/Views/Feedback/TrackFeedback.h"

// Drags out the size of a new solid, which is in the scene meanwhile. Shift makes all sizes equal, Alt grows it from
// its centre, and the Z key takes its depth from the other of the two sizes that are seen.
class DragFeedback3 : public TrackFeedback {
public:
    // `from` is the click's point in the scene; a flat solid is one pixel deep. True with `centre` and `size`. False
    // when the mouse has stayed within 3 pixels, and the scene is untouched then, or without memory.
    bool Track(ViewWindow& document, const IntPoint& click, const Vector3& from, bool isFlat = false);

    bool Step(MouseTracker& tracker) override;
    Matrix4 GetMatrix() const override;

    Vector3 centre;
    Vector3 size;

protected:
    virtual GObject* BuildPreview(int32_t attribute, const Vector3& position) const = 0; // one unit large

private:
    bool TrackPreview(ViewWindow& document, const IntPoint& click, GObject& preview);
    void ReadModifierState(const MouseTracker& tracker);
    bool Update(MouseTracker& tracker);
    Vector3 WithDepth(Vector3 extent) const;

    Vector3 anchor;
    bool flat = false;
    bool uniform = false;
    bool altDepth = false;
    bool fromCentre = false;
};

template<GObject* (*build)(const Vector3& center, const Vector3& size, int32_t attrIndex)>
class PrimitiveFeedback final : public DragFeedback3 {
    GObject* BuildPreview(int32_t attribute, const Vector3& position) const override
    {
        return build(position, {1, 1, 1}, attribute);
    }
};

using BoxFeedback = PrimitiveFeedback<BuildBoxObject>;
using ConeFeedback = PrimitiveFeedback<BuildConeObject>;
using CylinderFeedback = PrimitiveFeedback<BuildCylinderObject>;
using SphereFeedback = PrimitiveFeedback<BuildSphereObject>;
