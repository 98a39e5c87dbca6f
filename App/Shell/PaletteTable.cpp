/*
 * Binds each palette that the menus can open to its index, its menu command, its item text, the
 * situations it is available in, and the static function that shows or hides it. The functions are
 * plain pointers that take the owner, so reading the table needs no palette window to exist.
 */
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
    // Static storage keeps the returned span valid for the whole run. A new row belongs where its
    // index falls, since the header promises the order of the indexes.
    static constexpr PaletteEntry kPalettes[] = {
        {kMovePalette, kMenuMovePalette, kItemShowMove, kAlways, MovePalette::Show},
        {kScalePalette, kMenuScalePalette, kItemShowScale, kAlways, ScalePalette::Show},
        {kRotatePalette, kMenuRotatePalette, kItemShowRotate, kAlways, RotatePalette::Show},
        {kColorPalette, kMenuColorPalette, kItemShowColor, kAlways, ColorPalette::Show},
        {kLightPalette, kMenuLightPalette, kItemShowLights, kNotForObjects, LightPalette::Show},
        {kRevolvePalette, kMenuRevolvePalette, kItemShowRevolve, kAlways, RevolvePalette::Show},
        {kExtrudePalette, kMenuExtrudePalette, kItemShowExtrude, kAlways, ExtrudePalette::Show},
        {kViewRotatePalette, kMenuViewRotatePalette, kItemShowViewRotate, kNotForObjects, ViewRotatePalette::Show},
        {kTextPalette, kMenuTextPalette, kItemShowText, kForText, TextPalette::Show},
        {kObjectsPalette, kMenuObjectsPalette, kItemShowObjects, kAlways, ObjectsPalette::Show},
    };
    return kPalettes;
}
