#pragma once

#include "App/Art/Art.h"
#include "App/System/RecordList.h"

class RasterArt;

// A list of art that owns its objects: the children of a container, or a list of its own that surfaces
// and commands share. It knows how many objects are selected and where they lie without asking them.
//
// Whatever an operation needs that Art has, it does on every object in order. Walks that only read leave
// the cursor alone; the others put it back.
class ArtList : public PtrList<Art> {
public:
    ArtList() = default;
    ~ArtList() { DeleteAll(); }
    void DeleteAll();

    // Each holder of a shared list has one reference; the creator starts with it.
    void AddReference() { ++refCount; }
    void Release();

    // --- Items. All of these drop the cached bounds and keep count of the selection.
    int Append(Art* art);
    int Prepend(Art* art);
    int InsertAfterCursor(Art* art);
    // Takes art just made, which may be null for want of memory. On failure it is deleted.
    int AppendNew(Art* art);
    Art* RemoveAtCursor();
    Art* PopFront();
    void Clear(); // without deleting the objects
    // Appends all objects of the other list, which is empty afterwards; on failure nothing has moved.
    int MoveAllFrom(ArtList& other);
    bool Contains(const Art* art) const;

    // Delete the object at the cursor, or answer its former index and leave it to the caller (-1 when it is
    // not here). A mapping's view redraws the place.
    void DeleteAtCursor(ViewMapping* mapping);
    int32_t RemoveItem(ViewMapping* mapping, Art* art);

    // Ask every object, from the first or from the topmost, until one answers anything but 0 (or false), and
    // answer that.
    template<class Question>
    auto FirstAnswer(Question question) const
    {
        return ::FirstAnswer<Art>(*this, question);
    }
    template<class Question>
    auto FirstAnswerFromTop(Question question) const
    {
        for (int32_t i = Count() - 1; i >= 0; i--)
            if (const auto answer = question(*(*this)[i]))
                return answer;
        return decltype(question(**begin())){};
    }

    // --- Copies
    ArtList* Clone() const;
    ArtList* CloneFiltered(bool withHidden, bool withLocked) const; // of parts too, but for masks, which go on clipping
    void CopyCacheFrom(const ArtList& other);
    int CopySelectedInto(ArtList& destination, bool onlyFree) const;
    int CopyUnselectedInto(ArtList& destination, bool skipLocked) const;
    int CollectPathCopiesAll(ArtList& list, int flags);

    // --- Flags
    void SetFlagsAll(uint32_t bits);
    void ClearFlagsAll(uint32_t bits);
    void ReleaseMasks(); // once they have left the group in which they clipped others
    uint32_t GetFlagsUnion() const;
    FlagState TestFlagsAll(uint32_t bits) const;
    void SetFlagsOnSelected(uint32_t bits);
    void ClearFlagsOnSelected(uint32_t bits);
    void ClearFlagsAndSelect(uint32_t bits);
    // The owner carries the bit when all its children do, and so on up the tree.
    void SyncOwnerFlag(ArtComplex& owner, uint32_t bit);

    // --- Selection
    bool CountSelected() const { return SelectedCount() != 0; } // whether there are any
    bool AllSelected() const { return FullySelectedCount() == Count(); }
    int32_t SelectedCount() const { return Counts().selected; }
    int32_t FullySelectedCount() const { return Counts().fullySelected; }
    void SelectAll(bool on, bool toggle = false);
    void ToggleEach();
    void Deselect(ViewMapping* mapping);
    void ChildSelectionChanged(int mode, BaseObject* child);
    bool SelectInRect(const Rect2D& rect, int mode);
    bool SelectInViewRect(const CameraMapping& mapping, const Rect2D& rect, int mode);

    // --- Bounds
    void InvalidateOnChange(int code);
    void DropBounds() { cacheFlags &= ~(kBoundsValid | kExactBoundsValid); }
    void GetBounds(Rect2D& out, bool selectedOnly, const PaintAttributeTable* attributes) const;
    void GetBoundsExact(Rect2D& out, bool selectedOnly, const PaintAttributeTable* attributes) const;
    IntRect GetBoundsInView(const ViewMapping& mapping, bool selectedOnly, const PaintAttributeTable* attributes) const;

    // --- Geometry
    void TransformSelected(const Matrix4& matrix, bool selectedOnly);
    void TranslateSelected(const Point2D& vector, bool selectedOnly);
    void ScaleAll(const Point2D& factors);
    void MapPointsAll(PointMapping& mapping);
    void TransformAndRedraw(ViewMapping& mapping, const Point2D& vector, bool selectedOnly);

    // --- Paint
    int CollectAttrIndexes(IntList& list, bool selectedOnly) const;
    void SetAttrIndex(const PaintAttributeTable* attributes, int32_t index, bool selectedOnly);
    void TakeAttrIndexes(const PaintAttributeTable* attributes, IntList& indexes, bool selectedOnly);
    void ShiftAttrIndexes(int32_t delta, bool selectedOnly);

