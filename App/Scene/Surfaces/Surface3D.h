#pragma once

#include "App/Art/ArtSurface.h"
#include "App/Geometry/BBox3D.h"
#include "App/Geometry/BaseObject.h"
#include "App/Geometry/Rect2D.h"
#include "App/Geometry/TagList.h"
#include "App/Scene/ViewModes.h"
#include "App/System/Flags.h"
#include "App/System/PtrList.h"

#include <memory>
#include <unordered_set>

class ArtList;
class CameraMapping;
class NativeReader;
class OStrm3D;
class Object3D;
class RasterArt;
class Selection;
struct RenderJob;

enum SurfaceFlag : uint32_t {
    kSurfaceStraightAlongV = 0x1, // swept from a straight piece of a profile
    // The object goes on without a crease across these: edges 0 to 3 of a polygon, and the borders u = 0,
    // v = 0, u = 1, v = 1 of a patch mesh.
    kSurfaceSmoothEdge0 = 0x2,
    kSurfaceSmoothEdge1 = 0x4,
    kSurfaceSmoothEdge2 = 0x8,
    kSurfaceSmoothEdge3 = 0x10,
    kSurfaceFrameValid = 0x20,  // of a region
    kSurfaceSingleSided = 0x40, // of a closed solid: what faces away may be culled
    kSurfaceMapRevolved = 0x200,
    kSurfaceMapExtruded = 0x400,
    kSurfaceDoubleSided = 0x800,
    kSurfaceSelected = 0x1000,
    kSurfaceCap = 0x4000,
};

// How distances in mapped artwork are measured on the surface.
enum MapMode {
    kMapArcLength = 1, // along both directions
    kMapRowLength = 2, // along v only
    kMapUniform = 8,   // a hundred units for each patch
};

constexpr int kSides = 2;
constexpr int kBadSide = 3; // what adding art answers for any side but 0 and 1

// The root of the surfaces of a solid: polygons, regions and patch meshes. It keeps what they share: the paint,
// the selection, and the artwork that is mapped onto them.
//
// Operations that need memory answer 0, or 1 without it; copies are null then.
class Surface3D : public BaseObject, public ArtSurface {
public:
    ~Surface3D() override { ReleaseAllArt(); }

    // --- Small named values
    void SetTagValue(uintptr_t value, const char* key) override { tags.SetTagValue(value, key); }
    uintptr_t GetTagValue(const char* key) const override { return tags.GetTagValue(key); }
    void ClearTagValues() override { tags.ClearTagValues(); }
    virtual void SetDefaultName(int /*number*/) {}

    // --- What the owner answers for
    void Changed(int code) override;
    int ChildSelectionChanged(int mode, BaseObject* part) override;
    bool IsLocked() const override;
    bool IsHidden() const override;
    Scene3D* GetScene() const override;
    bool IsPatchMesh() const final { return GetType() == kTypePatMesh; }

    // --- Copies
    Surface3D* Clone() const; // with copies of the artwork, and the name
    Surface3D* CloneUnnamed() const;
    Surface3D* CloneSharingArt() const;           // without the name
    virtual Surface3D* CloneGeometry() const = 0; // without artwork either; see CopySettingsTo

    // --- Geometry, in the owner's coordinates
    virtual void TransformPoints(const Matrix4& matrix) = 0;
    virtual void TranslatePoints(const Vector3& vector) = 0;
    virtual BBox3D GetBounds() const = 0;
    virtual int ReverseOrientation() = 0; // the normal flips

    // --- In views, whose camera has the owner's matrix. See Object3D.
    virtual int DrawInView(CameraMapping& view, uint32_t drawFlags) = 0;
    virtual int DrawSelection(CameraMapping& view) = 0;
    virtual bool HitTest(CameraMapping& view, const Point2D& point, BaseObject** hit, Vector3& hitPoint) = 0;
    virtual bool SelectInRect(CameraMapping& view, const Rect2D& rect, int mode) = 0;

    // --- Selection
    void Select(int on, int toggle) final { SetFlag(flags, kSurfaceSelected, toggle ? !IsSelected() : on != 0); }
    bool IsSelected() const final { return flags & kSurfaceSelected; }
    bool IsFullySelected() const final { return IsSelected(); }
    int AddSelectionEntry(Selection& selection);
    void ApplySelectionEntry(Selection& selection); // the one at its cursor

    // --- Paint: see Object3D
    int32_t GetAttrIndex() const { return attrIndex; }
    int CollectAttrIndex(IntList& list, bool onlySelected) const;
    int CollectAllAttrIndexes(IntList& list) const;
    void SetAttrIndex(const PaintAttributeTable* attributes, int32_t index, bool onlySelected);
    void TakeAttrIndex(const PaintAttributeTable* attributes, IntList& indexes, bool onlySelected);
    void TakeAllAttrIndexes(const PaintAttributeTable* attributes, IntList& indexes);
    // Surfaces may share their artwork: the lists in `shifted` are left out, and the others added to it.
    void ShiftAttrIndexes(int32_t delta, bool onlySelected, std::unordered_set<const ArtList*>& shifted);

