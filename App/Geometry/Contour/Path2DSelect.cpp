#include "App/Geometry/Contour/BezierSegment2D.h"
#include "App/Geometry/Contour/LineSegment2D.h"
#include "App/Geometry/Contour/Path2D.h"
#include "App/Geometry/Contour/PathOwner.h"
#include "App/Geometry/Selection.h"
#include "App/Geometry/View/ViewMapping.h"
#include "App/System/Flags.h"

namespace {

constexpr uint32_t kSelectionSummary = kPathSomeSelected | kPathAllSelected | kPathOneSelected;
constexpr uint32_t kPathHandlesShown = kPathStartHandleShown | kPathEndHandleShown;
constexpr uint32_t kSegHandlesShown = kSegHandle1Shown | kSegHandle2Shown;
constexpr uint32_t kSegBothSelected = kSegSelected | kSegEndSelected;

// How a contour numbers its points and segments in a selection record.
constexpr int32_t kStartItem = 0;
constexpr int32_t SegmentItem(int32_t segment)
{
    return 2 * segment + 1;
}
constexpr int32_t EndAnchorItem(int32_t segment)
{
    return 2 * segment + 2;
}

void DropUnlessEndSelected(Segment2D& segment)
{
    if (!(segment.flags & kSegEndSelected))
        segment.flags &= ~kSegSelected;
}

// --- Anchors. The last one of a closed contour is its start.

bool IsClosedLoop(const Path2D& contour)
{
    return contour.IsClosed() && !contour.segments.IsEmpty();
}

Segment2D& LastSegment(const Path2D& contour)
{
    return *contour.segments[contour.segments.Count() - 1];
}

void DeselectAnchor(Path2D& contour, int32_t index)
{
    if (index > 0) {
        contour.segments[index - 1]->flags &= ~kSegEndSelected;
        return;
    }
    contour.flags &= ~kPathStartSelected;
    if (IsClosedLoop(contour))
        LastSegment(contour).flags &= ~kSegEndSelected;
}

int CountSelectedAnchors(const Path2D& contour)
{
    int count = contour.IsStartSelected();
    for (const Segment2D* segment : contour.segments)
        count += segment->flags & kSegEndSelected ? 1 : 0;
    const bool isSharedAnchorAlone = count == 2 && IsClosedLoop(contour) && contour.IsStartSelected() &&
                                     (LastSegment(contour).flags & kSegEndSelected);
    return isSharedAnchorAlone ? 1 : count;
}

// --- The steps of SelectPoints

void SelectWhole(Path2D& contour, bool on)
{
    contour.SetStartSelection(on ? kSelectAll : kSelectNone, 0);
    for (Segment2D* segment : contour.segments)
        segment->Select(on ? kSelectAll : kSelectNone, 0);
    SetFlag(contour.flags, kPathSomeSelected | kPathAllSelected, on);
    SetFlag(contour.flags, kPathOneSelected, on && contour.segments.IsEmpty());
}

bool IsReferenceOn(const Path2D& contour, const BaseObject* reference)
{
    const bool isSegment = reference && reference->GetTypeCategory() == kCategorySegment2D;
    return isSegment ? static_cast<const Segment2D*>(reference)->flags & kSegSelected : contour.IsStartSelected();
}

void DeselectOthers(Path2D& contour, const BaseObject* reference)
{
    for (Segment2D* segment : contour.segments)
        if (segment != reference)
            segment->flags &= ~kSegBothSelected;
    if (reference)
        contour.flags &= ~kPathStartSelected;
}

void AdjustAroundStart(Path2D& contour)
{
    if (contour.segments.IsEmpty())
        return;
    Segment2D& first = *contour.segments[0];
    Segment2D& last = LastSegment(contour);
    const int32_t lastIndex = contour.segments.Count() - 1;
    if (contour.IsStartSelected()) {
        first.flags |= kSegSelected;
        if (IsClosedLoop(contour))
            last.flags |= kSegBothSelected;
        return;
    }
    DropUnlessEndSelected(first);
    if (IsClosedLoop(contour)) {
        last.flags &= ~kSegEndSelected;
        if (!contour.IsAnchorSelected(lastIndex))
            last.flags &= ~kSegSelected;
    }
}

void AdjustAroundSegment(Path2D& contour, int32_t index)
{
    Segment2D& segment = *contour.segments[index];
    const bool isLast = index == contour.segments.Count() - 1;
    const bool endsOnStart = isLast && IsClosedLoop(contour);
    Segment2D* const next = endsOnStart ? contour.segments[0] : isLast ? nullptr : contour.segments[index + 1];

    switch (segment.flags & kSegBothSelected) {
    case 0:
        DeselectAnchor(contour, index);
        break;
    case kSegBothSelected:
        if (next)
            next->flags |= kSegSelected;
        if (endsOnStart)
            contour.flags |= kPathStartSelected;
        break;
    case kSegEndSelected:
        SetFlag(segment.flags, kSegSelected, contour.IsAnchorSelected(index));
        segment.flags &= ~kSegEndSelected;
        if (next)
            DropUnlessEndSelected(*next);
        if (endsOnStart)
            contour.flags &= ~kPathStartSelected;
        break;
    }
}

void AdjustNeighbours(Path2D& contour, const BaseObject* reference)
{
    if (!reference)
        AdjustAroundStart(contour);
    for (int32_t i = 0; i < contour.segments.Count(); i++)
        if (contour.segments[i] == reference)
            AdjustAroundSegment(contour, i);
}

// Brings the segments and the summary in line with the anchors.
void Recount(Path2D& contour, const BaseObject* reference)
{
    if (IsClosedLoop(contour)) {
        Segment2D& last = LastSegment(contour);
        if (reference == &last)
            SetFlag(contour.flags, kPathStartSelected, last.flags & kSegEndSelected);
        else
            SetFlag(last.flags, kSegEndSelected, contour.IsStartSelected());
    }
    bool anyTakesPart = false;
    for (int32_t i = 0; i < contour.segments.Count(); i++) {
        Segment2D& segment = *contour.segments[i];
        if (contour.IsAnchorSelected(i) || (segment.flags & kSegEndSelected))
            segment.flags |= kSegSelected;
        segment.flags &= ~kSegHandlesShown;
        anyTakesPart |= segment.IsSelected();
    }
    const int anchors = CountSelectedAnchors(contour);
    SetFlag(contour.flags, kPathSomeSelected, anchors != 0 || anyTakesPart);
    SetFlag(contour.flags, kPathOneSelected, anchors == 1);
    SetFlag(contour.flags, kPathAllSelected, anchors == contour.segments.Count() + 1);
}

// --- Handles

bool IsShown(const Point2D& handle)
{
    return handle != Point2D();
}

void ShowAllHandlesOfSelected(Path2D& contour)
{
    if (!contour.IsClosed()) {
        const bool endSelected = contour.IsAnchorSelected(contour.segments.Count());
        SetFlag(contour.flags, kPathStartHandleShown, contour.IsStartSelected() && IsShown(contour.startHandle));
        SetFlag(contour.flags, kPathEndHandleShown, endSelected && IsShown(contour.endHandle));
    }
    for (Segment2D* segment : contour.segments)
        SetFlag(segment->flags, kSegHandlesShown, segment->IsCurve() && (segment->flags & kSegSelected));
}

// The handles at selected anchors go with them, so there is nothing to edit.
void ShowHandlesAtUnselectedEnds(Path2D& contour)
{
    for (int32_t i = 0; i < contour.segments.Count(); i++) {
        Segment2D& segment = *contour.segments[i];
        if (!segment.IsCurve() || !(segment.flags & kSegSelected))
            continue;
        SetFlag(segment.flags, kSegHandle1Shown, !contour.IsAnchorSelected(i));
        SetFlag(segment.flags, kSegHandle2Shown, !(segment.flags & kSegEndSelected));
    }
}

// --- Hits

PathHit HitTestSegment(const ViewMapping& mapping, const Point2D& point, const Point2D& start, const Segment2D& segment)
{
    if (mapping.HitPoint(point, segment.GetEndPoint()))
        return kHitAnchor;
    if (segment.flags & kSegStraight)
        return mapping.HitSegment(point, start, segment.GetEndPoint()) ? kHitStroke : kHitNothing;
    if ((segment.flags & kSegHandle2Shown) && mapping.HitPoint(point, segment.GetPoint(1)))
        return kHitIncomingHandle;
    if ((segment.flags & kSegHandle1Shown) && mapping.HitPoint(point, segment.GetPoint(0)))
        return kHitOutgoingHandle;
    return mapping.HitBezierBoxed(point, segment.Curve(start)) ? kHitStroke : kHitNothing;
}

// --- Selection records

// The selected items of the contour in ascending order; null without memory.
Selection* RecordItems(const Path2D& contour)
{
    Selection* const items = new Selection;
    if (!items)
        return nullptr;
    const auto add = [items](int32_t item) { return items->AppendNew(new SelectionState(item)) == 0; };
    bool added = !contour.IsStartSelected() || add(kStartItem);
    for (int32_t i = 0; added && i < contour.segments.Count(); i++) {
        const uint32_t flags = contour.segments[i]->flags;
        added =
            (!(flags & kSegSelected) || add(SegmentItem(i))) && (!(flags & kSegEndSelected) || add(EndAnchorItem(i)));
    }
    if (!added) {
        delete items;
        return nullptr;
    }
    return items;
}

void SelectItems(Path2D& contour, const Selection& items)
{
    const SelectionState* const* next = items.entries.begin();
    const auto take = [&next, &items](int32_t item) {
        const bool selected = next != items.entries.end() && (*next)->item == item;
        next += selected;
        return selected;
    };
    bool anySelected = take(kStartItem);
    SetFlag(contour.flags, kPathStartSelected, anySelected);
    for (int32_t i = 0; i < contour.segments.Count(); i++) {
        Segment2D& segment = *contour.segments[i];
        segment.flags &= ~kSegHandlesShown;
        SetFlag(segment.flags, kSegSelected, take(SegmentItem(i)));
        SetFlag(segment.flags, kSegEndSelected, take(EndAnchorItem(i)));
        anySelected |= segment.IsSelected();
    }
    SetFlag(contour.flags, kPathSomeSelected, anySelected);
    SetFlag(contour.flags, kPathAllSelected, false);
    SetFlag(contour.flags, kPathOneSelected, CountSelectedAnchors(contour) == 1);
}

} // namespace

