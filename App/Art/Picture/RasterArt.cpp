/*
 * Keeps a placed picture's outline, matrix and shared pixels in step. RegisterRaster adds a
 * reference to pixels that others may hold, ReplaceRaster takes over one that its caller already
 * has, and the destructor gives back the one still held. Changes of geometry go through ArtPath
 * for the outline and are then repeated on imageMatrix, which DrawToPort turns into the port's
 * fixed-point form.
 */
#include "App/Art/Picture/RasterArt.h"

#include "App/Art/FreeObjects.h"
#include "App/Art/Lists/ArtList.h"
#include "App/Art/Picture/RasterArtList.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Art/Picture/ResamplePixels.h"
#include "App/Art/PointMapping.h"
#include "App/Geometry/Fixed.h"
#include "App/Geometry/View/GfxPort.h"
#include "Graphics/Raster/Matrix.h"

#include <algorithm>
#include <memory>

RasterArt::RasterArt(const Point2D& start) : Pooled(start)
{
    flags |= kArtRaster;
}

RasterArt::~RasterArt()
{
    LeaveRasterArtList(*this);
    if (raster)
        raster->Release();
    delete mapOutline;
}

ArtPath* RasterArt::NewInstance() const
{
    return new RasterArt;
}

ArtPath* RasterArt::NewInstanceAt(const Point2D& start) const
{
    return new RasterArt(start);
}

ArtPath* RasterArt::NewPiece() const
{
    auto* const piece = static_cast<RasterArt*>(ArtPath::NewPiece());
    if (piece) {
        piece->imageMatrix = imageMatrix;
        piece->resolution = resolution;
        piece->RegisterRaster(raster);
    }
    return piece;
}

void RasterArt::RegisterRaster(RasterData* data)
{
    if (!data)
        return;
    if (!raster)
        EnterRasterArtList(*this);
    // The new reference comes first: if data is the raster already held, releasing it before could
    // free it.
    data->AddReference();
    ReplaceRaster(data);
}

// Takes the reference over.
void RasterArt::ReplaceRaster(RasterData* data)
{
    if (raster)
        raster->Release();
    raster = data;
}

// --- Copies

Art* RasterArt::Clone() const
{
    return CopyPictureTo(ArtPath::Clone());
}

Art* RasterArt::Duplicate() const
{
    return CopyPictureTo(ArtPath::Duplicate());
}

// Null when the copy is, or can't be completed.
Art* RasterArt::CopyPictureTo(Art* made) const
{
    // Owned here until it is complete, so that a copy that fails the test below is deleted.
    std::unique_ptr<RasterArt> copy(static_cast<RasterArt*>(made));
    if (!copy)
        return nullptr;
    copy->mapBounds = mapBounds;
    std::copy_n(placement, 2, copy->placement);
    copy->imageMatrix = imageMatrix;
    copy->resolution = resolution;
    copy->RegisterRaster(raster);
    if (mapOutline)
        copy->SetMapOutline(*mapOutline);
    if (!copy->GetName())
        copy->SetName(GetName());
    // An outline or a name that could not be copied shows as present here and missing in the copy.
    const bool isComplete = !mapOutline == !copy->mapOutline && !GetName() == !copy->GetName();
    return isComplete ? copy.release() : nullptr;
}

int RasterArt::CopySelectedInto(ArtList& destination, bool onlyFree) const
{
    return !IsSelected() || (onlyFree && !IsFree(*this)) ? 0 : destination.AppendNew(Clone());
}

int RasterArt::CopyUnselectedInto(ArtList& destination, bool skipLocked) const
{
    return IsSelected() || (skipLocked && IsLocked()) ? 0 : destination.AppendNew(Clone());
}

void RasterArt::SetMapOutline(const Path2D& outline)
{
    // Cloned before the old one goes, since outline may be the very one held now.
    Path2D* const copy = outline.Clone();
    delete mapOutline;
    mapOutline = copy;
}

// --- Geometry. A picture moves as a whole, whatever points of its outline are selected.

void RasterArt::Transform(const Matrix4& matrix, bool selectedOnly)
{
    if (selectedOnly && !IsFree(*this))
        return;
    // Passing false moves the outline as a whole, as the matrix cannot follow single points.
    ArtPath::Transform(matrix, false);
    imageMatrix *= matrix;
}

void RasterArt::Translate(const Point2D& vector, bool selectedOnly)
{
    if (selectedOnly && !IsFree(*this))
        return;
    ArtPath::Translate(vector, false);
    imageMatrix.Translate(vector.x, vector.y, 0);
}

void RasterArt::Scale(const Point2D& factors)
{
    ArtPath::Scale(factors);
    imageMatrix.Scale(factors.x, factors.y, 1);
}

// The picture keeps its place in the outline's bounds. What has no extent keeps its scale.
static double Stretch(double before, double after)
{
    return before != 0 ? after / before : 1;
}

void RasterArt::MapPoints(PointMapping& mapping)
{
    const bool bends =
        raster && raster->pixels && raster->bitsPerPixel == 32 && (mapping.BendsAlong(0) || mapping.BendsAlong(1));
    // A matrix cannot bend, so under a bending mapping the pixels themselves are redone: set
    // upright here, resampled at the end. Where a step yields null, the pixels stay as they are.
    if (RasterData* const upright = bends ? NewUprightPixels(*raster, imageMatrix) : nullptr)
        ReplaceRaster(upright);
    const Rect2D before = path.GetBounds();
    ArtPath::MapPoints(mapping);
    const Rect2D after = path.GetBounds();

    // The corner (x0, y1) goes to the origin, the picture is scaled there, and the corner goes to
    // its new place. If x from 10 to 30 becomes 5 to 45, the stretch is 2, and the middle at 20
    // goes to 10, 20 and then 25, the middle again.
    imageMatrix.Translate(-before.x0, -before.y1, 0);
    imageMatrix.Scale(Stretch(before.x1 - before.x0, after.x1 - after.x0),
                      Stretch(before.y1 - before.y0, after.y1 - after.y0), 1);
    imageMatrix.Translate(after.x0, after.y1, 0);

    if (bends && IsUpright(imageMatrix))
        if (RasterData* const resampled = ResamplePixels(*raster, mapping, before, after))
            ReplaceRaster(resampled);
}

// --- Painting

int RasterArt::DrawToPort(GfxPort& port, PaintAttributeTable& attributes, DrawMode& mode, ViewMapping* guides)
{
    if (!raster || !raster->pixels || (flags & kArtHidden) || (port.selectedOnly && !IsSelected()))
        return 0;
    const float* const m = imageMatrix.m;
    const bool fromFirstRow = imageKind == 1;
    // Unless the matrix takes the first row to its origin, the origin steps back by the second
    // axis: with m[5] = 100 and m[13] = 300, y becomes 200.
    const double x = fromFirstRow ? m[12] : static_cast<double>(m[12]) - m[4];
    const double y = fromFirstRow ? m[13] : static_cast<double>(m[13]) - m[5];
    const PVXFixedMatrix matrix = {FixedFromDouble(m[0]), FixedFromDouble(m[1]), FixedFromDouble(m[4]),
                                   FixedFromDouble(m[5]), FixedFromDouble(x),    FixedFromDouble(y)};
    if (port.DrawImage(*raster, matrix, imageKind))
        return kPainted;
    // When the port does not draw the image, a paint pass strokes the outline in its place. The
    // mode is passed by reference, so a local one keeps the caller's unchanged.
    DrawMode strokes = kDrawStrokes;
    return mode == kDrawPaint ? ArtPath::DrawToPort(port, attributes, strokes, guides) : 0;
}
