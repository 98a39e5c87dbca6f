/*
 * Brings the program's picture to the window. ShowFrame has the frame painted, turns the changed
 * parts into display pixels, lets CopyToWindow enlarge each into SDL's surface, and then shows
 * them together. FrameDueIn decides whether there is anything to do, and also limits how long Wait
 * sleeps.
 */
#define SDL_MAIN_HANDLED
#include "Platform/Screen/ScaledPixels.h"
#include "Platform/Screen/WindowedScreen.h"

#include <SDL.h>

uint32_t WindowedScreen::FrameDueIn()
{
    const bool isVisible = !(SDL_GetWindowFlags(window) & (SDL_WINDOW_HIDDEN | SDL_WINDOW_MINIMIZED));
    return isVisible ? frame.DueIn(Milliseconds()) : kForever;
}

void WindowedScreen::ShowFrame()
{
    if (FrameDueIn() != 0)
        return;
    std::vector<PixelRect> changed = frame.Paint(Milliseconds());
    SDL_Surface* surface = SDL_GetWindowSurface(window);
    // Returning before copiesAll is cleared keeps the full copy owed to a later frame.
    if (!surface)
        return;
    if (copiesAll)
        changed = {RectAt({}, frame.Size())};
    copiesAll = false;
    std::vector<SDL_Rect> shown;
    for (const PixelRect& rect : changed) {
        // The picture may reach past the window, as TakeSize rounds up: 1001 display pixels at
        // scale 2 make 501 of the picture, or 1002, and the last column is cut off.
        const PixelRect part =
            Intersection({rect.left * scale, rect.top * scale, rect.right * scale, rect.bottom * scale},
                         {0, 0, surface->w, surface->h});
        if (part.IsEmpty())
            continue;
        CopyToWindow(part);
        shown.push_back({part.left, part.top, part.Width(), part.Height()});
    }
    if (!shown.empty())
        SDL_UpdateWindowSurfaceRects(window, shown.data(), static_cast<int>(shown.size()));
}

// `rect` is in display pixels. Whatever the display's colour depth, SDL converts.
void WindowedScreen::CopyToWindow(const PixelRect& rect)
{
    SDL_Surface* const surface = SDL_GetWindowSurface(window);
    const SDL_PixelFormat& format = *surface->format;
    char* const place =
        static_cast<char*>(surface->pixels) + rect.top * surface->pitch + rect.left * format.BytesPerPixel;
    // The pitch counts bytes, CopyScaled counts pixels of 4 bytes.
    if (format.format == SDL_PIXELFORMAT_RGB888)
        return CopyScaled(frame.Picture(), scale, rect, reinterpret_cast<uint32_t*>(place), surface->pitch / 4);
    const int32_t width = rect.Width();
    std::vector<uint32_t> pixels(static_cast<size_t>(width) * rect.Height());
    CopyScaled(frame.Picture(), scale, rect, pixels.data(), width);
    SDL_ConvertPixels(width, rect.Height(), SDL_PIXELFORMAT_RGB888, pixels.data(), width * 4, format.format, place,
                      surface->pitch);
}
