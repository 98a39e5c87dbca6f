/*
 * Serves an image to the device one row at a time. Begin joins the image's matrix with the current
 * one, SetUp decides whether a 1-bit image can be written straight as device pixels, and GetRow
 * maps a device row back into the image, cuts it to the part that hits, unpacks the samples and
 * decodes them. Masks use the same structure with a simpler row procedure and no matrix. The state
 * lies in one counted block, and the pixels stay the caller's until Detach copies them.
 */
#include "Graphics/Images/ImageServer.h"

#include "Graphics/Devices/DeviceProcs.h"
#include "Graphics/Images/ImageDecode.h"
#include "Graphics/Images/SampleSteps.h"
#include "Graphics/PVX.h"

#include <algorithm>
#include <cmath>
#include <cstring>

namespace {

// The colours of set and clear bits, for a 1-bit image that goes straight into the pixels of a device.
struct DirectBits {
    int32_t deviceBits; // 0: it does not
    uint8_t clear, set;
};

// One allocation holds it all, and server.data points back to its start. The server owns
// image.base and image.colorTable only while isDetached is set.
struct ImageServer {
    PVXServer server;
    PVXMemRecord memory;
    PVXImageRecord image; // with `decode` as its decode array, or none
    PVXImageDecode decode;
    PVXUnpackSamplesProc unpack;
    PVXMatrix combined, inverse;
    bool translationOnly;
    bool isFlat; // the matrix leaves nothing of the image
    bool isDetached;
    DirectBits direct;
    PVXSampleSteps lastSteps; // of the last row
    int32_t lastX;            // where it began on the device
    // Zero at first, which matches no row: GetRow returns before the comparison when its count is
    // 0.
    int32_t lastCount;
};

ImageServer& Self(void* data)
{
    return *static_cast<ImageServer*>(data);
}

// ---- A paint

void SetMatrix(ImageServer& self, const PVXMatrix& combined)
{
    // The inverse is made in place. When that fails the image is flat, and Crossing then finds no
    // pixels.
    self.combined = self.inverse = combined;
    self.translationOnly = IsTranslation(combined);
    self.isFlat = !PVXInvertMatrix(self.inverse);
}

void ImageServerBegin(PVXServer* server, const PVXMatrix* current)
{
    ImageServer& self = Self(server->data);
    PVXMatrix combined;
    PVXConcatMatrix(*current, server->matrix, combined);
    SetMatrix(self, combined);
}

// Leaves the current matrix out, so the server's own one already leads to the device.
void BeginAnchored(PVXServer* server, const PVXMatrix*)
{
    SetMatrix(Self(server->data), server->matrix);
}

// Only black and white may skip the way through grays.
DirectBits PickDirectBits(const ImageServer& self, const PVXRasterDevice* device, const void* calibration)
{
    const PVXImageRecord& image = self.image;
    const bool isBits = (image.colorSpace & kPVXFormatMask) == kPVXGray && image.bitsPerPixel == 1;
    // A calibration, or a decode array with other ends, gives the two bits values that need the
    // usual way. The empty result has deviceBits 0, which GetRow takes as a no.
    if (!isBits || calibration || !PVXImageDecode::IsBlackAndWhite(image.decode))
        return {};
    const bool isInverted = PVXImageDecode::IsInverted(image.decode);
    const PVXDeviceColorTables& colors = device->work->colors;
    const int32_t bits = device->work->bitsPerPixel;
    const uint32_t format = device->image->colorSpace & kPVXFormatMask;
    // Without inversion and reversal a set bit stays 1 and a clear one 0; either of the two swaps
    // them, and both together cancel out.
    if (format == kPVXGray && bits == 1)
        return {1, uint8_t(isInverted != colors.reversed), uint8_t(isInverted == colors.reversed)};
    if (format != kPVXRGB || bits > 8)
        return {};
    const uint8_t black = colors.colorMap[0], white = colors.colorMap[bits == 8 ? 215 : 7];
    return {bits, isInverted ? white : black, isInverted ? black : white};
}

void ImageServerSetUp(void* data, PVXRasterDevice* device, const PVXRect16*, void* calibration)
{
    // Asked again at each setup, as the answer depends on the device's depth and colour tables.
    ImageServer& self = Self(data);
    self.direct = PickDirectBits(self, device, calibration);
}

void PutDirectBits(const DirectBits& direct, const PVXSampleSteps& steps, uint8_t* words, int32_t padCount,
                   int32_t count)
{
    // The last two cases are for a 1-bit device, where `clear` is the opposite of `set` and need
    // not be looked at.
    if (direct.deviceBits == 8)
        SampleTwoColors<8>(steps, direct.clear, direct.set, words, padCount, count);
    else if (direct.deviceBits == 4)
        SampleTwoColors<4>(steps, direct.clear, direct.set, words, padCount, count);
    else if (direct.set)
        SampleBits1(steps, words, padCount, count);
    else
        SampleBits1Inverted(steps, words, padCount, count);
}

// ---- Rows

// Device pixels of a row, counted from the first one asked for.
struct Stretch {
    // `end` is the first pixel that no longer belongs; equal values mean an empty stretch.
    int32_t first, end;

