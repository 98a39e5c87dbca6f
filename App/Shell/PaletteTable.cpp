#include "App/Shell/PaletteTable.h"

#include "Resources/MenuCommandId.h"
#include "Resources/StringIds.h"

std::span<const PaletteEntry> PaletteTable()
{
    using enum PaletteEntry::Availability;
    static constexpr PaletteEntry kPalettes[] = {
        {kMovePalette, kMenuMovePalette, kItemShowMove, kAlways, false, nullptr},
        {kScalePalette, kMenuScalePalette, kItemShowScale, kAlways, false, nullptr},
        {kRotatePalette, kMenuRotatePalette, kItemShowRotate, kAlways, false, nullptr},
        {kColorPalette, kMenuColorPalette, kItemShowColor, kAlways, false, nullptr},
        {kLightPalette, kMenuLightPalette, kItemShowLights, kNotForObjects, true, nullptr},
        {kRevolvePalette, kMenuRevolvePalette, kItemShowRevolve, kAlways, false, nullptr},
        {kExtrudePalette, kMenuExtrudePalette, kItemShowExtrude, kAlways, false, nullptr},
        {kViewRotatePalette, kMenuViewRotatePalette, kItemShowViewRotate, kNotForObjects, true, nullptr},
        {kTextPalette, kMenuTextPalette, kItemShowText, kForText, true, nullptr},
        {kObjectsPalette, kMenuObjectsPalette, kItemShowObjects, kAlways, true, nullptr},
    };
    return kPalettes;
}
