#pragma once

#include "App/Art/Art.h"
#include "App/Geometry/Contour/Path2D.h"
#include "App/Geometry/Contour/PathOwner.h"
#include "App/System/Pooled.h"

class ColorValue;

// One contour painted with one paint attribute: the leaf of which almost all artwork is made.
//
// The locked and hidden bits are mirrored in the contour, which answers for them.
class ArtPath : public Pooled<ArtPath, 40, 40, Art>, public PathOwner {
public:
    ArtPath() : ArtPath(Point2D()) {}
    explicit ArtPath(const Point2D& start);

    int GetType() const override { return kTypeArtPath; }

    virtual ArtPath* NewInstance() const;
    virtual ArtPath* NewInstanceAt(const Point2D& start) const;
    virtual ArtPath* NewPiece() const;                         // empty; painted with what this object is painted with
    void SetAttrIndexRaw(int32_t index) { attrIndex = index; } // the flags do not follow
    int SetPath(const Path2D& other);                          // a copy; on failure some segments are missing
    int SetRectangle(float x0, float y0, float x1, float y1);  // for an empty contour
    ArtPath& RemoveTinySegments();
    void RotateStartAfter(int32_t index); // a closed contour starts where that segment ends; others stay

    // --- What the contour asks
    BaseObject& GetObject() override { return *this; }
    Path2D& GetContour() override { return path; }
    void GetOwnerBounds(BBox3D& bounds) override;
    PathOwner* NewOwner() const override { return NewPiece(); }
    int OutlineContour(GfxPort& port) override;

    // --- Notices and selection
    void Changed(int code) override;
    int ChildSelectionChanged(int mode, BaseObject* child) override;
    bool IsLocked() const override { return path.flags & kPathLocked; }
    bool IsHidden() const override { return path.flags & kPathHiddenMirror; }
    void Select(int mode, int toggle) override; // modes above 1 concern the start anchor only
    bool IsSelected() const override { return path.flags & kPathSomeSelected; }
    bool IsFullySelected() const override { return path.flags & kPathAllSelected; }
    int CollectSelected(ArtList& list) override;
    int SaveSelection(Selection& selection) override;
    int SaveSelectionFlagged(Selection& selection, uint32_t bits, bool selectedOnly) override;
    void RestoreSelection(Selection& selection) override;
    void RecomputeHandleSelection() override;
    int ForEachOfType(const ArtVisitor& visitor, int type) override;

    // --- Flags
    void TakeFlags(uint32_t word); // in place of all that it has
    void SetFlags(uint32_t bits) override;
    void ClearFlags(uint32_t bits) override;
    void SetFlagsDeep(uint32_t bits) override { SetFlags(bits); }
    uint32_t GetFlagsDeep() const override { return flags; }
    void ClearFlagsDeep(uint32_t bits) override { ClearFlags(bits); }
    FlagState TestFlagsDeep(uint32_t bits) const override;

    // --- Bounds and geometry
    void GetBounds(Rect2D& out, bool selectedOnly, const PaintAttributeTable* attributes) const override;
    void GetBoundsExact(Rect2D& out, bool selectedOnly, const PaintAttributeTable* attributes) const override;
    bool IntersectsRect(const Rect2D& rect) const override;
    void Transform(const Matrix4& matrix, bool selectedOnly) override;
    void Translate(const Point2D& vector, bool selectedOnly) override;
    void Scale(const Point2D& factors) override;
    void MapPoints(PointMapping& mapping) override;
    void SetMapBounds(const Rect2D&) override {}
    void SetMapOutline(const Path2D&) override {}

    // --- Copies (ArtPathCopy.cpp)
    Art* Clone() const override;
    Art* CloneAsMask() const override;
    Art* Duplicate() const override;
    int CopySelectedInto(ArtList& destination, bool onlyFree) const override;
    int CopyUnselectedInto(ArtList& destination, bool skipLocked) const override;
    int CollectPathCopies(ArtList& list, int flags) override;
    // Replaces a selected path, the child at its parent's cursor, by what the selection leaves of it. The path
    // goes to `replaced`. `records` gets its position, and below that the number of pieces if there are any.
    // Answers 1 without memory and 4 when the path is not in its place; then nothing has changed.
    virtual int SplitIntoPaths(ArtList& replaced, int32_t position, RecordList& records, bool onlyFree);

    // --- Clipping, warping, faces (ArtPathClip.cpp, ArtPathWarp.cpp, ArtPathFaces.cpp)
    Art* ClipToRegion(const Path2D& region, const PathSet* regionSet, int32_t* crossings, bool asLines) override;
    Art* WarpThroughPatchMesh(ArtSurface& surface, const Camera& camera, PaintAttributeTable* attributes,
                              ShadeContext* shading) override;
    Art* CloneIfOverlaps(Art* other, const Path2D& contour, const Rect2D& rect) const override;
    Art* MakeStrokeOutline(PaintAttributeTable& attributes, bool& changed, bool patternOnly) override;
    int CollectLeaves(ArtList& list) override;
    void BuildFaces(VisibleArt& output, FaceRecordList& clipFaces) override;
    int32_t CountLeaves(int kind, bool counted) const override { return kind != 1 || counted; }
    int PassPathTo(ArtSurface& surface, const Camera& camera, GfxPort& port) const;

    // --- Paint
    int32_t GetAttrIndex() const override { return attrIndex; }
    int CollectAttrIndexes(IntList& list, bool selectedOnly) const override;
    void SetAttrIndex(const PaintAttributeTable* attributes, int32_t index, bool selectedOnly) override;
    void ShiftAttrIndexes(int32_t delta, bool selectedOnly) override;

    // --- Drawing (ArtPathDraw.cpp)
    int DrawFiltered(ViewMapping& mapping, int mode, const Matrix4* drag) override;
    int DrawSelectionMarks(ViewMapping& mapping, bool alsoDrawSelectedParts) override;
    int DrawThroughCamera(CameraMapping& mapping, int mode) override;
    int DrawMarksThroughCamera(CameraMapping& mapping) override;
    int OutlineToPort(GfxPort& port) override;
    int DrawToPort(GfxPort& port, PaintAttributeTable& attributes, DrawMode& mode, ViewMapping* guides) override;
    int FillWithColor(GfxPort& port, const ColorValue& color);

    // --- Hits (ArtPathHit.cpp)
    int HitTestTopmost(const ViewMapping& mapping, const Point2D& point, BaseObject** hit) override;
    int HitTestInView(const CameraMapping& mapping, const Point2D& point, BaseObject** hit, Vector3& hitPoint) override;
    bool HitTestWithPort(HitPort& port, const Point2D& point, BaseObject** hit) override;
    bool HitTestWithPortTopmost(HitPort& port, const Point2D& point, BaseObject** hit) override;
    bool SelectInRect(const Rect2D& rect, int mode) override;
    bool SelectInRectWithPort(HitPort& port, const Rect2D& rect, int mode) override;
    bool SelectInViewRect(const CameraMapping& mapping, const Rect2D& rect, int mode) override;

    Path2D path;
    int32_t attrIndex = 0;
    Rect2D mapBounds;     // of pictures: the art that they were cut from
    float shadeLevel = 0; // of a band made by the shading of patch meshes

private:
    ArtPath* NewPieceWith(const Path2D& contour, uint32_t artFlags) const; // null without memory
    Art* ClipRectangle(const Rect2D& region) const;
};
