#pragma once

#include "App/PlanarMap/PlanarMapRuns.h"

class Camera;
class RenderItem;
struct InnerCircle;

// Where two faces overlap on the page. Faces end where they pass through each other, so one of them is in front all
// over each connected part of it; but it need not be the same one in all parts, as with the links of a chain. All this
// runs inside a FailureTrap.

struct CommonRegion {
    CommonRegion(const Camera& camera, const RenderItem& first, const RenderItem& second);

    enum Front { kNeither, kFirst, kSecond };

    Front front = kNeither;    // in the widest part; neither when they have nothing in common
    bool isLevel = false;      // there no depth tells which one it is, as where a band lies on a cylinder of its width
    bool isInterlaced = false; // in some part it is the other one
};

// Whether a part of the item's face, with that circle inside, is no wider than the rounding of its edge. Nobody sees
// that, unless the face itself is hardly wider.
bool IsNegligible(const InnerCircle& part, const RenderItem& item);

// The pieces of an item's face, without the parts in which the other item lies in front of it. Null when the planar map
// fails.
PlanarMapFaces WithoutPartsBehind(const Camera& camera, const FaceRecordList& pieces, const RenderItem& item,
                                  const RenderItem& other);
