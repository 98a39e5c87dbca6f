#pragma once

class Artwork;
class BaseObject;
class Scene3D;

// What a command works on: a document's scene, or an object window's artwork. Exactly one is set; it outlives
// the command.
class CommandTarget {
public:
    CommandTarget(Scene3D& scene) : scene(&scene) {}
    CommandTarget(Artwork& artwork) : artwork(&artwork) {}

    BaseObject& Root() const;
    bool HasFreeSelection() const; // which commands may change (see App/Art/FreeObjects.h)
    void DeselectHidden() const;   // nobody means what is not seen, unless with the whole group around it

    Scene3D* const scene = nullptr;
    Artwork* const artwork = nullptr;
};