    // Leaves those whose coordinate start + i * step lies from `from` up to `to`.
    void CutTo(double start, double step, double from, double to)
    {
        // The coordinate is the same for the whole row, so either all pixels stay or none.
        if (step == 0) {
            if (start < from || start >= to)
                end = first;
            return;
        }
        // With start 0.5, step 0.5 and the limits 2 and 4, these are 3 and 7: pixels 3 to 6 stay,
        // with coordinates 2 to 3.5.
        double enters = (from - start) / step, leaves = (to - start) / step;
        if (step > 0) {
            enters = std::ceil(enters);
            leaves = std::ceil(leaves);
        } else {
            // Going down, the row meets `to` first, which is outside, while `from` is still
            // inside; hence floor plus one instead of ceil. With start 5, step -1 and the limits 2
            // and 4, pixels 2 and 3 stay, at 3 and 2.
            std::swap(enters, leaves);
            enters = std::floor(enters) + 1;
            leaves = std::floor(leaves) + 1;
        }
        // Also where the value is no number.
        const auto inside = [this](double value) { return value > first ? value < end ? int32_t(value) : end : first; };
        // `inside` reads both members, so `first` may change only after `end` is known. The
        // maximum keeps the count from becoming negative.
        const int32_t entered = inside(enters);
        end = std::max(entered, inside(leaves));
        first = entered;
    }
};

// Where a row of device pixels crosses the image.
struct Crossing {
    // `start` is the centre of the first pixel asked for, hence the halves, and `step` the way in
    // the image from one pixel to the next.
    PVXExactPoint start, step;
    Stretch inside;

