/*
 * Flattens a drawing or a scene into one list of words with numbers, so that two of them can be
 * compared without matching objects to each other. The constructors walk the content in a fixed
 * order, and the write mode and version decide which parts enter the list. FirstDifference then
 * compares two lists entry by entry. Both digests need the same mode and version, since otherwise
 * their entries don't line up. What must match exactly goes into the word; what may differ by
 * rounding goes into the number.
 */
#include "Tests/App/IO/ContentDigest.h"

#include "App/Art/Picture/RasterArt.h"
#include "App/Art/Picture/RasterData.h"
#include "App/Art/RefExtension.h"
#include "App/Art/Text/ArtText.h"
#include "App/Scene/ArtExtension.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/ParamExtension.h"
#include "App/Scene/Surfaces/Polygon3D.h"
#include "App/Scene/Surfaces/Region3D.h"

#include <cmath>

// The version keeps its default of 0 here, so the parts that ask for a later one, such as the
// stroke style in AddAttribute, stay out. The attribute table is read during construction only;
// comparing needs just the entries.
ContentDigest::ContentDigest(const Drawing2D& drawing, WriteMode mode) : attributes(drawing.attributes), mode(mode)
{
    AddArt(drawing.art.get());
}

ContentDigest::ContentDigest(const Document3D& document, int32_t version)
    : attributes(document.attributes),
      mode(version > 9 ? kWriteNative : kWriteNative9),
      version(version)
{
    for (const IntRect& rect : {document.pageRect, document.printRect})
        for (const int32_t side : {rect.left, rect.top, rect.right, rect.bottom})
            Add("page", version > 9 ? side : 0);
    AddCamera(document.camera);
    // Lights of other kinds leave no entry, so a difference in them goes unnoticed.
    for (const Light* light : document.lights)
        if (light->kind == kLightInfinite) {
            // The large factor makes the fixed part of the tolerance meaningless and leaves the
            // relative one. A component of 0.001 becomes 1e6, which may be off by about 10, or one
            // part in 100,000; unscaled, 0.002 would pass as the same.
            Add("light", light->direction * 1e9f);
            Add("light colour", light->color);
        }
    for (const Object3D* object : document.scene.children)
        AddObject(*object);
}

std::string ContentDigest::FirstDifference(const ContentDigest& other) const
{
    const auto isSame = [](const Entry& a, const Entry& b) {
        // Near zero the fixed part decides, for large numbers the relative one: 1000 may differ by
        // 0.012. A NaN differs from everything, another NaN included.
        return a.word == b.word && std::fabs(a.number - b.number) <= 2e-3 + 1e-5 * std::fabs(a.number);
    };
    // Stops at the end of the shorter list, so reaching an end means equality only when the sizes
    // agree too.
    const auto [mine, theirs] = std::ranges::mismatch(entries, other.entries, isSame);
    if (mine == entries.end() || theirs == other.entries.end())
        return entries.size() == other.entries.size() ? "" : "one ends early";
    // The position counts from zero. When an entry is missing on one side, what is reported is the
    // first pair that no longer fits, which can come later than the gap.
    return "entry " + std::to_string(mine - entries.begin()) + ": " + mine->word + " " + std::to_string(mine->number) +
           " became " + theirs->word + " " + std::to_string(theirs->number);
}

// --- Values

void ContentDigest::Add(const std::string& word, const Point2D& point)
{
    Add(word, point.x);
    Add(word, point.y);
}

void ContentDigest::Add(const std::string& word, const Vector3& point)
{
    Add(word, Point2D(point.x, point.y));
    Add(word, point.z);
}

void ContentDigest::Add(const std::string& word, const Matrix4& matrix)
{
    for (const float element : matrix.m)
        Add(word, element);
}

// The fields of documents lose parentheses without a partner, and art is given a name where it has none.
void ContentDigest::AddName(const char* name, bool isOfDocument)
{
    // Null and empty names are the same. In a document "a(b)" counts as "ab", while art keeps its
    // parentheses.
    std::string text = name ? name : "";
    std::erase_if(text,
                  [isOfDocument](char character) { return isOfDocument && (character == '(' || character == ')'); });
    // The name is part of the word, so the tolerance for numbers doesn't apply to it. A name that
    // starts with "kind" counts as none, which lets art without a name match art that was given
    // one.
    Add("name " + (text.starts_with("kind") ? "" : text));
}

void ContentDigest::AddColor(const ColorValue& color, bool isOfDocument)
{
    Add("colour", color.kind);
    for (const float value : {color.c, color.m, color.y, color.k, color.tint})
        Add("ink", value);
    AddName(color.GetName(), isOfDocument);
}

void ContentDigest::AddStrokeStyle(const PaintAttribute& paint)
{
    Add("ends", Point2D(paint.lineCap, paint.lineJoin));
    Add("stroke", Vector3(paint.lineWidth, paint.miterLimit, paint.flatness));
    Add("dash phase", paint.DashPhase());
    // The number of dashes has no entry of its own; a longer or shorter pattern shows because the
    // entries after it shift.
    for (int32_t i = 0; i < paint.DashCount(); ++i)
        Add("dash", paint.DashLengths()[i]);
}

