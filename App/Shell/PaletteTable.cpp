#include "App/Shell/PaletteTable.h"

#include "App/Dialog/Artwork/TextPalette.h"
#include "App/Dialog/Lighting/LightPalette.h"
#include "App/Dialog/Paint/ColorPalette.h"
#include "App/Dialog/Solids/ExtrudePalette.h"
#include "App/Dialog/Solids/RevolvePalette.h"
#include "Resources/MenuCommandId.h"
#include "Resources/StringIds.h"

std::span<const PaletteEntry> PaletteTable()
{
    using enum PaletteEntry::Availability;
    static constexpr PaletteEntry kPalettes[] = {
        {kMovePalette, kMenuMovePalette, kItemShowMove, kAlways, false, nullptr},
        {kScalePalette, kMenuScalePalette, kItemShowScale, kAlways, false, nullptr},
        {kRotatePalette, kMenuRotatePalette, kItemShowRotate, kAlways, false, nullptr},
        {kColorPalette, kMenuColorPalette, kItemShowColor, kAlways, false, ColorPalette::Show},
        {kLightPalette, kMenuLightPalette, kItemShowLights, kNotForObjects, true, LightPalette::Show},
        {kRevolvePalette, kMenuRevolvePalette, kItemShowRevolve, kAlways, false, RevolvePalette::Show},
        {kExtrudePalette, kMenuExtrudePalette, kItemShowExtrude, kAlways, false, ExtrudePalette::Show},
        {kViewRotatePalette, kMenuViewRotatePalette, kItemShowViewRotate, kNotForObjects, true, nullptr},
        {kTextPalette, kMenuTextPalette, kItemShowText, kForText, true, TextPalette::Show},
        {kObjectsPalette, kMenuObjectsPalette, kItemShowObjects, kAlways, true, nullptr},
    };
    return kPalettes;
}
