#pragma once

#include "App/Art/ObjectExtension.h"
#include "App/Geometry/BBox3D.h"
#include "App/Geometry/BaseObject.h"
#include "App/Geometry/IntRect.h"
#include "App/Geometry/Matrix4.h"
#include "App/Geometry/SelectionState.h"
#include "App/Geometry/TagList.h"
#include "App/Scene/ViewModes.h"
#include "App/System/PtrList.h"

#include <functional>
#include <memory>

class ArtList;
class CameraMapping;
class GGroup;
class OStrm3D;
class Object3D;
class PaintAttributeTable;
class Scene3D;
class Surface3D;
struct ObjectMotion;

enum ObjectFlag : uint32_t {
    kObjectMappedAsOne = 0x1, // with kObjectSharesArt, all surfaces show the artwork of the first
    kObjectCutByNear = 0x2,   // while a render runs
    kObjectSharesArt = 0x4,
    kObjectSelected = 0x8, // the object or some of its parts
    kObjectFullySelected = 0x10,
    kObjectHidden = 0x20, // groups carry these two when all their children do
    kObjectLocked = 0x40,
};

constexpr uint32_t kObjectHiddenOrLocked = kObjectHidden | kObjectLocked;

// Whatever drops the bounds clears the whole word.
enum ObjectState : uint32_t { kObjectBoundsValid = 0x1, kObjectPlugInMark = 0x2 };

// The one bit of a render's flags that the objects answer to.
constexpr uint32_t kOnlySelectedObjects = 0x40000;

// Answers a SelectionVisit: go into the group's children, spare them, or stop the whole walk.
using ObjectVisitor = std::function<int(Object3D&)>;

// What a walk leaves out, together with all that lies below it.
struct VisitFilter {
    bool onlySelected = false;
    bool skipHidden = false;
    bool skipLocked = false;
};

// The root of what a scene holds: views, tools, commands, renderers and files work through these operations
// without knowing an object's class.
//
// Operations that collect or save answer 0, or 1 without memory, and stop at the first failure. Walks leave
// the cursors of the lists alone unless they say otherwise.
class Object3D : public BaseObject {
public:
    // --- Small named values
    void SetTagValue(uintptr_t value, const char* key) override { tags.SetTagValue(value, key); }
    uintptr_t GetTagValue(const char* key) const override { return tags.GetTagValue(key); }
    void ClearTagValues() override { tags.ClearTagValues(); }

    // --- The tree
    void Changed(int code) override;
    GGroup* GetRoot() const;   // the topmost ancestor; null without a parent
    Scene3D* GetScene() const; // that ancestor, if it is a scene
    // With all its parts and its name, but without parent and tag values. Null without memory.
    virtual Object3D* Clone() const = 0;
    virtual Object3D* FindByName(const char* name); // this one, or the first below it
    // Parents first. Answers what the visitor answered last.
    virtual int Visit(const ObjectVisitor& visitor, const VisitFilter& filter = {});

    // --- Geometry
    virtual void UpdateBounds() const = 0;
    // With `selectedOnly`, `out` may be left as it is when nothing is selected.
    virtual void GetBounds(BBox3D& out, bool selectedOnly) const;
    BBox3D Bounds() const;
    void SetBounds(const BBox3D& box);
    virtual Matrix4 GetMatrix() const { return matrix; }
    virtual std::shared_ptr<const ObjectMotion> GetMotion() const { return motion; }
    void SetMatrix(const Matrix4& newMatrix);
    // What is built in the place of another comes to lie there, and has come the same way. `within` places it in the
    // other's coordinates.
    void TakePlaceOf(const Object3D& other, const Matrix4& within = {});
    void MoveOn(const Vector3& atStart, const Vector3& now); // as if it had stood farther on since the sequence began
    void ForgetMotion();                                     // with all below it
    // Hidden and locked solids stay. The caller tells the groups above (Changed).
    virtual void Transform(const Matrix4& by, bool onlySelected);
    virtual void Translate(const Vector3& vector, bool onlySelected);
    // Transforms whatever the flags say, and moves the points of surfaces instead of the matrix.
    virtual void FreezeTransform(const Matrix4& by) = 0;

    // --- In views. Drawing answers 0, or what ended it. Points and rectangles lie on the page.
    virtual IntRect GetScreenRect(const CameraMapping& view, bool selectedOnly) const; // to be redrawn
    virtual int DrawInView(CameraMapping& view, uint32_t drawFlags) = 0;
    int CallDraw(CameraMapping& view, uint32_t drawFlags) { return DrawInView(view, drawFlags); }
    virtual int DrawSelection(CameraMapping& view) = 0;
    // `hit`, which may be null, receives the surface or the placed artwork. `hitPoint` is the place on the page, with
    // the depth that the camera's projection gives it.
    virtual bool HitTest(CameraMapping& view, const Point2D& point, BaseObject** hit, Vector3& hitPoint) = 0;
    virtual bool SelectInRect(CameraMapping& view, const Rect2D& rect, int mode) = 0; // a SelectionMode

