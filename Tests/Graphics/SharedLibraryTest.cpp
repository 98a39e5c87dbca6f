/*
 * Opens the shared library that lies beside the running program, checks which names it gives out
 * and paints a rectangle through functions bound by name. The fixture loads the library for each
 * test and closes it afterwards, so a bound pointer is good only within its test. BIND puts a
 * local variable in place of the function declared in the header, and the calls in the painting
 * test then go through the loaded library.
 */
#include "Graphics/PVX.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <dlfcn.h>
#include <filesystem>

// The library as its clients have it: loaded by name, its calls bound by name.

namespace {

// The first test looks up each of these names, so one that is renamed or dropped in the library
// fails there until this list follows.
const char* const kExports[] = {
    // Start and ports
    "PVXInit", "PVXCleanup", "PVXVersion", "PVXInstallStdProcs", "PVXNewScreenPortV1", "PVXNewScreenPort",
    "PVXNewRasterPortV1", "PVXNewRasterPort", "PVXNewFilterPort", "PVXNewResourcePort", "PVXGetShadingServer",
    "PVXSetPixelAccess", "PVXNewBitmapPort", "PVXNewWindowPort", "PVXSetWinDCProc", "PVXDeletePort", "PVXPortType",
    "PVXGetPortInterface", "PVXAttachCallbackData", "PVXGetPortCallbackData", "PVXGetError", "PVXSetError",
    "PVXGetSysFontServerErrors", "PVXSetCacheFlush",
    // Other ports
    "PVXNewDisplayListPort", "PVXPlayDisplayList", "PVXNewPatternPort", "PVXNewMultiPlexPort", "PVXAppendPort",
    "PVXRemovePort", "PVXNewPSDevice", "PVXDeletePSDevice", "PVXBeginPSPage", "PVXEndPSPage", "PVXNewPSPort",
    "PVXFindPSResource", "PVXRegisterPSResource", "PVXFlushPSResources", "PVXMakePSVMAvail", "PVXInstallObjectFilter",
    // The path
    "PVXNewPath", "PVXMoveTo", "PVXRMoveTo", "PVXLineTo", "PVXCurveTo", "PVXCurveToV", "PVXClosePath",
    "PVXHintedMoveTo", "PVXHintedLineTo", "PVXHintedCurveTo", "PVXIteratePathSegs",
    // The graphics state
    "PVXGSave", "PVXGRestore", "PVXGRestoreAll", "PVXCurrentGStateLevel", "PVXTranslate", "PVXScale", "PVXConcat",
    "PVXSetMatrix", "PVXCurrentMatrix", "PVXMapPoint", "PVXInverseMapPoint", "PVXSetLineWidth", "PVXSetLineDash",
    "PVXSetLineCap", "PVXSetLineJoin", "PVXSetMiterLimit", "PVXSetStrokeAdjust", "PVXKeepThinParts",
    "PVXCurrentStrokeParams", "PVXSetColor", "PVXSetColorAlpha", "PVXSetGray", "PVXSetRGBColor", "PVXSetCMYKColor",
    "PVXSetCalGray", "PVXSetCalRGBColor", "PVXSetCalCMYKColor", "PVXSetLabColor", "PVXSetPattern", "PVXSetColorServer",
    "PVXSetAlphaServer", "PVXSetOpacity", "PVXSetOverPrint", "PVXSetXORMode", "PVXEnableHalftoning",
    "PVXCurrentSrcColor", "PVXCurrentDstColor", "PVXSetGrayCalibration", "PVXSetRGBCalibration",
    "PVXSetCMYKCalibration", "PVXSetLabCalibration",
    // Clip and paint
    "PVXInitClip", "PVXClip", "PVXEOClip", "PVXStrokePathClip", "PVXCacheClip", "PVXClipAlpha", "PVXClipAlphaServer",
    "PVXClipAlphaImage", "PVXClipClass", "PVXClipClassDev", "PVXFill", "PVXEOFill", "PVXStroke", "PVXCacheFill",
    "PVXImage", "PVXImageAlpha", "PVXMask", "PVXShow", "PVXStartTransparencyGroup", "PVXAddComment",
    // What is covered
    "PVXCurrentFillCacheSize", "PVXCurrentFillCache", "PVXCurrentFillBounds", "PVXCurrentStrokeCacheSize",
    "PVXCurrentStrokeCache", "PVXCurrentStrokeBounds", "PVXCurrentClipCacheSize", "PVXCurrentClipCache",
    "PVXCurrentClipBounds", "PVXInFill", "PVXInEOFill", "PVXInStroke", "PVXInShow", "PVXInMask", "PVXInCache",
    // Raster ports
    "PVXSetPortVerifyVisProc", "PVXSetPortCursorProc", "PVXSetPortDevResourceProc", "PVXSetPortModalUpdate",
    "PVXSetPortVisRun", "PVXSetHalftoneOrigin", "PVXSetGlobalDeviceOffset", "PVXSetAntiAliasPolicy",
    "PVXAppendRasterDevice", "PVXRemoveRasterDevice", "PVXEnableGlobalDevices", "PVXDisableGlobalDevices",
    "PVXNewRasDevIter", "PVXNextRasDev", "PVXDeleteRasDevIter", "PVXNewGlobalRasDevIter", "PVXNextGlobalRasDev",
    "PVXDeleteGlobalRasDevIter",
    // Devices and images
    "PVXRasterDevAvail", "PVXInstallRasterDev", "PVXCleanupRasterDev", "PVXNewRasterDev", "PVXDeleteRasterDev",
    "PVXResetRasterDev", "PVXResetRasterDevLite", "PVXEnableOverPrint", "PVXGetRasDevImage", "PVXCalibrateGrayDev",
    "PVXCalibrateRGBDev", "PVXCalibrateCMYKDev", "PVXCalibrateLabDev", "PVXSwapRasDevCnvrtSptClrProc",
    "PVXSwapRasDevGetClrCnvrtProc", "PVXSwapRasDevBlendRowProc", "PVXSwapRasDevBlendRowAlphaProc", "PVXGetImageServer",
    "PVXBlitImageRecord"};

class SharedLibrary : public testing::Test {
protected:
    SharedLibrary()
    {
        // On Linux this link leads to the running program, so the library is found whatever the
        // working directory is.
        const auto folder = std::filesystem::read_symlink("/proc/self/exe").parent_path();
        // RTLD_NOW resolves the functions that the library needs at once, so a lack of one fails
        // here and not in the middle of a test. RTLD_LOCAL keeps its names from serving libraries
        // loaded later.
        library = dlopen((folder / "libPVXVsc.so").c_str(), RTLD_NOW | RTLD_LOCAL);
    }
    ~SharedLibrary()
    {
        // The destructor also runs when SetUp has failed, and then there is nothing to close.
        if (library)
            dlclose(library);
    }
    // The check is here because a fatal assertion cannot stand in a constructor; failing in SetUp
    // also skips the body of the test.
    void SetUp() override { ASSERT_NE(library, nullptr) << dlerror(); }

