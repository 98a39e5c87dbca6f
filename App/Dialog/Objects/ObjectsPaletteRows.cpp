/*
 * Paints the object list: the header, the rows with their state, triangle, label and editor marks,
 * and the mark of a drop. DrawList goes through the rows in view and leaves each to DrawRow, while
 * LabelRect supplies the place of a name both for painting and for finding what was pressed. What
 * is painted follows fields set elsewhere in the palette, such as renamedObject, openingObject and
 * dropTarget, so whoever changes them must have the list repainted.
 */
#include "App/Dialog/Objects/ObjectsPalette.h"

#include "App/Dialog/Items/DialogFont.h"
#include "App/Dialog/Items/Swatches.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Drawing/Bitmaps.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/Geometry/BaseObject.h"
#include "Platform/Gdi/Gdi.h"
#include "Platform/User/User.h"
#include "Resources/Dialogs/ObjectsItems.h"
#include "Resources/ResourceIds.h"

namespace {

constexpr GdiColor kLineColor = MakeColor(100, 100, 100);
// Indexed by editor number, so the order must agree with the numbers that HasEditor takes.
constexpr struct {
    int plain, pressed;
} kEditorMarks[kObjectEditorCount] = {
    {kBitmapArtMark, kBitmapArtMarkPressed},
    {kBitmapRevolveMark, kBitmapRevolveMarkPressed},
    {kBitmapExtrudeMark, kBitmapExtrudeMarkPressed},
    {kBitmapBevelMark, kBitmapBevelMarkPressed},
};

// Pixels: where the marks begin in their columns, and how far their tops lie above the bottom of their row.
constexpr int32_t kHeaderMarkTop = 2, kVisibleMarkLeft = 3, kLockMarkLeft = 4;
constexpr int32_t kStateMarkRise = 12, kTriangleRise = 14, kKindMarkRise = 18;

constexpr int kDarkest = 381; // the sum of the channels up to which a fill takes white text

void Fill(DeviceContext dc, const PixelRect& rect, GdiColor color)
{
    FillWith(dc, rect, {RedOf(color), GreenOf(color), BlueOf(color), 0});
}

void DrawMark(DeviceContext dc, int bitmap, int32_t x, int32_t y)
{
    // The mask is the resource numbered one above its picture, so the two must keep adjacent
    // numbers.
    DrawMaskedBitmap(dc, bitmap, bitmap + 1, x, y, true);
}

// An object selected only in part gets the colour halfway between the two, channel by channel: 255
// and 0 give 127.
GdiColor LabelColor(const BaseObject& object)
{
    const GdiColor plain = GetSysColor(COLOR_WINDOW), lit = GetSysColor(COLOR_HIGHLIGHT);
    if (!object.IsSelected())
        return plain;
    if (object.IsFullySelected())
        return lit;
    return MakeColor((RedOf(plain) + RedOf(lit)) / 2, (GreenOf(plain) + GreenOf(lit)) / 2,
                     (BlueOf(plain) + BlueOf(lit)) / 2);
}

void DrawRowText(DeviceContext dc, const std::string& text, PixelRect rect, GdiColor background)
{
    // A fill of (0, 120, 215) adds up to 335 and takes white text; (127, 187, 235) adds up to 549
    // and takes black.
    const bool isLight = RedOf(background) + GreenOf(background) + BlueOf(background) > kDarkest;
    SetTextColor(dc, isLight ? MakeColor(0, 0, 0) : MakeColor(255, 255, 255));
    // Makes up for the pixel by which LabelRect begins before the name.
    ++rect.left;
    DrawTextA(dc, text.c_str(), -1, &rect, DT_VCENTER | DT_SINGLELINE | DT_NOPREFIX);
}

void DrawRowLabel(DeviceContext dc, const std::string& text, const PixelRect& rect, GdiColor fill)
{
    Fill(dc, rect, fill);
    DrawRowText(dc, text, rect, fill);
}

} // namespace

IntRect ObjectsPalette::LabelRect(const ObjectRow& row, int index) const
{
    const int32_t left = NameLeft(row), top = RowTop(index);
    // One pixel wider than the text on either side: a name at 50 that is 30 wide gives 49 to 81.
    return {left - 1, top, left + DialogTextWidth(GetObjectLabel(*row.object)) + 1, top + rowHeight};
}

// For what the user does while no messages are taken.
void ObjectsPalette::RepaintNow()
{
    InvalidateItem(kObjectsList);
    // Invalidating only marks the area; this has it painted before the call returns, without
    // waiting for the message loop.
    UpdateWindow(GetItem(kObjectsList)->window);
}