    // --- The lists of artwork (Surface3DArt.cpp). Art that cannot be added stays the caller's.
    int AddArtB(Art* art, int side);
    int AddArtA(Art* art, int side);
    int PrependArtA(Art* art, int side);
    int32_t CountArt(int side) const; // of lists A and B
    ArtList* GetArtB(int side) const { return artB[side]; }
    ArtList* GetEffectiveArt(int side) const { return artC[side] ? artC[side] : artB[side]; }
    // These add a reference to the list, which may be null, and answer it.
    ArtList* SetArtB(ArtList* list, int side);
    ArtList* SetArtC(ArtList* list, int side);
    int CopyArtFrom(const Surface3D& other); // into a surface without any
    void ReleaseArtA();
    void ReleaseAllArt();
    int CollectArtB0(PtrList<ArtList>& list) const { return list.Append(artB[0]); }
    void ReplaceArtB0(PtrList<ArtList>& lists); // by the one at the cursor, which moves on

    // --- Map space: where the artwork lies on the surface
    Point2D GetMapOffset() const override { return mapOffset; }
    Point2D GetMapScale() const override { return mapScale; }
    void SetMapOffset(const Point2D& offset) { mapOffset = offset; }
    void SetMapScale(const Point2D& scale) { mapScale = scale; }
    virtual Point2D GetMapExtent() const = 0;
    // What the surface takes of map space: all up to the extent, and of a flat face also what lies beside its frame.
    virtual Rect2D GetMapArea() const { return {Point2D(), GetMapExtent()}; }
    virtual MapMode GetMapMode() const = 0;
    virtual Point2D PointToMap(const Vector3& point) const = 0;
    virtual double MapAspect(const Matrix4& matrix) const = 0; // width by height, once transformed
    // Map space in the units of artwork, from (0, 0).
    virtual Rect2D GetMapFrameRect(const Matrix4& matrix, MapMode mode) const = 0;
    // Appends a group of guides that shows the surface laid flat; `frame` receives its rectangle.
    virtual int AddMapFrameArt(Camera& camera, const Matrix4& matrix, ArtList& list, Rect2D& frame, MapMode mode) = 0;
    // Between the parameters of a patch mesh and the units of artwork. The matrix may be null.
    virtual void MapParamsToArt(ArtList& /*art*/, MapMode /*mode*/, const Matrix4* /*matrix*/) const {}
    virtual void MapArtToParams(ArtList& /*art*/, MapMode /*mode*/, const Matrix4* /*matrix*/) const {}
    // For art that is shown and never opened: its paths get more points, as far as they need them to keep their shapes
    // on a mesh whose patches differ. Runs inside a FailureTrap.
    virtual void MapShownArtToParams(ArtList& /*art*/, MapMode /*mode*/, const Matrix4* /*matrix*/) const {}
    // The part of map space that the artwork covers; false when it covers none.
    bool GetArtBounds(Rect2D& out) const;
    // That rectangle of map space as a new picture; null also for sizes that no picture has.
    RasterArt* RasterizeMappedArt(const Rect2D& rect, int32_t width, int32_t height,
                                  PaintAttributeTable& attributes) const;

    // --- Rendering and files
    // Sets and answers `progressUnits`.
    virtual int32_t CountMappedArt(const Camera& camera, uint32_t renderFlags, const ShadeContext& shading) = 0;
    bool ReadNative(NativeReader& reader, PaintAttributeTable& attributes);
    void WriteNative(OStrm3D& stream, const ArtList* art, PaintAttributeTable& attributes) const;

    // The surface holds one reference to each list; any may be null. Only side 0 is drawn, rendered and saved.
    ArtList* artA[kSides] = {};             // kept and counted, nothing more
    ArtList* artB[kSides] = {};             // the mapped artwork
    ArtList* artC[kSides] = {};             // the same as it was drawn, before strokes became outlines
    std::shared_ptr<const Matrix4> drawnAt; // the owner's matrix then, on which their widths depend; null for none
    int32_t attrIndex = 0;
    mutable uint32_t flags = 0; // mutable for kSurfaceFrameValid
    int32_t progressUnits = 0;
    Point2D mapOffset; // patch meshes use neither of these two
    Point2D mapScale{1, 1};
    Object3D* owner = nullptr;

protected:
    void CopySettingsTo(Surface3D& copy) const; // paint, flags, map placement and owner
    bool SelectAfterHit(int mode);              // by a marquee; answers true

private:
    bool IsSpared(bool onlySelected) const { return onlySelected && !IsSelected(); }

    TagList tags;
};
