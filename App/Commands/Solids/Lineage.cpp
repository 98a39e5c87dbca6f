#include "App/Commands/Solids/Lineage.h"

#include "App/Commands/Solids/KeptArrangement.h"
#include "App/Commands/Transform/Motions.h"
#include "App/Scene/ArtExtension.h"
#include "App/Scene/Mesh/PatMesh.h"
#include "App/Scene/Surfaces/Region3D.h"

#include <algorithm>
#include <optional>

namespace {

constexpr float kSameDepth = 1e-3f; // points

using Surfaces = std::vector<Surface3D*>;

Surfaces SurfacesOf(Object3D& object)
{
    Surfaces surfaces;
    object.ResetSurfaceIterator();
    while (Surface3D* const surface = object.NextSurface())
        surfaces.push_back(surface);
    return surfaces;
}

// Where something lies.
struct Place {
    Place(const BBox3D& box, const Vector3& facing, bool isCap)
        : min(box.min),
          max(box.max),
          facing(facing),
          isCap(isCap)
    {
    }

    Vector3 min, max;  // in its own coordinates
    Vector3 low, high; // the same, from 0 to 1 along each axis, among the others
    Vector3 facing;    // where it begins
    bool isCap;
};

// By the differences of its ends along one axis. What has moved counts twice as much as what has only become longer or
// shorter, as do the parts of a side that is cut.
float Compare(float low, float high)
{
    const float move = low * high > 0 ? std::min(std::fabs(low), std::fabs(high)) : 0;
    return (std::fabs(low) + std::fabs(high)) / 4 + move / 2;
}

float Compare(const Place& a, const Place& b)
{
    constexpr float kWeightOfFacing = 0.25f;
    if (Coincide(a.min, b.min) && Coincide(a.max, b.max))
        return 0;
    const Vector3 low = a.low - b.low, high = a.high - b.high;
    const float apart = Compare(low.x, high.x) + Compare(low.y, high.y) + Compare(low.z, high.z);
    return apart + kWeightOfFacing * (1 - static_cast<float>(Dot(a.facing, b.facing)));
}

void PlaceAmongOthers(std::vector<Place>& places)
{
    if (places.empty())
        return;
    Vector3 least = places.front().min, most = places.front().max;
    for (const Place& place : places) {
        least = ComponentMin(least, place.min);
        most = ComponentMax(most, place.max);
    }
    for (const int axis : {0, 1, 2})
        if (const float size = most[axis] - least[axis]; size > 0)
            for (Place& place : places) {
                place.low[axis] = (place.min[axis] - least[axis]) / size;
                place.high[axis] = (place.max[axis] - least[axis]) / size;
            }
}

Vector3 FacingOf(const Surface3D& surface)
{
    if (!surface.IsPatchMesh())
        return static_cast<const FlatSurface&>(surface).GetNormal();
    const BezierPatch& first = *static_cast<const PatMesh&>(surface).Patches().front();
    const auto acrossAt = [&first](int column) {
        return first.ControlPoint(1, column) - first.ControlPoint(0, column);
    };
    return Normalized(Cross(first.ControlPoint(0, 3) - first.ControlPoint(0, 0), acrossAt(0) + acrossAt(3)));
}

// Measures surfaces that were turned about an axis, with distances from it as x and heights as y.
class AroundAxis {
public:
    explicit AroundAxis(const ArtExtension& record)
        : foot(record.axisStart.x - record.axisX, record.axisStart.y, 0),
          along(Normalized(InSpace(record.axisEnd - record.axisStart)) *
                (record.axisEnd.y < record.axisStart.y ? -1 : 1))
    {
    }

    BBox3D BoxOf(const Surface3D& surface) const
    {
        if (surface.GetType() == kTypeRegion3D)
            return BoxOfRing(static_cast<const Region3D&>(surface));
        if (!surface.IsPatchMesh())
            return surface.GetBounds();
        BBox3D box(Measure(static_cast<const PatMesh&>(surface).Patches().front()->controlPoints[0]));
        for (const BezierPatch* patch : static_cast<const PatMesh&>(surface).Patches())
            for (int column = 0; column < BezierPatch::kOrder; column++)
                box.Extend(Measure(patch->ControlPoint(0, column)));
        return box;
    }

private:
    Vector3 Measure(const Vector3& point) const
    {
        const double height = Dot(point - foot, along);
        return Vector3(static_cast<float>((point - foot - along * height).Length()), static_cast<float>(height), 0);
    }

