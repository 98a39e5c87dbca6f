#pragma once

#include "App/Art/ArtFlags.h"
#include "App/Art/DrawMode.h"
#include "App/Geometry/BaseObject.h"
#include "App/Geometry/IntRect.h"
#include "App/Geometry/Rect2D.h"
#include "App/Geometry/TagList.h"
#include "App/System/PtrList.h"

#include <functional>

class Art;
class ArtComplex;
class ArtList;
class ArtSurface;
class Camera;
class CameraMapping;
class FaceRecordList;
class GfxPort;
class HitPort;
class Matrix4;
class PaintAttributeTable;
class Path2D;
class PathSet;
class PointMapping;
class PsOutput;
class RecordList;
class Selection;
class ShadeContext;
class Vector3;
class VisibleArt;

using ArtVisitor = std::function<int(Art&)>;

// The modes of DrawFiltered and DrawThroughCamera; 0 draws everything that is not hidden.
enum DrawFilter { kDrawAll = 0, kDrawNotSelected = 4, kDrawSelected = 8 };

// Modes of a selection: 1, 2 and 3 select, 5, 6 and 7 toggle, 0 only tests. 2 and 6 select single points.
constexpr bool IsToggleMode(int mode)
{
    return mode >= 5 && mode <= 7;
}

enum PathCopyFlag { kInOneGroup = 1, kRunsCounterClockwise = 2 };

// The root of all 2D art: whoever holds art works through these operations without knowing its class.
//
// Operations that make art hand it to the caller and answer null when nothing came of it or memory ran
// out; then nothing half-made is left. Other operations that need memory answer 0, or 1 without it. Where
// an answer is a stop code, the first child that answers anything but 0 ends the walk with its answer.
// `selectedOnly` leaves alone what is not selected. `attributes` may be null unless it is a reference.
class Art : public BaseObject {
public:
    // --- Small named values
    void SetTagValue(uintptr_t value, const char* key) override { tagValues.SetTagValue(value, key); }
    uintptr_t GetTagValue(const char* key) const override { return tagValues.GetTagValue(key); }
    void ClearTagValues() override { tagValues.ClearTagValues(); }

    // --- The tree
    // The first object with the name: this one, or one below it.
    virtual Art* FindByName(const char* name);
    // Visits this object and those below it that have the type (0: any), parents first. An answer other
    // than 0 spares the parts of the object; this object's answer is the result.
    virtual int ForEachOfType(const ArtVisitor& visitor, int type) = 0;
    bool IsInText() const;

    // --- Selection (see also BaseObject)
    virtual void ToggleSelection();
    virtual int CollectSelected(ArtList& list); // what is selected, unlocked and visible; the objects stay
    virtual int SaveSelection(Selection& selection) = 0;
    virtual int SaveSelectionFlagged(Selection& selection, uint32_t bits, bool selectedOnly) = 0;
    virtual void RestoreSelection(Selection& selection) = 0; // from the entry at its cursor
    virtual void RecomputeHandleSelection() = 0;

    // --- Flags. Path art mirrors the locked and hidden bits in its contour, so they are set one at a time.
    virtual void SetFlags(uint32_t bits);
    virtual void ClearFlags(uint32_t bits);
    virtual void SetFlagsDeep(uint32_t bits) = 0;
    virtual uint32_t GetFlagsDeep() const = 0;
    virtual void ClearFlagsDeep(uint32_t bits) = 0;
    virtual FlagState TestFlagsDeep(uint32_t bits) const = 0;
    virtual FlagState TestFlagsOnSelected(uint32_t bits) const;
    virtual void SetFlagsOnSelected(uint32_t bits);
    virtual void ClearFlagsOnSelected(uint32_t bits);
    // Selects the leaves that have any of the bits, and clears them there.
    virtual void ClearFlagsAndSelect(uint32_t bits);
    // After a change of this object's locked or hidden bit: the containers above follow.
    void SyncParentFlags(uint32_t bit);

    // --- Bounds. Empty containers leave `out` as it is.
    virtual void GetBounds(Rect2D& out, bool selectedOnly, const PaintAttributeTable* attributes) const = 0;
    // Of what is painted; with attributes, strokes count.
    virtual void GetBoundsExact(Rect2D& out, bool selectedOnly, const PaintAttributeTable* attributes) const = 0;
    virtual IntRect GetDeviceBounds(const ViewMapping& mapping, bool selectedOnly,
                                    const PaintAttributeTable* attributes) const;
    virtual bool IntersectsRect(const Rect2D& rect) const = 0;
    void DropParentBounds();
    Rect2D Bounds() const;
    Rect2D ExactBounds() const;

    // --- Geometry. With `selectedOnly`, locked and hidden objects stay too. Whoever moves drops the bounds
    // that the containers above have kept (DropParentBounds).
    virtual void Transform(const Matrix4& matrix, bool selectedOnly) = 0;
    virtual void Translate(const Point2D& vector, bool selectedOnly) = 0;
    virtual void Scale(const Point2D& factors) = 0;
    virtual void MapPoints(PointMapping& mapping) = 0;
    // Where the art lay that this piece was cut from, and the outline that it was cut by. Pictures keep them.
    virtual void SetMapBounds(const Rect2D& bounds) = 0;
    virtual void SetMapOutline(const Path2D& outline) = 0;

