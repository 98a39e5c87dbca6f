#pragma once

#include "Graphics/PVX.h"
#include "Graphics/PostScript/PSWriter.h"
#include "Graphics/PostScript/PVXPSGState.h"

// A port that writes a PostScript program. Nothing is written until something paints or clips: then the path goes out
// in device coordinates, behind what has changed of the colour and the line. Alpha, comments and groups leave no trace.
//
// After an error the port has no current state, and does nothing, until it is asked about it.
class PVXPSPort final : public PVXPort {
public:
    PVXPSPort(const PVXMemRecord& memory, PVXDeleteNotifyProc deleteNotify, PVXPSOutputRecord* output,
              PVXPSDevice* device);
    ~PVXPSPort() { EndPage(); }
    void Destroy(bool freeBlock) override { DestroyAs(this, freeBlock); }

    // A page begins with a new graphics state, and knows nothing of the printer's. It ends without any.
    void BeginPage();
    void EndPage();

    bool GetError() override { return std::exchange(error, false); }
    void SetError() override { error = true; }
    PVXGState* CurrentGState() override { return State(); }
    void GSave() override;
    void GRestore() override; // of the bottom state too, which is an error
    void StartTransparencyGroup(const PVXRect* bounds) override;
    bool InstallObjectFilter(PVXObjectFilter* filter, bool strokesAsOutlines, PVXObjectFilter** previous);

    // ---- PVXPSPortPaint.cpp

    void Clip() override { ClipWith(kPVXClipPath); }
    void EOClip() override { ClipWith(kPVXEOClipPath); }
    void StrokePathClip() override;
    void Fill() override { FillWith(kPVXFillPath, kPVXClipPath); }
    void EOFill() override { FillWith(kPVXEOFillPath, kPVXEOClipPath); }
    void Stroke() override;
    void ImageAlpha(const PVXImageRecord* image, const void* matrix, uint32_t flags) override;

    // ---- PVXPSPortText.cpp

    void Show(const PVXShowRecord* records, uint32_t flags) override;

private:
    // The last filter of every chain.
    struct WritingFilter : PVXObjectFilter {
        explicit WritingFilter(PVXPSPort& port);
        PVXPSPort& port;
    };

    // Filled text waits for more of its kind, since a font server writes long runs best.
    struct PendingText {
        explicit PendingText(const PVXMemRecord* memory) : copies(memory) {}

        ClientArray<void*> copies;
        PVXShowReplayProc replay = nullptr;
        std::optional<PSColor> color;
        bool overPrint = false;
    };

    PVXPSGState* State() const { return error ? nullptr : state; }
    void PopState();
    PVXPSWrittenState& Written();
    void SaveOnce();
    PSColor ColorOf(const PVXColor& color) const { return {color, state->lab.Get(), Memory()}; }
    void WritePaint(const PVXColor& color, uint32_t overPrint);

    bool WritePath(uint32_t kind, const PVXSegment* segments, int32_t count);
    bool WriteObject(uint32_t kind, const PVXSegment* segments, int32_t count, const PVXColor* color,
                     uint32_t overPrint);
    void WriteImage(const PVXImageRecord& image, const void* matrix, uint32_t flags);
    template<class Use>
    void WithClosedPath(Use use);
    void ClipWith(PVXPaintKind kind);
    void FillWith(PVXPaintKind kind, PVXPaintKind clipKind);
    void FillPlainly(PVXPaintKind kind);
    void FillWithCells(PVXPaintKind clipKind);
    bool MakeStrokeOutline();
    void StrokeWith(PVXPaintKind kind);
    void StrokeWrittenPath(PVXPaintKind kind);
    void WriteOperator(uint32_t kind);

    void FlushText();
    void HoldText(const PVXShowRecord* records, PVXPoint& position);
    void HoldCopy(PVXShowReplayProc replay, void* copy);
    bool ShowDirectly(const PVXShowRecord& record, uint32_t flags);
    void StrokeOrClipText(const PVXShowRecord* records, uint32_t flags);

    PSWriter writer;
    WritingFilter writingFilter;
    PVXPSGState* state = nullptr;
    std::optional<PVXPSWrittenState> pageState; // the printer's, outside every "gsave"
    PendingText pending;
    bool error = false;
};