void ContentDigest::AddAttribute(const PaintAttribute& paint)
{
    AddColor(paint.fillColor, true);
    AddColor(paint.strokeColor, true);
    Add("reflection", Vector3(paint.ka, paint.kd, paint.ks));
    Add("shading", Vector3(paint.Sp, paint.GetShader(), paint.GetBlends()));
    if (version > 9) {
        AddColor(paint.shadeColor, true);
        AddStrokeStyle(paint);
    }
}

// --- Art

void ContentDigest::AddArt(const ArtList* list)
{
    // A missing list and an empty one give the same entry, a count of zero.
    Add("list", list ? list->Count() : 0);
    for (int32_t i = 0; list && i < list->Count(); ++i)
        AddArt(*(*list)[i]);
}

void ContentDigest::AddArt(const Art& art)
{
    const bool isText = art.GetType() == kTypeArtText;
    // In this mode text counts as a group: the group's type is entered, and the walk goes on to
    // the text's children instead of its font and characters.
    const int type = isText && mode == kWriteNative9 ? kTypeArtGroup : art.GetType();
    Add("art", type);
    Add("mask or guide", art.flags & (kArtMask | kArtGuide));
    if (mode == kWriteNative)
        AddName(art.GetName(), false);
    // Pictures leave before AddPaint, so their painting flags and attributes aren't compared.
    if (type == kTypeRasterArt)
        return AddPicture(static_cast<const RasterArt&>(art));
    if (type != kTypeArtGroup)
        AddPaint(art);
    // The type decides the cast, and the last branch takes whatever is left as ArtComplex. A new
    // type without children needs a branch of its own before it.
    if (type == kTypeArtPath)
        AddContour(static_cast<const ArtPath&>(art).path);
    else if (type == kTypeArtText)
        AddText(static_cast<const ArtText&>(art));
    else
        AddArt(&static_cast<const ArtComplex&>(art).children);
}

void ContentDigest::AddPaint(const Art& art)
{
    const PaintAttribute& paint = attributes[art.GetAttrIndex()];
    Add("painted", art.flags & kArtPainted);
    // The native mode compares the whole attribute, even inks that the flags leave unused. The
    // other modes compare an ink only where the art is filled or stroked with it.
    if (mode == kWriteNative)
        return AddAttribute(paint);
    if (art.flags & kArtFilled)
        AddColor(paint.fillColor, false);
    if (art.flags & kArtStroked) {
        AddColor(paint.strokeColor, false);
        AddStrokeStyle(paint);
    }
}

void ContentDigest::AddContour(const Path2D& contour)
{
    const bool isFile = mode <= kWriteLM6; // whose frame gives its first path a direction
    Add("contour", contour.flags & (kPathClosed | kPathWinding1 | (isFile ? 0u : kPathWinding2)));
    Add("start", contour.start);
    for (const Segment2D* segment : contour.segments) {
        Add("segment", segment->GetType());
        // The last segment's corner flag is left out. The index is safe from an empty contour,
        // because the loop body doesn't run for one.
        if (segment != contour.segments[contour.segments.Count() - 1])
            Add("corner", segment->flags & kSegCorner);
        // Three points are taken from lines as well as curves, so the number of entries for a
        // segment doesn't depend on its type.
        for (int point = 0; point < 3; ++point)
            Add("point", segment->GetPoint(point));
    }
}

void ContentDigest::AddText(const ArtText& text)
{
    // The font's name is the word and must match exactly; its size is a number with tolerance.
    Add(text.textFont.GetPostScriptName(), text.textFont.GetSize());
    Add("horizontal", text.buffer.IsHorizontal());
    Add("text matrix", text.textMatrix);
    for (const TextChar* character : text.buffer.Characters())
        Add("character " + std::to_string(character->code), character->tracking);
    const Rect2D bounds = text.Bounds();
    // Dividing by 100 widens the tolerance for the bounds: a difference of 0.002 in the entry is
    // 0.2 in the text's own units.
    Add("outlines", Vector3(text.children.Count(), bounds.x0 / 100, bounds.y1 / 100));
}

void ContentDigest::AddPicture(const RasterArt& picture)
{
    const RasterData& image = *picture.raster;
    Add("picture", Vector3(image.Width(), image.Height(), image.colourMode));
    Add("picture matrix", picture.imageMatrix);
    for (int32_t y = 0; y < image.Height(); ++y)
        for (int32_t i = 0; i < image.Width() * image.bitsPerPixel / 8; ++i)
            Add("sample", image.pixels[y * image.rowBytes + i]);
}

// --- Scenes

