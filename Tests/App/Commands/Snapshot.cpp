/*
 * Turns a document into a flat list of lines, each a text with numbers, so that two states can be
 * compared and the first difference named. The constructor walks the edited artwork or scene; the
 * Add methods call each other down through groups, solids, surfaces and art. Selection is gathered
 * in a string of its own, and broken invariants are noted in fault as the walk meets them. The
 * extent decides how strict this is: kWhole takes everything as held in memory, while the others
 * keep only what can be compared after a document was stored or drawn.
 */
#include "Tests/App/Commands/Snapshot.h"

#include "App/Art/Artwork.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/RefExtension.h"
#include "App/Art/Text/ArtText.h"
#include "App/Art/Text/TextToOutlines.h"
#include "App/Commands/CommandWindow.h"
#include "App/Scene/ArtExtension.h"
#include "App/Scene/Light.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Objects/Scene3D.h"
#include "App/Scene/Surfaces/Surface3D.h"
#include "App/System/ScopedValue.h"
#include "Tests/App/Art/ArtCheck.h"

#include <algorithm>
#include <cmath>
#include <ranges>
#include <sstream>

namespace {

std::string Head(const BaseObject& object, uint32_t flags)
{
    return std::to_string(object.GetType()) + " '" + (object.GetName() ? object.GetName() : "") + "' " +
           std::to_string(flags);
}

// One character each: not selected, fully selected, or selected in part.
char SelectionMark(const BaseObject& object)
{
    return !object.IsSelected() ? '-' : object.IsFullySelected() ? '*' : '+';
}

std::vector<float> Elements(const Matrix4& matrix)
{
    return {std::begin(matrix.m), std::end(matrix.m)};
}

std::vector<float> Corners(const BBox3D& box)
{
    return {box.min.x, box.min.y, box.min.z, box.max.x, box.max.y, box.max.z};
}

// As seen: outlines of strokes may be fitted anew, with other handles. What a path remembers of its bounds depends on
// where it was when it was asked for them.
Rect2D PlaceOf(const Path2D& contour)
{
    const std::unique_ptr<Path2D> fresh(contour.Clone());
    fresh->flags &= ~kPathAnyBoundsValid;
    return fresh->GetExactBounds();
}

// A picture covers its matrix, whatever its outline.
Rect2D PlaceOf(const Art& art)
{
    if (art.GetType() != kTypeRasterArt)
        return PlaceOf(static_cast<const ArtPath&>(art).path);
    const auto& picture = static_cast<const RasterArt&>(art);
    ArtPath frame;
    // The picture is a unit square, above or below the axis depending on its kind, which the
    // matrix carries to its place.
    frame.SetRectangle(0, 0, 1, picture.imageKind == 1 ? 1 : -1);
    frame.Transform(picture.imageMatrix, false);
    return frame.ExactBounds();
}

// A lone anchor's cap, or a solid that the six digits of a file hardly tell from a point.
bool IsSpeck(const BBox3D& box)
{
    // The limit grows with the distance from the origin, as a fixed number of digits gets coarser
    // there: at 500 it is 0.001 + 0.01 = 0.011.
    return (box.max - box.min).Length() < 0.001f + 0.00002f * box.max.Length();
}

// Documents hold the text of a label, and its letters come from the font again. Until then they follow the surface,
// which may have been stretched since.
void TypeAgain(ArtText& text, const PaintAttributeTable& attributes)
{
    // Without new letters the old ones stay as they are.
    const std::unique_ptr<ArtList> letters(TextToOutlines(text.textFont, attributes[text.attrIndex], text.buffer));
    if (!letters)
        return;
    // Fresh letters do not have the matrix of the text yet, so it is applied before they replace
    // the old ones.
    letters->TransformSelected(text.textMatrix, false);
    letters->SetAttrIndex(&attributes, text.attrIndex, false);
    text.children.DeleteAll();
    text.MoveAllFrom(*letters);
}

constexpr float kFourDecimals = 0.0001f;
constexpr float kLeastToSee = 0.05f; // points; what is hardly larger than the decimals may become a lone anchor

std::vector<float> Inks(const ColorValue& color)
{
    std::vector<float> inks = {color.c, color.m, color.y, color.k};
    // Only components that the kind of colour uses are kept: none, the first for gray, or all
    // four. Leftovers in the others would otherwise count as differences.
    inks.resize(color.kind == kColorNone ? 0 : color.kind == kColorGray ? 1 : inks.size());
    return inks;
}

} // namespace

