/*
 * Passes the work on a whole tree of art to the list of its top-level children, and adds what the
 * root has to do itself. Drawing, moving and hit tests go straight to the list. Restoring a
 * selection, cutting and splitting are followed here by the upkeep of redrawn areas, flags or
 * parents. Editing methods report a failure by an answer other than 0.
 */
#include "App/Art/Artwork.h"

#include "App/Art/NameSeries.h"
#include "App/Geometry/Selection.h"

// --- At the top of the tree

void Artwork::Changed(int code)
{
    children.InvalidateOnChange(code);
}

int Artwork::ChildSelectionChanged(int mode, BaseObject* child)
{
    const bool takesAll = mode == 1 || mode == 5; // in other containers
    // 1 becomes 3 and 5 becomes 7; any other mode goes on as it is.
    children.ChildSelectionChanged(takesAll ? mode + 2 : mode, child);
    return 0;
}

Art* Artwork::FindByName(const char* name)
{
    return children.FirstAnswer([name](Art& child) { return child.FindByName(name); });
}

void Artwork::Transform(const Matrix4& matrix, bool selectedOnly)
{
    children.TransformSelected(matrix, selectedOnly);
}

void Artwork::Translate(const Point2D& vector, bool selectedOnly)
{
    children.TranslateSelected(vector, selectedOnly);
}

int Artwork::DrawFiltered(ViewMapping& mapping, int mode, const Matrix4* drag)
{
    return children.DrawFiltered(mapping, mode, drag);
}

void Artwork::SetTransform(const Matrix4& matrix, uint32_t tag)
{
    // Only records the matrix and its tag; the children are not moved.
    transform = matrix;
    transformTag = tag;
    transformPresent = true;
}

// --- Selection

bool Artwork::SelectInRect(const Rect2D& rect, int mode)
{
    // Hidden art or a rectangle beside the bounds answers false before a child is asked.
    return !IsHidden() && Bounds().Intersects(rect) && children.SelectInRect(rect, mode);
}

bool Artwork::SelectInRectWithPort(HitPort& port, const Rect2D& rect, int mode)
{
    return !IsHidden() && Bounds().Intersects(rect) && children.SelectInRectWithPortAll(port, rect, mode);
}

int Artwork::CollectSelected(ArtList& list)
{
    const int failure =
        children.FirstAnswer([&](Art& child) { return child.IsSelected() ? child.CollectSelected(list) : 0; });
    // Empties the list altogether, even of what it held before the call.
    if (failure)
        list.Clear();
    return failure;
}

void Artwork::DeselectAll(ViewMapping* mapping)
{
    children.Deselect(mapping);
}

void Artwork::RestoreSelection(Selection& selection)
{
    // The restoring has to begin at the first entry, wherever the last use left the cursor.
    selection.entries.SetCursor(0);
    ArtGroup::RestoreSelection(selection);
}

void Artwork::RestoreSelectionAndRedraw(ViewMapping* mapping, Selection& selection)
{
    const bool wasSelected = IsSelected();
    // Has to be measured before the restoring changes the selection.
    const IntRect before = mapping && wasSelected ? GetDeviceBounds(*mapping, true, nullptr) : IntRect();
    RestoreSelection(selection);
    if (!mapping || !(wasSelected || IsSelected()))
        return;
    if (!IsSelected()) {
        Redraw(mapping, before);
        return;
    }
    const IntRect after = GetDeviceBounds(*mapping, true, nullptr);
    // Old and new places both need drawing: bounds from 0 to 10 before and from 20 to 30 after
    // redraw 0 to 30.
    Redraw(mapping, wasSelected ? IntRectUnion(before, after) : after);
}

// --- Editing

int Artwork::CutSelected(ViewMapping* mapping, ArtList& destination, IntList& positions, int type, bool skipLocked)
{
    const int failure = children.CutSelected(mapping, destination, positions, type, skipLocked);
    // Runs after a failure too, as some art may have been cut by then.
    SyncFlags();
    return failure;
}

int Artwork::SplitSelected(ViewMapping* mapping, ArtList& destination, RecordList& recordsA, RecordList& recordsB,
                           int type, bool onlyFree)
{
    // Stays alive for the whole split, so that MakeUniqueName can take names from one series
    // instead of building a new one each time.
    NameSeries forPieces(*this);
    return children.SplitChildrenAndRedraw(mapping, destination, recordsA, recordsB, type, onlyFree);
}

int Artwork::SplitSelectedInto(ViewMapping* mapping, ArtComplex& destination, RecordList& recordsA,
                               RecordList& recordsB)
{
    const int failure = SplitSelected(mapping, destination.children, recordsA, recordsB, 0, true);
    if (failure)
        return failure;
    // The pieces went straight into the destination's list, so their parent is set here by hand.
    for (Art* art : destination.children)
        art->parent = &destination;
    // The artwork may have lost children, so its selection and bounds are brought up to date; a
    // failure returns before this.
    ChildSelectionChanged(0, nullptr);
    Changed(kBoundsChangedBack);
    return 0;
}

int Artwork::RestoreChildren(ArtComplex& extracted, ArtList& pathPieces, RecordList& recordsA, RecordList* recordsB)
{
    return RestoreChildrenOf(extracted.children, pathPieces, recordsA, recordsB);
}

int Artwork::UndoRestoreChildren(ArtList& extracted, ArtList& pathPieces, RecordList& recordsA, RecordList* recordsB)
{
    return UndoRestoreChildrenOf(extracted, pathPieces, recordsA, recordsB);
}

void Artwork::TranslateAndRedraw(ViewMapping& mapping, const Point2D& vector, bool selectedOnly)
{
    children.TransformAndRedraw(mapping, vector, selectedOnly);
}

int Artwork::EraseAndDraw(ViewMapping& mapping, const IntRect& rect, int mode)
{
    return children.EraseAndDraw(mapping, rect, mode);
}

void Artwork::DrawFeedback(ViewMapping& mapping, const IntRect* rect)
{
    children.DrawFeedback(mapping, rect);
}
