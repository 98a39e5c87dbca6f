/*
 * Fills three function tables for plug-ins: one enters file formats in the application's registry,
 * one makes, copies, selects and removes art, and one does fixed-point arithmetic. A new picture
 * is appended to the container the caller passes, such as the one the insertion group call finds,
 * and that container holds it from then on. Art reaches the plug-in as a ZVObject through ToFace,
 * and the outcome of the format and art calls goes back as an error code.
 */
#include "App/Art/Artwork.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/Geometry/Saturate.h"
#include "App/PlugIn/FileFormatRegistry.h"
#include "App/PlugIn/Suites/HostSuites.h"
#include "App/PlugIn/Suites/RasterPixels.h"
#include "App/PlugIn/Suites/Slot.h"

const LMFileFormatSuite kLMFileFormat = {
    .AddFileFormat =
        Slot([](KVPlugin* plugin, const char& name, const LMFormatDescription& format, uint32_t options, void*) {
            // A format is entered only if the registry exists and the description has an
            // extension; otherwise the call is passed over and still answers kKVNoError.
            if (application->fileFormatRegistry && format.extension)
                application->fileFormatRegistry->Add({format.type, options, &name, format.extension, plugin});
            return kKVNoError;
        }),
};

static KVErr NewRasterArt(ArtComplex& container, ZVObject*& result)
{
    std::unique_ptr<RasterArt> art(new RasterArt);
    // Until the release below, the unique_ptr deletes the picture on every early return. Data
    // comes before AppendChild, so a picture without it never enters the container.
    if (!art || !ResetRasterData(*art) || container.AppendChild(art.get()) != 0)
        return kLMOutOfMemory;
    art->Select(1, 0);
    result = ToFace(art.release());
    return kKVNoError;
}

static KVErr DisposeLastPicture(ArtComplex* container)
{
    if (!container || container->children.IsEmpty())
        return kLMBadParameter;
    ArtList& children = container->children;
    // Current and RemoveAtCursor both work at the cursor, so setting it once (to index 4 of 5
    // children) makes the type check and the removal concern the same child.
    children.SetCursor(children.Count() - 1);
    if (children.Current()->GetType() != kTypeRasterArt)
        return kLMBadParameter;
    delete children.RemoveAtCursor();
    container->Changed(kBoundsChanged);
    return kKVNoError;
}

static Art* InsertionGroup()
{
    // The art of a format message takes precedence; the artwork of the current window serves only
    // when there is none.
    if (Art* const art = ArtOfFormatMessage())
        return art;
    ViewWindow* const window = AsViewWindow(application->currentWindow);
    return window ? window->GetArtwork() : nullptr;
}

const LMArtSuite kLMArt = {
    .NewRasterArt = Slot<kLMBadParameter>([](int16_t type, int16_t, ArtComplex& container, ZVObject*& art) {
        // Cleared first, so that a refused type or a failure leaves null and not the caller's old
        // value.
        art = nullptr;
        return type == kLMRasterArt ? NewRasterArt(container, art) : kLMUnknownArt;
    }),
    .DisposeArt = Slot<kLMBadParameter>([](Art& art) { return DisposeLastPicture(art.parent); }),
    .DuplicateArt = Slot<kLMBadParameter>([](Art& art, int16_t, ZVObject*, ZVObject*& copy) {
        copy = ToFace(art.Clone());
        return copy ? kKVNoError : kLMOutOfMemory;
    }),
    .GetInsertionGroup = Slot<kLMBadParameter>([](void*, ZVObject*& container) {
        container = ToFace(InsertionGroup());
        return container ? kKVNoError : kLMNoDocument;
    }),
    .SetArtFlag = Slot([](Art& art, int32_t which, int32_t value) {
        // Only setting the selected flag has an effect; other flags and values are accepted and
        // ignored.
        if (which == kLMSelectedFlag && value == 1)
            art.Select(1, 0);
        return kKVNoError;
    }),
};

// Doubles hold both scales exactly. As Fixed, 1.5 is 98304 and 2.0 is 131072; FixedMultiply takes
// 98304 / 65536 * 131072 = 196608, which is 3.0.
static constexpr double kFixedUnit = 1 << 16, kFractUnit = 1 << 30;

const LMFixedMathSuite kLMFixedMath = {
    .FixedMultiply = [](int32_t a, int32_t b) { return SaturatingInt(a / kFixedUnit * b); },
    .FractMultiply = [](int32_t a, int32_t b) { return SaturatingInt(b / kFractUnit * a + 0.5); },
    .FixedDivide = [](int32_t a, int32_t b) { return SaturatingInt(a * kFixedUnit / b); },
    .FractDivide =
        [](int32_t a, int32_t b) {
            // Goes through FixedDivide, so the quotient has only 16 fraction bits before it is
            // rescaled: 1 / 2 gives 32768, then 0.5, then 536870912.
            return SaturatingInt(kLMFixedMath.FixedDivide(a, b) / kFixedUnit * kFractUnit + 0.5);
        },
    .FixedToFloat = [](int32_t a) { return a / kFixedUnit; },
    .FloatToFixed = [](float x) { return SaturatingInt(x * kFixedUnit); },
};