void ContentDigest::AddCamera(const Camera& camera)
{
    for (const Vector3& point : {camera.GetEye(), camera.GetTarget(), camera.GetUp()})
        Add("camera", point);
    Add("lens", Vector3(camera.GetPerspectiveAngle(), camera.GetNearDistance(), camera.GetFar()));
    Add("view", Point2D(camera.GetViewAngles().horizontal, camera.GetViewAngles().vertical));
    if (version > 9)
        Add("field", Vector3(camera.GetViewSize(), camera.GetViewportWidth(), camera.GetCustomLens()));
    // Roll and named views enter from version 19 on, the field above from version 10 on.
    if (version < 19)
        return;
    Add("roll", camera.GetRoll());
    for (const NamedView* view : camera.GetViews()) {
        char name[NamedView::kNameSize];
        view->GetName(name);
        AddName(name, true);
        for (const float value : {view->GetA(), view->GetB(), view->GetC(), view->GetD()})
            Add("named view", value);
    }
}

void ContentDigest::AddObject(const Object3D& object)
{
    Add("object", object.GetType());
    Add("object flags", object.flags);
    if (version > 9) {
        AddName(object.GetName(), true);
        if (object.extension)
            AddExtension(*object.extension);
    }
    // For a group the matrix and bounds aren't entered, only its children and the entries above.
    if (object.GetType() == kTypeGGroup) {
        for (const Object3D* child : static_cast<const GGroup&>(object).children)
            AddObject(*child);
        // Marks where the children stop. Without it, a group's last child and an object that
        // follows the group would give the same list.
        return Add("group end");
    }
    Add("matrix", object.matrix);
    Add("bounds", object.bounds.min);
    Add("bounds", object.bounds.max);
    // Art objects are compared by the art that is in effect and not by their surfaces. Whatever is
    // neither a group nor this is cast to GObject.
    if (object.GetType() == kTypeArtGObject)
        return AddArt(static_cast<const ArtGObject&>(object).GetEffectiveArt());
    for (const Surface3D* surface : static_cast<const GObject&>(object).surfaces)
        AddSurface(*surface);
}

void ContentDigest::AddExtension(const ObjectExtension& extension)
{
    Add("extension", extension.kind);
    if (extension.kind == kGeneratorRevolve) {
        const auto& revolution = static_cast<const ArtExtension&>(extension);
        Add("revolution", Vector3(revolution.caps, revolution.angle, revolution.axisX));
        Add("axis", revolution.axisStart);
        Add("axis", revolution.axisEnd);
        // A replacement takes precedence over the profile, as memoryList does over artList below.
        // If neither exists, AddArt gets null and enters an empty list.
        AddArt((revolution.replacementProfile ? revolution.replacementProfile : revolution.profile).get());
    } else if (extension.kind == kGeneratorExtrude) {
        const auto& extrusion = static_cast<const RefExtension&>(extension);
        Add("extrusion", Vector3(extrusion.setting1, extrusion.setting2, extrusion.depth));
        AddArt((extrusion.memoryList ? extrusion.memoryList : extrusion.artList).get());
        if (extrusion.art)
            AddArt(*extrusion.art);
    } else {
        // The remaining kinds all land here and are read as ParamExtension, so a new kind with
        // another class needs its own branch.
        const auto& primitive = static_cast<const ParamExtension&>(extension);
        Add("primitive", primitive.value);
        Add("primitive", primitive.a);
        Add("primitive", primitive.b);
    }
}

void ContentDigest::AddOutline(const Path3D& outline)
{
    Add("outline", outline.start);
    for (const PathElem3D* knot : outline.knots)
        for (int point = 0; point < 3; ++point)
            Add(knot->IsCurve() ? "curve" : "line", knot->GetPoint(point));
}

void ContentDigest::AddSurface(const Surface3D& surface)
{
    // Flags stand in the word because they have to match bit for bit.
    Add("surface " + std::to_string(surface.flags), surface.GetType());
    if (version >= 19)
        AddName(surface.GetName(), true);
    AddAttribute(attributes[surface.attrIndex]);
    AddArt(surface.GetEffectiveArt(0));
    Add("map offset", surface.mapOffset);
    // Enters the reciprocal of the scale, so the tolerance applies to the size and not to the
    // scale, which is tiny for large sizes.
    Add("mapped size", Point2D(1 / surface.mapScale.x, 1 / surface.mapScale.y));
    if (surface.GetType() == kTypePolygon3D)
        for (const Vector3& vertex : static_cast<const Polygon3D&>(surface).Vertices())
            Add("vertex", vertex);
    else if (surface.GetType() == kTypeRegion3D) {
        const auto& region = static_cast<const Region3D&>(surface);
        Add("frame", region.GetFrame().up);
        Add("frame", region.GetFrame().across);
        AddOutline(region.outline);
        for (const Path3D* hole : region.holes)
            AddOutline(*hole);
    } else {
        Add("extent", surface.GetMapExtent());
        for (const BezierPatch* patch : static_cast<const PatMesh&>(surface).Patches()) {
            // Patches that differ in kPatchCoeffsValid alone count as equal.
            Add("patch " + std::to_string(patch->flags & ~kPatchCoeffsValid), patch->paramOrigin);
            // Pointers can't be compared between two documents, so a neighbour is known by its
            // parameter origin, and a missing one by (-1, -1).
            for (const BezierPatch* neighbour : patch->neighbours)
                Add("neighbour", neighbour ? neighbour->paramOrigin : Point2D(-1, -1));
            for (const Vector3& point : patch->controlPoints)
                Add("control point", point);
        }
    }
}
