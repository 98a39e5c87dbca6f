/*
 * Keeps an outline of the current window's objects in step with the document, and turns presses
 * into renaming, scrolling and row actions. Changes of the document, the selection or the size end
 * in RebuildRows, which lists the rows again, sets the scroll bar and has the list repainted. The
 * scroll bar holds the first shown row; scrolled remembers it for each window, together with the
 * object in it. Pointers to objects are dropped as soon as a command or a change of window may
 * have made them stale.
 */
#include "App/Dialog/Objects/ObjectsPalette.h"

#include "App/Art/Artwork.h"
#include "App/Art/Command.h"
#include "App/Dialog/Items/DialogFont.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Controls/StaticControl.h"
#include "App/Framework/Services/Input.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/Scene/Objects/Scene3D.h"
#include "Platform/User/User.h"
#include "Resources/Dialogs/ObjectsItems.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"

#include <algorithm>
#include <utility>

constexpr int32_t kLeastMarksLeft = 110, kLeastRowHeight = 18; // pixels
constexpr int kEmptyRows = 1;                                  // below the others, to drop on
constexpr float kLinesPerRow = 1.4f, kLettersPerIndent = 3.5f;

ObjectsPalette::ObjectsPalette(Application* owner)
    : FloatingPalette(owner, kTemplateObjects, kIndex, kMenuObjectsPalette),
      savedRect(preferences.objectsPaletteRect)
{
}

void ObjectsPalette::Show(Application* owner)
{
    Toggle<ObjectsPalette>(owner);
}

void ObjectsPalette::Open()
{
    // The exchange empties savedRect, so the stored place is used for the first opening only;
    // later ones leave the palette where it is.
    if (WidthOf(savedRect) > 0 && HeightOf(savedRect) > 0)
        SetRect(std::exchange(savedRect, {}));
    FloatingPalette::Show();
    // This has to follow Show, because RebuildRows does nothing while the palette is hidden.
    DocumentChanged();
}

void ObjectsPalette::Refresh()
{
    if (ObjectsPalette* const palette = Find<ObjectsPalette>())
        palette->RebuildRows();
}

bool ObjectsPalette::OnCreate()
{
    defaultItem = kObjectsRename;
    // This must come before Layout: rowHeight is 0 until then, and RebuildRows divides by it.
    InitMetrics();
    ItemAs<StaticControl>(kObjectsList).painter = [this](DeviceContext dc, const PixelRect& area) {
        DrawList(dc, area);
    };
    GetItem(kObjectsScrollBar)->callback = [this](DialogItem&) { ScrollChanged(); };
    GetItem(kObjectsScrollBar)->SetMin(0);
    GetItem(kObjectsScrollBar)->SetValue(0);
    CancelRename();
    Layout();
    return dragDrop.Register(GetItem(kObjectsList)->window);
}

// --- Layout

void ObjectsPalette::InitMetrics()
{
    rowHeight = std::max(static_cast<int32_t>(kLinesPerRow * DialogFontMetrics().height), kLeastRowHeight);
    indentStep = static_cast<int32_t>(kLettersPerIndent * DialogTextWidth("W"));
}

bool ObjectsPalette::OnSize(int32_t width, int32_t height)
{
    const bool answer = Dialog::OnSize(width, height);
    // A size can arrive before the items have been created, and Layout needs them.
    if (GetItem(kObjectsList))
        Layout();
    return answer;
}

void ObjectsPalette::OnRectChanged(const IntRect& rect)
{
    Dialog::OnRectChanged(rect);
    preferences.objectsPaletteRect = rect;
}

void ObjectsPalette::Layout()
{
    EndRename();
    const IntRect client = GetClientRect();
    const int32_t side = GetSystemMetrics(SM_CYHSCROLL), right = WidthOf(client) - side, height = HeightOf(client);
    // With a client area of 200 by 300 and a side of 17, the list is 183 wide, the scroll bar is
    // 266 high from y 17 on, and the grow box sits below it at y 283.
    GetItem(kObjectsScrollBar)->MoveTo(right, kHeaderLine, side, height - side - kHeaderLine);
    GetItem(kObjectsGrowBox)->MoveTo(right, height - side, side, side);
    GetItem(kObjectsList)->MoveTo(0, 0, right, height);
    RebuildRows();
}

int ObjectsPalette::FirstShownRow() const
{
    return GetItem(kObjectsScrollBar)->GetValue();
}

