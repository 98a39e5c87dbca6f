#pragma once

#include "App/Art/Groups/ArtGroup.h"
#include "App/Geometry/Matrix4.h"

#include <string>

class NameSeries;

// The top of a tree of art: a document's 2D artwork, or any other that is worked on as a whole. Selecting
// one child deselects the others. Its copies are groups.
class Artwork : public Pooled<Artwork, 20, 20, ArtGroup> {
public:
    int GetType() const override { return kTypeArtwork; }

    void Changed(int code) override;
    int ChildSelectionChanged(int mode, BaseObject* child) override;
    Art* FindByName(const char* name) override; // never the artwork itself
    int CollectSelected(ArtList& list) override;
    void RestoreSelection(Selection& selection) override;
    void Transform(const Matrix4& matrix, bool selectedOnly) override;
    void Translate(const Point2D& vector, bool selectedOnly) override;
    int DrawFiltered(ViewMapping& mapping, int mode, const Matrix4* drag) override;
    bool SelectInRect(const Rect2D& rect, int mode) override;
    bool SelectInRectWithPort(HitPort& port, const Rect2D& rect, int mode) override;

    // The transform commands record what they did.
    void SetTransform(const Matrix4& matrix, uint32_t tag);

    int32_t SelectedCount() const { return children.SelectedCount(); }
    void DeselectAll(ViewMapping* mapping);
    void RestoreSelectionAndRedraw(ViewMapping* mapping, Selection& selection);

    // --- Editing of the children: see ArtList
    int CutSelected(ViewMapping* mapping, ArtList& destination, IntList& positions, int type, bool skipLocked);
    int SplitSelected(ViewMapping* mapping, ArtList& destination, RecordList& recordsA, RecordList& recordsB, int type,
                      bool onlyFree);
    int SplitSelectedInto(ViewMapping* mapping, ArtComplex& destination, RecordList& recordsA, RecordList& recordsB);
    int RestoreChildren(ArtComplex& extracted, ArtList& pathPieces, RecordList& recordsA, RecordList* recordsB);
    int UndoRestoreChildren(ArtList& extracted, ArtList& pathPieces, RecordList& recordsA, RecordList* recordsB);
    void TranslateAndRedraw(ViewMapping& mapping, const Point2D& vector, bool selectedOnly);
    int EraseAndDraw(ViewMapping& mapping, const IntRect& rect, int mode);
    void DrawFeedback(ViewMapping& mapping, const IntRect* rect);

    // --- Names
    void NameSelectedArt();
    // Gives the object a name that no other has, and answers it. One without a name is named after its kind,
    // like all of them. Without an object the answer is a free name for what that text names (see
    // ObjectNameText). Without memory it is empty.
    std::string MakeUniqueName(Art* object, int text);
    NameSeries* nameSeries = nullptr; // gives the free names while one exists

    bool transformPresent = false;
    uint32_t transformTag = 0;
    Matrix4 transform;
};
