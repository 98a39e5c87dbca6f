#pragma once

#include "App/System/PtrList.h"

class Art;
class Object3D;

// The objects on which a command changes one flag, so that exactly those are changed back. They are listed first,
// which needs memory; flipping the flag on all of them does not.
class FlagChange {
public:
    // What the flag is among those of art, and of 3D objects.
    FlagChange(uint32_t artFlag, uint32_t objectFlag) : artFlag(artFlag), objectFlag(objectFlag) {}

    bool Has(const Art& art) const;
    bool Has(const Object3D& object) const;

    // Lists the object, and not its parts, unless it is so already. The art of placed artwork goes with it.
    void Plan(Art& art, bool on);
    void Plan(Object3D& object, bool on);
    int32_t Count() const { return art.Count() + objects.Count(); }
    bool IsComplete() const { return !isIncomplete; }

    void Flip() const;
    int FlipUnless(int failure) const; // answers the failure

private:
    const uint32_t artFlag;
    const uint32_t objectFlag;
    PtrList<Art> art;
    PtrList<Object3D> objects;
    bool isIncomplete = false;
};
