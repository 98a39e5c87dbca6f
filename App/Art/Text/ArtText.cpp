/*
 * Keeps the outlines of a text in step with the matrix they were made by: moving, scaling and
 * mapping change both. Selection and bounds first ask IsBeingEdited; during editing they use
 * editSelected and the window's frame, and otherwise fall back on ArtComplex. A window must have
 * accepted the text through AttachWindow before it can edit it.
 */
#include "App/Art/Text/ArtText.h"

#include "App/Art/FreeObjects.h"
#include "App/Art/Picture/RasterArtList.h"
#include "App/Art/PointMapping.h"
#include "App/Art/Text/TextWindow.h"
#include "App/Geometry/BBox3D.h"
#include "App/Geometry/Selection.h"
#include "App/System/Failure.h"

#include <memory>

ArtText::ArtText()
{
    EnterRasterArtList(*this);
}

ArtText::~ArtText()
{
    LeaveRasterArtList(*this);
    // The window lists this text, so it has to drop it before the text is gone.
    if (editWindow)
        editWindow->RemoveText(*this);
}

ArtText* ArtText::NewInstance() const
{
    return new ArtText;
}

// --- The text

// The window outlives the running operation, and so does what it takes to know the text.
static int AddToWindow(TextWindow& window, ArtText& text)
{
    int failure;
    {
        // The suspension ends with this block, so the level test and the raising of the failure
        // happen outside it. Within an operation a failure is raised; otherwise the caller gets it
        // as a return value.
        const ScratchSuspension lasting;
        failure = window.AddText(text);
    }
    if (failure && GetScratchLevel() != 0)
        RaiseFailure(__FILE__, __LINE__, kFailOutOfMemory);
    return failure;
}

int ArtText::AttachWindow(TextWindow* window)
{
    // Stays null until the window has taken the text, so after a failure the destructor does not
    // ask a window to remove a text it never listed.
    editWindow = nullptr;
    if (window && AddToWindow(*window, *this))
        return 1;
    editWindow = window;
    return 0;
}

int ArtText::SetFont(const TextFont& font)
{
    textFont = font;
    // The existing layout was made for the former font.
    buffer.InvalidateLayout();
    return 0;
}

int ArtText::SetText(const TextBuffer& source)
{
    return source.CopyTo(buffer);
}

void ArtText::MoveTextOrigin(const Point2D& vector)
{
    textMatrix.Translate(vector.x, vector.y, 0);
}

Point2D ArtText::GetTextOrigin() const
{
    return {textMatrix.m[12], textMatrix.m[13]};
}

bool ArtText::IsBeingEdited() const
{
    return editWindow && editWindow->GetEditedText() == this;
}

// --- Selection

// The whole text follows the part that was selected or deselected.
int ArtText::ChildSelectionChanged(int mode, BaseObject* child)
{
    // Modes 1 to 3 select the text. With another mode it takes over the child's present state, and
    // a null child leaves it unchanged; the parent hears of it in each case.
    const bool selectsPart = mode >= 1 && mode <= 3;
    if (child)
        Select(selectsPart || child->IsSelected(), 0);
    return parent ? parent->ChildSelectionChanged(mode, this) : 0;
}

void ArtText::Select(int mode, int toggle)
{
    if (IsBeingEdited())
        editSelected = toggle ? !editSelected : mode != 0;
    else
        ArtComplex::Select(mode, toggle);
}

bool ArtText::IsSelected() const
{
    return IsBeingEdited() ? editSelected : ArtComplex::IsSelected();
}

bool ArtText::IsFullySelected() const
{
    return IsBeingEdited() ? editSelected : ArtComplex::IsFullySelected();
}

int ArtText::SaveSelection(Selection& selection)
{
    if (!IsBeingEdited())
        return ArtComplex::SaveSelection(selection);
    if (!editSelected)
        return 0;
    SelectionState* const entry = new SelectionState(this);
    if (entry)
        entry->bounds = BBox3D(Bounds());
    return selection.AppendNew(entry);
}

// --- The tree and its flags

int ArtText::ForEachOfType(const ArtVisitor& visitor, int type)
{
    // The text is visited before its outlines, and a nonzero answer keeps the visitor away from
    // them. Answers from the outlines are not passed on.
    const int answer = type == 0 || type == kTypeArtText ? visitor(*this) : 0;
    if (answer == 0)
        for (Art* child : children)
            child->ForEachOfType(visitor, type);
    return answer;
}

void ArtText::SetFlagsDeep(uint32_t bits)
{
    ArtComplex::SetFlagsDeep(bits & ~kArtGuide);
}

// --- Bounds and geometry. The matrix follows the outlines, so that they can be made anew in their place.

void ArtText::GetBounds(Rect2D& out, bool selectedOnly, const PaintAttributeTable* attributes) const
{
    if (IsBeingEdited())
        out = editWindow->GetEditFrame();
    else
        ArtComplex::GetBounds(out, selectedOnly, attributes);
}

// Outlines may be locked by themselves.
bool ArtText::CanMove(bool selectedOnly) const
{
    // A single locked outline does not hold the text back; the lock must be on all of them.
    return !selectedOnly || (IsTaken(*this) && children.TestFlagsAll(kArtLocked) != kFlagsEverywhere);
}

void ArtText::Transform(const Matrix4& matrix, bool selectedOnly)
{
    // Tested before the matrix changes, so that matrix and outlines move together or not at all.
    if (!CanMove(selectedOnly))
        return;
    textMatrix *= matrix;
    ArtComplex::Transform(matrix, selectedOnly);
}

void ArtText::Translate(const Point2D& vector, bool selectedOnly)
{
    if (!CanMove(selectedOnly))
        return;
    MoveTextOrigin(vector);
    ArtComplex::Translate(vector, selectedOnly);
}

void ArtText::Scale(const Point2D& factors)
{
    textMatrix.Scale(factors.x, factors.y, 1);
    ArtComplex::Scale(factors);
}

static double Ratio(float size, float former)
{
    // A text without width or height keeps its scale in that direction instead of dividing by
    // zero.
    return former != 0 ? static_cast<double>(size) / former : 1;
}

void ArtText::MapPoints(PointMapping& mapping)
{
    if (children.IsEmpty())
        return; // nothing tells how large it would be
    // Fits the old bounds to the mapped corners. If (10, 20)-(30, 40) goes to (100, 200)-(160,
    // 210), the factors are 3 and 0.5, and the corner (30, 40) passes through (20, 20) and (60,
    // 10) to (160, 210).
    const Rect2D from = ExactBounds(), to(mapping.Map(from.MinCorner()), mapping.Map(from.MaxCorner()));
    Matrix4 matrix;
    matrix.Translate(-from.x0, -from.y0, 0);
    matrix.Scale(Ratio(to.x1 - to.x0, from.x1 - from.x0), Ratio(to.y1 - to.y0, from.y1 - from.y0), 1);
    matrix.Translate(to.x0, to.y0, 0);
    if (mapping.KeepsTextsWhole())
        return Transform(matrix, false);
    // Here the outlines bend point by point, while the matrix can only follow with the straight
    // fit of the bounds.
    textMatrix *= matrix;
    ArtComplex::MapPoints(mapping);
}