    // --- Drawing
    int DrawAll(GfxPort& port, PaintAttributeTable& attributes, ViewMapping* guides);
    int DrawFiltered(ViewMapping& mapping, int mode, const Matrix4* drag);
    int DrawSelectionMarksAll(ViewMapping& mapping, bool alsoDrawSelectedParts);
    int DrawThroughCameraAll(CameraMapping& mapping, int mode);
    int DrawMarksThroughCameraAll(CameraMapping& mapping);
    int EraseAndDraw(ViewMapping& mapping, const IntRect& rect, int mode);
    void DrawFeedback(ViewMapping& mapping, const IntRect* rect); // null: the whole port

    // --- Writing (App/IO/Export/ArtWriters.cpp)
    void WriteLM(PsOutput& output, const PaintAttributeTable* attributes) const;

    // --- Hits
    int HitTestTopmost(const ViewMapping& mapping, const Point2D& point, BaseObject** hit);
    int HitTestInView(const CameraMapping& mapping, const Point2D& point, BaseObject** hit, Vector3& hitPoint);
    bool HitTestWithPortAll(HitPort& port, const Point2D& point, BaseObject** hit); // ArtListHit.cpp
    bool HitTestWithPortTopmostAll(HitPort& port, const Point2D& point, BaseObject** hit);
    bool SelectInRectWithPortAll(HitPort& port, const Rect2D& rect, int mode);

    // --- Flattening
    int32_t CountLeavesAll(int kind, bool counted = false) const;
    int ExpandGroups(); // applies the masks of clipping groups, until one answers a failure
    // Replaces groups, compounds and text by their leaves. When memory runs out, the rest stays as it is.
    int Flatten();
    // The same, and applies all masks: what they hide is gone. On failure nothing has changed.
    int FlattenCollect();
    // The art as a picture of that many pixels, covering `page`. (ArtListRender.cpp)
    RasterArt* RenderToRaster(const Rect2D& page, int16_t width, int16_t height, PaintAttributeTable& attributes,
                              const Point2D& scale, const Point2D& origin);

    // --- Editing that can be undone exactly (ArtListEdit.cpp). Positions count all objects from 0.

    // Moves the selected objects of the type (0: any) to the destination and records where they were.
    int CutSelected(ViewMapping* mapping, ArtList& destination, IntList& positions, int type, bool skipLocked);
    // Moves the selected parts out, whole objects and pieces of partly selected ones. The caller owns the
    // records; on failure there are none.
    int SplitChildren(ArtList& destination, RecordList*& recordsA, RecordList*& recordsB, int type, bool onlyFree);
    int SplitChildrenAndRedraw(ViewMapping* mapping, ArtList& destination, RecordList& recordsA, RecordList& recordsB,
                               int type, bool onlyFree);
    // Puts the parts back where they were, and takes them out again.
    int RestoreChildren(ArtComplex& owner, ArtList& extracted, ArtList& pathPieces, RecordList& recordsA,
                        RecordList* recordsB);
    int UndoRestoreChildren(ArtComplex& owner, ArtList& extracted, ArtList& pathPieces, RecordList& recordsA,
                            RecordList* recordsB);
    // Parts that are back stay in the list that they were split into, to be taken out again. When that won't
    // happen any more, that list lets go of them.
    void ForgetRestored(const RecordList& recordsA, const RecordList* recordsB);

    // --- Saved selections (ArtListSelection.cpp)
    int SaveSelection(ArtComplex& owner, Selection& selection);
    int AddSelectionEntries(ArtComplex& owner, Selection& selection, uint32_t bits, bool selectedOnly);
    void RestoreSelection(ArtComplex& owner, Selection& selection);

private:
    friend class ArtComplex;

    enum CacheFlag : uint32_t { kBoundsValid = 0x4, kExactBoundsValid = 0x8 };

    struct SelectionCounts {
        int32_t selected = 0;
        int32_t fullySelected = 0;
    };

    int Follow(const Art& art, int change);
    const SelectionCounts& Counts() const;
    // Every object that changes tells its list, which counts all of them when it is asked next.
    void CountSelection() { isCounted = false; }
    void SetCounts(const SelectionCounts& known);
    void Recount(int32_t selectedMore, int32_t fullySelectedMore); // by so many more, or fewer

    int32_t refCount = 1;
    mutable uint32_t cacheFlags = 0;
    mutable SelectionCounts counts;
    mutable bool isCounted = true;
    mutable Rect2D bounds;
    mutable Rect2D exactBounds;
};

// Has the view redraw a place, if there is one.
void Redraw(const ViewMapping* mapping, const IntRect& place);

// The window's table when an object window is in front, whose strokes count in the bounds that a saved
// selection records. The program sets it at its start.
inline const PaintAttributeTable* (*GetShownAttributes)() = nullptr;
