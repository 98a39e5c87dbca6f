#pragma once

#include "Platform/Kernel/ClearedPixels.h"
#include "Platform/Screen/PlatformScreen.h"

constexpr PixelSize kSmallestScreen = {800, 600};
constexpr uint32_t kFrameMilliseconds = 16;

// The program's picture and when it is due to be painted: at most once a frame, and only when something changed.
class FramePicture {
public:
    explicit FramePicture(PixelSize size) { Resize(size); }

    const ScreenPicture& Picture() const { return picture; }
    PixelSize Size() const { return picture.size; }
    void Resize(PixelSize size); // never below the smallest
    void SetPainter(ScreenPainter to);
    void Invalidate() { isChanged = true; }

    // Milliseconds from `now` until a frame is due; PlatformScreen::kForever when nothing has changed.
    uint32_t DueIn(uint32_t now) const;
    // The rectangles painted; the next frame is then a whole frame away.
    const std::vector<PixelRect>& Paint(uint32_t now);

private:
    ScreenPicture picture;
    ClearedPixels pixels;
    std::vector<PixelRect> painted;
    ScreenPainter painter;
    uint32_t lastFrame = 0;
    bool isChanged = true;
    bool isWhole = true;
};
