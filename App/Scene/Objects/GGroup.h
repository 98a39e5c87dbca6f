#pragma once

#include "App/Scene/Objects/Object3D.h"
#include "App/System/OwningList.h"
#include "App/System/RecordList.h"

class NativeReader;

// Objects that behave as one. A group takes its bounds and its selected, hidden and locked bits from its
// children; its own matrix does not move them.
class GGroup : public Object3D {
public:
    int GetType() const override { return kTypeGGroup; }

    // --- Children. Adding answers 0, or 1 without memory; the object is then still the caller's.
    int AddChild(Object3D* object);
    int InsertChildAfterCursor(Object3D* object);
    // Takes an object just made, which may be null for want of memory. On failure it is deleted.
    int AddNewChild(Object3D* object);
    // These hand the child over, or null. It keeps its link to the group.
    Object3D* RemoveFirstChild();
    Object3D* RemoveChildAtCursor();
    bool Contains(const Object3D* object); // as a child; leaves the cursor on it
    // These two follow changes made to `children` directly: bounds and flags, here and above; the selection, here.
    void FollowChildren();
    void Recount();

    GGroup* Clone() const override;
    Object3D* FindByName(const char* name) override;
    int Visit(const ObjectVisitor& visitor, const VisitFilter& filter = {}) override;

    // --- Taking the selection out, so that it can be put back exactly (GGroupSplit.cpp). These answer 0, or
    // 1 without memory or when the records do not fit; then nothing has changed.
    //
    // `objects` gets one object for each child that lost something: the child itself, or a new group that
    // stands in for it and holds the parts taken. `records` says where each of these children stood, and below
    // that where the parts did; `nested` has a record only for the children that have stayed.
    // The caller owns both lists; on failure there are none. With `onlyFree`, what is hidden or locked stays.
    int SplitChildren(PtrList<Object3D>& objects, RecordList*& records, RecordList*& nested, bool onlyFree);
    // The objects stay among the children of `source` too, to be taken out again by UndoRestoreChildren.
    int RestoreChildren(const GGroup& source, const RecordList& records, const RecordList& nested);
    int UndoRestoreChildren(const GGroup& source, const RecordList& records);
    // On that source, when they won't be taken out again: it lets go of them, and is empty afterwards.
    void ForgetRestored(const RecordList& records);

    // --- Geometry
    void UpdateBounds() const override;
    void GetBounds(BBox3D& out, bool selectedOnly) const override;
    Matrix4 GetMatrix() const override; // the first child's, and so is its motion
    std::shared_ptr<const ObjectMotion> GetMotion() const override;
    void Transform(const Matrix4& by, bool onlySelected) override;
    void Translate(const Vector3& vector, bool onlySelected) override;
    void FreezeTransform(const Matrix4& by) override;

    // --- In views (GGroupView.cpp)
    IntRect GetScreenRect(const CameraMapping& view, bool selectedOnly) const override; // all zero for nothing
    int DrawInView(CameraMapping& view, uint32_t drawFlags) override;
    int DrawSelection(CameraMapping& view) override;
    bool HitTest(CameraMapping& view, const Point2D& point, BaseObject** hit, Vector3& hitPoint) override;
    bool SelectInRect(CameraMapping& view, const Rect2D& rect, int mode) override;

    // --- Selection (GGroupSelection.cpp)
    void Select(int on, int toggle) override;
    int ChildSelectionChanged(int mode, BaseObject* child) override;
    void ToggleSelection() override;
    int SaveSelection(Selection& selection) override;
    int AddSelectionEntry(Selection& selection, uint32_t bits, bool onlySelected) override;
    void ApplySelectionEntry(Selection& selection) override;
    int CollectSelected(PtrList<Object3D>& list) override;
    int CollectSelectedSurfaces(PtrList<Object3D>& objects, PtrList<Surface3D>& surfaces) override;
    int CopySelectedInto(GGroup& target, bool onlyFree) const override;
    void SelectNextSurface(bool backward) override;
    // The one selected leaf, if it has the type; null when there are several. Type 0 is any, and takes a
    // group that a generator made for a leaf.
    Object3D* FindSelectedLeaf(int type) const;

    // --- Flags (GGroupFlags.cpp)
    void UpdateParentFlags(uint32_t bits) override;
    void SetFlagsDeep(uint32_t bits) override;
    uint32_t GetFlags() const override;
    void ClearFlagsDeep(uint32_t bits) override;
    bool TestFlags(uint32_t bits) const override;
    bool TestFlagsIfSelected(uint32_t bits) const override;
    void SetFlagsIfSelected(uint32_t bits) override;
    void ClearFlagsIfSelected(uint32_t bits) override;
    void ClearFlagsAndSelect(uint32_t bits) override;

    // --- Paint and surfaces (GGroupPaint.cpp)
    int CollectAttrIndexes(IntList& list, bool onlySelected) const override;
    int CollectAllAttrIndexes(IntList& list) const override;
    void SetAttrIndex(const PaintAttributeTable* attributes, int32_t index, bool onlySelected) override;
    void TakeAttrIndexes(const PaintAttributeTable* attributes, IntList& indexes, bool onlySelected) override;
    void TakeAllAttrIndexes(const PaintAttributeTable* attributes, IntList& indexes) override;
    void ShiftAttrIndexes(int32_t delta, bool onlySelected) override;
    int CollectArtLists(PtrList<ArtList>& list) const override;
    void ReplaceArtLists(PtrList<ArtList>& lists) override;
    void ResetSurfaceIterator() override;
    Surface3D* NextSurface() override;
    Surface3D* TakeIteratedSurface() override;

    // --- Rendering and files
    int CollectVisible(PtrList<Object3D>& list, uint32_t renderFlags) override;
    int32_t CountRenderUnits(bool onlySelected); // an estimate of a render's work
    void WriteNative(OStrm3D& stream, PaintAttributeTable& attributes) const;
    void ReadNative(NativeReader& reader, PaintAttributeTable& attributes, std::size_t depth); // in the scene

    OwningList<Object3D> children; // in the order of drawing, of hit testing and of the file

protected:
    bool CloneChildrenInto(GGroup& copy) const;
    Object3D* FindAmongChildren(const char* name) const;
    void UniteChildBounds(BBox3D& out, bool selectedOnly) const;
    bool SelectChildrenInRect(CameraMapping& view, const Rect2D& rect, int mode);
    void DeselectAllBut(const BaseObject* child);
    void KeepOnlySelected(const BaseObject* child); // the same, and the group is partly selected
    int DrawChildren(CameraMapping& view, uint32_t drawFlags);
    int DrawSelectionOfChildren(CameraMapping& view);
    int SaveSelectionOfChildren(Selection& selection);
    int SplitChildrenInto(PtrList<Object3D>& objects, RecordList& records, RecordList& nested, bool onlyFree);

private:
    friend class GroupSplit;

    // Whether the group's own hidden and selected bits can spare its children a change of paint.
    virtual bool GuardsItsChildren() const { return true; }
    int Adopt(Object3D& child);

    Object3D* surfaceWalkChild = nullptr; // whose surface NextSurface answered last
    int32_t surfaceWalkIndex = 0;         // where it stood then
};

inline GGroup* AsGroup(BaseObject* object) // null for anything else, a scene too
{
    return object && object->GetType() == kTypeGGroup ? static_cast<GGroup*>(object) : nullptr;
}
