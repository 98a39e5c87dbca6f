/*
 * Passes the numbers of a drag on to the palettes and the info bar that show them. Each receiver
 * is optional: the info bar is looked up at each call, and the palettes' static methods do nothing
 * without a palette.
 */
#include "App/Dialog/Transform/PaletteReadout.h"

#include "App/Dialog/Bars/InfoBar.h"
#include "App/Dialog/Transform/MovePalette.h"
#include "App/Dialog/Transform/RotatePalette.h"
#include "App/Dialog/Transform/ScalePalette.h"
#include "App/Geometry/Angles.h"

void PaletteReadout::ShowCentre(const Vector3& centre)
{
    MovePalette::SetOffsets(centre);
}

void PaletteReadout::ShowPosition(const Vector3& position)
{
    if (InfoBar* const bar = InfoBar::Find())
        bar->ShowPosition(position);
}

void PaletteReadout::ShowSize(const Vector3& size)
{
    if (InfoBar* const bar = InfoBar::Find())
        bar->ShowSize(size);
}

void PaletteReadout::ShowScale(const Vector3& factors, bool uniform)
{
    // The palette is told whether the scaling is uniform; the bar gets the factors alone.
    ScalePalette::SetValues(uniform, factors);
    if (InfoBar* const bar = InfoBar::Find())
        bar->ShowScale(factors);
}

void PaletteReadout::ShowAngles(double aboutZ, double aboutY, double aboutX)
{
    // The angles arrive in the order z, y, x and are stored as x, y, z. For 270 degrees about z
    // the palette shows -90, while the bar keeps 270.
    const Vector3 degrees(ToDegrees(aboutX), ToDegrees(aboutY), ToDegrees(aboutZ));
    RotatePalette::SetAngles({degrees.x, degrees.y, std::remainder(degrees.z, 360.0f)}); // flat art counts up to 360
    if (InfoBar* const bar = InfoBar::Find())
        bar->ShowAngles(degrees);
}

void PaletteReadout::UseDropOffsets()
{
    MovePalette::UseDropOffsets();
}

void PaletteReadout::EndDropOffsets()
{
    MovePalette::EndDropOffsets();
}
