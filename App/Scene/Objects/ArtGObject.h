#pragma once

#include "App/Art/Lists/ArtList.h"
#include "App/Scene/Objects/GObjectBase.h"

#include <array>

// Flat artwork standing in the scene: it lies in the plane z = 0 of the object's own coordinates. It has no
// surfaces, and is only ever selected as a whole.
class ArtGObject final : public GObjectBase {
public:
    ~ArtGObject() override;

    int GetType() const override { return kTypeArtGObject; }
    ArtGObject* Clone() const override;

    // --- The artwork. A list that is replaced is answered, and is the caller's from then on.
    ArtList* GetArt() const { return sourceArt; }
    ArtList* GetEffectiveArt() const { return replacementArt ? replacementArt : sourceArt; }
    ArtList* SetArt(ArtList* art);
    ArtList* SetReplacementArt(ArtList* art);
    Rect2D GetArtRect() const; // the exact bounds of the effective artwork, with its strokes
    // Its corners: lower left, upper left, upper right, lower right.
    std::array<Vector3, 4> GetFrame() const;
    bool IsPoint() const;
    // The part `rect` of the unit square over the artwork as a new picture; null when there can be none.
    RasterArt* RenderPreview(const Rect2D& rect, int32_t width, int32_t height, PaintAttributeTable& attributes);

    // --- Geometry. Hidden and locked artwork moves too.
    void UpdateBounds() const override;
    void GetBounds(BBox3D& out, bool selectedOnly) const override;
    void Transform(const Matrix4& by, bool /*onlySelected*/) override { MoveBy(by); }
    void Translate(const Vector3& vector, bool /*onlySelected*/) override { MoveBy(vector); }
    void FreezeTransform(const Matrix4& by) override { MoveBy(by); }

    // --- In views (ArtGObjectView.cpp)
    int DrawInView(CameraMapping& view, uint32_t drawFlags) override;
    int DrawSelection(CameraMapping& view) override;
    bool HitTest(CameraMapping& view, const Point2D& point, BaseObject** hit, Vector3& hitPoint) override;
    bool SelectInRect(CameraMapping& view, const Rect2D& rect, int mode) override;

    // --- Selection
    void Select(int on, int toggle) override;
    int ChildSelectionChanged(int mode, BaseObject* /*part*/) override { return TellParentOfSelection(mode); }
    bool IsFullySelected() const override { return IsSelected(); }
    int SaveSelection(Selection& selection) override;
    void ApplySelectionEntry(Selection& selection) override;

    // --- Flags: the artwork follows the hidden and locked bits
    void SetFlags(uint32_t bits) override;
    void SetFlagWord(uint32_t word) override;
    void ClearFlags(uint32_t bits) override;
    void SyncHiding();
    // Among several items some may be hidden by themselves, and must stay so.
    bool ArtFollowsHiding() const;

    // --- Paint: of both lists, the source first
    int CollectAttrIndexes(IntList& list, bool onlySelected) const override;
    int CollectAllAttrIndexes(IntList& list) const override;
    void SetAttrIndex(const PaintAttributeTable* attributes, int32_t index, bool onlySelected) override;
    void TakeAttrIndexes(const PaintAttributeTable* attributes, IntList& indexes, bool onlySelected) override;
    void TakeAllAttrIndexes(const PaintAttributeTable* attributes, IntList& indexes) override;
    void ShiftAttrIndexes(int32_t delta, bool onlySelected) override;

    // --- Rendering and files
    int CollectVisible(PtrList<Object3D>& list, uint32_t renderFlags) override;
    int32_t CountMappedArt(const Camera& camera, uint32_t renderFlags, const ShadeContext& shading) override;
    void RenderToFaces(const RenderJob& job); // of a copy in view space
    void WriteNative(OStrm3D& stream, PaintAttributeTable& attributes) const;
    bool ReadNative(NativeReader& reader, PaintAttributeTable& attributes);

    // Both are owned, and either may be null.
    ArtList* sourceArt = nullptr;       // prepared for 3D: the outline of each stroke follows its item
    ArtList* replacementArt = nullptr;  // as it was drawn, when preparing it has added anything
    ArtGObject* renderSource = nullptr; // of a renderer's working copy: the object in the scene

private:
    void SyncArtFlags();
};
