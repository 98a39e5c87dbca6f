/*
 * Sets up the raster devices that paint into memory or into the pixels of a device context, moves
 * them to other images and frees them. The device procs at the end turn request codes into calls
 * of SetUpRasterDevice, ResetRasterDevice and FreeRasterDeviceWork. Set-up checks the image's
 * format, allocates the calibration and the work area, fills in the procs that depend on the model
 * alone, and leaves the rest to TakeImage. A reset to another image runs TakeImage again, while a
 * reset to other pixels swaps only bounds, base and row size. The state lives in device->work and
 * device->calibration, so set-up has to succeed before a reset.
 */
#include "Graphics/Devices/DeviceProcs.h"

#include <algorithm>
#include <bit>
#include <iterator>
#include <new>

namespace {

// One combination of model, alpha and depth that can be painted into, with its blend proc. Exactly
// one of the two procs is set in each row of the table: blendIndexedRowProc for grays and colour
// tables, blendRowProc for direct colour.
struct DeviceFormat {
    uint32_t format; // of PVXColorSpace: model and alpha
    int32_t bitsPerPixel;
    decltype(PVXRasterDevice::blendRowProc) blendRowProc;
    decltype(PVXRasterDevice::blendIndexedRowProc) blendIndexedRowProc;
};

// 16-bit RGB stands here once, as 555; PickBlendProcs exchanges the proc for 565. CMYK has an
// alpha only at 40 bits and RGB only at 32.
constexpr DeviceFormat kFormats[] = {
    {kPVXGray, 1, nullptr, BlendGrayRow},      {kPVXGray, 2, nullptr, BlendGrayRow},
    {kPVXGray, 4, nullptr, BlendGrayRow},      {kPVXGray, 8, nullptr, BlendGrayRow},
    {kPVXRGB, 4, nullptr, BlendIndexedRGBRow}, {kPVXRGB, 8, nullptr, BlendIndexedRGBRow},
    {kPVXRGB, 16, Blend555Row, nullptr},       {kPVXRGB, 24, Blend24Row, nullptr},
    {kPVXRGB, 32, Blend32Row, nullptr},        {kPVXRGB | kPVXHasAlpha, 32, Blend32Row, nullptr},
    {kPVXCMYK, 32, BlendCMYKRow, nullptr},     {kPVXCMYK | kPVXHasAlpha, 40, BlendCMYK40Row, nullptr},
};

// Null for an image that no device paints into.
const DeviceFormat* FindFormat(const PVXImageRecord& image)
{
    const auto* found = std::find_if(std::begin(kFormats), std::end(kFormats), [&](const DeviceFormat& format) {
        return format.format == (image.colorSpace & kPVXFormatMask) && format.bitsPerPixel == image.bitsPerPixel;
    });
    return found != std::end(kFormats) ? found : nullptr;
}

// Whether the pixels of a row fit into its bytes.
bool RowsHoldPixels(const PVXRect16& bounds, int32_t bitsPerPixel, uint32_t rowBytes)
{
    // Bits are rounded up to whole bytes: 10 pixels of 1 bit need (10 + 7) / 8 = 2 bytes. Empty
    // bounds fit any row size.
    return bounds.IsEmpty() || (int64_t(bounds.Width()) * bitsPerPixel + 7) / 8 <= rowBytes;
}

bool IsDeviceImage(const PVXImageRecord& image)
{
    return FindFormat(image) && RowsHoldPixels(image.bounds, image.bitsPerPixel, image.rowBytes);
}

// Where a pixel's bits stand in its word, for the depths whose pixels fill words evenly.
void SetDeviceFormatShifts(PVXDeviceWork& work)
{
    // Depths that are powers of two divide a word evenly: 4 bits give 8 pixels a word, mask 7 and
    // shift 2. For 24 and 40 bits the mask is 0, so SetPackStart finds no pad pixels, and
    // pixelsPerWord comes out as 1 and 0.
    const bool even = std::has_single_bit(uint32_t(work.bitsPerPixel));
    work.pixelsPerWord = 32 / work.bitsPerPixel;
    work.pixelInWordMask = even ? work.pixelsPerWord - 1 : 0;
    work.pixelShift = even ? std::countr_zero(uint32_t(work.bitsPerPixel)) : 0;
}

// Keeps a pointer to the record, not a copy, and RowAddress reads the bounds through it; the
// record must outlive its use by the device.
void TakePixels(PVXDeviceWork& work, const PVXImageRecord& image)
{
    work.image = &image;
    work.base = image.base;
    work.rowBytes = image.rowBytes;
    work.width = std::max(image.bounds.Width(), 0);
    // Forgets which paint the patterns hold, so that none made for the former pixels is taken for
    // the next paint.
    work.paintKey.kind = PVXDeviceWork::kNoKey;
}

void PickBlendProcs(PVXRasterDevice* device, const PVXImageRecord& image)
{
    // The image must have passed IsDeviceImage, since FindFormat gives null for other formats.
    const DeviceFormat& format = *FindFormat(image);
    const bool is565 = image.bitsPerPixel == 16 && (image.colorSpace & kPVX565);
    device->blendRowProc = is565 ? Blend565Row : format.blendRowProc;
    device->blendIndexedRowProc = format.blendIndexedRowProc;
    device->blendRowAlphaProc = image.colorSpace & kPVXHasAlpha ? BlendRowAlpha : nullptr;
}

void PickRowProcs(PVXRasterDevice* device, const PVXImageRecord& image)
{
    const int32_t bits = image.bitsPerPixel;
    const bool oddSize = bits == 24 || bits == 40;
    // The flags come first because PickPackRowProc is handed them below. Of all depths only 24
    // bits goes without kPVXDevicePacked; 40 bits has it, though it shares the fill and put procs
    // of 24.
    device->flags = bits == 24 ? kPVXDeviceCanBlend : kPVXDeviceCanBlend | kPVXDevicePacked;
    device->putRowProc = oddSize ? PutRow24 : PutRowPacked;
    device->runFillProc = oddSize ? RunFill24 : RunFillPacked;
    device->maskFillProc = oddSize ? MaskFill24 : bits == 16 ? MaskFill16 : bits == 32 ? MaskFill32 : MaskFillPacked;
    device->packRowProc = PickPackRowProc(image, device->flags);
    device->unpackRowProc = PickUnpackRowProc(image);
}

// Paints into the image from now on; its format is one of the device's model.
void TakeImage(PVXRasterDevice* device, PVXImageRecord* image)
{
    PVXDeviceWork& work = *device->work;
    // Has to be read before the new depth is stored. In a fresh work area the depth is 0, which
    // matches no image, so the first call builds the tables.
    const bool sameDepth = work.bitsPerPixel == image->bitsPerPixel;
    device->image = image;
    PickBlendProcs(device, *image);
    PickRowProcs(device, *image);
    work.bitsPerPixel = image->bitsPerPixel;
    work.bytesPerPixel = image->bitsPerPixel >> 3;
    SetDeviceFormatShifts(work);
    TakePixels(work, *image);

    const bool isGray = (image->colorSpace & kPVXModelMask) == kPVXGray;
    // A colour table is kept when depth and colours agree, which spares the rebuilding;
    // ColorTablesFit may be asked only at equal depth. Gray tables are built anew each time.
    if (isGray || !sameDepth || !ColorTablesFit(work.colors, *image))
        BuildDeviceColorTables(*image, work.colors);
    PickDitherMatrices(*image, work.highResolution, work.colors);
}

// Leaves the block in device->calibration even when filling it fails, so that the caller's
// FreeRasterDeviceWork releases it.
bool MakeCalibration(PVXRasterDevice* device, uint32_t model)
{
    const auto allocate = [&](uint32_t size) {
        return device->calibration = device->memory.alloc(size, device->memory.clientData);
    };
    if (model == kPVXGray)
        return allocate(sizeof(PVXGrayDevCalibration)) &&
               MakeGrayDevCalibration(nullptr, static_cast<PVXGrayDevCalibration*>(device->calibration));
    if (model == kPVXRGB)
        return allocate(sizeof(PVXRGBDevCalibration)) &&
               MakeRGBDevCalibration(nullptr, static_cast<PVXRGBDevCalibration*>(device->calibration));
    return true; // inks are printed as they come
}

bool MakeWork(PVXRasterDevice* device, bool highResolution)
{
    void* const block = device->memory.alloc(sizeof(PVXDeviceWork), device->memory.clientData);
    if (!block)
        return false;
    // The parentheses zero the whole block: scratch starts as null and bitsPerPixel as 0, and both
    // FreeRasterDeviceWork and TakeImage count on that.
    device->work = new (block) PVXDeviceWork();
    device->work->highResolution = highResolution;
    // Points into the work area itself, so the area can't be moved or copied bytewise, and this
    // pointer must not be freed.
    device->work->maskRow = reinterpret_cast<uint8_t*>(device->work->maskWords);
    return true;
}

// Procs that hold for every depth of a model. A reset can't change the model, so they are set
// once; the empty lambdas let callers call without testing for null.
void PickCommonProcs(PVXRasterDevice* device, uint32_t model)
{
    device->paintProc = PaintThroughServers;
    device->setPaintProc = model == kPVXGray ? SetPaintGray : model == kPVXRGB ? SetPaintRGB : SetPaintCMYK;
    device->spotColorProc = PickSpotColorProc(model);
    device->getColorConversionProc = GetColorConversionProc;
    device->blendRowsProc = BlendDeviceRow;
    device->endPaintProc = EndDevicePaint;
    device->solidRowProc = nullptr;
    device->blitImageProc = DirectBlitImage;
    device->drawImageProc = nullptr;
    device->reserved27 = [](PVXRasterDevice*) {};
    device->beginRowsProc = [](PVXRasterDevice*, const PVXRect16*) { return true; };
    device->endRowsProc = [](PVXRasterDevice*) {};
    device->beginBlendProc = BeginDeviceBlend;
    device->endBlendProc = [](PVXRasterDevice*, uint32_t) {};
    device->ditherSetUpProc = RowConverterSetup;
    device->ditherReadyProc = [](PVXRasterDevice*) { return true; };
    device->ditherRowProc = [](PVXRasterDevice*, const uint8_t*, uint8_t*, int32_t) {};
    device->ditherEndProc = [](PVXRasterDevice*) {};
}

// Codes other than these are answered with false. All but set-up and clean-up need a work area
// already made.
bool MemDeviceProc(PVXRasterDevice* device, uint32_t code, void* argument, bool highResolution)
{
    switch (code) {
    case kPVXDeviceSetUp:
        return SetUpRasterDevice(device, highResolution);
    case kPVXDeviceReset:
        return ResetRasterDevice(device, static_cast<PVXImageRecord*>(argument));
    case kPVXDeviceResetLite:
        return ResetRasterDevice(device, *static_cast<const PVXDevicePixels*>(argument));
    case kPVXDeviceCleanUp:
        FreeRasterDeviceWork(device);
        return true;
    case kPVXDeviceOverPrint:
        // The argument is a plain switch: any pointer but null turns overprinting on.
        device->work->overPrint = argument != nullptr;
        return true;
    }
    return false;
}

// Like MemDeviceProc, but resets and overprinting are refused with false.
bool ContextDeviceProc(PVXRasterDevice* device, uint32_t code, bool highResolution)
{
    switch (code) {
    case kPVXDeviceSetUp:
        return SetUpRasterDevice(device, highResolution);
    case kPVXDeviceCleanUp:
        FreeRasterDeviceWork(device);
        return true;
    }
    return false;
}

} // namespace