void Path2D::SetStartSelection(int mode, int toggle)
{
    flags &= ~kSelectionSummary;
    if (mode == kSelectNone)
        flags &= ~(kPathStartSelected | kPathHandlesShown);
    else if (mode == kSelectAll || mode == kSelectEndAnchor)
        flags = (toggle ? flags ^ kPathStartSelected : flags | kPathStartSelected) & ~kPathHandlesShown;
}

int Path2D::SelectPoints(int mode, const BaseObject* reference)
{
    switch (mode) {
    case 0:
        Recount(*this, reference);
        break;
    case 1:
    case 3:
    case 5:
    case 7:
        SelectWhole(*this, IsReferenceOn(*this, reference));
        break;
    case 2:
        DeselectOthers(*this, reference);
        [[fallthrough]];
    case 6:
        AdjustNeighbours(*this, reference);
        Recount(*this, reference);
        break;
    default:
        break;
    }
    ClearPointSelection(1);
    return owner ? owner->ChildSelectionChanged(mode, owner) : 0;
}

void Path2D::ClearPointSelection(int recompute)
{
    flags &= ~kPathHandlesShown;
    if (!recompute) {
        for (Segment2D* segment : segments)
            segment->flags &= ~kSegHandlesShown;
    } else if (flags & kPathOneSelected) {
        ShowAllHandlesOfSelected(*this);
    } else {
        ShowHandlesAtUnselectedEnds(*this);
    }
}

