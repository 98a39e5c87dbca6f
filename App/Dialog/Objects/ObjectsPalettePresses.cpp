/*
 * Turns presses in the object list into selecting, hiding, locking, opening editors, dragging and
 * renaming. Press sorts a point by column and hands it to one handler, and the handlers change the
 * document through commands given to Run, which rebuilds the rows afterwards. Most of those
 * commands work on the selection, so a handler settles the selection first. anchorObject carries
 * the start of a range from one press to the next, and renamedObject tells which row the name
 * field stands for.
 */
#include "App/Dialog/Objects/ObjectsPalette.h"

#include "App/Art/FreeObjects.h"
#include "App/Art/SelectObjectCommand.h"
#include "App/Commands/Notices.h"
#include "App/Commands/State/FlagCommands.h"
#include "App/Commands/State/RenameCommand.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Services/Input.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/Scene/Objects/EditableDrawing.h"
#include "App/Scene/ViewModes.h"
#include "Platform/User/User.h"
#include "Resources/Dialogs/ObjectsItems.h"

#include <algorithm>
#include <utility>

constexpr int32_t kRestingDistance = 3; // pixels
constexpr uint32_t kHoldTicks = 15;

// Both distances must stay below the limit: 2 pixels off in x and y is still near, 3 in either is
// not.
static bool IsNear(const IntPoint& a, const IntPoint& b)
{
    return std::abs(a.x - b.x) < kRestingDistance && std::abs(a.y - b.y) < kRestingDistance;
}

// Whether the button is still down when the pointer has moved, or after a moment.
static bool IsHeld()
{
    const IntPoint start = GetCursorPoint();
    // The time is kept as an unsigned difference, which stays right when the tick counter wraps
    // round to zero.
    const uint32_t pressed = TickCount();
    while (IsPrimaryButtonDown())
        if (TickCount() - pressed >= kHoldTicks || !IsNear(start, GetCursorPoint()))
            return true;
    return false;
}

CommandTarget ObjectsPalette::Edited()
{
    return ShownWindow()->GetCommandTarget();
}

// A null command is taken as a lack of memory. The rows are rebuilt after the command, so a caller
// must take what it needs from its own copy of the rows beforehand.
void ObjectsPalette::Run(Command* command)
{
    if (!command)
        return owner->NoMemoryAlert();
    ShownWindow()->DoCommand(command);
    RebuildRows();
}

bool ObjectsPalette::TrackDoubleClick(const IntPoint& point)
{
    // The stored time and point are replaced at every press, whatever the answer, so a press is
    // compared with the one just before it and not with the first of a series.
    const uint32_t now = TickCount(), before = std::exchange(lastPressTime, now);
    return IsNear(std::exchange(lastPress, point), point) && now - before <= DoubleClickTicks();
}

void ObjectsPalette::Press(const IntPoint& point)
{
    // This comes before any column is looked at, so that a press in the header also counts as the
    // previous press.
    const bool isDouble = TrackDoubleClick(point);
    if (point.y < kRowsTop)
        return HeaderClick(point.x);
    const std::vector<ObjectRow> rows = Rows();
    if (const int index = RowAt(point.y); index < std::ssize(rows)) {
        BaseObject& object = *rows[index].object;
        const IntRect label = LabelRect(rows[index], index);
        const int32_t triangle = NameLeft(rows[index]) - kNameOffset;
        if (point.x <= kNameSeparator)
            return StateClick(object, point.x);
        // The distance into the marks gives the editor: with marks 10 pixels wide, 25 pixels in is
        // number 2. Whatever lies further right counts as the last editor.
        if (Edited().scene && point.x > MarksLeft())
            return EditColumnClick(object, std::min<int>((point.x - MarksLeft()) / kMarkWidth, kBevelEditor), isDouble);
        if (CanHaveParts(object) && point.x > triangle && point.x < triangle + kTriangleWidth) {
            SetExpanded(object, !IsExpanded(object));
            return RebuildRows();
        }
        if (point.x > label.left && point.x < label.right)
            return isDouble ? BeginRename(object, label) : NameClick(object, point);
    }
    // Reached from below the rows and from the blank parts of a row. With Control held the
    // selection is kept, so that a near miss while toggling does not lose it.
    if (!WasKeyDown(VK_CONTROL))
        DeselectAll();
}