Snapshot::Snapshot(CommandWindow& window, const PaintAttributeTable& attributes, Extent extent)
    : attributes(&attributes),
      extent(extent)
{
    if (extent == kWhole)
        lines.push_back({"current " + Paint(attributes.currentIndex), {}});
    if (const Artwork* const artwork = window.GetEditedArtwork()) {
        // Only art edited directly is asked for its selection; art inside a scene is added without
        // it.
        Add(&artwork->children, true);
        fault += FindFault(*artwork);
        return;
    }
    const Scene3D& scene = *window.GetEditedScene();
    for (const Light* light : *scene.lights)
        lines.push_back({"light", {light->position.x}});
    // Adds the children without the scene itself, whose own name, flags and matrix are not part of
    // the comparison.
    AddParts(scene);
}

// The paint becomes text, which is compared exactly. AddMaterial writes numbers instead where
// small deviations are allowed.
std::string Snapshot::Paint(int index)
{
    if (index < 0 || index >= attributes->Count())
        fault += "the attribute " + std::to_string(index) + " lies outside the table; ";
    const PaintAttribute& paint = (*attributes)[index];
    std::ostringstream text; // with the hash for all else
    text << " paint " << paint.Hash() << ' ' << paint.fillColor.c << ' ' << paint.fillColor.k << ' ' << paint.lineWidth
         << ' ' << paint.ka << ' ' << paint.kd << ' ' << paint.GetShader();
    return text.str();
}

// The index is not written, so the same paint at another place in the table counts as equal.
void Snapshot::AddMaterial(int index)
{
    if (extent == kWhole)
        return lines.push_back({Paint(index), {}});
    const PaintAttribute& paint = (*attributes)[index];
    for (const ColorValue* color : {&paint.fillColor, &paint.strokeColor, &paint.shadeColor})
        Add(*color);
    lines.push_back({"shader " + std::to_string(paint.GetShader()),
                     {paint.lineWidth, paint.ka, paint.kd, paint.ks, static_cast<float>(paint.Sp)},
                     kFourDecimals});
}

void Snapshot::Add(const ColorValue& color)
{
    lines.push_back({"color " + std::to_string(color.kind), Inks(color), kFourDecimals});
}

void Snapshot::Add(const Object3D& object)
{
    selection += SelectionMark(object);
    // The selection flags are masked out because the selection is compared separately, and content
    // must not differ just because something else is selected.
    lines.push_back({Head(object, object.flags & ~(kObjectSelected | kObjectFullySelected)), Elements(object.matrix)});
    if (extent != kWhole)
        std::erase_if(lines.back().text, [](char c) { return c == '(' || c == ')'; });
    AddRecord(object);
    AddParts(object);
    // Marks where the children stop. Without it, a child moved out of its group to the place right
    // behind it would give the same lines.
    lines.push_back({"end", {}});
}

void Snapshot::AddParts(const Object3D& object)
{
    if (object.GetType() == kTypeArtGObject) {
        // Art in a hidden object counts as hidden too. The former state returns at the end of this
        // block.
        const ScopedValue state(stateAround, object.IsHidden() ? kArtHidden : 0u);
        Add(static_cast<const ArtGObject&>(object).sourceArt);
        AddAsDrawn(static_cast<const ArtGObject&>(object).replacementArt);
    } else if (object.GetType() == kTypeGObject) {
        for (const Surface3D* surface : static_cast<const GObject&>(object).surfaces) {
            // Such tiny surfaces may be missing on one side after storing, so they are left out on
            // both.
            if (extent != kWhole && IsSpeck(surface->GetBounds()))
                continue;
            selection += SelectionMark(*surface);
            lines.push_back({Head(*surface, 0), Corners(surface->GetBounds())});
            AddMaterial(surface->attrIndex);
            lines.push_back(
                {"map", {surface->mapOffset.x, surface->mapOffset.y, surface->mapScale.x, surface->mapScale.y}});
            AddShownOn(*surface, object.matrix);
            AddAsDrawn(surface->artC[0]);
        }
    } else {
        const auto& children = static_cast<const GGroup&>(object).children;
        bool isAnySelected = false;
        // Starts with both bits, and each child removes those it lacks. A hidden and locked child
        // beside one that is only hidden leaves hidden, which the group must then have. An empty
        // group is exempt, since nothing would have removed a bit.
        uint32_t common = kObjectHiddenOrLocked;
        for (const Object3D* child : children) {
            if (child->parent != &object)
                fault += "the parent of " + Head(*child, 0) + "; ";
            isAnySelected |= child->IsSelected();
            common &= child->flags;
            Add(*child);
        }
        if (isAnySelected != object.IsSelected() ||
            (!children.IsEmpty() && common != (object.flags & kObjectHiddenOrLocked)))
            fault += "the flags of " + Head(object, object.flags) + "; ";
    }
}

