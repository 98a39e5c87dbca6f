#pragma once

#include "App/Art/Lists/ArtList.h"
#include "App/Geometry/Matrix4.h"

#include <cstdint>
#include <memory>
#include <optional>

class PaintAttributeTable;
class Surface3D;

// A surface has its art twice, as it was drawn and as it is shown, and a document has it once. That of a mesh is
// stored in the units of artwork, which do not change when the mesh is made anew with other patches; old versions have
// it in the mesh's parameters. The matrix is that of the surface's object. These run inside a FailureTrap.

enum class MeshArtUnits {
    kParameters,
    kEven, // of artwork, with each patch taken for even
    kDrawn,
};

struct StoredMappedArt {
    std::unique_ptr<ArtList> art;
    std::optional<Matrix4> drawnAt; // the object's matrix then, where its strokes are shown wider or narrower now
};

// Of a surface that has art: as it was drawn, unless that would look different when it is read.
StoredMappedArt StoredArtOf(const Surface3D& surface, const Matrix4& matrix, int32_t version,
                            PaintAttributeTable& attributes);

// Whether its art lies elsewhere in units that take each patch for even.
bool HasPacedArt(const Surface3D& surface, const Matrix4& matrix);

// Makes both lists of any surface from the one that was read into it, if there is one.
void ShowStoredArt(Surface3D& surface, const Matrix4& matrix, const std::optional<Matrix4>& drawnAt, MeshArtUnits units,
                   PaintAttributeTable& attributes);
