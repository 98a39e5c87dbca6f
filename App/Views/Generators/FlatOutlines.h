#pragma once

#include "App/Art/Lists/ArtList.h"
#include "App/Commands/Solids/MapArtworkCommand.h"

class Camera;

// The guides that show a surface, or the six faces of a box, laid flat in their true proportions.
class FlatOutlines {
public:
    // In place of what it has. Without memory both answer false, and it is empty.
    bool BuildSurface(Surface3D& surface, const Object3D& object, Camera& camera);
    bool BuildCross(Object3D& box, Camera& camera); // see MapArtworkCommand
    void Clear();

    // Moves art that lies around the box to where its faces are now. They may have been stretched since it was drawn,
    // each in its own way; otherwise the answer is false, and nothing has moved.
    bool FollowFaces(Object3D& box, Art& art) const;

    void Draw(ViewMapping& mapping) const; // over areas that tell the visible from the hidden

    std::unique_ptr<ArtList> guides;        // around the origin; may be null
    Point2D centre;                         // where their middle lies in the art of the surface
    MapArtworkCommand::FaceRects faceRects; // each from (0, 0)

private:
    bool Build(const std::function<int(ArtList&)>& addGuides);
};
