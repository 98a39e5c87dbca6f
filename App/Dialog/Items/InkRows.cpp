/*
 * Ties a set of percent rows to the colour that an owner edits. A changed percentage goes to the
 * owner as a strength from 0 to 1, after which the ramps are redrawn, because each one varies a
 * single ink of the whole edited colour. Attach must come first; Load then fills and shows the
 * rows that suit the colour's kind.
 */
#include "App/Dialog/Items/InkRows.h"

#include "App/Art/Paint/ColorValue.h"
#include "App/Dialog/Items/Swatches.h"
#include "App/Framework/Controls/SliderControl.h"
#include "Platform/User/User.h"
#include "Resources/StringIds.h"

#include <algorithm>

constexpr int32_t kRampColumn = 3; // pixels

void InkRows::Attach(Dialog& dialog, std::span<const Place> places)
{
    for (const Place& place : places) {
        const Ink ink = place.ink;
        // A list keeps its elements in place as it grows, which matters because each row's slider
        // callback holds the row's address.
        Row& row = rows.emplace_back(dialog, place, [this, ink](float percent) {
            owner.SetInk(ink, percent / PercentRow::kFull);
            RedrawRamps();
        });
        row.Slider().scalePainter = [this, ink](DeviceContext dc, const PixelRect& band) { DrawRamp(dc, band, ink); };
    }
}

void InkRows::Load()
{
    const ColorValue& color = owner.EditedColor();
    // Hiding comes before showing: if two rows name the same slider, a later hide would undo the
    // show.
    for (Row& row : rows)
        if (!HasInk(color, row.ink))
            row.Show(false);
    for (Row& row : rows) {
        if (HasInk(color, row.ink)) {
            row.SetPercent(StrengthOf(color, row.ink) * PercentRow::kFull, owner.IsInkMixed(row.ink));
            row.Show(true);
        }
    }
    RedrawRamps();
}

void InkRows::Hide()
{
    for (Row& row : rows)
        row.Show(false);
}

void InkRows::FocusFirst()
{
    const auto first = std::ranges::find_if(rows, [&](const Row& row) { return HasInk(owner.EditedColor(), row.ink); });
    if (first != rows.end())
        first->Focus();
}

bool InkRows::ItemHit(int item)
{
    return std::ranges::any_of(rows, [item](Row& row) { return row.ItemHit(item); });
}

bool InkRows::IsFocusedAndBlank() const
{
    return std::ranges::any_of(rows, &Row::IsFocusedAndBlank);
}

bool InkRows::CheckPercentField()
{
    // Stops at the first row that fails, so the user gets one alert at most.
    return std::ranges::all_of(rows, [](Row& row) { return row.CheckRange(kErrorPercentRange); });
}

void InkRows::RedrawRamps()
{
    for (const Row& row : rows) {
        InvalidateRect(row.Slider().window, nullptr, true);
        UpdateWindow(row.Slider().window); // no messages are taken during a drag
    }
}

void InkRows::DrawRamp(DeviceContext dc, const PixelRect& band, Ink ink) const
{
    ColorValue color = owner.EditedColor();
    // In a band 100 pixels wide the columns start at 0, 3 and so on up to 99, with strengths 0,
    // 0.03 and 0.99. The last is cut to one pixel by the band's right edge.
    for (int32_t x = band.left; x < band.right; x += kRampColumn) {
        SetStrength(color, ink, static_cast<float>(x - band.left) / static_cast<float>(band.Width()));
        FillWith(dc, {x, band.top, std::min(x + kRampColumn, band.right), band.bottom}, ScreenColorOf(color));
    }
}