    // --- Copies
    virtual Art* Clone() const = 0;       // an Artwork answers an ArtGroup
    virtual Art* CloneAsMask() const = 0; // unpainted, with kArtMask; null for what encloses nothing
    virtual Art* Duplicate() const = 0;   // path art: its contour runs the other way
    // Append copies of the selected parts, or of all others. With `onlyFree`, what is hidden or locked is left out, in
    // containers too (see FreeObjects.h).
    virtual int CopySelectedInto(ArtList& destination, bool onlyFree) const = 0;
    virtual int CopyUnselectedInto(ArtList& destination, bool skipLocked) const = 0;
    // A copy of the parts for which `other`, met part by part, overlaps the contour and its bounds.
    virtual Art* CloneIfOverlaps(Art* other, const Path2D& contour, const Rect2D& rect) const = 0;

    // --- Art made of this art
    // What of it lies in the region. The set holds the region flattened, or is null; `crossings`, which may
    // be null, receives how often the outlines cross. With `asLines`, open contours are cut as lines.
    virtual Art* ClipToRegion(const Path2D& region, const PathSet* regionSet, int32_t* crossings, bool asLines) = 0;
    // The art as the camera shows it on the surface. With `shading` it gets its colours in the light.
    virtual Art* WarpThroughPatchMesh(ArtSurface& surface, const Camera& camera, PaintAttributeTable* attributes,
                                      ShadeContext* shading) = 0;
    // The area covered by the stroke; this object keeps its fill only. `changed` is set, never cleared. With
    // `patternOnly` plain strokes stay, unless tiles are to take the place of the object with its stroke.
    virtual Art* MakeStrokeOutline(PaintAttributeTable& attributes, bool& changed, bool patternOnly) = 0;
    // What takes this object's place when pattern fills become tiles; null when there are none.
    // (Paint/PatternTiles.cpp)
    virtual Art* Expand(PaintAttributeTable& attributes, bool& changed);
    // `flags` are of PathCopyFlag: the copies of a container come as a group, and how they run.
    virtual int CollectPathCopies(ArtList& list, int flags) = 0;
    // Moves the leaves to the list. A leaf moves itself; a container is then the caller's to delete. When
    // memory runs out, what has not moved is still in it.
    virtual int CollectLeaves(ArtList& list) = 0;
    // Adds what is visible through the clip faces to the output; a mask narrows them instead. Runs inside a
    // FailureTrap.
    virtual void BuildFaces(VisibleArt& output, FaceRecordList& clipFaces) = 0;
    // Kind 1 counts only with `counted`, which groups with kArtCountedGroup pass on.
    virtual int32_t CountLeaves(int kind, bool counted) const = 0;
    virtual bool HasLeaves() const { return true; } // what has none takes no part in bounds

    // --- Paint: indexes into the document's attributes. With `selectedOnly`, hidden and locked objects keep theirs.
    virtual int32_t GetAttrIndex() const = 0; // a container's first child's
    virtual int CollectAttrIndexes(IntList& list, bool selectedOnly) const = 0;
    virtual void SetAttrIndex(const PaintAttributeTable* attributes, int32_t index, bool selectedOnly) = 0;
    // Gives out the indexes from the list's cursor on, in the order in which they were collected.
    virtual void TakeAttrIndexes(const PaintAttributeTable* attributes, IntList& indexes, bool selectedOnly);
    virtual void ShiftAttrIndexes(int32_t delta, bool selectedOnly) = 0;

    // --- Drawing in views. Answers are stop codes. A drag matrix shows selected parts where it takes them.
    int Draw(ViewMapping& mapping, int mode) override { return DrawFiltered(mapping, mode, nullptr); }
    virtual int DrawFiltered(ViewMapping& mapping, int mode, const Matrix4* drag) = 0;
    virtual int DrawSelectionMarks(ViewMapping& mapping, bool alsoDrawSelectedParts) = 0;
    virtual int DrawThroughCamera(CameraMapping& mapping, int mode) = 0;
    virtual int DrawMarksThroughCamera(CameraMapping& mapping) = 0;

    // --- Painting on ports. Guides are drawn through the mapping, if there is one.
    virtual int OutlineToPort(GfxPort& port) = 0;
    virtual int DrawToPort(GfxPort& port, PaintAttributeTable& attributes, DrawMode& mode, ViewMapping* guides) = 0;

    // --- Hits. Anything but 0 is one (see PathHit). `hit`, which may be null, receives the object or segment.
    virtual int HitTestTopmost(const ViewMapping& mapping, const Point2D& point, BaseObject** hit) = 0;
    virtual int HitTestInView(const CameraMapping& mapping, const Point2D& point, BaseObject** hit,
                              Vector3& hitPoint) = 0;
    virtual bool HitTestWithPort(HitPort& port, const Point2D& point, BaseObject** hit) = 0; // finds hitTarget
    virtual bool HitTestWithPortTopmost(HitPort& port, const Point2D& point, BaseObject** hit) = 0;
    // These answer whether something in the rectangle is selected now or, with mode 0, could be.
    virtual bool SelectInRect(const Rect2D& rect, int mode) = 0;
    virtual bool SelectInRectWithPort(HitPort& port, const Rect2D& rect, int mode) = 0;
    virtual bool SelectInViewRect(const CameraMapping& mapping, const Rect2D& rect, int mode) = 0;

    // --- As the text of an artwork file, inside a FailureTrap. Without attributes no paint is written.
    // (App/IO/Export/ArtWriters.cpp)
    void WriteLM(PsOutput& output, const PaintAttributeTable* attributes) const;

    uint32_t flags = 0;
    ArtComplex* parent = nullptr;    // whose child list holds the object
    BaseObject* hitTarget = nullptr; // what HitTestWithPort finds in place of the object; never copied

private:
    void ChangeFlags(uint32_t value);

    TagList tagValues;
};