// In a scene only the top level counts; in artwork all that lies in its groups.
bool ObjectsPalette::IsAnyObject(bool (BaseObject::*test)() const)
{
    const bool isScene = Edited().scene;
    return std::ranges::any_of(ListRows(*Root(), Listing::kAllRows), [=](const ObjectRow& row) {
        return (row.depth == 0 || !isScene) && (row.object->*test)();
    });
}

// Hiding and locking "the others" is all of them once nothing is selected.
void ObjectsPalette::HeaderClick(int32_t x)
{
    if (x > kNameSeparator)
        return;
    // The lock column unlocks as long as anything is locked, and locks only when nothing is. The
    // selection is left alone in the first case.
    if (x > kLockColumn && IsAnyObject(&BaseObject::IsLocked))
        return Run(new UnlockCommand(Edited(), UnlockCommand::kAll));
    DeselectAll();
    if (x > kLockColumn)
        Run(new LockCommand(Edited(), LockCommand::kOthers));
    else
        Run(new HideObjectsCommand(Edited(), IsAnyObject(&BaseObject::IsHidden) ? HideObjectsCommand::kShowAll
                                                                                : HideObjectsCommand::kHideOthers));
}

void ObjectsPalette::StateClick(BaseObject& object, int32_t x)
{
    // The press keeps a larger selection only with Shift held on one of its members; the command
    // then changes all of it. The pressed object decides the direction: if it is hidden, the whole
    // selection is shown.
    if (!WasKeyDown(VK_SHIFT) || !object.IsFullySelected())
        SelectAlone(object);
    if (object.GetTypeCategory() == kCategorySurface3D)
        return;
    if (x <= kLockColumn)
        Run(new HideObjectsCommand(Edited(), object.IsHidden() ? HideObjectsCommand::kShowSelection
                                                               : HideObjectsCommand::kHideSelection));
    else if (object.IsLocked())
        Run(new UnlockCommand(Edited(), UnlockCommand::kSelection));
    else
        Run(new LockCommand(Edited(), LockCommand::kSelection));
}

void ObjectsPalette::EditColumnClick(BaseObject& object, int editor, bool isDouble)
{
    if (!MayEditDrawing(object, DrawingAccess::kPressOnObject) || !HasEditor(object, editor))
        return;
    SelectAlone(object);
    if (!isDouble)
        return;
    // While these are set, DrawKindMarks draws this one mark as pressed. The repaint has to come
    // before the editor opens, and the fields are cleared after it returns so that the mark goes
    // back to its plain look.
    openingObject = &object;
    openingEditor = editor;
    RepaintNow();
    OpenEditor(*ShownWindow()->GetDocument(), object, editor);
    openingObject = nullptr;
    InvalidateItem(kObjectsList);
}

// --- Selecting

void ObjectsPalette::NameClick(BaseObject& object, const IntPoint& point)
{
    if (WasKeyDown(VK_SHIFT) && !WasKeyDown(VK_CONTROL) && anchorObject)
        return SelectRange(object);
    // A range leaves the anchor where it was, so further presses with Shift measure from the same
    // object.
    anchorObject = &object;
    const bool toggles = WasKeyDown(VK_CONTROL), wasSelected = object.IsFullySelected();
    if (toggles)
        Run(new SelectObjectCommand(&object, kModeToggleSurface, SelectObjectCommand::kSelect));
    else if (!wasSelected)
        SelectAlone(object);

    // The selection may have changed just above: a toggle can have switched the object off, hence
    // the second look at IsFullySelected. The repaint comes first because IsHeld waits in a loop
    // without taking messages.
    const bool canMove = object.GetTypeCategory() != kCategorySurface3D && IsFree(object);
    RepaintNow();
    if (canMove && object.IsFullySelected() && IsHeld())
        StartRowDrag(point);
    else if (wasSelected && !toggles) // only now is it sure that the others are not to be dragged with it
        SelectAlone(object);
}

