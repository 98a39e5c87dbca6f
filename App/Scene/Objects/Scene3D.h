#pragma once

#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Scene/Light.h"
#include "App/Scene/Objects/GGroup.h"
#include "App/Scene/Objects/ObjectMotion.h"

#include <string>

class Command;
class DocumentWindow;

// The root group of a document, with what belongs to all of it: the paint attributes and the lights.
//
// Where a view may be null, it is the one to be redrawn.
class Scene3D final : public GGroup {
public:
    ~Scene3D() override;

    int GetType() const override { return kTypeScene3D; }

    // Makes the table with its first attribute and the program's custom colours, and the list of lights.
    bool InitAttributes();
    Scene3D* Clone() const override; // the children and the attributes only
    void DeleteChildren();

    // Each holder of a shared scene has one reference; the creator starts with it.
    void AddReference() { ++refCount; }
    void Release();

    // --- Where it differs from other groups
    Object3D* FindByName(const char* name) override { return FindAmongChildren(name); }
    void GetBounds(BBox3D& out, bool selectedOnly) const override { UniteChildBounds(out, selectedOnly); }
    int ChildSelectionChanged(int mode, BaseObject* child) override;
    int SaveSelection(Selection& selection) override;
    void ApplySelectionEntry(Selection& selection) override; // the first one
    // On failure these two leave the lists empty.
    int CollectSelected(PtrList<Object3D>& list) override;
    int CollectSelectedSurfaces(PtrList<Object3D>& objects, PtrList<Surface3D>& surfaces) override;

    // Records the transform that a command has just applied; `value` says whether it made copies, `turn` as below.
    void SetWorldMatrix(const Matrix4& applied, uint32_t value, const std::optional<UserTurn>& turn = {});

    // --- Sequences: while one is set up, each solid and artwork knows how it was moved (Scene3DSequence.cpp)
    void SetInSequence(bool on); // forgets all that was before
    bool IsInSequence() const { return isInSequence; }
    // Told just before what is selected of an object, or of the scene itself, is moved. `turn` when it is a turn and
    // nothing else.
    void NoteMotion(Object3D& moved, const Matrix4& by, const std::optional<UserTurn>& turn = {});
    bool HasMotion();
    // With its lights, and all that was moved after that share of its way. What moves is selected in it, and nothing
    // else. Null without memory.
    std::unique_ptr<Scene3D> CloneOnItsWay(double share) const;

    // --- Names (Scene3DNames.cpp). `kind` is an ObjectNameText.
    // Answers a name that nothing else in the scene has, and gives it to the object, if there is one. An object
    // without a name just gets the next default name.
    std::string AssignUniqueName(BaseObject* object, int kind);
    void AssignNames();                                 // to all that is selected
    void AssignNames(const PtrList<Object3D>& objects); // to these objects of the scene, and all below them

    // --- Removes the attributes that nothing uses, and renumbers the others (Scene3DCompaction.cpp)
    // A document's own scene passes its window, whose object windows show art too, and keeps the current and
    // the first attribute; a copy passes no window. False, with nothing changed, without memory.
    bool CompactAttributes(DocumentWindow* window, bool keepCurrent);

    // --- Drawing (Scene3DView.cpp)
    int DrawInView(CameraMapping& view, uint32_t drawFlags) override;
    int DrawSelection(CameraMapping& view) override;
    bool HitTest(CameraMapping& view, const Point2D& point, BaseObject** hit, Vector3& hitPoint) override;
    int DrawArea(CameraMapping& view, const IntRect& area, uint32_t drawFlags); // erases it first
    // Shows the selection marks afresh, over the objects as they were drawn last. Null is the whole port.
    void RedrawRect(CameraMapping& view, const IntRect* rect);

    // --- Changes that redraw what they touch (Scene3DEdit.cpp)
    bool SelectInRect(CameraMapping& view, const Rect2D& rect, int mode) override;
    void ApplySelectionAndRedraw(CameraMapping* view, Selection& selection);
    void SelectAllAndRedraw(CameraMapping* view);
    void DeselectAllAndRedraw(CameraMapping* view);
    void SelectNextSurfaceAndRedraw(CameraMapping* view, bool backward);
    void TransformAndRedraw(CameraMapping* view, const Matrix4& by, bool onlySelected);
    int32_t RemoveChild(CameraMapping* view, Object3D* child); // answers where it stood, or -1
    // SplitChildren, appending to the caller's lists.
    int SplitChildrenAndRedraw(CameraMapping* view, PtrList<Object3D>& objects, RecordList& records, RecordList& nested,
                               bool onlyFree);
    // The same into a holder; what is hidden or locked stays, and the windows of parts taken out of groups are closed.
    int SplitChildrenCommand(CameraMapping* view, GGroup& holder, RecordList& records, RecordList& nested);
    // Selects the object or surface alone, by two commands that `doCommand` takes over. Null does nothing.
    void PostSelectCommands(const std::function<void(Command*)>& doCommand, BaseObject* object);

    std::unique_ptr<OwningList<Light>> lights;           // null until InitAttributes
    std::unique_ptr<PaintAttributeTable> attributeTable; // null until InitAttributes or Clone

    // The last transform, for doing it again
    bool worldMatrixSet = false;
    uint32_t worldValue = 0;
    Matrix4 worldMatrix;
    Matrix4 worldInverse;
    std::optional<UserTurn> worldTurn;

private:
    bool GuardsItsChildren() const override { return false; }

    bool isInSequence = false;
    int32_t refCount = 1;
};
