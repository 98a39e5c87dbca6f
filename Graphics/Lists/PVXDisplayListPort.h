/*
 * Declares the recording side of a display list and the state it shares with playing. Calls with
 * plain arguments are packed here by Record into one write; those with data of varying length or
 * with objects to refer to go through helpers in the .cpp. Colours take the way through
 * RecordPaint or RecordColor, which a derived class can shut with recordsColors. Recording and
 * playing use the same stream, so isPlaying keeps new records out while the list is read. The
 * types of the recorded arguments are the layout of the list: changing one changes the format.
 */
#pragma once

#include "Graphics/Lists/ListedObjects.h"
#include "Graphics/Lists/PVXBlockStore.h"
#include "Graphics/PVX.h"

#include <cstring>

// A port that draws nothing: each call becomes a record (ListRecords.h), to be played on other ports any number of
// times. Once a record could not be written, the list ends there and every further call is an error.
class PVXDisplayListPort : public PVXPort {
public:
    // Without a stream of the client's the records go into the client's memory.
    PVXDisplayListPort(const PVXMemRecord& memory, PVXStream* stream, uint32_t type = kPVXDisplayListPort);
    // Frees the records only if they are in store. A client's stream is just pointed to and stays
    // as it is.
    virtual ~PVXDisplayListPort() = default;
    void Destroy(bool freeBlock) override { DestroyAs(this, freeBlock); }

    // ---- ListPlayer.cpp. A target that does not get the whole list gets an error.

    void Play(PVXPort* target, PVXCommentProc commentProc);
    // Leaves the target in the graphics state that it had, whatever the list saves or restores.
    void PlayEnclosed(PVXPort& target);

    // ---- Recording

    bool GetError() override { return std::exchange(error, false); }
    // Leaves isCutShort alone: an error set from outside does not end the list, and recording goes
    // on.
    void SetError() override { error = true; }
    void AddComment(uint32_t kind, const void* data, int32_t length) override;

    void NewPath() override { Record(Code::NewPath); }
    // The point is read during the call and its value recorded, so the client may reuse it at
    // once. It must not be null.
    void MoveTo(const PVXPoint* point) override { Record(Code::MoveTo, *point); }
    void RMoveTo(const PVXPoint* offset) override { Record(Code::RMoveTo, *offset); }
    void LineTo(const PVXPoint* point) override { Record(Code::LineTo, *point); }
    void CurveTo(const PVXPoint* p1, const PVXPoint* p2, const PVXPoint* p3) override;
    void CurveToV(const PVXPoint* p2, const PVXPoint* p3) override { Record(Code::CurveToV, *p2, *p3); }
    void ClosePath() override { Record(Code::ClosePath); }
    // The float calls have codes of their own, so their values are listed as floats and not
    // rounded to 16.16.
    void MoveToFloat(float x, float y) override { Record(Code::MoveToFloat, x, y); }
    void LineToFloat(float x, float y) override { Record(Code::LineToFloat, x, y); }
    void CurveToFloat(float x1, float y1, float x2, float y2, float x3, float y3) override;
    void CurveToVFloat(float x2, float y2, float x3, float y3) override { Record(Code::CurveToVFloat, x2, y2, x3, y3); }
    void HintedMoveTo(const PVXHintedPoint* point) override { RecordHinted(Code::HintedMoveTo, {point}); }
    void HintedLineTo(const PVXHintedPoint* point) override { RecordHinted(Code::HintedLineTo, {point}); }
    void HintedCurveTo(const PVXHintedPoint* p1, const PVXHintedPoint* p2, const PVXHintedPoint* p3) override;

    // Saves and restores are recorded as they come. Nothing here checks that they balance.
    void GSave() override { Record(Code::GSave); }
    void GRestore() override { Record(Code::GRestore); }
    // The flag has to travel with the matrix, since the words alone do not tell which form they
    // have.
    void Concat(const void* matrix, bool isFloat) override { Record(Code::Concat, Words(matrix), uint32_t(isFloat)); }
    void Translate(Fixed tx, Fixed ty) override { Record(Code::Translate, tx, ty); }
    void Scale(Fixed sx, Fixed sy) override { Record(Code::Scale, sx, sy); }
    void SetLineWidth(Fixed width) override { Record(Code::SetLineWidth, width); }
    void SetLineDash(Fixed phase, int32_t count, const Fixed* values) override;
    void SetLineCap(int32_t cap) override { Record(Code::SetLineCap, cap); }
    void SetLineJoin(int32_t join) override { Record(Code::SetLineJoin, join); }
    void SetMiterLimit(Fixed limit) override { Record(Code::SetMiterLimit, limit); }