    Crossing(const ImageServer& self, int32_t x, int32_t y, int32_t count)
        : start(self.inverse.MapExactly(x + 0.5, y + 0.5)),
          step(self.inverse.MapVectorExactly(1, 0)),
          inside{0, self.isFlat || !self.unpack ? 0 : std::max(count, 0)}
    {
        // Pixels along the edge belong to the image even where its matrix was rounded to their disadvantage.
        constexpr double kRounding = 1.0 / 1024; // of a device pixel
        const PVXRect16& bounds = self.image.bounds;
        const PVXExactPoint down = self.inverse.MapVectorExactly(0, 1);
        // The tolerance is turned into image units: at the image's own size it is 1/1024 of an
        // image pixel, for an image enlarged four times a quarter of that.
        const double slackX = (std::fabs(step.x) + std::fabs(down.x)) * kRounding;
        const double slackY = (std::fabs(step.y) + std::fabs(down.y)) * kRounding;
        // The second cut works on what the first has left.
        inside.CutTo(start.x, step.x, bounds.x0 - slackX, bounds.x1 + slackX);
        inside.CutTo(start.y, step.y, bounds.y0 - slackY, bounds.y1 + slackY);
    }
};

// An enlarged image has many rows twice.
bool Repeats(ImageServer& self, const PVXSampleSteps& steps, int32_t x, int32_t count)
{
    // Compares before the members below are overwritten.
    const bool same = self.lastX == x && self.lastCount == count && self.lastSteps.SamePixels(steps);
    self.lastSteps = steps;
    self.lastX = x;
    self.lastCount = count;
    return same;
}

// `x` and `count` come in as the row asked for and go out as the part that the image covers. With
// a count of 0 neither pixels nor flags are touched.
void ImageServerGetRow(void* data, int32_t y, int32_t* x, int32_t* count, uint8_t* alphaRow, uint8_t** row,
                       uint32_t* flags)
{
    ImageServer& self = Self(data);
    const Crossing crossing(self, *x, y, *count);
    const Stretch& inside = crossing.inside;
    *x += inside.first;
    *count = inside.end - inside.first;
    if (*count == 0)
        return;
    // The point passed is that of device column 0; the first column of the stretch goes in
    // separately.
    const PVXSampleSteps steps(self.image, self.inverse.MapExactly(0.5, y + 0.5), crossing.step, *x, *count);
    if ((*flags & kPVXRowDeviceWanted) && self.direct.deviceBits) {
        // On entry the row's buffer carries in its first two bytes the column at which the
        // device's words begin. It must be read before the pixels go over it.
        int16_t deviceX0;
        std::memcpy(&deviceX0, *row, sizeof deviceX0);
        const int32_t pixelsPerWord = 32 / self.direct.deviceBits;
        // The number of pixels that precede the first one in its word. With 4 bits and so 8 pixels
        // a word, column 13 and deviceX0 2 give 11 & 7 = 3.
        PutDirectBits(self.direct, steps, *row, (*x - deviceX0) & (pixelsPerWord - 1), *count);
        *flags |= kPVXRowIsDevice;
        return;
    }
    // Repeats has to stand first in the condition: it also records this row, which must happen
    // even when the caller has not kept the last one.
    if (Repeats(self, steps, *x, *count) && (*flags & kPVXRowIsKept)) {
        *flags |= kPVXRowRepeats;
        return;
    }
    // `unpack` cannot be null here, because Crossing gives an empty row without it.
    self.unpack(steps, self.image, *row, alphaRow, *count);
    self.decode.Apply(*row, alphaRow, *count);
}

void GetImage(void* data, PVXImageRecord** image, PVXMatrix** combined, PVXMatrix** inverse, bool* translationOnly)
{
    ImageServer& self = Self(data);
    *image = &self.image;
    *combined = &self.combined;
    *inverse = &self.inverse;
    *translationOnly = self.translationOnly;
}

// The alpha of a mask, where it lies.
void GetMaskRow(void* data, int32_t y, int32_t* x, int32_t* count, uint8_t*, uint8_t** row, uint32_t*)
{
    // The coordinates are the mask's own, as no matrix takes part. The row handed out points into
    // the mask itself, so the caller's buffer is not filled, and the pixels must outlive its use.
    const PVXImageRecord& mask = Self(data).image;
    const PVXRect16& bounds = mask.bounds;
    const int32_t first = std::max<int32_t>(*x, bounds.x0), end = std::min<int32_t>(*x + *count, bounds.x1);
    *count = y < bounds.y0 || y >= bounds.y1 ? 0 : std::max(end - first, 0);
    if (*count == 0)
        return;
    *x = first;
    *row = mask.base + int64_t(y - bounds.y0) * mask.rowBytes + (first - bounds.x0);
}

// ---- Its life

uint64_t BytesOfRow(const PVXImageRecord& image)
{
    // Rounds up to whole bytes: ten pixels of 1 bit take two.
    return (uint64_t(image.bounds.Width()) * image.bitsPerPixel + 7) / 8;
}

// The last row may end with its last pixel.
uint64_t BytesOfPixels(const PVXImageRecord& image)
{
    // Three rows of ten 1-bit pixels with rowBytes 4 take 2 * 4 + 2 = 10 bytes, not 12.
    return image.bounds.IsEmpty() ? 0 : uint64_t(image.bounds.Height() - 1) * image.rowBytes + BytesOfRow(image);
}

template<class Byte>
Byte* Copy(const PVXMemRecord* memory, Byte* from, uint64_t size)
{
    // Null stands for failure, and the caller then still has the original.
    auto* const copy = static_cast<uint8_t*>(PVXNewPtr(memory, size_t(size)));
    if (copy)
        std::copy_n(from, size, copy);
    return copy;
}

// Makes the server independent of the caller's pixels and colour table. Both copies are made
// before the image is changed, so on failure it goes on with the caller's memory, and isDetached
// stays false.
void ImageServerDetach(void* data)
{
    ImageServer& self = Self(data);
    PVXImageRecord& image = self.image;
    // A second copy would lose the pointers to the first.
    if (self.isDetached)
        return;
    const uint64_t colorBytes = image.colorTable ? image.colorCount * ColorEntrySize(image.colorSpace) : 0;
    const uint8_t* const colors = Copy(&self.memory, image.colorTable, colorBytes);
    uint8_t* const pixels = Copy(&self.memory, image.base, BytesOfPixels(image));
    if (!colors || !pixels) {
        PVXDeletePtr(&self.memory, const_cast<uint8_t*>(colors));
        PVXDeletePtr(&self.memory, pixels);
        return;
    }
    image.colorTable = colors;
    image.base = pixels;
    self.isDetached = true;
}

void AddRef(PVXServer* server)
{
    ++server->refCount;
}

void ImageServerRelease(PVXServer* server)
{
    if (--server->refCount > 0)
        return;
    ImageServer& self = Self(server->data);
    // The record lies inside the block that is about to be deleted, so a copy has to outlast it.
    const PVXMemRecord memory = self.memory;
    // Without a detach these pointers belong to the caller.
    if (self.isDetached) {
        PVXDeletePtr(&memory, const_cast<uint8_t*>(self.image.colorTable));
        PVXDeletePtr(&memory, self.image.base);
    }
    PVXDeletePtr(&memory, &self);
}

bool IsReadable(const PVXImageRecord& image)
{
    // An empty image passes without pixels. Otherwise a row must have room for all its pixels.
    return image.bounds.IsEmpty() || (image.base && image.bitsPerPixel > 0 && BytesOfRow(image) <= image.rowBytes);
}

// The image decides about the alpha flag, whatever the caller passed in. Hard alpha is for a
// single bit that decodes to the plain ends of the range.
uint32_t FlagsOf(const PVXImageRecord& image, uint32_t flags)
{
    if (image.colorSpace & kPVXHasAlpha)
        return flags | kPVXServerHasAlpha;
    flags &= ~kPVXServerHasAlpha;
    return image.bitsPerPixel == 1 && PVXImageDecode::IsBlackAndWhite(image.decode) ? flags | kPVXServerHardAlpha
                                                                                    : flags;
}

} // namespace

