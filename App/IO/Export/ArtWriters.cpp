#include "App/Art/Groups/ShownBounds.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Art/Text/ArtText.h"
#include "App/Art/UserInterface.h"
#include "App/Geometry/Saturate.h"
#include "App/IO/Export/PsOutput.h"
#include "App/Scene/MeshGeometry/PollRenderCancel.h"
#include "App/System/ScopedValue.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr uint32_t kArtTextAsOutlines = kArtCompoundMember; // what that bit says of a text
constexpr float kFar = 1e9f;                                // points; no page reaches so far

// A stroke that leaves segments out, as the renderer makes them where something hides an edge.
bool IsPartlyStroked(const Art* art)
{
    return art->GetType() == kTypeArtPath && (art->flags & (kArtStroked | kArtGuide)) == kArtStroked &&
           (static_cast<const ArtPath*>(art)->path.flags & kPathHasNoStroke);
}

class ArtWriter {
public:
    ArtWriter(PsOutput& output, const PaintAttributeTable* attributes) : output(output), attributes(attributes) {}

    void Write(const Art& art);

private:
    void WritePaint(const Art& art);
    void WriteState(const Art& art) { output.WriteArtState(art.flags | textState); }
    void WritePath(const ArtPath& path, uint32_t flags);
    void WritePartlyStrokedPath(const Path2D& contour, bool isFilled);
    void WriteStrokeRuns(const Path2D& contour);
    void WritePaintOperator(uint32_t flags, bool closed);
    void WriteCompound(const ArtCompound& compound);
    void WriteGroup(const ArtComplex& group);
    void WriteText(const ArtText& text);
    void WritePicture(const RasterArt& picture);
    IntRect PixelsToWrite(const RasterData& image, const Matrix4& matrix) const;

    PsOutput& output;
    const PaintAttributeTable* const attributes;
    uint32_t textState = 0;                    // of the text whose outlines are being written
    Rect2D shown = {-kFar, -kFar, kFar, kFar}; // by the masks that what is being written lies behind
};

void ArtWriter::Write(const Art& art)
{
    userInterface->SpinBusyCursor();
    PollRenderCancel(); // one group may be the whole page
    output.WriteArtNote(art.GetName());
    switch (art.GetType()) {
    case kTypeArtPath:
        return WritePath(static_cast<const ArtPath&>(art), art.flags);
    case kTypeArtCompound:
        return WriteCompound(static_cast<const ArtCompound&>(art));
    case kTypeArtText:
        return WriteText(static_cast<const ArtText&>(art));
    case kTypeRasterArt:
        return WritePicture(static_cast<const RasterArt&>(art));
    default:
        return WriteGroup(static_cast<const ArtComplex&>(art));
    }
}

void ArtWriter::WritePaint(const Art& art)
{
    if (attributes)
        output.SetPaintStyle((*attributes)[art.GetAttrIndex()], art.GetAttrIndex());
}

// --- Paths

// As if it had these flags.
void ArtWriter::WritePath(const ArtPath& path, uint32_t flags)
{
    const Path2D& contour = path.path;
    WritePaint(path);
    if (contour.flags & (kPathWinding1 | kPathWinding2))
        output.SetWinding(contour.flags & kPathWinding1 ? 1 : 0);
    if ((contour.flags & kPathHasNoStroke) && (flags & (kArtStroked | kArtMask | kArtGuide)) == kArtStroked)
        return WritePartlyStrokedPath(contour, flags & kArtFilled);

    WriteState(path);
    output.MoveTo(contour.start);
    output.WriteArtName(path.GetName());
    for (const Segment2D* segment : contour.segments)
        segment->WritePS(output);
    if (flags & kArtMask)
        output.Clip();
    else
        WritePaintOperator(flags, contour.IsClosed());
    output.NewLine();
}

void ArtWriter::WritePaintOperator(uint32_t flags, bool closed)
{
    if (flags & kArtGuide)
        output.BeginGuide();
    if ((flags & kArtPainted) == kArtPainted)
        output.FillStroke(closed);
    else if (flags & kArtStroked)
        output.Stroke(closed);
    else if (flags & kArtFilled)
        output.Fill(closed);
    else
        output.NoPaint(closed);
    if (flags & kArtGuide)
        output.EndGuide();
}

void ArtWriter::WritePartlyStrokedPath(const Path2D& contour, bool isFilled)
{
    if (!isFilled)
        return WriteStrokeRuns(contour);
    output.BeginClipGroup(nullptr, false);
    contour.WritePostScript(output);
    output.Fill(contour.IsClosed());
    output.NewLine();
    WriteStrokeRuns(contour);
    output.EndClipGroup(false);
}

