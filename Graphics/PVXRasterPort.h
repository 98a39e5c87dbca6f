#pragma once

#include "Graphics/PVX.h"
#include "Graphics/PVXPort.h"

// A port that paints into raster devices: those it was given, or those of the screen. Besides the operations of
// every port it has those that the exports of the same names hand to it.
class PVXRasterPort final : public PVXPort {
public:
    // Without a device the port draws to the screen. GetError tells whether a part of it could not be made.
    PVXRasterPort(const PVXMemRecord& memory, PVXDeleteNotifyProc deleteNotify, uint32_t flags,
                  PVXRasterDevice* device);
    ~PVXRasterPort();
    void Destroy(bool freeBlock) override { DestroyAs(this, freeBlock); }

    bool GetError() override;
    void SetError() override;
    PVXGState* CurrentGState() override;
    void GSave() override;
    void GRestore() override;
    void HintedMoveTo(const PVXHintedPoint* point) override;
    void HintedLineTo(const PVXHintedPoint* point) override;
    void HintedCurveTo(const PVXHintedPoint* p1, const PVXHintedPoint* p2, const PVXHintedPoint* p3) override;
    void Clip() override;
    void EOClip() override;
    void StrokePathClip() override;
    void Fill() override;
    void EOFill() override;
    void Stroke() override;
    void ClipAlphaImage(const PVXImageRecord* image, const void* matrix, uint32_t flags) override;
    void ImageAlpha(const PVXImageRecord* image, const void* matrix, uint32_t flags) override;
    void Show(const PVXShowRecord* records, uint32_t flags) override;
    void StartTransparencyGroup(const PVXRect* bounds) override;
    void BeginModalUpdate() override;
    void ModalUpdateNotify() override;
    bool ModalUpdateRevalidate() override;
    void EndModalUpdate() override;
    // The one operation that follows those of every port.
    virtual void SetColorServerKeepPattern(PVXServer* server);

    // ---- The graphics state. Without a current one these do nothing, or answer 0.

    void SetMatrix(const void* matrix, bool isFloat);
    int32_t CurrentMatrix(PVXFixedMatrix* fixedMatrix, PVXFloatMatrix* floatMatrix);
    bool MapPoint(PVXPoint* point);
    bool InverseMapPoint(PVXPoint* point);
    void IteratePathSegs(PVXPathPointProc moveTo, PVXPathPointProc lineTo, PVXPathCurveProc curveTo,
                         PVXPathCloseProc closePath, void* data);
    int32_t CurrentGStateLevel();
    void GRestoreAll();
    bool CurrentStrokeParams(Fixed* width, Fixed* phase, int32_t* count, const Fixed** values, int32_t* cap,
                             int32_t* join, Fixed* limit, uint32_t* adjust);
    void SetXORMode(uint32_t flag);
    void EnableHalftoning(uint32_t flag);
    const PVXColor* CurrentSrcColor();
    void CurrentDstColor(PVXRasterDevice* device, Fixed* out);

    // ---- Clip and paint

    void InitClip();
    void CacheClip(const PVXCacheRecord* record);
    int8_t ClipClass(const PVXRect* userRectangle);
    int8_t ClipClassDev(const PVXRect16* deviceRectangle);
    void CacheFill(const PVXCacheRecord* record);
    void Mask(PVXMaskProcs* procs, void* data, uint32_t flags);

    // ---- What the path and the clip cover

    uint32_t CurrentFillCacheSize(uint32_t options);
    void CurrentFillCache(uint32_t options, PVXCacheRecord* buffer);
    void CurrentFillBounds(PVXRect16* bounds);
    uint32_t CurrentStrokeCacheSize(uint32_t clipped);
    void CurrentStrokeCache(uint32_t clipped, PVXCacheRecord* buffer);
    void CurrentStrokeBounds(PVXRect16* bounds);
    uint32_t CurrentClipCacheSize();
    void CurrentClipCache(PVXCacheRecord* buffer);
    void CurrentClipBounds(PVXRect16* bounds);
    bool InFill(const PVXRect16* rectangle);
    bool InEOFill(const PVXRect16* rectangle);
    bool InStroke(const PVXRect16* rectangle);
    bool InShow(const PVXRect16* rectangle, const PVXShowRecord* records, uint32_t flags);
    bool InMask(const PVXRect16* rectangle, PVXMaskProcs* procs, void* data);
    bool InCache(const PVXRect16* rectangle, const PVXCacheRecord* record);

    // ---- Devices and how the port draws to them

    void SetPortVerifyVisProc(PVXVerifyVisProc proc);
    void SetPortCursorProc(PVXCursorProc proc);
    void SetPortDevResourceProc(PVXDevResourceProc proc);
    void SetPortVisRun(const PVXRunArray* visible);
    void SetHalftoneOrigin(const PVXPoint16* origin);
    void SetGlobalDeviceOffset(const PVXPoint16* offset);
    void SetAntiAliasPolicy(uint32_t* policy, uint32_t* level);
    bool AppendRasterDevice(PVXRasterDevice* device);
    bool RemoveRasterDevice(PVXRasterDevice* device);
    void EnableGlobalDevices();
    void DisableGlobalDevices();
    bool NewRasDevIter(const PVXRect16* rectangle, PVXRasDevIter** iterator, const PVXRunSet** effectiveClip,
                       const PVXRunSet** clip);
};