PathHit Path2D::HitTestPoint(const ViewMapping& mapping, const Point2D& pagePoint, Segment2D** hit) const
{
    if (hit)
        *hit = nullptr;
    if (mapping.HitPoint(pagePoint, start))
        return kHitAnchor;
    if ((flags & kPathStartHandleShown) && mapping.HitPoint(pagePoint, start + startHandle))
        return kHitIncomingHandle;
    for (int32_t i = 0; i < segments.Count(); i++) {
        const PathHit found = HitTestSegment(mapping, pagePoint, GetAnchor(i), *segments[i]);
        if (found != kHitNothing) {
            if (hit)
                *hit = segments[i];
            return found;
        }
    }
    if ((flags & kPathEndHandleShown) && mapping.HitPoint(pagePoint, GetEndPoint() + endHandle))
        return kHitOutgoingHandle;
    return kHitNothing;
}

bool Path2D::SelectPointsInRect(const Rect2D& rect, int mode)
{
    const bool toggle = mode >= 5 && mode <= 7;
    bool startInside = rect.Contains(start);
    bool anyHit = startInside;
    if (startInside)
        SetStartSelection(kSelectEndAnchor, toggle);
    bool startDropped = startInside && !IsStartSelected();

    for (int32_t i = 0; i < segments.Count(); i++) {
        Segment2D& segment = *segments[i];
        const bool endInside = rect.Contains(segment.GetEndPoint());
        bool endDropped = false;
        if (endInside) {
            anyHit = true;
            segment.Select(kSelectAll, toggle);
            endDropped = !segment.IsSelected();
        } else if (!startInside && segment.HitsRect(GetAnchor(i), rect)) {
            anyHit = true;
            segment.Select(kSelectSegment, toggle);
            if (!segment.IsSelected())
                DeselectAnchor(*this, i);
        }
        if (startDropped) // the recount puts it back when its own end is selected
            segment.flags &= ~kSegSelected;
        startInside = endInside;
        startDropped = endDropped;
    }
    if (anyHit)
        SelectPoints(0, nullptr);
    return anyHit;
}

