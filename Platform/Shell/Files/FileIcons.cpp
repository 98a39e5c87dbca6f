/*
 * Draws the small icons of the file dialog from formulas instead of stored pictures. For a point,
 * a color function returns the color of the topmost shape there, or 0 where the picture is empty,
 * so the order of its tests is the order of the layers. IconOf turns such a function into an icon
 * on first use.
 */
#include "Platform/Shell/Files/FileIcons.h"

#include "Platform/Gdi/Pictures/SmoothPicture.h"

#include <algorithm>
#include <cmath>
#include <map>

// Each sign is its shapes from the top down; coordinates run over the 16 pixels of the picture.

namespace {

bool IsInBox(double x, double y, double left, double top, double right, double bottom, double radius = 0)
{
    // The distance to the box shrunk by radius, and 0 inside it. Only near a corner are both parts
    // above 0, so hypot rounds the corners alone.
    const double dx = std::max({left + radius - x, x - (right - radius), 0.0});
    const double dy = std::max({top + radius - y, y - (bottom - radius), 0.0});
    return x >= left && x < right && y >= top && y < bottom && (radius == 0 || std::hypot(dx, dy) <= radius);
}

uint32_t FolderColor(double x, double y)
{
    if (IsInBox(x, y, 2, 6, 14, 13, 0.5))
        return y < 7 ? 0xFFFFE39B : 0xFFF7CB62; // the front, lit from above
    if (IsInBox(x, y, 1, 5, 15, 14, 1.2) || IsInBox(x, y, 1, 3, 7.5, 7, 1.2))
        return 0xFFB98A2A;
    return 0;
}

uint32_t FileColor(double x, double y)
{
    constexpr double kLeft = 3, kTop = 1, kRight = 13, kBottom = 15, kFold = 4;
    // Cuts off the upper right corner along a slanted line: the limit is 13 - 4 - 1 = 8, so the
    // point (12, 2) with x - y = 10 is empty.
    if (!IsInBox(x, y, kLeft, kTop, kRight, kBottom) || x - y > kRight - kFold - kTop)
        return 0;
    const bool isFold = x > kRight - kFold && y < kTop + kFold;
    const bool isEdge = !IsInBox(x, y, kLeft + 1, kTop + 1, kRight - 1, kBottom - 1) ||
                        x - y > kRight - kFold - kTop - 1.2 ||
                        (isFold && (x < kRight - kFold + 0.8 || y > kTop + kFold - 0.8));
    return isEdge ? 0xFF8C9299 : isFold ? 0xFFDDE2E8 : 0xFFFFFFFF;
}

uint32_t HomeColor(double x, double y)
{
    constexpr double kMiddle = 8;
    const double fromMiddle = std::abs(x - kMiddle);
    // A slanted band on both sides of the middle: at y = 4 it covers distances between 0.6 and 3.
    if (y >= 1.5 && y < 9 && y > fromMiddle + 1 && y < fromMiddle + 3.4)
        return 0xFFB0503C; // the roof
    if (IsInBox(x, y, 6.5, 9.5, 9.5, 14))
        return 0xFF7A5C43;
    if (IsInBox(x, y, 3, 4, 13, 14) && y > fromMiddle + 2)
        return IsInBox(x, y, 4, 4, 12, 13) ? 0xFFF6EBD8 : 0xFF9A8265;
    return 0;
}

uint32_t DiskColor(double x, double y)
{
    // The small light comes first, or the body would cover it.
    if (std::hypot(x - 12, y - 11) < 0.9)
        return 0xFF3FA34D;
    if (IsInBox(x, y, 2, 5, 14, 13, 1))
        return y < 9 ? 0xFFE4E8EC : 0xFFC3C9D0;
    return IsInBox(x, y, 1, 4, 15, 14, 1.6) ? 0xFF737B84 : 0;
}

} // namespace

IconHandle IconOf(FileIcon icon)
{
    using Colors = uint32_t (*)(double x, double y);
    static std::map<FileIcon, IconHandle> icons;
    // A new entry starts as null, so each icon is made once and then shared by later calls.
    // Callers must not destroy the handle, as the map goes on giving it out.
    IconHandle& handle = icons[icon];
    if (!handle) {
        const Colors colors = icon == FileIcon::kFolder ? FolderColor
                              : icon == FileIcon::kFile ? FileColor
                              : icon == FileIcon::kHome ? HomeColor
                                                        : DiskColor;
        handle = CreateIconFrom(SmoothPicture({kFileIconSize, kFileIconSize}, {}, colors));
    }
    return handle;
}
