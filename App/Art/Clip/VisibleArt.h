#pragma once

#include "App/Art/Paths/ArtPath.h"
#include "App/System/OwningList.h"

#include <functional>
#include <memory>

class ArtCompound;
class FaceRecord;
class FaceRecordList;

// What masks leave visible of art, in its order: objects as they are, which stay where they belong, and new
// ones in place of those that were cut. All of this runs inside a FailureTrap.
class VisibleArt {
public:
    void Keep(Art& art) { all.Append(&art); }
    void Add(Art* piece); // takes it over
    // Keeps the object, which gets the contour of the other one when all is handed over. Takes that one over.
    void KeepAs(ArtPath& art, ArtPath* shape);

    // Hands everything to the receiver, which is empty. Kept objects have kArtTaken until somebody takes them.
    void MoveTo(PtrList<Art>& receiver);

private:
    PtrList<Art> all;
    OwningList<Art> pieces; // of them
    PtrList<ArtPath> reshaped;
    OwningList<ArtPath> shapes; // one for each of these
};

// A face as art: one path, or a compound of its outline and its holes.
Art* NewFaceArt(const FaceRecord& face, const std::function<ArtPath*(const Path2D& contour)>& newPath);

// Its outline and its holes, as contours of the compound.
void AddFace(ArtCompound& compound, const FaceRecord& face,
             const std::function<ArtPath*(const Path2D& contour)>& newPath);
// All faces as one compound.
std::unique_ptr<ArtCompound> NewFacesArt(const FaceRecordList& faces,
                                         const std::function<ArtPath*(const Path2D& contour)>& newPath);