void ObjectsPalette::DeselectAll()
{
    if (Command* const command = ShownWindow()->NewDeselectCommand())
        Run(command);
}

void ObjectsPalette::SelectAlone(BaseObject& object)
{
    DeselectAll();
    anchorObject = &object;
    Run(new SelectObjectCommand(&object, kModeSelectSurface, SelectObjectCommand::kSelect));
}

// They are selected directly, so that the windows hear of it once, and by toggling, which spares their neighbours.
void ObjectsPalette::SelectRange(BaseObject& last)
{
    const std::vector<ObjectRow> rows = ListRows(*Root(), Listing::kAllRows);
    const auto end = std::ranges::find(rows, &last, &ObjectRow::object);
    const auto anchor = std::ranges::find(rows, anchorObject, &ObjectRow::object);
    // The anchor is looked up by its address alone. If it is no longer among the rows, the pressed
    // object is selected by itself and becomes the new anchor.
    if (anchor == rows.end())
        return SelectAlone(last);
    DeselectAll();
    // The anchor may lie above or below the pressed row, so the loop runs from the earlier to the
    // later. What is already selected is passed over, as a toggle would switch it off.
    for (auto row = std::min(anchor, end); row <= std::max(anchor, end); ++row)
        if (!row->object->IsFullySelected())
            SelectObjectCommand(row->object, kModeToggleSurface, SelectObjectCommand::kSelect).Do();
    Run(new SelectCommand);
}

// --- Renaming

void ObjectsPalette::BeginRename(BaseObject& object, const IntRect& label)
{
    SelectAlone(object);
    GetItem(kObjectsName)->SetText(object.NameOrEmpty());
    ShowNameField(object, label);
    FocusItem(kObjectsName, true);
}

void ObjectsPalette::ShowNameField(const BaseObject& object, const IntRect& label)
{
    // DrawRow leaves out the label of renamedObject, where the field now lies. lastRenamedObject
    // outlives CancelRename, so that GoOnRenaming can find the row again.
    renamedObject = lastRenamedObject = &object;
    // The field reaches to the right edge of the list: in a list 200 wide, a label at 60 gets 140
    // pixels.
    const int32_t width = WidthOf(GetItem(kObjectsList)->GetRect()) - label.left;
    GetItem(kObjectsName)->MoveTo(label.left, label.top, width, rowHeight);
    ShowItem(kObjectsName, true);
    EnableItem(kObjectsName, true);
    EnableItem(kObjectsRename, true);
}

void ObjectsPalette::GoOnRenaming(WindowHandle field)
{
    ObjectsPalette* const palette = FindShown<ObjectsPalette>();
    if (!palette || palette->GetItem(kObjectsName)->window != field)
        return;
    // The row is searched for anew, since it may have moved or gone since the field was last
    // shown. The text is not set again, so what was typed stays.
    const std::vector<ObjectRow> rows = palette->Rows();
    const auto row = std::ranges::find(rows, palette->lastRenamedObject, &ObjectRow::object);
    if (row == rows.end())
        return;
    palette->ShowNameField(*row->object, palette->LabelRect(*row, static_cast<int>(row - rows.begin())));
    SetFocus(field);
}

void ObjectsPalette::CancelRename()
{
    renamedObject = nullptr;
    ShowItem(kObjectsName, false);
    EnableItem(kObjectsName, false);
    EnableItem(kObjectsRename, false);
    InvalidateItem(kObjectsList);
}

void ObjectsPalette::EndRename()
{
    if (!renamedObject)
        return;
    const std::vector<ObjectRow> rows = Rows();
    const auto row = std::ranges::find(rows, renamedObject, &ObjectRow::object);
    const std::string name = GetItem(kObjectsName)->GetText();
    // The row and the text are fetched before this, because it clears renamedObject. With that
    // null, a second call to EndRename returns at once. An empty or unchanged name ends the
    // renaming without a command.
    CancelRename();
    if (row != rows.end() && !name.empty() && name != row->object->NameOrEmpty())
        Run(new RenameCommand(*row->object, name));
}
