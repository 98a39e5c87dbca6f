#pragma once

#include <cstdint>
#include <new>

enum ScalerError : int32_t {
    kScalerOk = 0,
    kFontOutOfMemory = 257,
    kEdgeMemoryExhausted = 260,
    kStepOutOfOrder = 261,
    kNoSuchGlyph = 266,
    kInterpreterPanic = 277,
    kBitmapTooLarge = 287,
    kTooManyVectors = 298,
    kFontDataInconsistent = 306,
    kTooManyPoints = 307,
    kTooManyContours = 309,
    kBadMagicNumber = 311,
    kBadComposite = 313,
    kTableCallbackFailed = 314,
    kMissingTable = 315,
};

// Fonts are outside input. What finds one damaged throws this; it never leaves the library.
struct FontTrap {
    ScalerError code;
    const char* message; // may be null
};

[[noreturn]] void RaiseFontError(ScalerError code = kFontDataInconsistent, const char* message = nullptr);

// Runs the work and answers what ended it, if anything did.
template<class Work>
ScalerError Trapped(Work&& work)
{
    try {
        work();
        return kScalerOk;
    } catch (const FontTrap& trap) {
        return trap.code;
    } catch (const std::bad_alloc&) {
        return kFontOutOfMemory;
    }
}
