#pragma once

#include "App/Commands/Solids/PairInOrder.h"

#include <vector>

class Object3D;
class Surface3D;

// Which surfaces of a solid that is built anew follow which of the old one's. Sides follow one another as the profile
// does, and each goes on with what lay in its place; a bevel has several rows of them, one behind the other. The ends
// between which it was swept come before them, and those of a part of a turn may be new.
class Lineage {
public:
    Lineage(Object3D& rebuilt, Object3D& old); // both have surfaces

    // By their numbers among these.
    const Surface3D& PaintOf(std::ptrdiff_t heir) const { return *old[models[heir].number]; }
    const Surface3D* ArtOf(std::ptrdiff_t heir) const { return art[heir]; } // null where there is none
    std::ptrdiff_t HeirOf(std::ptrdiff_t number) const { return successors[number].number; }

    const std::vector<Surface3D*> heirs, old;

private:
    void ShareArt();

    std::vector<Partner> models;     // of the heirs
    std::vector<Partner> successors; // of the old ones
    std::vector<const Surface3D*> art;
};

// The same for the solids of groups, by their numbers. There is at least one of either.
struct Kinship {
    // Those that stand for an old one follow it (see OutlineHeirs.h). A new one goes with the one before it, or with
    // the one behind it when it lies above that, as the dot of an i does.
    Kinship(const std::vector<Object3D*>& solids, const std::vector<Object3D*>& old);

    std::vector<std::ptrdiff_t> models;     // which old one each follows
    std::vector<std::ptrdiff_t> successors; // what each old one has become, or was united with; -1 when it is gone
};
