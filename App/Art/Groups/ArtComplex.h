#pragma once

#include "App/Art/Lists/ArtList.h"

// Art that holds other art: its children, which it owns, are painted from the first to the last.
//
// A container carries the locked or hidden bit exactly when all its children do; an empty one keeps what
// it had.
class ArtComplex : public Art {
public:
    // --- The children. These keep the container's locked and hidden bits right.

    virtual ArtComplex* NewInstance() const = 0; // empty, of the same class (an Artwork answers an ArtGroup)

    // The child gets this container as its parent. On failure it stays the caller's.
    int PrependChild(Art* child);
    int AppendChild(Art* child);
    int InsertChildAfterCursor(Art* child);
    // Takes a child just made, which may be null for want of memory. On failure it is deleted.
    int AppendNew(Art* child);
    int AppendClonesOf(const ArtList& list);
    // Takes all art of the list; an empty container needs no memory for it. Without memory nothing has moved.
    int MoveAllFrom(ArtList& art);

    // These hand the child to the caller; the first answers its former index, or -1.
    int32_t RemoveChild(ViewMapping* mapping, Art* child);
    Art* PopChildAtCursor();
    void RemoveCurrentChild(ViewMapping* mapping); // and deletes it
    // Replaces all children by clones of the list's, or by nothing.
    int ReplaceChildren(const ArtList* list);
    // Splits the children by selection: see ArtList::SplitChildren.
    int RegroupChildren(ArtList& destination, RecordList*& recordsA, RecordList*& recordsB, int type, bool onlyFree);
    int RestoreChildrenOf(ArtList& extracted, ArtList& pathPieces, RecordList& recordsA, RecordList* recordsB);
    int UndoRestoreChildrenOf(ArtList& extracted, ArtList& pathPieces, RecordList& recordsA, RecordList* recordsB);
    // These two follow changes made to `children` directly.
    void SyncFlags();
    void DropBounds(); // here and in the containers above

    // --- What all containers do with the operations of art

    void Changed(int code) override;
    int ChildSelectionChanged(int mode, BaseObject* child) override;
    bool IsLocked() const override { return flags & kArtLocked; }
    bool IsHidden() const override { return flags & kArtHidden; }
    void Select(int mode, int toggle) override;
    bool IsSelected() const override { return children.CountSelected(); }
    bool IsFullySelected() const override { return children.AllSelected(); }

    int ForEachOfType(const ArtVisitor& visitor, int type) override;
    int CollectSelected(ArtList& list) override;
    int SaveSelection(Selection& selection) override;
    int SaveSelectionFlagged(Selection& selection, uint32_t bits, bool selectedOnly) override;
    void RestoreSelection(Selection& selection) override;
    void RecomputeHandleSelection() override {}

    void SetFlagsDeep(uint32_t bits) override;
    uint32_t GetFlagsDeep() const override;
    void ClearFlagsDeep(uint32_t bits) override;
    FlagState TestFlagsDeep(uint32_t bits) const override;
    FlagState TestFlagsOnSelected(uint32_t bits) const override;
    void SetFlagsOnSelected(uint32_t bits) override;
    void ClearFlagsOnSelected(uint32_t bits) override;
    void ClearFlagsAndSelect(uint32_t bits) override;

    void GetBounds(Rect2D& out, bool selectedOnly, const PaintAttributeTable* attributes) const override;
    void GetBoundsExact(Rect2D& out, bool selectedOnly, const PaintAttributeTable* attributes) const override;
    bool IntersectsRect(const Rect2D& rect) const override;

    void Transform(const Matrix4& matrix, bool selectedOnly) override;
    void Translate(const Point2D& vector, bool selectedOnly) override;
    void Scale(const Point2D& factors) override;
    void MapPoints(PointMapping& mapping) override;
    void SetMapBounds(const Rect2D& bounds) override;
    void SetMapOutline(const Path2D& outline) override;

