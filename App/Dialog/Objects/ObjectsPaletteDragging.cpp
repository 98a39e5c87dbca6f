#include "App/Dialog/Objects/ObjectsPalette.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Services/Input.h"
#include "App/Framework/Services/WindowQueries.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/Geometry/BaseObject.h"
#include "Platform/User/User.h"
#include "Resources/Dialogs/ObjectsItems.h"

#include <algorithm>

constexpr int32_t kAboveGroup = 2; // the pixels at the top of a group's row that mean before it, not into it

IntRect ObjectsPalette::SelectedRowsRect()
{
    std::optional<IntRect> all;
    const std::vector<ObjectRow> rows = Rows();
    const int last = RowAt(HeightOf(GetItem(kObjectsList)->GetRect()));
    for (int index = FirstShownRow(); index <= last && index < std::ssize(rows); ++index)
        if (rows[index].object->IsFullySelected()) {
            const IntRect label = LabelRect(rows[index], index), before = all.value_or(label);
            all = {std::min(before.left, label.left), before.top, std::max(before.right, label.right), label.bottom};
        }
    return all.value_or(IntRect());
}

// Nothing goes beside or into what is itself being dragged.
DragList::Target ObjectsPalette::TargetAt(int32_t y)
{
    const std::vector<ObjectRow> rows = Rows();
    if (y < kRowsTop || RowAt(y) >= std::ssize(rows))
        return {};
    BaseObject* const object = rows[RowAt(y)].object;
    if (object->GetTypeCategory() == kCategorySurface3D || object->IsFullySelected())
        return {};
    const int32_t offset = (y - kRowsTop) % kRowHeight;
    if (object->GetType() == kTypeGGroup || object->GetType() == kTypeArtGroup)
        return {object, offset < kAboveGroup ? kPlaceBefore : kPlaceInto};
    return {object, offset < kRowHeight / 2 ? kPlaceBefore : kPlaceAfter};
}

void ObjectsPalette::DrawDragFeedback(DragMessage message, const IntPoint& onScreen, uint32_t)
{
    const WindowHandle list = GetItem(kObjectsList)->window;
    showsDropMark = message != kDragLeft;
    if (showsDropMark)
        dropTarget = TargetAt(onScreen.y - WindowRectOf(list).top);
    dropTarget.copies = IsKeyDown(VK_MENU);
    InvalidateItem(kObjectsList);
    UpdateWindow(list);
}
