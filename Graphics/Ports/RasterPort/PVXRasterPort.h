#pragma once

#include "Graphics/PVX.h"
#include "Graphics/Ports/PVXPort.h"
#include "Graphics/Ports/RasterPort/PortDevices.h"
#include "Graphics/Ports/RasterPort/RasterStateStack.h"

class GlyphMaps;
struct GlyphRequest;

// A port that paints into raster devices: those it was given, or those of the screen. Besides the operations of
// every port it has those that the exports of the same names hand to it.
//
// A port on a device context or a window has the context in place of the screen.
class PVXRasterPort final : public PVXPort {
public:
    // Without a device the port draws to the screen, or to the context if there is one; that is owned. GetError tells
    // whether a part of the port could not be made.
    PVXRasterPort(const PVXMemRecord& memory, PVXDeleteNotifyProc deleteNotify, PVXRasterDevice* device,
                  ContextDevice* context = nullptr);
    // On the context, or the context of the window; one of them is null.
    PVXRasterPort(const PVXMemRecord& memory, void* context, void* window);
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
    void KeepThinParts(uint32_t flag);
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
    void DeleteRasDevIter(PVXRasDevIter* iterator);
    void SetWinDCProc(PVXWinDCProc proc, void* clientData);

private:
    // A drawing holds the devices for its time; those of a modal update are held anyway.
    class Drawing {
    public:
        explicit Drawing(PVXRasterPort& port);
        Drawing(const Drawing&) = delete;
        ~Drawing();

        // Takes the cursor away from the area until the drawing has ended.
        void HideCursor(const PVXRect16& area);

    private:
        PVXRasterPort& port;
        PVXRect16 cursorArea;
        bool hidesCursor = false;
    };

    PVXRasterGState* State() const { return states.Current(); }
    void BeginDrawing();
    void EndDrawing();
    void ReleaseRoom(void*& room, size_t atLeast);
    void CloseModalUpdate();
    void PopState();

    // ---- The clip that the screen is painted with: that of the state, within what is visible

    bool KeepsVisibleRegion() const { return devices.verifyVisible || devices.context; }
    bool MayPaint() const { return visibleOk && State()->clipOk; }
    const PVXRect16& ClipRectangle() const
    {
        return devices.HaveAttached() ? State()->clip.Bounds() : effectiveClip.Bounds();
    }
    PVXRect16 PaintLimit() const; // within the clip rectangle, what the devices of the drawing show
    void TakeContextClip();
    void MakeEffectiveClip();
    void CopyEffectiveClip();
    void ClipHasShrunk();
    void ClipWasRestored(bool changed);
    void ClipWasReset();

    // ---- Painting

    template<class PaintPath>
    void PaintAndEndPath(PaintPath paint);
    void FillPath(PVXFillRule rule);
    void FillImageRectangle(const PVXRect16& bounds, const PVXMatrix& toDevice);
    void PaintStrokeInPieces(Drawing& drawing);
    void PaintRuns(const PVXRunArray& runs);
    bool MakePatternTile(); // true when the state has one now, as its colour server
    void PaintPatternCells(const PVXRunArray& runs);
    bool PaintOn(PVXRasterDevice* device, const PVXRunArray& runs, const PVXRunArray& clip, void* calibration);
    void HideCursorFrom(Drawing& drawing, const PVXRect16& runBounds);
    void* PaintCalibration() const;
    void ClipToPath(PVXFillRule rule);
    void ClipToRuns(const PVXRunArray* runs); // null: they could not be made

    uint32_t RecordSize(const PVXRunSet* runs) const;
    void WriteRecord(const PVXRunSet* runs, PVXCacheRecord* buffer) const;
    const PVXRunArray* RunsOf(const PVXCacheRecord& record);
    const PVXRunSet* FillForRecord(uint32_t options);
    const PVXRunSet* StrokeForRecord(uint32_t clipped);
    const PVXRunSet* ClipForRecord() const;

    PVXServer* NewServer(const PVXImageRecord& image, const PVXMatrix& matrix, const void* calibration, uint32_t flags);
    bool PushSoftClip(PVXServer* server);
    bool SetImagePaint(const PVXImageRecord& image, const PVXMatrix& matrix, uint32_t flags);
    PVXRect16 ShownPart();
    void EndGroup(PVXRasterDevice* device);
    void DiscardGroup(PVXRasterDevice* device);

    int32_t SmoothingLevel() const { return antiAliasPolicy == 2 ? int32_t(antiAliasLevel) : 1; }
    // What text and masks need to know of the devices that a drawing reaches.
    struct Reached {
        PVXRasterDevice* first = nullptr;
        PVXPoint16 ditherOrigin = {0, 0};
        bool smoothEdges = false;
    };
    Reached LookAtDevices() const;
    bool UseMask(Drawing& drawing, const PVXRunArray& mask, uint32_t flags);
    bool ClippedMaskMeets(const PVXRunArray& mask, const PVXRect16& rectangle);

    class MaskCall;

    GlyphRequest RequestGlyphs(uint32_t flags) const;
    PVXRunArray* MergeInRoom(const GlyphMaps& maps, uint32_t flags);
    bool PaintGlyphs(Drawing& drawing, const GlyphMaps& maps, uint32_t flags, PVXRunSet& textClip);
    void BreakText(uint32_t flags);
    void ShowOutlines(const PVXShowRecord* records, uint32_t flags);

    RasterStateStack states;
    PortDevices devices;
    bool error = false;
    bool visibleOk = true; // the effective clip can be used
    int32_t modalDepth = 0;
    void* maskRoom = nullptr; // these two blocks stay from one drawing to the next
    void* edgeRoom = nullptr; // for scan conversion
    PVXRunSet visibleRegion;
    PVXRunSet effectiveClip;
    PVXRunSet savedClip; // these two: from before a modal update
    PVXRunSet savedEffectiveClip;
    PVXRasterGState* modalState = nullptr; // the state whose clip was saved, as long as it lives
    PVXRunSet movedRuns;                   // of a cache record used elsewhere

    PVXCursorProc cursorProc = nullptr;
    PVXPoint16 halftoneOrigin = {0, 0};
    uint32_t antiAliasPolicy = 0;
    uint32_t antiAliasLevel = 1;
};

// A client's walk over the devices, with the drawing that it keeps open.
struct PVXRasDevIter {
    PVXRasterPort& port;
    PortDevices::Walk walk;
};
