#pragma once

#include "App/Art/Paint/ArtOfOnePaint.h"
#include "App/Art/Text/TextBuffer.h"
#include "App/Art/Text/TextFont.h"
#include "App/Geometry/Matrix4.h"

class TextWindow;

// A text. Its children are the outlines of its characters, placed on the page; beside them it keeps what
// they were made from. Selection is all or nothing.
//
// While the text is being edited in its window the outlines are stale: bounds, selection and drawing come
// from the window.
class ArtText : public ArtOfOnePaint {
public:
    ArtText();
    ~ArtText() override;

    int GetType() const override { return kTypeArtText; }
    ArtText* NewInstance() const override;

    // Adds the text to the window's list; 1 when the window has no memory for it. Null is for windows that go.
    int AttachWindow(TextWindow* window);
    int SetFont(const TextFont& font);
    int SetText(const TextBuffer& source);
    void MoveTextOrigin(const Point2D& vector);
    Point2D GetTextOrigin() const;
    bool IsBeingEdited() const;

    int ChildSelectionChanged(int mode, BaseObject* child) override;
    void Select(int mode, int toggle) override;
    bool IsSelected() const override;
    bool IsFullySelected() const override;
    int ForEachOfType(const ArtVisitor& visitor, int type) override;
    int SaveSelection(Selection& selection) override;

    void SetFlagsDeep(uint32_t bits) override; // never the guide bit
    // The outlines don't count here.
    FlagState TestFlagsOnSelected(uint32_t bits) const override { return Art::TestFlagsOnSelected(bits); }
    void SetFlagsOnSelected(uint32_t bits) override { Art::SetFlagsOnSelected(bits); }
    void ClearFlagsOnSelected(uint32_t bits) override { Art::ClearFlagsOnSelected(bits); }
    void ClearFlagsAndSelect(uint32_t bits) override { Art::ClearFlagsAndSelect(bits); }

    void GetBounds(Rect2D& out, bool selectedOnly, const PaintAttributeTable* attributes) const override;
    void Transform(const Matrix4& matrix, bool selectedOnly) override;
    void Translate(const Point2D& vector, bool selectedOnly) override;
    void Scale(const Point2D& factors) override;
    void MapPoints(PointMapping& mapping) override;

    bool HasLeaves() const override { return IsBeingEdited() || ArtComplex::HasLeaves(); }

    // What is made of a text is no longer one but a group of outlines, unless it is all of the text.
    // (ArtTextOutlines.cpp)
    Art* Clone() const override;
    Art* CloneAsMask() const override;
    Art* Duplicate() const override { return Clone(); }
    Art* CloneIfOverlaps(Art* other, const Path2D& contour, const Rect2D& rect) const override;
    Art* ClipToRegion(const Path2D& region, const PathSet* regionSet, int32_t* crossings, bool asLines) override;
    Art* WarpThroughPatchMesh(ArtSurface& surface, const Camera& camera, PaintAttributeTable* attributes,
                              ShadeContext* shading) override;
    Art* Expand(PaintAttributeTable& attributes, bool& changed) override;
    int CollectPathCopies(ArtList& list, int flags) override;
    int CollectLeaves(ArtList& list) override; // one compound of all outlines

    int DrawFiltered(ViewMapping& mapping, int mode, const Matrix4* drag) override; // ArtTextView.cpp
    int DrawSelectionMarks(ViewMapping& mapping, bool alsoDrawSelectedParts) override;
    int OutlineToPort(GfxPort& port) override;
    int DrawToPort(GfxPort& port, PaintAttributeTable& attributes, DrawMode& mode, ViewMapping* guides) override;

    int HitTestTopmost(const ViewMapping& mapping, const Point2D& point, BaseObject** hit) override;
    bool SelectInRectWithPort(HitPort& port, const Rect2D& rect, int mode) override;
    bool SelectInRect(const Rect2D& rect, int mode) override;

    TextFont textFont; // of the whole text
    TextBuffer buffer;
    Matrix4 textMatrix;               // from the text's own space to the page
    TextWindow* editWindow = nullptr; // not owned

private:
    Art* OutlineParts(PaintAttributeTable& attributes, bool& outlined) const override;
    bool CanMove(bool selectedOnly) const;
    void FollowHit(int mode);
    void NameContours();

    bool editSelected = false; // while being edited
};