    // --- Selection (see also BaseObject)
    bool IsSelected() const override { return flags & kObjectSelected; }
    bool IsFullySelected() const override { return flags & kObjectFullySelected; }
    virtual void ToggleSelection();
    virtual int SaveSelection(Selection& selection) = 0;
    virtual int AddSelectionEntry(Selection& selection, uint32_t bits, bool onlySelected) = 0; // of what has a bit
    virtual void ApplySelectionEntry(Selection& selection) = 0;                                // the one at its cursor
    // The leaves that are selected, visible and unlocked.
    virtual int CollectSelected(PtrList<Object3D>& list) = 0;
    // Appends to both lists in step: each selected surface, and its object.
    virtual int CollectSelectedSurfaces(PtrList<Object3D>& objects, PtrList<Surface3D>& surfaces);
    // With `onlyFree` without what is hidden or locked, in groups too (see App/Art/FreeObjects.h).
    virtual int CopySelectedInto(GGroup& target, bool onlyFree) const = 0;
    virtual void SelectNextSurface(bool /*backward*/) {}

    // --- Flags. What reads or changes them deeply works on the leaves.
    bool IsLocked() const override { return flags & kObjectLocked; }
    bool IsHidden() const override { return flags & kObjectHidden; }
    virtual void SetFlags(uint32_t bits) { flags |= bits; }
    virtual void SetFlagWord(uint32_t word) { flags = word; }
    virtual void ClearFlags(uint32_t bits) { flags &= ~bits; }
    virtual void UpdateParentFlags(uint32_t bits); // the groups above follow a change of these bits
    virtual void SetFlagsDeep(uint32_t bits) { SetFlags(bits); }
    virtual uint32_t GetFlags() const { return flags; }
    virtual void ClearFlagsDeep(uint32_t bits) { ClearFlags(bits); }
    virtual bool TestFlags(uint32_t bits) const { return flags & bits; } // any of them
    virtual bool TestFlagsIfSelected(uint32_t bits) const { return IsSelected() && (flags & bits); }
    virtual void SetFlagsIfSelected(uint32_t bits);
    virtual void ClearFlagsIfSelected(uint32_t bits);
    virtual void ClearFlagsAndSelect(uint32_t bits); // of what has any of them

    // --- Paint: indexes into the scene's attributes. They are taken from the list's cursor on, in the order
    // in which they were collected. With `onlySelected`, locked objects keep theirs; hidden ones always do. "All"
    // includes mapped artwork and the artwork of generators.
    virtual int32_t GetAttrIndex() const { return 0; }
    virtual int CollectAttrIndexes(IntList& list, bool onlySelected) const = 0;
    virtual int CollectAllAttrIndexes(IntList& list) const = 0;
    virtual void SetAttrIndex(const PaintAttributeTable* attributes, int32_t index, bool onlySelected) = 0;
    virtual void TakeAttrIndexes(const PaintAttributeTable* attributes, IntList& indexes, bool onlySelected) = 0;
    virtual void TakeAllAttrIndexes(const PaintAttributeTable* attributes, IntList& indexes) = 0;
    virtual void ShiftAttrIndexes(int32_t delta, bool onlySelected) = 0;

    // --- Surfaces
    // The mapped artwork of each surface, which may be null. Collecting adds no references; replacing does.
    virtual int CollectArtLists(PtrList<ArtList>& /*list*/) const { return 0; }
    virtual void ReplaceArtLists(PtrList<ArtList>& /*lists*/) {}
    virtual void ResetSurfaceIterator() {}
    virtual Surface3D* NextSurface() { return nullptr; }
    // Hands over the surface that NextSurface answered last; the walk goes on with the one behind it.
    virtual Surface3D* TakeIteratedSurface() { return nullptr; }

    // --- Rendering and files
    virtual int CollectVisible(PtrList<Object3D>& list, uint32_t renderFlags) = 0; // the leaves; answers 0
    void WriteNative(OStrm3D& stream, PaintAttributeTable& attributes) const;

    mutable BBox3D bounds;                      // in the scene; a cache while kObjectBoundsValid is set
    Matrix4 matrix;                             // from the object's own coordinates into the scene
    std::shared_ptr<const ObjectMotion> motion; // since a sequence began; null until it is moved
    mutable uint32_t state = 0;
    uint32_t flags = 0;
    std::unique_ptr<ObjectExtension> extension; // how a generator made the object, or null
    GGroup* parent = nullptr;

protected:
    bool Passes(const VisitFilter& filter) const;
    bool IsLeftOutOfDrawing(uint32_t drawFlags) const;
    bool HasValidBounds() const { return state & kObjectBoundsValid; }
    void MoveBy(const Matrix4& by); // matrix and bounds, whatever the flags say
    void MoveBy(const Vector3& vector);
    int TellParentOfSelection(int mode);
    // Gives a new copy what every object has. False without memory.
    bool CopyBasicsTo(Object3D& copy) const;
    void CopyPlaceAndFlagsTo(Object3D& copy) const; // all of that but the name and the extension
    // Appends this object's entry. Without parts it stands for the whole object.
    int AppendEntry(Selection& selection, std::unique_ptr<Selection> parts);

    // What objects with parts, be they surfaces or children, have in common (Object3DParts.h).
    template<class Part>
    void RecountSelection(const PtrList<Part>& parts);
    template<class Part, class Save>
    int AppendEntryOfParts(Selection& selection, const PtrList<Part>& parts, Save save);
    template<class Part>
    void ApplyEntryToParts(Selection& selection, const PtrList<Part>& parts);

private:
    TagList tags;
};
