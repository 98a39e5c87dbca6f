/*
 * Manages the artwork lists that a surface holds on its two sides, and works out where that
 * artwork lies in map space. Replacing or dropping a held list goes through Hold, which keeps the
 * reference counts right. CopyArtFrom duplicates the lists, while CloneSharingArt lets two
 * surfaces hold the same ones, so art added to a shared list shows on both. The map space methods
 * at the end read artB[0] alone.
 */
#include "App/Art/Lists/ArtList.h"
#include "App/Geometry/Matrix4.h"
#include "App/Scene/MappedArtPicture.h"
#include "App/Scene/Surfaces/ArtListCopies.h"
#include "App/Scene/Surfaces/Surface3D.h"

#include <algorithm>
#include <memory>
#include <utility>

using ListsBySide = ArtList* [kSides];

static bool IsSide(int side)
{
    return side >= 0 && side < kSides;
}

// Holds the list, which may be null, in place of the one before.
static ArtList* Hold(ArtList*& held, ArtList* list)
{
    // The new reference comes before the old one is released. Setting the list that is already
    // held then takes its count from 1 to 2 and back, where the other order would destroy it.
    if (list)
        list->AddReference();
    if (ArtList* const before = std::exchange(held, list))
        before->Release();
    return list;
}

static int AddArt(ListsBySide& lists, int side, Art* art, int (ArtList::*add)(Art*))
{
    if (!IsSide(side))
        return kBadSide;
    if (lists[side])
        return (lists[side]->*add)(art);
    std::unique_ptr<ArtList> list(new ArtList);
    // The list goes into its slot only once the art is in it. On failure the slot stays null and
    // unique_ptr deletes the list.
    if (!list || list->Append(art))
        return 1;
    lists[side] = list.release();
    return 0;
}

// False without memory.
static bool CopyList(ArtList*& held, const ArtList* source)
{
    ArtList* const copy = source ? ArtListCopies::CopyOf(*source) : nullptr;
    // The copy comes with a reference of its own and Hold adds a second. Releasing one leaves just
    // that of the slot.
    if (copy)
        Hold(held, copy)->Release();
    // A null source is no failure; what was held then stays.
    return copy || !source;
}

int Surface3D::AddArtB(Art* art, int side)
{
    return AddArt(artB, side, art, &ArtList::Append);
}

int Surface3D::AddArtA(Art* art, int side)
{
    return AddArt(artA, side, art, &ArtList::Append);
}

int Surface3D::PrependArtA(Art* art, int side)
{
    return AddArt(artA, side, art, &ArtList::Prepend);
}

int32_t Surface3D::CountArt(int side) const
{
    if (!IsSide(side))
        return 0;
    return (artA[side] ? artA[side]->Count() : 0) + (artB[side] ? artB[side]->Count() : 0);
}

ArtList* Surface3D::SetArtB(ArtList* list, int side)
{
    return Hold(artB[side], list);
}

ArtList* Surface3D::SetArtC(ArtList* list, int side)
{
    return Hold(artC[side], list);
}

void Surface3D::ReplaceArtB0(PtrList<ArtList>& lists)
{
    // The surfaces have to come in the order in which their lists were collected, as each takes
    // the next entry.
    SetArtB(lists.Current(), 0);
    lists.StepCursor();
}

int Surface3D::CopyArtFrom(const Surface3D& other)
{
    for (int side = 0; side < kSides; side++) {
        if (!CopyList(artA[side], other.artA[side]) || !CopyList(artB[side], other.artB[side]))
            return 1;
        // The placement and the matrix belong to the artwork, so they come along only where there
        // is some.
        if (other.artB[side]) {
            mapOffset = other.mapOffset;
            mapScale = other.mapScale;
            drawnAt = other.drawnAt;
        }
        if (!CopyList(artC[side], other.artC[side]))
            return 1;
    }
    return 0;
}

Surface3D* Surface3D::CloneSharingArt() const
{
    Surface3D* const copy = CloneGeometry();
    for (int side = 0; copy && side < kSides; side++) {
        Hold(copy->artA[side], artA[side]);
        Hold(copy->artB[side], artB[side]);
        Hold(copy->artC[side], artC[side]);
    }
    return copy;
}

void Surface3D::ReleaseArtA()
{
    for (ArtList*& list : artA)
        Hold(list, nullptr);
}

void Surface3D::ReleaseAllArt()
{
    ReleaseArtA();
    for (int side = 0; side < kSides; side++) {
        SetArtB(nullptr, side);
        SetArtC(nullptr, side);
    }
}

// --- Map space

bool Surface3D::GetArtBounds(Rect2D& out) const
{
    if (!artB[0] || artB[0]->IsEmpty())
        return false;
    Rect2D covered;
    artB[0]->GetBounds(covered, false, nullptr);
    // The artwork of a patch mesh is in map space already; elsewhere the offset and the scale
    // bring it there.
    if (!IsPatchMesh()) {
        Matrix4 placement;
        placement.Translate(mapOffset.x, mapOffset.y, 0);
        placement.Scale(mapScale.x, mapScale.y, 1);
        covered.Transform(placement);
    }
    const Rect2D area = GetMapArea();
    const auto clamp = [&](const Point2D& p) {
        return Point2D(std::clamp(p.x, area.x0, area.x1), std::clamp(p.y, area.y0, area.y1));
    };
    // Artwork wholly outside the area collapses onto its border: with an area from 0 to 100, art
    // from 120 to 150 becomes 100 to 100, and the test below answers false.
    covered = {clamp(covered.MinCorner()), clamp(covered.MaxCorner())};
    if (covered.x0 == covered.x1 || covered.y0 == covered.y1)
        return false;
    out = covered;
    return true;
}

RasterArt* Surface3D::RasterizeMappedArt(const Rect2D& rect, int32_t width, int32_t height,
                                         PaintAttributeTable& attributes) const
{
    const Point2D scale = IsPatchMesh() ? Point2D(1, 1) : mapScale;
    const Point2D offset = IsPatchMesh() ? Point2D() : mapOffset;
    // The size has to be checked before it is narrowed to 16 bits below.
    if (!CanBePictured(rect, width, height) || scale.x == 0 || scale.y == 0)
        return nullptr;
    ArtList none;
    ArtList& art = artB[0] ? *artB[0] : none;
    return art.RenderToRaster(rect, static_cast<int16_t>(width), static_cast<int16_t>(height), attributes, scale,
                              offset);
}
