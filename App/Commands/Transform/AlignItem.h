#pragma once

#include "App/Geometry/Matrix4.h"
#include "App/Geometry/Vector3.h"
#include "App/System/OwningList.h"

class Artwork;
class BaseObject;
class Scene3D;

// One object that is lined up. Art lies in the plane z = 0.
struct AlignItem : Allocated {
    BaseObject* object = nullptr; // a child of the scene or the artwork
    bool isLocked = false;
    Vector3 centre;         // of the object, or of its face or edge
    Vector3 normal;         // of the face or edge
    bool isFlipped = false; // it is to look against the common direction
    Matrix4 motion;
};

class AlignItems : public OwningList<AlignItem> {
public:
    // These answer 1 without memory. Objects with several selected faces or edges are left out, and the user is
    // told. (AlignItemsCollect.cpp)
    int Add(BaseObject& object, bool isLocked, const Vector3& centre, const Vector3& normal = {});
    int CollectFaces(const Scene3D& scene);
    int CollectEdges(const Artwork& artwork);

    // Both count the locked items alone, if there are any.
    Vector3 CommonPoint() const;
    Vector3 ChooseDirection(bool isPlanar); // and which items are flipped

private:
    const AlignItem* FirstLocked() const;
    void FlipThoseAgainst(const Vector3& direction);
    Vector3 ChooseForEdges(const Vector3& mean);
    Vector3 ChooseForFaces(const Vector3& mean);
};