    Art* Clone() const override;
    int CopySelectedInto(ArtList& destination, bool onlyFree) const override;
    int CopyUnselectedInto(ArtList& destination, bool skipLocked) const override;
    Art* CloneIfOverlaps(Art* other, const Path2D& contour, const Rect2D& rect) const override;
    Art* WarpThroughPatchMesh(ArtSurface& surface, const Camera& camera, PaintAttributeTable* attributes,
                              ShadeContext* shading) override;
    void BuildFaces(VisibleArt& output, FaceRecordList& clipFaces) override;
    int32_t CountLeaves(int kind, bool counted) const override;
    bool HasLeaves() const override;

    int32_t GetAttrIndex() const override;
    int CollectAttrIndexes(IntList& list, bool selectedOnly) const override;
    void SetAttrIndex(const PaintAttributeTable* attributes, int32_t index, bool selectedOnly) override;
    void TakeAttrIndexes(const PaintAttributeTable* attributes, IntList& indexes, bool selectedOnly) override;
    void ShiftAttrIndexes(int32_t delta, bool selectedOnly) override;

    int DrawFiltered(ViewMapping& mapping, int mode, const Matrix4* drag) override;
    int DrawSelectionMarks(ViewMapping& mapping, bool alsoDrawSelectedParts) override;
    int DrawThroughCamera(CameraMapping& mapping, int mode) override;
    int DrawMarksThroughCamera(CameraMapping& mapping) override;

    int HitTestTopmost(const ViewMapping& mapping, const Point2D& point, BaseObject** hit) override;
    int HitTestInView(const CameraMapping& mapping, const Point2D& point, BaseObject** hit, Vector3& hitPoint) override;
    bool HitTestWithPort(HitPort& port, const Point2D& point, BaseObject** hit) override; // ArtComplexHit.cpp
    bool HitTestWithPortTopmost(HitPort& port, const Point2D& point, BaseObject** hit) override;
    bool SelectInRectWithPort(HitPort& port, const Rect2D& rect, int mode) override;
    bool SelectInRect(const Rect2D& rect, int mode) override;
    bool SelectInViewRect(const CameraMapping& mapping, const Rect2D& rect, int mode) override;

    mutable ArtList children; // mutable for its cursor, which every walk puts back

protected:
    // The child is in the list and becomes part of the tree.
    virtual void Adopt(Art& child);
    // Fills a new container of any class with clones of the children and gives it the summary, the flags and
    // the name. On failure the copy is deleted and the answer is null.
    ArtComplex* CloneInto(ArtComplex* copy) const;

private:
    class ChildChange;
};

// The art as a container that can lie in others: a group, a compound or a text. Null for leaves.
inline const ArtComplex* AsInnerContainer(const Art* art)
{
    const int type = art ? art->GetType() : 0;
    const bool isContainer = type == kTypeArtGroup || type == kTypeArtCompound || type == kTypeArtText;
    return isContainer ? static_cast<const ArtComplex*>(art) : nullptr;
}
inline ArtComplex* AsInnerContainer(Art* art)
{
    return const_cast<ArtComplex*>(AsInnerContainer(static_cast<const Art*>(art)));
}

// Whether the object clips what comes behind it in its container. Of a group kArtMask says that it holds masks.
inline bool ClipsOthers(const Art& art)
{
    return (art.flags & kArtMask) && art.GetType() != kTypeArtGroup;
}
// The same of outlines alone: not of pictures that are painted through a mask.
inline bool IsMaskOutline(const Art& art)
{
    const int type = art.GetType();
    return (art.flags & kArtMask) && (type == kTypeArtPath || type == kTypeArtCompound);
}

// Visits the art and all its parts that are locked and hidden by themselves, unlike the outlines of a text.
void ForEachLockable(Art& art, const std::function<void(Art&)>& action);

// Has all parts of new art, which may be null, locked and hidden like the object that it was made of. Answers it.
Art* LockOrHideLike(const Art& source, Art* made);

// What is left when a new group need not be one: its only child, which gets the group's parent; the group
// itself when it has several; null when it is empty. A group that is not the answer is deleted.
Art* UnwrapSingleChild(ArtComplex* group);