    // The export of the same name and type as the function.
    template<class Function>
    Function* Bind(Function*, const char* name)
    {
        // The unnamed argument only lets the compiler deduce the type. A name that is not found
        // gives null.
        return reinterpret_cast<Function*>(dlsym(library, name));
    }

    void* library;
};

// The colons are needed: the new variable is already in scope in its own initializer, so the bare
// name would mean the variable. The operand of decltype is not evaluated, so the program needs no
// definition of the function. BIND(PVXInit) makes a pointer PVXInit from the string "PVXInit".
#define BIND(name) const auto name = Bind(decltype (&::name)(nullptr), #name)

} // namespace

TEST_F(SharedLibrary, HasEveryExportAndNothingElse)
{
    // An expectation rather than an assertion, so one run reports all names that are not found.
    for (const char* name : kExports)
        EXPECT_NE(dlsym(library, name), nullptr) << name;
    EXPECT_EQ(dlsym(library, "LibAlloc"), nullptr);
    EXPECT_EQ(dlsym(library, "gScreenDevices"), nullptr);
}

TEST_F(SharedLibrary, PaintsIntoAnImageOfItsClient)
{
    BIND(PVXInit);
    BIND(PVXCleanup);
    BIND(PVXNewRasterDev);
    BIND(PVXDeleteRasterDev);
    BIND(PVXNewRasterPort);
    BIND(PVXDeletePort);
    BIND(PVXSetRGBColor);
    BIND(PVXMoveTo);
    BIND(PVXLineTo);
    BIND(PVXFill);
    BIND(PVXGetError);

    ASSERT_TRUE(PVXInit());
    const PVXMemRecord memory = {[](uint32_t size, void*) { return std::malloc(size); },
                                 [](void* block, void*) { std::free(block); }, nullptr};
    uint8_t pixels[4][4][4] = {};
    PVXImageRecord image = {};
    image.bounds = {0, 0, 4, 4};
    image.base = pixels[0][0];
    // A row is 4 pixels of 4 bytes, thus 16 bytes, with no padding.
    image.rowBytes = sizeof(pixels[0]);
    image.colorSpace = kPVXRGB;
    image.bitsPerPixel = 32;
    PVXRasterDevice* device = PVXNewRasterDev(&memory, &image, false);
    ASSERT_NE(device, nullptr);
    PVXPort* port = PVXNewRasterPort(&memory, 0, nullptr, device);
    ASSERT_NE(port, nullptr);

    PVXSetRGBColor(port, kFixedOne, 0, 0);
    // In whole units the corners are 1, 1 and 3, 2, so the rectangle covers pixels 1 and 2 of row
    // 1. The path is left open, and filling closes it.
    const PVXPoint corners[] = {
        {kFixedOne, kFixedOne}, {3 * kFixedOne, kFixedOne}, {3 * kFixedOne, 2 * kFixedOne}, {kFixedOne, 2 * kFixedOne}};
    PVXMoveTo(port, &corners[0]);
    for (int i = 1; i < 4; ++i)
        PVXLineTo(port, &corners[i]);
    PVXFill(port);
    EXPECT_FALSE(PVXGetError(port));
    for (int y = 0; y < 4; ++y) {
        // Only byte 1 of each pixel is compared, the one where full red arrives as 255. The other
        // pixels keep the zero they began with.
        for (int x = 0; x < 4; ++x)
            EXPECT_EQ(pixels[y][x][1], y == 1 && (x == 1 || x == 2) ? 255 : 0) << x << ", " << y;
    }

    // The port goes before the device it paints on, and the library is shut down after both.
    PVXDeletePort(port);
    PVXDeleteRasterDev(device);
    PVXCleanup();
}