int ObjectsPalette::RowAt(int32_t y) const
{
    // With rows 18 high and row 2 shown first, y 60 gives 2 + 39 / 18 = 4. The result may lie past
    // the last row; that is not checked here.
    return FirstShownRow() + (y - kRowsTop) / rowHeight;
}

int32_t ObjectsPalette::MarksLeft() const
{
    // The four columns take 84 pixels: a list 300 wide has them start at 216. In one 183 wide they
    // would start at 99, but are held at 110 and run past the edge.
    return std::max(WidthOf(GetItem(kObjectsList)->GetRect()) - kObjectEditorCount * kMarkWidth, kLeastMarksLeft);
}

// --- Following the current window

ViewWindow* ObjectsPalette::ShownWindow()
{
    return AsViewWindow(owner->currentWindow);
}

BaseObject* ObjectsPalette::Root()
{
    ViewWindow* const window = ShownWindow();
    if (!window)
        return nullptr;
    if (Scene3D* const scene = window->GetEditedScene())
        return scene;
    return window->GetEditedArtwork();
}

std::vector<ObjectRow> ObjectsPalette::Rows()
{
    return Root() ? ListRows(*Root(), Listing::kExpandedRows) : std::vector<ObjectRow>();
}

// The object of the first row stays there, whatever comes or goes above it. A hidden palette catches up when it is
// shown.
void ObjectsPalette::RebuildRows()
{
    if (!IsVisible())
        return;
    const std::vector<ObjectRow> rows = Rows();
    // A window that is new to the map gets a default entry here, and so starts at row 0.
    const Scrolled before = scrolled[owner->currentWindow];
    const auto kept = std::ranges::find(rows, before.firstObject, &ObjectRow::object);
    // If the list began at row 3 and two rows come in above, the same object is found at row 5.
    // When it is gone, or none was noted, the old row number serves.
    const int first = kept != rows.end() ? static_cast<int>(kept - rows.begin()) : before.firstRow;
    const int visibleRows = (HeightOf(GetItem(kObjectsList)->GetRect()) - kRowsTop) / rowHeight;
    // With room for 10 rows, 12 objects give 12 + 1 - 10 = 3 as the furthest first row.
    const int excess = std::max(static_cast<int>(rows.size()) + kEmptyRows - visibleRows, 0);

    DialogItem& scrollBar = *GetItem(kObjectsScrollBar);
    scrollBar.SetMax(excess);
    EnableItem(kObjectsScrollBar, excess > 0);
    scrollBar.SetValue(std::min(first, excess)); // which a disabled one does not take
    NoteFirstShown(rows);
    InvalidateItem(kObjectsList);
}

// A list that is not scrolled shows what is put before its first row.
void ObjectsPalette::NoteFirstShown(const std::vector<ObjectRow>& rows)
{
    const int first = FirstShownRow();
    scrolled[owner->currentWindow] = {first, first > 0 && first < std::ssize(rows) ? rows[first].object : nullptr};
}

void ObjectsPalette::ScrollChanged()
{
    // The new place is noted before the renaming ends; otherwise a RebuildRows set off by that
    // would scroll back to the old one.
    NoteFirstShown(Rows());
    EndRename();
    RepaintNow();
}

void ObjectsPalette::CommandDone(Command& command)
{
    if (command.TestFlags(kCmdObjectsChanged)) {
        // The command may have removed these objects, so the renaming is cancelled rather than
        // completed.
        anchorObject = nullptr;
        CancelRename();
    }
    RebuildRows();
}

void ObjectsPalette::DocumentChanged()
{
    if (targetWindow != owner->currentWindow) {
        targetWindow = owner->currentWindow;
        // Closed windows are forgotten, or a new window at the same address would take over their
        // scroll position.
        std::erase_if(scrolled, [this](const auto& window) { return !owner->IsListed(window.first); });
        anchorObject = nullptr;
        CancelRename();
    }
    RebuildRows();
}

bool ObjectsPalette::ItemHit(int item, int32_t x, int32_t y, uint16_t)
{
    // From the name field only Escape matters here. It cancels the renaming first, so that
    // EndRename below has none left to complete.
    if (item == kObjectsName && !WasKeyDown(VK_ESCAPE))
        return false;
    if (item == kObjectsName)
        CancelRename();
    EndRename();
    if (item == kObjectsList && Root())
        Press({x, y});
    // A press may have begun a renaming, and then the palette is not released.
    if (!renamedObject)
        ReleaseToApplication();
    return false;
}

bool ObjectsPalette::ValidateFocusedField()
{
    EndRename();
    return true;
}
