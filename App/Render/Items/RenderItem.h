#pragma once

#include "App/Art/Lists/ArtList.h"
#include "App/Geometry/BBox3D.h"
#include "App/PlanarMap/FaceRecordList.h"
#include "App/Scene/Paths/Path3D.h"

#include <memory>
#include <optional>

class ArtGroup;
class Region3D;

// How an item becomes art. Of the first four, the first that is set decides; with none, only mapped art shows.
enum ItemFlag : uint32_t {
    kItemAlwaysStroked = 0x8,
    kItemNoArt = 0x40,
    kItemPainted = 0x4,    // filled and stroked as its attribute says
    kItemStrokeOnly = 0x1, // stroked if its attribute says so; bands of shading fill it
    kItemNoRefit = 0x1000, // the outline is exact: it is not smoothed after the projection
    kItemHasArt = 0x4000,
    kItemClipsArt = 0x8000,     // its mapped art becomes a clipping group
    kItemKeepsMask = 0x10000,   // whose mask stays when it is applied
    kItemCutByCurves = 0x20000, // a face of a mesh that other surfaces pass through
};

// What the flags of a render mean for the items of a mesh: shaded, it is only stroked; flat or in outlines, it is
// painted.
uint32_t ItemFlagsFor(uint32_t renderFlags);

// On the outline of a face, in the place of the side marks of a contour.
constexpr uint32_t kOutlineFront = kPathSideMark1;
constexpr uint32_t kOutlineBack = kPathSideMark2;

enum ItemKind { kItemPlanar = 0, kItemPatch = 1 };

struct LineSegment3D {
    Vector3 from;
    Vector3 to;
};

// One face of the scene on its way to becoming art. Its maker gives it outlines in view space, paint and
// mapped art, projects it, and hands it to the face list; from then on x and y lie on the page and z is depth.
// Everything here runs inside a FailureTrap.
class RenderItem : public Allocated {
public:
    RenderItem() = default;
    RenderItem(const RenderItem&) = delete;
    RenderItem& operator=(const RenderItem&) = delete;
    virtual ~RenderItem() = default;

    virtual ItemKind Kind() const = 0;
    virtual RenderItem* Clone() const = 0; // the shape alone: no paint, source, art or faces

    // --- Making it. It takes outlines and art over.
    void SetOutline(Path3D* path);
    void AddHole(Path3D* hole);
    int32_t HoleCount() const { return holes.Count(); }
    void SetOutlineFlags(uint32_t bits); // adds them
    void AddMappedArt(Art* art);         // hits on it will find the source
    bool IsPlacedArt() const { return !(flags & (kItemPainted | kItemStrokeOnly)); } // a frame that only holds art
    void SetAnchor(const Vector3& point) { anchor = point; }
    bool IsUnpainted(const PaintAttributeTable& attributes) const;

    // --- In view space
    void TransformOutlines(const Matrix4& matrix);
    FaceRecord* MakeFaceRecord() const; // of x and y; the holes run against the outline
    // Where this flat face crosses the region's plane, if the region reaches through its own. (FaceSplitting.cpp)
    std::optional<LineSegment3D> RegionIntersectionSegment(const Region3D& region) const;
    void Project(const Camera& camera); // once; builds the face

    // --- On the page
    virtual Vector3 GetAnchor() { return anchor; } // a point inside the face
    virtual float DepthMin() const { return bounds.min.z; }
    virtual float DepthMax() const { return bounds.max.z; }
    virtual std::optional<float> DepthAt(const Camera& camera, const Point2D& point) const = 0;
    double InnerRadius() const; // of a large circle inside the whole face; measured once
    // Turns the faces into art, from the bottom up: fill, mapped art behind its mask, stroke. All of it is then
    // in `mappedArt`. (RenderItemArt.cpp)
    void BuildArt(const PaintAttributeTable& attributes);
    bool HasWideStroke(const PaintAttributeTable& attributes) const; // which BuildArt masks to the face

    int32_t attrIndex = 0;        // in the attributes of the render
    uint32_t flags = 0;           // of ItemFlag
    BaseObject* source = nullptr; // the document's surface, or its placed art
    std::unique_ptr<Path3D> outline;
    OwningList<Path3D> holes;
    BBox3D bounds; // of the outline and the holes
    ArtList mappedArt;
    PtrListOfPath2D linesBeside; // strokes of faces that are one with this to the eye, where they reach into it
    FaceRecordList faces;        // what is left of it on the page; outlines run clockwise
    bool isReversed = false;     // the projected outline runs the other way
    bool isHidden = false;       // it gets no art: only its lines may show, in the faces beside it

protected:
    void CopyShapeTo(RenderItem& copy) const;

    Vector3 anchor;

private:
    void FindBounds();
    void BuildFaceRecords();
    void StampWithSource(Art& art) const;
    void PutFillBelowArt(const Art& face, ArtGroup* group);
    void AddLinesBeside(ArtGroup& group, const PaintAttributeTable& attributes) const;

    mutable std::optional<double> innerRadius;
};

// The x and y of an outline as a contour.
std::unique_ptr<Path2D> ContourOf(const Path3D& outline);