// Curved surfaces keep their art in parameters, files in points.
void Snapshot::AddShownOn(const Surface3D& surface, const Matrix4& matrix)
{
    const ArtList* const art = surface.artB[0];
    if (extent == kWhole || !art)
        return Add(art);
    // Mapping rewrites the points, so it works on a clone and leaves the art of the surface alone.
    const std::unique_ptr<ArtList> measured(art->Clone());
    const auto typeAgain = [this](Art& text) {
        TypeAgain(static_cast<ArtText&>(text), *attributes);
        return 0;
    };
    surface.MapParamsToArt(*measured, surface.GetMapMode(), &matrix);
    // Comes after the mapping, because the new letters replace the mapped ones.
    for (Art* item : *measured)
        if (surface.IsPatchMesh())
            item->ForEachOfType(typeAgain, kTypeArtText);
    Add(measured.get());
}

// Only extruded and revolved objects have art in their records that is written here; the records
// of other generators add no lines.
void Snapshot::AddRecord(const Object3D& object)
{
    const ObjectExtension* const record = object.extension.get();
    if (record && record->kind == kGeneratorExtrude) {
        const auto& extrusion = static_cast<const RefExtension&>(*record);
        lines.push_back({"extruded", {extrusion.depth}});
        Add(extrusion.artList.get());
        AddAsDrawn(extrusion.memoryList.get());
    } else if (record && record->kind == kGeneratorRevolve) {
        const auto& revolution = static_cast<const ArtExtension&>(*record);
        lines.push_back({"revolved", {revolution.angle, revolution.axisX, revolution.seamTurn}});
        Add(revolution.profile.get());
        AddAsDrawn(revolution.replacementProfile.get());
    }
}

// The count is written only for kWhole. Otherwise groups are flattened and empty paths dropped, so
// counts may differ for the same picture, and a missing list equals an empty one.
void Snapshot::Add(const ArtList* list, bool isSelectable)
{
    if (extent == kWhole)
        lines.push_back({list ? "list of " + std::to_string(list->Count()) : "no list", {}});
    else
        lines.push_back({"list", {}});
    for (int32_t i = 0; list && i < list->Count(); i++)
        Add(*(*list)[i], isSelectable);
}

void Snapshot::Add(const Art& art, bool isSelectable)
{
    if (extent != kWhole)
        return AddAsStored(art);
    if (isSelectable)
        selection += SelectionMark(art);
    lines.push_back({Head(art, art.flags) + Paint(art.GetAttrIndex()), {}});
    if (art.GetType() == kTypeArtText)
        lines.back().numbers = Elements(static_cast<const ArtText&>(art).textMatrix);
    else if (art.GetType() == kTypeRasterArt)
        lines.back().numbers = Elements(static_cast<const RasterArt&>(art).imageMatrix);
    if (const ArtComplex* const container = AsInnerContainer(&art)) {
        Add(&container->children, isSelectable);
        return;
    }

    // What is no container is read as a path, pictures included, as these have an outline too.
    const Path2D& contour = static_cast<const ArtPath&>(art).path;
    // Only flags that shape the contour are kept. Others, such as those for remembered bounds, can
    // change without any edit.
    lines.push_back({"contour " + std::to_string(contour.flags & (kPathClosed | kPathStartCorner)),
                     {contour.start.x, contour.start.y, contour.startHandle.x, contour.startHandle.y,
                      contour.endHandle.x, contour.endHandle.y}});
    for (const Segment2D* segment : contour.segments) {
        if (isSelectable)
            selection += SelectionMark(*segment);
        if (segment->owner != &contour)
            fault += "the owner of a segment; ";
        // The first point of the curve is not written, because it is the end of the segment before
        // or the start of the contour.
        const Bezier2D curve = segment->Curve({});
        lines.push_back({Head(*segment, segment->flags & kSegCorner),
                         {curve.p1.x, curve.p1.y, curve.p2.x, curve.p2.y, curve.p3.x, curve.p3.y}});
    }
}

// Replacement art is left out for kAsStored, so a difference in it alone does not count there.
void Snapshot::AddAsDrawn(const ArtList* list)
{
    if (extent != kAsStored)
        Add(list);
}

