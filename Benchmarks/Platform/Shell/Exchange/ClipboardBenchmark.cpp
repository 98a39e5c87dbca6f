/*
 * Times a program fetching a picture that another one has put on the clipboard. The picture is
 * encoded as PNG once and offered by a scripted screen, then each iteration opens the clipboard,
 * asks for a DIB and closes it.
 */
#include "Platform/Shell/Exchange/Clipboard.h"
#include "Platform/Shell/Exchange/ClipboardPictures.h"
#include "Platform/User/ScreenAccess.h"
#include "Tests/Platform/Screen/ScriptedScreen.h"

#include <benchmark/benchmark.h>

static std::string PngOfAScreen()
{
    const BITMAPINFOHEADER header = {.width = 1920, .height = 1080, .bitsPerPixel = 24};
    std::string dib(reinterpret_cast<const char*>(&header), sizeof header);
    // Counting to 251, a prime, keeps the pattern from lining up with pixels or rows. Rows are
    // 5760 bytes and need no padding.
    for (int32_t sample = 0; sample < header.width * header.height * 3; ++sample)
        dib += static_cast<char>(sample % 251);
    return PngOfDib(dib);
}

// The program does this whenever its frame is activated.
static void LookAtAnotherProgramsPicture(benchmark::State& state)
{
    ScriptedScreen screen({640, 480});
    SetScreen(&screen);
    screen.OfferFromElsewhere({{"image/png", PngOfAScreen()}});
    for (auto _ : state) {
        OpenClipboard(nullptr);
        if (!GetClipboardData(CF_DIB))
            state.SkipWithError("there is no picture");
        CloseClipboard();
    }
    // The screen is a local, so it is taken out of use before it is destroyed.
    SetScreen(nullptr);
}
BENCHMARK(LookAtAnotherProgramsPicture)->Iterations(1000)->Unit(benchmark::kMicrosecond);
