#pragma once

#include "App/Scene/Objects/GObjectBase.h"
#include "App/Scene/Surfaces/Surface3D.h"
#include "App/System/OwningList.h"
#include "App/System/Pooled.h"

// The ordinary 3D object: surfaces in its own coordinates, placed in the scene by its matrix.
class GObject final : public Pooled<GObject, 50, 50, GObjectBase> {
public:
    int GetType() const override { return kTypeGObject; }

    // --- Surfaces. Adding answers 0, or 1 without memory; the surface is then still the caller's.
    int AddSurface(Surface3D* surface);
    int PrependSurface(Surface3D* surface);
    void DeleteSurfaces();
    int CollectArtLists(PtrList<ArtList>& list) const override;
    void ReplaceArtLists(PtrList<ArtList>& lists) override;
    void ResetSurfaceIterator() override { surfaceIterator = 0; }
    Surface3D* NextSurface() override;
    Surface3D* TakeIteratedSurface() override;

    // --- Copies
    GObject* Clone() const override;
    // The renderer's working copy: it has no names and no extension, and this object stays its surfaces' owner.
    GObject* CloneCore();

    // --- Geometry
    void UpdateBounds() const override;
    void FreezeTransform(const Matrix4& by) override;

    // --- In views (GObjectView.cpp)
    int DrawInView(CameraMapping& view, uint32_t drawFlags) override;
    int DrawSelection(CameraMapping& view) override;
    bool HitTest(CameraMapping& view, const Point2D& point, BaseObject** hit, Vector3& hitPoint) override;
    bool SelectInRect(CameraMapping& view, const Rect2D& rect, int mode) override;

    // --- Selection (GObjectSelection.cpp)
    void Select(int on, int toggle) override;
    int ChildSelectionChanged(int mode, BaseObject* surface) override;
    int SaveSelection(Selection& selection) override;
    void ApplySelectionEntry(Selection& selection) override;
    int CollectSelectedSurfaces(PtrList<Object3D>& objects, PtrList<Surface3D>& selected) override;
    void SelectNextSurface(bool backward) override;

    // --- Paint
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

    OwningList<Surface3D> surfaces; // in the order of drawing and of the file
    Vector3 size;                   // the edges of a box, from its generator

private:
    GObject* CloneSurfaces(Surface3D* (Surface3D::*clone)() const) const;
    void Adopt(Surface3D& surface);
    bool IsRendered(uint32_t renderFlags) const;

    int32_t surfaceIterator = 0;
};