// What is painted, and where. Art is stored without the way in which it takes the light.
void Snapshot::AddAsStored(const Art& art)
{
    // Groups leave no line of their own, so their hidden and locked flags are handed down: a
    // locked path in a hidden group is written as both.
    const ScopedValue state(stateAround, stateAround | (art.flags & kArtLockedOrHidden));
    if (const ArtComplex* const container = AsInnerContainer(&art)) {
        for (const Art* child : container->children)
            AddAsStored(*child);
        return;
    }
    if (static_cast<const ArtPath&>(art).path.segments.IsEmpty()) // a lone anchor, which no file holds
        return;
    // Of matrices with four decimals. Where a line turns back upon itself, the last digit decides how far its stroke
    // goes on.
    constexpr float kSlack = 0.25f, kTurnedBack = 0.5f;
    const bool isPicture = art.GetType() == kTypeRasterArt;
    const bool canBeGuide = art.GetType() == kTypeArtPath && !(art.flags & kArtMask); // in a file
    const uint32_t role = canBeGuide ? kArtGuide : isPicture ? 0u : kArtMask;         // pictures clip nothing
    const Rect2D place = PlaceOf(art);
    // The slack is 0.25 for ordinary art and 0.75 for outlines of strokes. Art whose width and
    // height together stay below kLeastToSee may be missing on the other side.
    Line line = {"art " + std::to_string(stateAround | (art.flags & role)),
                 {place.x0, place.y0, place.x1, place.y1},
                 art.flags & kArtStrokeOutline ? kSlack + kTurnedBack : kSlack,
                 (place.x1 - place.x0) + (place.y1 - place.y0) < kLeastToSee};
    const PaintAttribute& paint = (*attributes)[art.GetAttrIndex()];
    const uint32_t painted = art.flags & (art.flags & kArtMask ? kArtStroked : kArtPainted); // masks show no fill
    if (extent == kAsDrawn)
        line.numbers.push_back(isPicture               ? static_cast<const RasterArt&>(art).resolution
                               : painted & kArtStroked ? paint.lineWidth / kFourDecimals
                                                       : 0);
    if (!isPicture) // which has its own colours
        for (const auto& [flag, color] : {std::pair(kArtFilled, paint.fillColor), {kArtStroked, paint.strokeColor}}) {
            // A fill or stroke that is not painted counts as the default colour, so changing a
            // colour nobody sees makes no difference.
            const ColorValue shown = painted & flag ? color : ColorValue();
            line.text += " in " + std::to_string(shown.kind);
            // An ink of 0.3 becomes 750 and may differ by 0.25 + 0.75 = 1, which is 0.0004 of ink.
            for (const float ink : Inks(shown))
                line.numbers.push_back(ink * (kSlack / kFourDecimals)); // which are exact to four decimals
        }
    lines.push_back(line);
}

bool Snapshot::Line::IsLike(const Line& other) const
{
    // The slack is that of this line, plus a thousandth of its number: with a slack of 0.25, 100
    // matches anything from 99.65 to 100.35. Texts must be equal, and so must the counts of
    // numbers.
    const auto isNear = [this](float a, float b) { return std::fabs(a - b) <= slack + 0.001f * std::fabs(a); };
    return text == other.text && std::ranges::equal(numbers, other.numbers, isNear);
}

// Answers an empty string when both are alike. Lines that may vanish are first ignored on both
// sides; only if the rest differs does the walk below look for the place.
std::string Snapshot::ContentDifference(const Snapshot& other) const
{
    // Otherwise what has vanished would be taken for its neighbour, and that for the next.
    const auto lasting = std::views::filter([](const Line& line) { return !line.mayVanish; });
    if (std::ranges::equal(lines | lasting, other.lines | lasting, &Line::IsLike))
        return "";
    // An index past the end is shown as nothing, for the case that one side has more lines.
    const auto show = [](const std::vector<Line>& all, std::size_t i) {
        std::string text = i < all.size() ? all[i].text : "nothing";
        for (std::size_t k = 0; i < all.size() && k < all[i].numbers.size(); k++)
            text += " " + std::to_string(all[i].numbers[k]);
        return text;
    };
    const auto mayVanish = [](const std::vector<Line>& all, std::size_t i) {
        return i < all.size() && all[i].mayVanish;
    };
    // Both sides advance together while their lines match, and otherwise a line that may vanish is
    // passed over on its own side. For A, speck, B against A, B, the speck is skipped and B meets
    // B. Each turn advances at least one index or returns, so the loop ends.
    for (std::size_t i = 0, k = 0; i < lines.size() || k < other.lines.size();) {
        if (i < lines.size() && k < other.lines.size() && lines[i].IsLike(other.lines[k]))
            i++, k++;
        else if (mayVanish(lines, i))
            i++;
        else if (mayVanish(other.lines, k))
            k++;
        else
            return "line " + std::to_string(i) + ": " + show(lines, i) + " against " + show(other.lines, k);
    }
    return "";
}
