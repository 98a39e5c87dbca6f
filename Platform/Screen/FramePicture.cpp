/*
 * Keeps one picture buffer and two flags: isChanged makes a frame due, and isWhole, set by a new
 * buffer or painter, is passed to the painter with the next one.
 */
#include "Platform/Screen/FramePicture.h"

void FramePicture::Resize(PixelSize size)
{
    size = {std::max(size.width, kSmallestScreen.width), std::max(size.height, kSmallestScreen.height)};
    if (size == picture.size)
        return;
    pixels = ClearedPixels(static_cast<size_t>(size.width) * size.height);
    picture = {pixels.Data(), size.width, size};
    isChanged = isWhole = true;
}

void FramePicture::SetPainter(ScreenPainter to)
{
    painter = std::move(to);
    isChanged = isWhole = true;
}

uint32_t FramePicture::DueIn(uint32_t now) const
{
    if (!isChanged || !painter)
        return PlatformScreen::kForever;
    // Unsigned, so it holds when the clock wraps. With 10 ms passed, the next frame is due in 6.
    const uint32_t passed = now - lastFrame;
    return passed < kFrameMilliseconds ? kFrameMilliseconds - passed : 0;
}

const std::vector<PixelRect>& FramePicture::Paint(uint32_t now)
{
    painted.clear();
    const bool whole = isWhole;
    // Cleared first, so that an Invalidate from within the painter asks for another frame.
    isChanged = isWhole = false;
    lastFrame = now;
    if (painter)
        painter(picture, whole, painted);
    return painted;
}