    // A disc has no points but those around it.
    BBox3D BoxOfRing(const Region3D& ring) const
    {
        constexpr float kRounding = 0.01f;
        BBox3D box(Measure(ring.outline.start));
        for (const PathElem3D* knot : ring.outline.knots)
            box.Extend(Measure(knot->GetEndPoint()));
        if (!ring.holes.IsEmpty())
            box.Extend(Measure(ring.holes[0]->start));
        else if (box.max.x - box.min.x < kRounding)
            box.min.x = 0;
        return box;
    }

    const Vector3 foot, along;
};

std::vector<Place> PlacesOf(const Surfaces& surfaces, const Object3D& solid)
{
    const ObjectExtension* const record = solid.extension.get();
    std::optional<AroundAxis> axis;
    if (record && record->kind == kGeneratorRevolve)
        axis.emplace(static_cast<const ArtExtension&>(*record));
    std::vector<Place> places;
    for (const Surface3D* surface : surfaces)
        places.emplace_back(axis ? axis->BoxOf(*surface) : surface->GetBounds(), FacingOf(*surface),
                            surface->flags & kSurfaceCap);
    PlaceAmongOthers(places);
    return places;
}

// Between which it was extruded, or turned through a part of a turn. Discs that close a turned profile are no such
// ends.
std::ptrdiff_t CountEnds(const std::vector<Place>& places)
{
    return std::ranges::count_if(places, [](const Place& place) { return place.isCap && place.max.y > place.min.y; });
}

// Some of the sides that follow one another.
struct Row {
    std::ptrdiff_t first, end;
};

// A disc lies by itself. The sides of extruded solids that are equally deep follow one another, as do all turned ones.
std::vector<Row> RowsOf(const std::vector<Place>& places, std::ptrdiff_t firstSide)
{
    const auto isBeside = [](const Place& a, const Place& b) {
        return !a.isCap && !b.isCap && std::abs(a.min.z - b.min.z) < kSameDepth &&
               std::abs(a.max.z - b.max.z) < kSameDepth;
    };
    std::vector<Row> rows;
    for (std::ptrdiff_t i = firstSide; i < std::ssize(places); i++) {
        if (i == firstSide || !isBeside(places[i - 1], places[i]))
            rows.push_back({i, i});
        rows.back().end = i + 1;
    }
    return rows;
}

// Of several that are equally like it, the first.
void TakeCloser(std::vector<Partner>& partners, const Row& row, const std::vector<Partner>& pairs, const Row& other,
                float unlikeSteps)
{
    for (std::ptrdiff_t i = 0; i < std::ssize(pairs); i++) {
        Partner& partner = partners[row.first + i];
        const Partner found = {other.first + pairs[i].number, pairs[i].unlikeness + unlikeSteps};
        if (std::pair(found.unlikeness, found.number) < std::pair(partner.unlikeness, partner.number))
            partner = found;
    }
}

float GreatestUnlikeness(const std::vector<Partner>& partners, const Row& row)
{
    float greatest = 0;
    for (std::ptrdiff_t i = row.first; i < row.end; i++)
        greatest = std::max(greatest, partners[i].unlikeness);
    return greatest;
}

// Of the rows that these are in. Those that reach as far into their solids, in proportion, are the same step of a
// bevel, and belong together: when that gets narrower, its short sides become more like those of the wall.
float CompareSteps(const Place& side, const Place& other)
{
    constexpr float kRounding = 1e-3f;
    const bool isSame =
        std::abs(side.low.z - other.low.z) < kRounding && std::abs(side.high.z - other.high.z) < kRounding;
    return isSame ? 0 : 1;
}

// Of any two sides of the rows that these are in, each of which is equally deep.
float LeastUnlikeness(const Place& side, const Place& other)
{
    constexpr float kRounding = 1e-5f;
    const bool mayCoincide =
        std::abs(side.min.z - other.min.z) < 2 * kSameDepth && std::abs(side.max.z - other.max.z) < 2 * kSameDepth;
    const float least = mayCoincide ? 0 : Compare(side.low.z - other.low.z, side.high.z - other.high.z) - kRounding;
    return least + CompareSteps(side, other);
}

// Each goes with the most like that one of the rows has for it. The nearest rows come first; others are compared only
// as long as they may have one that is more like.
Partners PairSides(const std::vector<Place>& sides, const std::vector<Row>& rows, const std::vector<Place>& others,
                   const std::vector<Row>& otherRows)
{
    struct Match {
        float unlikeness;
        Row row, other;
    };
    std::vector<Match> matches;
    for (const Row& row : rows)
        for (const Row& other : otherRows)
            matches.push_back({LeastUnlikeness(sides[row.first], others[other.first]), row, other});
    std::ranges::sort(matches, {}, &Match::unlikeness);

    Partners partners = {std::vector<Partner>(sides.size()), std::vector<Partner>(others.size())};
    for (const auto& [unlikeness, row, other] : matches) {
        if (unlikeness > GreatestUnlikeness(partners.ofFirst, row) &&
            unlikeness > GreatestUnlikeness(partners.ofOther, other))
            continue;
        const Partners pairs =
            PairInOrder(row.end - row.first, other.end - other.first, [&](std::ptrdiff_t i, std::ptrdiff_t j) {
                return Compare(sides[row.first + i], others[other.first + j]);
            });
        const float unlikeSteps = CompareSteps(sides[row.first], others[other.first]);
        TakeCloser(partners.ofFirst, row, pairs.ofFirst, other, unlikeSteps);
        TakeCloser(partners.ofOther, other, pairs.ofOther, row, unlikeSteps);
    }
    return partners;
}

// The newest come first.
void PairEnds(std::vector<Partner>& partners, std::ptrdiff_t count, std::ptrdiff_t others)
{
    for (std::ptrdiff_t i = std::max<std::ptrdiff_t>(count - others, 0); i < count; i++)
        partners[i] = {i - count + others, 0};
}

// New caps take the paint of the first surface, and those that have gone leave no art.
void DropStrangeCaps(std::vector<Partner>& partners, const std::vector<Place>& places)
{
    constexpr float kStrange = 0.25f;
    for (std::size_t i = 0; i < places.size(); i++)
        if (places[i].isCap && partners[i].unlikeness > kStrange)
            partners[i] = {};
}

bool LiesAbove(const Rect2D& dot, const Rect2D& stem)
{
    return dot.GetCenter().x > stem.x0 && dot.GetCenter().x < stem.x1;
}

// Whether the outline of a solid has come to cover that of its model and that of another one.
bool IsUnited(Rect2D now, const Rect2D& model, const Rect2D& other)
{
    constexpr float kRounding = 1e-3f;
    const auto covers = [](const Rect2D& outline, const Rect2D& part) {
        return outline.Contains(part.MinCorner()) && outline.Contains(part.MaxCorner());
    };
    now.Inset(-kRounding, -kRounding);
    return covers(now, model) && covers(now, other) && !covers(model, other);
}

} // namespace