bool IsTranslation(const PVXMatrix& matrix)
{
    const PVXFixedMatrix& m = matrix.fixed;
    // The offsets do not matter here. A matrix in floating point does not count, even with the
    // same values.
    return !matrix.isFloat && m.a == kFixedOne && m.d == kFixedOne && m.b == 0 && m.c == 0;
}

// Null for an image that is not readable or without memory. The caller gets the first reference
// and gives it back through Release.
PVXServer* NewImageServer(const PVXMemRecord* memory, const PVXImageRecord& image, const PVXMatrix& matrix,
                          const void* calibration, uint32_t flags)
{
    if (!IsReadable(image))
        return nullptr;
    void* const block = PVXNewPtr(memory, sizeof(ImageServer));
    if (!block)
        return nullptr;
    ImageServer& self = *new (block) ImageServer();
    self.server = {ImageServerBegin,
                   ImageServerSetUp,
                   ImageServerGetRow,
                   GetImage,
                   nullptr,
                   ImageServerDetach,
                   AddRef,
                   ImageServerRelease,
                   &self,
                   matrix,
                   uint32_t(image.colorSpace & kPVXFormatMask),
                   FlagsOf(image, flags),
                   1};
    self.memory = *memory;
    // Copies the record but not the pixels, which must stay until the server is released or
    // detached.
    self.image = image;
    self.unpack = image.bounds.IsEmpty() ? nullptr : PickImageUnpackProc(image);
    // The calibration comes without a type and is read as one for Lab only if the image is Lab.
    const bool isLab = (image.colorSpace & kPVXModelMask) == kPVXLab;
    self.decode.Build(image, flags & kPVXServerInvertGray,
                      isLab ? static_cast<const PVXLabCalibration*>(calibration) : nullptr);
    // Points into this very block, with the inversion included. The caller's array is not needed
    // any more, but the block must not be moved.
    self.image.decode = self.decode.Array();
    self.image.alphaBase = nullptr;
    // Gives the server valid matrices even before its first Begin.
    SetMatrix(self, matrix);
    return &self.server;
}