bool SetUpRasterDevice(PVXRasterDevice* device, bool highResolution)
{
    // Cleared before the first check that can fail, so that a clean-up after a failed set-up finds
    // nothing to free.
    device->work = nullptr;
    device->calibration = nullptr;
    device->reserved13 = nullptr;
    if (!IsDeviceImage(*device->image))
        return false;
    const uint32_t model = device->image->colorSpace & kPVXModelMask;
    if (!MakeCalibration(device, model) || !MakeWork(device, highResolution)) {
        // Either allocation may be the one that failed; what was made before it is released here.
        FreeRasterDeviceWork(device);
        return false;
    }
    device->matrix = kIdentityFixedMatrix;
    PickCommonProcs(device, model);
    TakeImage(device, device->image);
    return true;
}

bool ResetRasterDevice(PVXRasterDevice* device, PVXImageRecord* image)
{
    // Model and alpha must stay, as calibration and paint procs were chosen for them; the depth
    // may differ, for instance from 8 to 32 bits of RGB. The checks come before any change, so a
    // refusal leaves the device as it was.
    if ((image->colorSpace & kPVXFormatMask) != (device->image->colorSpace & kPVXFormatMask) || !IsDeviceImage(*image))
        return false;
    TakeImage(device, image);
    return true;
}

