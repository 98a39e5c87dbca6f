/*
 * Works out where dragged object rows would land and starts such drags. RowDragFeedback turns a
 * drag message into a drop target by way of TrackDropTarget, which asks RowPart how far down its
 * row the pointer is. The result stays in dropTarget and showsDropMark, from which the list is
 * repainted at once.
 */
#include "App/Dialog/Objects/ObjectsPalette.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Services/Input.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/Geometry/BaseObject.h"
#include "Platform/User/User.h"
#include "Resources/Dialogs/ObjectsItems.h"

#include <algorithm>

constexpr int32_t kTopEdgeHeight = 2; // pixels

ObjectsPalette::PartOfRow ObjectsPalette::RowPart(int32_t offset) const
{
    return offset < kTopEdgeHeight ? kTopEdge : offset < rowHeight / 2 ? kUpperHalf : kLowerHalf;
}

IntRect ObjectsPalette::SelectedRowsBounds()
{
    std::optional<IntRect> all;
    const std::vector<ObjectRow> rows = Rows();
    const int last = RowAt(HeightOf(GetItem(kObjectsList)->GetRect()));
    for (int index = FirstShownRow(); index <= last && index < std::ssize(rows); ++index)
        if (rows[index].object->IsFullySelected()) {
            const IntRect label = LabelRect(rows[index], index), before = all.value_or(label);
            // Rows run downwards, so the top stays that of the first selected label while the
            // bottom moves on to the latest. Labels {20, 40, 80, 60} and {30, 80, 120, 100} give
            // {20, 40, 120, 100}.
            all = {std::min(before.left, label.left), before.top, std::max(before.right, label.right), label.bottom};
        }
    return all.value_or(IntRect());
}

void ObjectsPalette::StartRowDrag(const IntPoint& press)
{
    if (Command* const command = dragDrop.StartDrag(press))
        Run(command);
}

// Nothing goes beside or into what is itself being dragged. Below the last row is the end of the whole list, also when
// a group comes last.
void ObjectsPalette::TrackDropTarget(int32_t y)
{
    const std::vector<ObjectRow> rows = Rows();
    ClearDropTarget();
    if (y < kRowsTop)
        return;
    const bool isBelow = RowAt(y) >= std::ssize(rows);
    BaseObject* const object = isBelow ? Root() : rows[RowAt(y)].object;
    if (!object || object->GetTypeCategory() == kCategorySurface3D || object->IsFullySelected())
        return;
    if (isBelow) {
        dropTarget = {object, kPlaceAfter};
        return;
    }
    // With rows 20 pixels high, offset 1 means before for either kind; 5 means into a group but
    // before another object; 12 means into a group but after another object.
    const PartOfRow part = RowPart(y - RowTop(RowAt(y)));
    if (object->GetType() == kTypeGGroup || object->GetType() == kTypeArtGroup)
        dropTarget = {object, part == kTopEdge ? kPlaceBefore : kPlaceInto};
    else
        dropTarget = {object, part == kLowerHalf ? kPlaceAfter : kPlaceBefore};
}

void ObjectsPalette::RowDragFeedback(DragMessage message, const IntPoint& onScreen)
{
    if (message == kDragEntered)
        ClearDropTarget();
    showsDropMark = message != kDragLeft;
    if (showsDropMark)
        TrackDropTarget(onScreen.y - WindowRectOf(GetItem(kObjectsList)->window).top);
    // Set after the tracking, since a new target replaces the whole structure and this flag with
    // it.
    dropTarget.copies = IsKeyDown(VK_MENU);
    RepaintNow();
}