// The flag alone tells which kind of matrix the pointer leads to, so both must agree.
PVXMatrix MatrixOfImage(const void* matrix, uint32_t flags)
{
    PVXMatrix result;
    if (flags & kPVXImageFloatMatrix)
        PVXSetPVXMatrixFloat(result, *static_cast<const PVXFloatMatrix*>(matrix));
    else
        PVXSetPVXMatrix(result, *static_cast<const PVXFixedMatrix*>(matrix));
    return result;
}

// Also true if the server was detached before.
bool DetachImageServer(PVXServer* server)
{
    ImageServerDetach(server->data);
    return Self(server->data).isDetached;
}

// From the next Begin on, the current matrix is ignored.
void AnchorImageServer(PVXServer* server)
{
    server->Begin = BeginAnchored;
}

// Begin, SetUp and GetImage stay null, so such a server can be asked for rows but not for its
// image. Null is returned without memory for the block or for the wanted copy.
PVXServer* MakeMaskAlphaServer(const PVXMemRecord* memory, const PVXRunArray& mask, bool takesCopy)
{
    void* const block = PVXNewPtr(memory, sizeof(ImageServer));
    if (!block)
        return nullptr;
    ImageServer& self = *new (block) ImageServer();
    self.server.GetRow = GetMaskRow;
    self.server.Detach = ImageServerDetach;
    self.server.AddRef = AddRef;
    self.server.Release = ImageServerRelease;
    self.server.data = &self;
    self.server.model = kPVXGray;
    self.server.refCount = 1;
    self.memory = *memory;
    self.image.bounds = mask.bounds;
    // The cast is for the type of the field; the pixels are only read.
    self.image.base = const_cast<uint8_t*>(mask.Alpha());
    // One byte for each pixel and no padding. GetMaskRow finds its rows with this, and Detach the
    // size of its copy.
    self.image.rowBytes = uint32_t(mask.bounds.Width());
    self.image.bitsPerPixel = 8;
    if (!takesCopy || DetachImageServer(&self.server))
        return &self.server;
    // The count is 1, so this deletes the block and leaves the caller's mask alone.
    ImageServerRelease(&self.server);
    return nullptr;
}

// Passes no calibration, so the colours of a Lab image are not decoded.
PVXServer* PVXGetImageServer(const PVXMemRecord* memory, const PVXImageRecord* image, const PVXMatrix* matrix,
                             uint32_t flags)
{
    return NewImageServer(memory, *image, *matrix, nullptr, flags);
}