// Writes the new place into the image record the device already has. Format, procs and colour
// tables stay, so only the row size needs checking, and it is checked before anything is written.
bool ResetRasterDevice(PVXRasterDevice* device, const PVXDevicePixels& pixels)
{
    PVXImageRecord& image = *device->image;
    if (!RowsHoldPixels(*pixels.bounds, image.bitsPerPixel, pixels.rowBytes))
        return false;
    image.bounds = *pixels.bounds;
    image.base = pixels.base;
    image.rowBytes = pixels.rowBytes;
    TakePixels(*device->work, image);
    return true;
}

// May be called after a partial set-up or twice: null blocks are skipped and both pointers are
// cleared.
void FreeRasterDeviceWork(PVXRasterDevice* device)
{
    const auto release = [&](void* block) {
        if (block)
            device->memory.free(block, device->memory.clientData);
    };
    if (device->work) {
        // Ends the paint while the work area still exists; scratch too is released before the area
        // that holds its pointer.
        EndDevicePaint(device);
        release(device->work->scratch);
        release(device->work);
        device->work = nullptr;
    }
    release(device->calibration);
    device->calibration = nullptr;
}

bool LowResMemDeviceProc(PVXRasterDevice* device, uint32_t code, void* argument, void*)
{
    return MemDeviceProc(device, code, argument, false);
}

bool HiResMemDeviceProc(PVXRasterDevice* device, uint32_t code, void* argument, void*)
{
    return MemDeviceProc(device, code, argument, true);
}

bool WinDCDeviceProc(PVXRasterDevice* device, uint32_t code, void*, void*)
{
    return ContextDeviceProc(device, code, false);
}

bool WinHiResDCDeviceProc(PVXRasterDevice* device, uint32_t code, void*, void*)
{
    return ContextDeviceProc(device, code, true);
}

bool WinPrinterDeviceProc(PVXRasterDevice* device, uint32_t code, void*, void*)
{
    return ContextDeviceProc(device, code, true);
}
