/*
 * Answers for system colours and their brushes out of one table of brush records, which is made at
 * the first question and kept from then on. Both questions go through the same lookup, so a colour
 * and its brush agree, and a number outside the table gives black or a null brush.
 */
#include "Platform/Gdi/ObjectRecords.h"

#include <array>

namespace {

using ColorBrushes = std::array<std::shared_ptr<BrushRecord>, kSystemColorCount>;

ColorBrushes MakeBrushes()
{
    constexpr GdiColor kWhite = MakeColor(255, 255, 255), kFace = MakeColor(240, 240, 240),
                       kShadow = MakeColor(160, 160, 160), kAccent = MakeColor(51, 110, 184);
    const struct {
        int32_t color;
        GdiColor value;
    } theme[] = {
        {COLOR_SCROLLBAR, MakeColor(225, 225, 225)},
        {COLOR_ACTIVECAPTION, kAccent},
        {COLOR_INACTIVECAPTION, MakeColor(188, 196, 206)},
        {COLOR_MENU, kFace},
        {COLOR_WINDOW, kWhite},
        {COLOR_WINDOWFRAME, MakeColor(100, 100, 100)},
        {COLOR_CAPTIONTEXT, kWhite},
        {COLOR_APPWORKSPACE, MakeColor(171, 171, 171)},
        {COLOR_HIGHLIGHT, kAccent},
        {COLOR_HIGHLIGHTTEXT, kWhite},
        {COLOR_BTNFACE, kFace},
        {COLOR_BTNSHADOW, kShadow},
        {COLOR_GRAYTEXT, MakeColor(131, 131, 131)},
        {COLOR_INACTIVECAPTIONTEXT, MakeColor(70, 78, 88)},
        {COLOR_BTNHIGHLIGHT, kWhite},
        {COLOR_3DDKSHADOW, MakeColor(105, 105, 105)},
        {COLOR_3DLIGHT, MakeColor(227, 227, 227)},
    };
    ColorBrushes brushes;
    for (auto& brush : brushes) {
        brush = std::make_shared<BrushRecord>(0); // texts are black
        AddStockObject(brush);
    }
    // The entries index the table unchecked, so each number in the theme must lie below
    // kSystemColorCount. Numbers that the theme leaves out keep the 0 from above.
    for (const auto& entry : theme)
        brushes[entry.color]->color = entry.value;
    return brushes;
}

const BrushRecord* BrushOf(int32_t color)
{
    // Made once and never deleted, so the records are still there while other statics are
    // destroyed at exit.
    static const ColorBrushes& brushes = *new ColorBrushes(MakeBrushes());
    return color >= 0 && color < kSystemColorCount ? brushes[color].get() : nullptr;
}

} // namespace

GdiColor GetSysColor(int32_t color)
{
    const BrushRecord* brush = BrushOf(color);
    return brush ? brush->color : 0;
}

BrushHandle GetSysColorBrush(int32_t color)
{
    const BrushRecord* brush = BrushOf(color);
    return brush ? brush->handle : nullptr;
}
