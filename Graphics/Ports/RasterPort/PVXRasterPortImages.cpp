#include "Graphics/Images/ImageServer.h"
#include "Graphics/Ports/RasterPort/PVXRasterPort.h"

#include <algorithm>
#include <cstring>

// Images, soft masks made of images, and transparency groups, which end as an image.

namespace {

// The separate alpha channel as an image of its own. Its samples are no indices into the colours.
PVXImageRecord AlphaImage(const PVXImageRecord& image)
{
    PVXImageRecord alpha = {};
    alpha.bounds = image.bounds;
    alpha.base = image.alphaBase;
    alpha.rowBytes = image.alphaRowBytes;
    alpha.colorSpace = kPVXGray;
    alpha.bitsPerPixel = int16_t(image.alphaBits);
    alpha.decode = image.alphaDecode;
    return alpha;
}

} // namespace

// A server that the caller releases; null, and an error, for an image that cannot be read and without memory.
PVXServer* PVXRasterPort::NewServer(const PVXImageRecord& image, const PVXMatrix& matrix, const void* calibration,
                                    uint32_t flags)
{
    PVXServer* const server = NewImageServer(Memory(), image, matrix, calibration, flags);
    if (!server)
        SetError();
    return server;
}

// Takes over the caller's reference.
bool PVXRasterPort::PushSoftClip(PVXServer* server)
{
    if (!server)
        return false;
    const PVXClipAlphaNode* const newest = State()->softClips;
    State()->ClipAlphaServer(server);
    server->Release(server);
    return State()->softClips != newest;
}

// Makes the image the paint, or with the mask flag a soft clip of the present one. False when a part of it is missing.
bool PVXRasterPort::SetImagePaint(const PVXImageRecord& image, const PVXMatrix& matrix, uint32_t flags)
{
    const bool isMask = flags & kPVXImageMask, isCalibrated = flags & kPVXImageCalibrated;
    const void* calibration =
        isCalibrated && !isMask ? State()->GetCalibration(image.colorSpace & kPVXModelMask) : nullptr;
    PVXServer* const server = NewServer(image, matrix, calibration, flags);
    if (isMask && server) { // the cells of a pattern are painted through it under matrices of their own
        PVXConcatMatrix(State()->path.Matrix(), matrix, server->matrix);
        AnchorImageServer(server);
    }
    if (isMask || !server)
        return PushSoftClip(server);
    State()->SetColorServer(server);
    server->Release(server);
    return !image.alphaBase ||
           PushSoftClip(NewServer(AlphaImage(image), matrix, nullptr, flags & kPVXImageFloatMatrix));
}

void PVXRasterPort::ImageAlpha(const PVXImageRecord* image, const void* matrix, uint32_t flags)
{
    if (!State())
        return;
    const PVXMatrix imageMatrix = MatrixOfImage(matrix, flags);
    const PVXClipAlphaNode* const softClips = State()->softClips;
    if (SetImagePaint(*image, imageMatrix, flags)) {
        PVXMatrix toDevice;
        PVXConcatMatrix(State()->path.Matrix(), imageMatrix, toDevice);
        FillImageRectangle(image->bounds, toDevice);
    }
    while (State()->softClips != softClips)
        State()->PopClipAlphaServer();
    if (!(flags & kPVXImageMask))
        State()->SetColorServer(nullptr);
}

void PVXRasterPort::ClipAlphaImage(const PVXImageRecord* image, const void* matrix, uint32_t flags)
{
    if (!State())
        return;
    PVXMatrix toDevice;
    PVXConcatMatrix(State()->path.Matrix(), MatrixOfImage(matrix, flags), toDevice);
    PVXServer* const server = NewServer(*image, toDevice, nullptr, flags);
    if (!server)
        return;
    AnchorImageServer(server);
    if (DetachImageServer(server)) { // the clip outlives the call, and the pixels of a display list do not
        PushSoftClip(server);
        return;
    }
    server->Release(server);
    SetError();
}

// ---- Transparency groups: what is drawn until the restore goes into an image of its own.

namespace {

// The image of a group, with its pixels behind it.
struct GroupImage {
    PVXImageRecord image;

    uint8_t* Pixels() { return reinterpret_cast<uint8_t*>(this + 1); }
};

PVXRect16 WholePixels(const PVXRect& bounds)
{
    const auto within = [](int32_t pixel) { return int16_t(std::clamp(pixel, -kDeviceLimit, kDeviceLimit)); };
    return {within(FixedFloor(bounds.x0)), within(FixedFloor(bounds.y0)), within(FixedCeil(bounds.x1)),
            within(FixedCeil(bounds.y1))};
}

// A device on transparent pixels; null when there is no memory.
PVXRasterDevice* NewGroupDevice(const PVXMemRecord* memory, const PVXRect16& bounds)
{
    const size_t rowBytes = size_t(bounds.Width()) * 4, size = rowBytes * size_t(bounds.Height());
    void* const block = PVXNewPtr(memory, sizeof(GroupImage) + size);
    if (!block)
        return nullptr;
    auto* const group = new (block) GroupImage();
    group->image.bounds = bounds;
    group->image.base = group->Pixels();
    group->image.rowBytes = uint32_t(rowBytes);
    group->image.colorSpace = kPVXRGB | kPVXHasAlpha;
    group->image.bitsPerPixel = 32;
    std::memset(group->Pixels(), 0, size);
    PVXRasterDevice* const device = PVXNewRasterDev(memory, &group->image, false);
    if (!device)
        PVXDeletePtr(memory, block);
    return device;
}

} // namespace

// Of the devices, through the clip.
PVXRect16 PVXRasterPort::ShownPart()
{
    const Drawing drawing(*this);
    return MayPaint() ? PaintLimit() : kNoPixels;
}

void PVXRasterPort::StartTransparencyGroup(const PVXRect* deviceBounds)
{
    GSave();
    if (!State())
        return;
    const PVXRect16 bounds = WholePixels(*deviceBounds);
    PVXRect16 shown;
    const bool isSeen = IntersectRects(bounds, ShownPart(), shown);
    if (!isSeen) // what is drawn must not reach the page all the same: it goes to a pixel out of sight
        shown = {-kDeviceLimit, -kDeviceLimit, 1 - kDeviceLimit, 1 - kDeviceLimit};
    PVXRasterDevice* const device = NewGroupDevice(Memory(), shown);
    if (!device || !devices.OpenGroup(device)) {
        DiscardGroup(device);
        SetError();
        return;
    }
    State()->group = device;
    // The group is painted once through the clip and the opacity that are current now, so it begins without any.
    State()->SetMatrix(&kIdentityFixedMatrix, false);
    State()->InitClip();
    State()->SetClip(PVXRunSet(Memory(), isSeen ? bounds : kNoPixels));
    State()->SetOpacity(&kFixedOne);
    State()->clipAlpha = kFixedOne;
}

void PVXRasterPort::DiscardGroup(PVXRasterDevice* device)
{
    if (!device)
        return;
    PVXImageRecord* const image = device->image;
    PVXDeleteRasterDev(device);
    PVXDeletePtr(Memory(), image);
}

// The group's state has gone; the one below it tells how the group is painted.
void PVXRasterPort::EndGroup(PVXRasterDevice* device)
{
    if (devices.CloseGroup(device))
        TakeContextClip();
    GSave();
    SetMatrix(&kIdentityFixedMatrix, false);
    ImageAlpha(device->image, &kIdentityFixedMatrix, 0);
    GRestore();
    DiscardGroup(device);
}
