/*
 * Makes solid brushes from the system's colours and deletes them with the object.
 */
#include "App/Framework/Application/BrushSet.h"

BrushSet::~BrushSet()
{
    for (const BrushHandle brush : {highlight, light, face, shadow, darkShadow, scrollBar})
        DeleteObject(brush);
}

bool BrushSet::Create(bool newShell)
{
    const auto brushOf = [](int32_t color) { return CreateSolidBrush(GetSysColor(color)); };
    highlight = brushOf(COLOR_BTNHIGHLIGHT);
    light = brushOf(newShell ? COLOR_3DLIGHT : COLOR_BTNHIGHLIGHT);
    face = brushOf(COLOR_BTNFACE);
    shadow = brushOf(COLOR_BTNSHADOW);
    // Without the new shell the colour repeats that of `shadow`, but the brush is a separate one,
    // so the destructor deletes each once.
    darkShadow = brushOf(newShell ? COLOR_3DDKSHADOW : COLOR_BTNSHADOW);
    scrollBar = brushOf(COLOR_SCROLLBAR);
    return highlight && light && face && shadow && darkShadow && scrollBar;
}