void ObjectsPalette::DrawList(DeviceContext dc, const PixelRect& area)
{
    Fill(dc, area, GetSysColor(COLOR_WINDOW));
    UseDialogFont(dc);
    DrawMark(dc, kBitmapVisibleHeader, 0, kHeaderMarkTop);
    DrawMark(dc, kBitmapLockHeader, kLockColumn + 1, kHeaderMarkTop);
    // Root is tested before the window is used, here and for the line of the marks below.
    if (Root())
        DrawRowText(dc, ShownWindow()->GetTitle(), {kNameColumn, 0, area.right, kHeaderLine},
                    GetSysColor(COLOR_WINDOW));

    const std::vector<ObjectRow> rows = Rows();
    for (int index = FirstShownRow(); index <= RowAt(area.bottom) && index < std::ssize(rows); ++index)
        DrawRow(dc, rows[index], index);
    // The end of the list has no row of its own, so its mark goes to the last row. A depth of 0
    // puts it at the indent of the top level, even when that row lies deep in a group.
    if (showsDropMark && dropTarget.object && dropTarget.object == Root() && !rows.empty())
        DrawDropMark(dc, LabelRect({rows.back().object, 0}, static_cast<int>(rows.size()) - 1));

    // The lines come after the rows, so that no label paints over them.
    Fill(dc, {0, kHeaderLine, area.right, kHeaderLine + 1}, kLineColor);
    Fill(dc, {kNameSeparator, 0, kNameSeparator + 1, area.bottom}, kLineColor);
    if (Root() && ShownWindow()->GetEditedScene())
        Fill(dc, {MarksLeft(), kHeaderLine, MarksLeft() + 1, area.bottom}, kLineColor);
}

void ObjectsPalette::DrawRow(DeviceContext dc, const ObjectRow& row, int index)
{
    BaseObject& object = *row.object;
    const IntRect label = LabelRect(row, index);
    if (object.GetTypeCategory() != kCategorySurface3D) {
        if (!object.IsHidden())
            DrawMark(dc, kBitmapRowMark, kVisibleMarkLeft, label.bottom - kStateMarkRise);
        if (object.IsLocked())
            DrawMark(dc, kBitmapRowMark, kLockColumn + kLockMarkLeft, label.bottom - kStateMarkRise);
    }
    if (CanHaveParts(object))
        DrawMark(dc, IsExpanded(object) ? kBitmapExpanded : kBitmapCollapsed, NameLeft(row) - kNameOffset,
                 label.bottom - kTriangleRise);

    // In a scene the label stops where the editor marks begin. A row indented beyond that has no
    // width left and gets no label.
    const int32_t right = ShownWindow()->GetEditedScene() ? std::min(label.right, MarksLeft()) : label.right;
    if (&object != renamedObject && right > label.left)
        DrawRowLabel(dc, GetObjectLabel(object), {label.left, label.top + 2, right, label.bottom - 1},
                     LabelColor(object));
    DrawKindMarks(dc, object, label.bottom);
    if (showsDropMark && &object == dropTarget.object)
        DrawDropMark(dc, label);
}

void ObjectsPalette::DrawKindMarks(DeviceContext dc, const BaseObject& object, int32_t rowBottom) const
{
    for (int editor = 0; editor < kObjectEditorCount; ++editor) {
        const int32_t x = MarksLeft() + editor * kMarkWidth + 1, y = rowBottom - kKindMarkRise;
        // The pressed picture takes the place of the plain one for as long as EditColumnClick is
        // opening that editor.
        if (&object == openingObject && editor == openingEditor)
            DrawBitmapResource(dc, kEditorMarks[editor].pressed, x, y);
        else if (HasEditor(object, editor))
            DrawMark(dc, kEditorMarks[editor].plain, x, y);
    }
}

// A line above or below the name, or a frame around it.
void ObjectsPalette::DrawDropMark(DeviceContext dc, const IntRect& label)
{
    const GdiColor black = MakeColor(0, 0, 0);
    // Into passes both of these tests, so it gets the upper and lower lines and then the two sides
    // that close the frame.
    if (dropTarget.placement != kPlaceAfter)
        Fill(dc, {label.left, label.top, label.right, label.top + 1}, black);
    if (dropTarget.placement != kPlaceBefore)
        Fill(dc, {label.left, label.bottom - 1, label.right, label.bottom}, black);
    if (dropTarget.placement == kPlaceInto)
        for (const int32_t x : {label.left - 1, label.right})
            Fill(dc, {x, label.top, x + 1, label.bottom}, black);
}
