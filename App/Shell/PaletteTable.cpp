#include "App/Shell/PaletteTable.h"

#include "App/Dialog/Artwork/TextPalette.h"
#include "App/Dialog/Camera/ViewRotatePalette.h"
#include "App/Dialog/Lighting/LightPalette.h"
#include "App/Dialog/Objects/ObjectsPalette.h"
#include "App/Dialog/Paint/ColorPalette.h"
#include "App/Dialog/Solids/ExtrudePalette.h"
#include "App/Dialog/Solids/RevolvePalette.h"
#include "App/Dialog/Transform/MovePalette.h"
#include "App/Dialog/Transform/RotatePalette.h"
#include "App/Dialog/Transform/ScalePalette.h"
#include "Resources/MenuCommandId.h"
#include "Resources/StringIds.h"

std::span<const PaletteEntry> PaletteTable()
{
    using enum PaletteEntry::Availability;
    static constexpr PaletteEntry kPalettes[] = {
        {kMovePalette, kMenuMovePalette, kItemShowMove, kAlways, false, MovePalette::Show},
        {kScalePalette, kMenuScalePalette, kItemShowScale, kAlways, false, ScalePalette::Show},
        {kRotatePalette, kMenuRotatePalette, kItemShowRotate, kAlways, false, RotatePalette::Show},
        {kColorPalette, kMenuColorPalette, kItemShowColor, kAlways, false, ColorPalette::Show},
        {kLightPalette, kMenuLightPalette, kItemShowLights, kNotForObjects, true, LightPalette::Show},
        {kRevolvePalette, kMenuRevolvePalette, kItemShowRevolve, kAlways, false, RevolvePalette::Show},
        {kExtrudePalette, kMenuExtrudePalette, kItemShowExtrude, kAlways, false, ExtrudePalette::Show},
        {kViewRotatePalette, kMenuViewRotatePalette, kItemShowViewRotate, kNotForObjects, true,
         ViewRotatePalette::Show},
        {kTextPalette, kMenuTextPalette, kItemShowText, kForText, true, TextPalette::Show},
        {kObjectsPalette, kMenuObjectsPalette, kItemShowObjects, kAlways, true, ObjectsPalette::Show},
    };
    return kPalettes;
}
