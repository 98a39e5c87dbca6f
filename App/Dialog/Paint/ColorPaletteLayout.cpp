/*
 * Gives the palette's items their pictures and decides which of them show. The painters set by
 * SetUpPictures read edit each time they paint, so an edit needs no more than an invalidated item.
 * HitPageButton changes showsShading and slot, on which both pages depend, and UpdateControls then
 * brings all items in line with them. MaterialEdited is the shorter way after a change of the
 * material, when the page stays the same.
 */
#include "App/Dialog/Paint/ColorPalette.h"

#include "App/Dialog/Items/Swatches.h"
#include "App/Framework/Controls/StaticControl.h"
#include "App/Framework/Services/UIStrings.h"
#include "Platform/Gdi/Gdi.h"
#include "Platform/User/User.h"
#include "Resources/Dialogs/PaintItems.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <algorithm>

namespace {

struct SlotItems {
    ColorSlot slot;
    int swatch, unknown, mark, label;
    int caption;
};

constexpr SlotItems kSlots[] = {
    {kFillSlot, kPaintFill, kPaintFillUnknown, kPaintFillMark, kPaintFillLabel, kColorCaptionFill},
    {kStrokeSlot, kPaintStroke, kPaintStrokeUnknown, kPaintStrokeMark, kPaintStrokeLabel, kColorCaptionStroke},
    {kShadeSlot, kPaintShade, kPaintShadeUnknown, kPaintShadeMark, kPaintShadeLabel, kColorCaptionShade},
};

constexpr struct {
    int item, bitmap, mask;
} kPictureButtons[] = {
    {kPaintShading, kBitmapShadingOptions, kBitmapShadingOptionsMask},
    {kPaintFlat, kBitmapFlatShading, kBitmapFlatShadingMask},
    {kPaintDiffuse, kBitmapDiffuseShading, kBitmapDiffuseShadingMask},
    {kPaintPhong, kBitmapPhongShading, kBitmapPhongShadingMask},
};

} // namespace

void ColorPalette::SetUpPictures()
{
    // The auto& result lets the assignments below reach the control's own painter; with plain auto
    // they would change a copy.
    const auto painterOf = [this](int item) -> auto&
    {
        return ItemAs<StaticControl>(item).painter;
    };
    for (const SlotItems& items : kSlots) {
        // Capturing items by reference is sound because kSlots has static storage and outlives the
        // painters.
        painterOf(items.swatch) = [this, &items](DeviceContext dc, const PixelRect& area) {
            (items.slot == kStrokeSlot ? DrawStrokeSwatch : DrawSwatch)(dc, area, edit.ColorIn(items.slot));
        };
        painterOf(items.unknown) = DrawUnknownSwatch;
        painterOf(items.mark) = DrawChoiceMark;
    }
    for (const auto& button : kPictureButtons)
        painterOf(button.item) = [this, &button](DeviceContext dc, const PixelRect& area) {
            // The flag is read at each painting, so the picture follows EnableItem without a new
            // painter.
            DrawPictureButton(dc, area, button.bitmap, button.mask, GetItem(button.item)->flags & kItemEnabled);
        };
    for (const int mark : {kPaintShadingMark, kPaintFlatMark, kPaintDiffuseMark, kPaintPhongMark})
        painterOf(mark) = DrawChoiceMark;
    for (int kind = 0; kind < kKindCount; ++kind)
        painterOf(kPaintFirstKindMark + kind) = DrawChoiceMark;

    // Shade makes a square picture with the inner width of the well as its side, so the item has
    // to be square as well.
    MakeSquareWell(*GetItem(kPaintPreview));
    painterOf(kPaintPreview) = [this](DeviceContext dc, const PixelRect& area) { DrawPreview(dc, area); };
}

void ColorPalette::DrawPreview(DeviceContext dc, const PixelRect& area) const
{
    const PixelRect inside = DrawWell(dc, area);
    if (edit.CanBeShown())
        preview.Shade(edit.material, inside.Width()).Draw(dc, inside.TopLeft());
    else
        FillRect(dc, &inside, GetSysColorBrush(COLOR_BTNFACE));
}

void ColorPalette::UpdateControls()
{
    int caption = kColorCaptionShading;
    for (const SlotItems& items : kSlots) {
        // No slot is current while the shading page shows. The caption then keeps its first value,
        // and only the shading mark is visible.
        const bool isCurrent = !showsShading && items.slot == slot;
        ShowItem(items.mark, isCurrent);
        caption = isCurrent ? items.caption : caption;
    }
    ShowItem(kPaintShadingMark, showsShading);
    GetItem(kPaintPageCaption)->SetText(LoadUIString(kStringsColorCaptions, caption));
    for (const int item : {kPaintShadeLabel, kPaintShading, kPaintShadingLabel, kPaintPreview})
        ShowItem(item, !artMode);

    UpdateSwatches();
    UpdateShadingItems();
    UpdateColorPage();
}

void ColorPalette::UpdateSwatches()
{
    for (const SlotItems& items : kSlots) {
        // At most one of the two items shows for a slot: the swatch for a known colour, the other
        // for an unknown one. In artMode the shade slot shows neither.
        const bool isOffered = !artMode || items.slot != kShadeSlot, isUnknown = edit.IsColorUnknown(items.slot);
        ShowItem(items.swatch, isOffered && !isUnknown);
        ShowItem(items.unknown, isOffered && isUnknown);
        InvalidateItem(items.swatch);
    }
    InvalidateItem(kPaintPreview);
}

// It is painted at once, since no messages are taken while a slider is dragged.
void ColorPalette::MaterialEdited()
{
    SetChanged();
    UpdateSwatches();
    // Items count from 1 up to and including ItemCount(). UpdateWindow paints just those windows
    // that have something invalid, so going through all of them costs little.
    for (int item = 1; item <= ItemCount(); ++item)
        UpdateWindow(GetItem(item)->window);
}

void ColorPalette::FocusCurrentField()
{
    if (showsShading)
        ambientRow->Focus();
    else
        inkRows.FocusFirst();
}

bool ColorPalette::HitPageButton(int item)
{
    const SlotItems* const chosen = std::ranges::find_if(kSlots, [item](const SlotItems& items) {
        return item == items.swatch || item == items.unknown || item == items.label;
    });
    const bool isShading = item == kPaintShading || item == kPaintShadingLabel;
    if (!isShading && chosen == std::end(kSlots))
        return false;
    // Checked before the switch, while the field is still on the visible page. If the check fails
    // the page stays, but the click counts as handled.
    if (!ValidateFocusedField())
        return true;
    showsShading = isShading;
    // The shading button leaves chosen at the end of the table, where it must not be read; slot
    // keeps its value for that page.
    slot = isShading ? slot : chosen->slot;
    UpdateControls();
    FocusCurrentField();
    return true;
}
