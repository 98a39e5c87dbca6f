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

    Scene3D* const scene = nullptr;
    Artwork* const artwork = nullptr;
};
