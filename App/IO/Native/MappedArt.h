#pragma once

#include <cstdint>
#include <memory>

class ArtList;
class Matrix4;
class PaintAttributeTable;
class Surface3D;

// A surface has its art twice, as it was drawn and as it is shown, and a document has it once. That of a mesh is
// stored in the units of artwork, which do not change when the mesh is made anew with other patches; old versions have
// it in the mesh's parameters. The matrix is that of the surface's object. Both run inside a FailureTrap.

// Of a surface that has art: as it was drawn, unless that would look different when it is read.
std::unique_ptr<ArtList> StoredArtOf(const Surface3D& surface, const Matrix4& matrix, int32_t version,
                                     PaintAttributeTable& attributes);

// Makes both lists of any surface from the one that was read into it, if there is one.
void ShowStoredArt(Surface3D& surface, const Matrix4& matrix, int32_t version, PaintAttributeTable& attributes);