Lineage::Lineage(Object3D& rebuilt, Object3D& old) : heirs(SurfacesOf(rebuilt)), old(SurfacesOf(old))
{
    const std::vector<Place> places = PlacesOf(heirs, rebuilt), oldPlaces = PlacesOf(this->old, old);
    const std::ptrdiff_t ends = CountEnds(places), oldEnds = CountEnds(oldPlaces);
    const std::vector<Row> rows = RowsOf(places, ends), oldRows = RowsOf(oldPlaces, oldEnds);
    Partners partners = PairSides(places, rows, oldPlaces, oldRows);
    models.swap(partners.ofFirst);
    successors.swap(partners.ofOther);
    PairEnds(models, ends, oldEnds);
    PairEnds(successors, oldEnds, ends);
    DropStrangeCaps(models, places);
    DropStrangeCaps(successors, oldPlaces);
    ShareArt();
}

// Where several have gone into one, that keeps the art of the most like.
void Lineage::ShareArt()
{
    art.resize(heirs.size());
    std::vector<float> unlikeness(heirs.size(), std::numeric_limits<float>::infinity());
    for (std::size_t number = 0; number < old.size(); number++) {
        const Partner& heir = successors[number];
        if (old[number]->GetEffectiveArt(0) && heir.unlikeness < unlikeness[heir.number]) {
            art[heir.number] = old[number];
            unlikeness[heir.number] = heir.unlikeness;
        }
    }
}

Kinship::Kinship(const std::vector<Object3D*>& solids, const std::vector<Object3D*>& old) : models(solids.size(), -1)
{
    const Outlines before = OutlinesOf(old), now = OutlinesOf(solids);
    successors = FindHeirs(before, now);
    for (std::ptrdiff_t i = 0; i < std::ssize(old); i++)
        if (successors[i] >= 0)
            models[successors[i]] = i;

    for (std::ptrdiff_t i = std::ssize(solids) - 2; i >= 0; i--)
        if (models[i] < 0 && LiesAbove(now[i], now[i + 1]))
            models[i] = models[i + 1];
    std::ptrdiff_t last = 0;
    for (std::ptrdiff_t& model : models)
        last = model = model < 0 ? last : model;

    for (std::ptrdiff_t i = 0; i < std::ssize(old); i++)
        for (std::ptrdiff_t j = 0; successors[i] < 0 && j < std::ssize(solids); j++)
            if (IsUnited(now[j], before[models[j]], before[i]))
                successors[i] = j;
}
