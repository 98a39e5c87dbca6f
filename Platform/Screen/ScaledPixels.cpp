/*
 * Enlarges a part of the picture row by row: the first display row of each square is built from
 * the picture, and the rows below it are copied from the target itself.
 */
#include "Platform/Screen/ScaledPixels.h"

#include <algorithm>

static void CopyScaledRow(const uint32_t* from, int32_t scale, int32_t left, int32_t right, uint32_t* to)
{
    // The rectangle may begin inside a square: with scale 3 and left 5 the first source pixel is 1
    // and fills only x = 5, the next one fills 6 to 8.
    from += left / scale;
    for (int32_t x = left; x < right; ++from)
        for (const int32_t end = std::min(right, (x / scale + 1) * scale); x < end; ++x)
            *to++ = *from;
}

void CopyScaled(const ScreenPicture& picture, int32_t scale, const PixelRect& rect, uint32_t* to, size_t rowPixels)
{
    for (int32_t y = rect.top; y < rect.bottom; ++y, to += rowPixels) {
        // The topmost row has none above it in the target, so it is built even in the middle of a
        // square.
        if (y > rect.top && y % scale != 0)
            std::copy_n(to - rowPixels, rect.Width(), to); // the same row again
        else if (scale == 1)
            std::copy_n(picture.Row(y) + rect.left, rect.Width(), to);
        else
            CopyScaledRow(picture.Row(y / scale), scale, rect.left, rect.right, to);
    }
}