    void SetColor(const PVXColor* color) override { RecordColor(Code::SetColor, *color); }
    void SetColorAlpha(const PVXColor* color) override { RecordColor(Code::SetColorAlpha, *color); }
    void SetGray(Fixed gray) override { RecordPaint(Code::SetGray, gray); }
    void SetRGBColor(Fixed r, Fixed g, Fixed b) override { RecordPaint(Code::SetRGBColor, r, g, b); }
    void SetCMYKColor(Fixed c, Fixed m, Fixed y, Fixed k) override { RecordPaint(Code::SetCMYKColor, c, m, y, k); }
    void SetCalGray(Fixed gray) override { RecordPaint(Code::SetCalGray, gray); }
    void SetCalRGBColor(Fixed r, Fixed g, Fixed b) override { RecordPaint(Code::SetCalRGBColor, r, g, b); }
    void SetCalCMYKColor(Fixed c, Fixed m, Fixed y, Fixed k) override;
    void SetLabColor(Fixed lightness, Fixed a, Fixed b) override { RecordPaint(Code::SetLabColor, lightness, a, b); }
    void SetOpacity(const Fixed* opacity) override { RecordPaint(Code::SetOpacity, *opacity); }
    // Recorded even when recordsColors is off, unlike the opacity above.
    void SetOverPrint(uint32_t flag) override { Record(Code::SetOverPrint, flag); }
    void SetGrayCalibration(const PVXGrayCalibrationHead* calibration) override;
    void SetRGBCalibration(const PVXRGBCalibrationHead* calibration) override;
    void SetCMYKCalibration(const PVXCMYKCalibrationHead* calibration) override;
    void SetLabCalibration(const PVXLabCalibrationHead* calibration) override;
    bool SetPattern(PVXPort* pattern, const void* matrix, bool isFloat) override;
    void SetColorServer(PVXServer* server) override { RecordServer(Code::SetColorServer, server); }
    void SetAlphaServer(PVXServer* server) override { RecordServer(Code::SetAlphaServer, server); }

    void Clip() override { Record(Code::Clip); }
    void EOClip() override { Record(Code::EOClip); }
    void StrokePathClip() override { Record(Code::StrokePathClip); }
    void ClipAlpha(const Fixed* factor) override { Record(Code::ClipAlpha, *factor); }
    void ClipAlphaServer(PVXServer* server) override { RecordServer(Code::ClipAlphaServer, server); }
    void ClipAlphaImage(const PVXImageRecord* image, const void* matrix, uint32_t flags) override;
    void PopClipAlphaServer() override { Record(Code::PopClipAlphaServer); }

    void Fill() override { Record(Code::Fill); }
    void EOFill() override { Record(Code::EOFill); }
    void Stroke() override { Record(Code::Stroke); }
    void ImageAlpha(const PVXImageRecord* image, const void* matrix, uint32_t flags) override;
    void Show(const PVXShowRecord* records, uint32_t flags) override;
    void StartTransparencyGroup(const PVXRect* bounds) override { Record(Code::StartTransparencyGroup, *bounds); }

protected:
    // When false, RecordPaint and RecordColor drop their calls without an error. Patterns, servers
    // and calibrations do not ask it and are still recorded.
    bool recordsColors = true;

private:
    using Code = ListCode;

    static PVXFixedMatrix Words(const void* matrix); // of either form

    // The values one behind the other, in one write.
    template<class... Values>
    void Record(const Values&... values)
    {
        // Exactly the sum of the sizes, so no padding stands between the values: a code and two
        // Fixed take sizeof(Code) + 8 bytes. Values may therefore lie unaligned in the list. They
        // are copied as raw bytes, so a pointer must first be turned into a mark or an index.
        uint8_t bytes[(sizeof values + ...)];
        uint8_t* next = bytes;
        ((std::memcpy(next, &values, sizeof values), next += sizeof values), ...);
        Write(bytes, sizeof bytes);
    }
    template<class... Values>
    void RecordPaint(Code code, const Values&... values)
    {
        if (recordsColors)
            Record(code, values...);
    }
    void RecordHinted(Code code, std::initializer_list<const PVXHintedPoint*> points);
    void RecordColor(Code code, const PVXColor& color);
    void RecordReference(Code code, ListedKind kind, void* object);
    void RecordServer(Code code, PVXServer* server) { RecordReference(code, ListedKind::server, server); }
    void RecordShow(const PVXShowRecord& record);
    void WriteSamples(const ListedImage& listed, const PVXImageRecord& image);
    void WriteRows(const ListedImage& listed, const uint8_t* base, uint32_t rowBytes, int64_t bitsPerPixel);
    void Write(const void* bytes, size_t count);
    ListIndex IndexOf(ListedKind kind, const void* object);

    template<class Player>
    bool PlayWith(Player play);

    // Must be declared before stream, which may be set to store's own stream: members are
    // initialized in the order of their declaration. It stays empty when the client brings a
    // stream.
    PVXBlockStore store;
    PVXStream* const stream;
    ListedObjects objects;
    // -1 while there is none; the first reference takes that as the end of the chain.
    int32_t newestReference = -1; // its position
    // Set when the stream or the object table refuses something. From then on Write and IndexOf
    // add nothing.
    bool isCutShort = false;
    bool isPlaying = false;
    // Kept apart from isCutShort because GetError clears it, and asking for the error must not
    // reopen a list that has ended.
    bool error = false;
};