void ArtWriter::WriteStrokeRuns(const Path2D& contour)
{
    const int32_t count = contour.segments.Count();
    const auto isStroked = [&](int32_t i) {
        return i >= 0 && i < count && !(contour.segments[i]->flags & kSegNoStroke);
    };
    for (int32_t i = 0; i < count; ++i) {
        if (!isStroked(i))
            continue;
        if (!isStroked(i - 1))
            output.MoveTo(contour.GetAnchor(i));
        contour.segments[i]->WritePS(output);
        if (!isStroked(i + 1)) {
            output.Stroke(false);
            output.NewLine();
        }
    }
}

// --- Containers

// Strokes with gaps can't be part of a compound. They follow it, and a group holds both.
void ArtWriter::WriteCompound(const ArtCompound& compound)
{
    if (compound.children.IsEmpty())
        return;
    const bool isSplit = std::ranges::any_of(compound.children, IsPartlyStroked);
    if (isSplit)
        output.BeginClipGroup(compound.GetName(), false);
    output.BeginCompound(compound.GetName());
    WritePaint(compound);
    for (const Art* child : compound.children) {
        if (IsPartlyStroked(child))
            WritePath(*static_cast<const ArtPath*>(child), child->flags & ~kArtStroked);
        else
            Write(*child);
    }
    output.EndCompound();
    if (!isSplit)
        return;
    for (const Art* child : compound.children)
        if (IsPartlyStroked(child))
            WritePath(*static_cast<const ArtPath*>(child), child->flags & ~kArtFilled);
    output.EndClipGroup(false);
}

// Its end may bring back the paint of its beginning.
void ArtWriter::WriteGroup(const ArtComplex& group)
{
    if (group.children.IsEmpty())
        return;
    const bool clips = group.flags & kArtMask;
    output.BeginClipGroup(group.GetName(), clips);
    const ScopedValue withinGroup(shown, shown);
    for (const Art* child : group.children) {
        Write(*child);
        if (clips && IsMaskOutline(*child))
            shown = Clipped(shown, child->Bounds());
    }
    output.EndClipGroup(clips);
    if (clips || group.GetType() != kTypeArtText)
        output.ResetPaintState();
}

// --- Text and pictures

void ArtWriter::WriteText(const ArtText& text)
{
    const ScopedValue state(textState, text.flags & kArtLockedOrHidden);
    const WriteMode mode = output.GetMode();
    if (mode == kWritePrint || mode == kWriteNative9 || (mode != kWriteNative && (text.flags & kArtTextAsOutlines)))
        return WriteGroup(text);
    WritePaint(text);
    WriteState(text);
    output.WriteText(text.buffer, text.textFont, text.textMatrix, text.flags & kArtStroked, text.flags & kArtFilled,
                     text.GetName());
}

// At least one, so that the picture stays one. The ends are shares of the length.
static std::pair<int32_t, int32_t> PixelsBetween(float from, float to, int32_t length)
{
    const int32_t first = std::max(std::min(SaturatingInt(std::floor(from * length)), length - 1), 0);
    return {first, std::min(std::max(SaturatingInt(std::ceil(to * length)), first + 1), length)};
}

// A surface that others cut into pieces shows the same picture in each of them. Written whole every time, a photo would
// make the file as many times as large.
IntRect ArtWriter::PixelsToWrite(const RasterData& image, const Matrix4& matrix) const
{
    constexpr float kEdge = 4; // points; who shows the file small takes colours from so far beyond the edge of a mask
    if (!image.isRendered || output.IsInDocument())
        return {0, 0, image.Width(), image.Height()};
    Matrix4 toSquare = matrix;
    toSquare.Invert();
    Rect2D seen = shown;
    seen.Inset(-kEdge, -kEdge);
    seen.Transform(toSquare);
    const auto [left, right] = PixelsBetween(seen.x0, seen.x1, image.Width());
    const auto [top, bottom] = PixelsBetween(-seen.y1, -seen.y0, image.Height());
    return {left, top, right, bottom};
}

// In files the rows always run down from the origin of the matrix.
void ArtWriter::WritePicture(const RasterArt& picture)
{
    Matrix4 rowsDown;
    rowsDown.Scale(1, picture.imageKind == 1 ? -1 : 1, 1);
    if (!picture.raster)
        return;
    WriteState(picture);
    const Matrix4 matrix = rowsDown * picture.imageMatrix;
    output.WriteImage(*picture.raster, PixelsToWrite(*picture.raster, matrix), matrix, picture.resolution,
                      picture.GetName());
    if (!(picture.flags & kArtStroked))
        return;
    output.MarkPictureStroke();
    WritePath(picture, kArtStroked);
}

} // namespace

void Art::WriteLM(PsOutput& output, const PaintAttributeTable* attributes) const
{
    ArtWriter(output, attributes).Write(*this);
}

void ArtList::WriteLM(PsOutput& output, const PaintAttributeTable* attributes) const
{
    for (const Art* art : *this)
        art->WriteLM(output, attributes);
}