int Path2D::BuildPointSelection(PathOwner& object, Selection& selection) const
{
    if (!(flags & kPathSomeSelected))
        return 0;
    SelectionState* const entry = new SelectionState(&object.GetObject());
    if (entry && !(flags & kPathAllSelected)) {
        entry->children = RecordItems(*this);
        if (!entry->children) {
            delete entry;
            return 1;
        }
    }
    if (entry)
        object.GetOwnerBounds(entry->bounds);
    return selection.AppendNew(entry);
}

int Path2D::AddPointSelection(PathOwner& object, Selection& selection, int onlyIfSelected) const
{
    if (onlyIfSelected && !(flags & kPathSomeSelected))
        return 0;
    SelectionState* const entry = new SelectionState(&object.GetObject());
    if (entry)
        object.GetOwnerBounds(entry->bounds);
    return selection.AppendNew(entry);
}

void Path2D::SelectFromEntry(const BaseObject& object, const Selection& selection)
{
    const SelectionState* const entry = selection.entries.Current();
    if (!entry || entry->object != &object) {
        SelectWhole(*this, false);
        return;
    }
    if (entry->children)
        SelectItems(*this, *entry->children);
    else
        SelectWhole(*this, true);
    ClearPointSelection(1);
}

void Path2D::SetOutHandleAtCursor(const Point2D& pagePoint)
{
    Segment2D* const segment = segments.Current();
    if (!segment)
        return;
    const Point2D end = segment->GetEndPoint();
    const bool isCurve = segment->IsCurve();
    const bool retracted = pagePoint == GetAnchor(segments.Cursor());
    const bool becomesLine = isCurve && retracted && segment->GetPoint(1) == end;
    const bool becomesCurve = !isCurve && !retracted;

    Segment2D* replacement = nullptr;
    if (becomesLine)
        replacement = new LineSegment2D(end);
    else if (becomesCurve)
        replacement = new BezierSegment2D(pagePoint, end, end);
    else if (isCurve)
        segment->GetPoint(0) = pagePoint;

    if (replacement) {
        replacement->flags |= kSegCorner;
        replacement->owner = this;
        segments[segments.Cursor()] = replacement;
        delete segment;
    }
    flags &= ~kPathAnyBoundsValid;
}
