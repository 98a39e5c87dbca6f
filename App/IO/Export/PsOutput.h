#pragma once

#include "App/Art/ObjectAge.h"
#include "App/Art/Paint/PaintAttribute.h"
#include "App/Geometry/IntRect.h"
#include "App/Geometry/Rect2D.h"
#include "App/Geometry/View/PathOutput.h"
#include "App/IO/Streams/TextOutput.h"

#include <string>
#include <vector>

class ArtList;
class Matrix4;
class PaintAttributeTable;
class TextBuffer;
class TextFont;
struct RasterData;

// What artwork is written for. The export options offer two versions each of LM3 and LM5, which read alike.
enum WriteMode : int32_t {
    kWriteLM3 = 2,
    kWriteLM4 = 4,
    kWriteLM5 = 5,
    kWriteLM55 = 7,
    kWriteLM6 = 9,
    kWritePrint = 12,
    kWriteNative9 = 14, // only the art, inside documents of version 9
    kWriteNative = 15,  // the same in later documents: with names, and attributes by their index
};

enum PreviewKind : int32_t {
    kPlainFile = 0, // an LM file; the others are EPS
    kNoPreview = 1,
    kBitmapPreview = 4,
    kColorPreview = 5,
};

constexpr bool HasTiffPreview(PreviewKind kind)
{
    return kind == kBitmapPreview || kind == kColorPreview;
}

// The one writer of artwork as text: LM and EPS files, pages for PostScript printers, and the art inside documents.
//
//     PsOutput output;
//     const PsOutput::Attachment attachment(output, stream);
//     output.BeginDocument(&art, &attributes, bounds.MinCorner(), bounds.MaxCorner());
//     art.WriteLM(output, &attributes);
//     output.EndDocument();
//
// It works inside a FailureTrap: every operation raises kFailDiskFull when the stream has failed.
class PsOutput final : public PathOutput {
public:
    // While it exists the writer writes to the stream, whose reals have four decimals then, and six afterwards.
    class Attachment {
    public:
        Attachment(PsOutput& output, std::ostream& stream) : output(output) { output.AttachStream(stream); }
        ~Attachment() { output.DetachStream(); }
        Attachment(const Attachment&) = delete;
        Attachment& operator=(const Attachment&) = delete;

    private:
        PsOutput& output;
    };

    PsOutput() = default;
    PsOutput(const PsOutput&) = delete;
    PsOutput& operator=(const PsOutput&) = delete;

    void SetMode(WriteMode newMode) { mode = newMode; }
    WriteMode GetMode() const { return mode; }
    bool IsInDocument() const { return mode == kWriteNative || mode == kWriteNative9; }

    // --- Documents (PsOutputDocument.cpp). The corners are the art's bounds; list and table may be null.
    void BeginDocument(const ArtList* art, const PaintAttributeTable* attributes, const Point2D& minCorner,
                       const Point2D& maxCorner);
    void EndDocument(); // flushes

    // --- Paint
    // Writes what differs from the paint written last. `styleId` is the attribute's index.
    void SetPaintStyle(const PaintAttribute& paint, int32_t styleId);
    void ResetPaintState(); // the next style is written in full
    void SetFillColor(const ColorValue& color);
    void SetStrokeColor(const ColorValue& color);
    void SetLineCap(int32_t cap);
    void SetLineJoin(int32_t join);
    void SetMiterLimit(float limit);
    void SetLineWidth(float width);
    void SetFlatness(float flatness);
    void SetDash(float phase, const float* lengths, int32_t count);
    void SetWinding(int32_t direction);

    // --- Paths
    void MoveTo(const Point2D& point) override;
    void LineTo(const Point2D& point, bool corner) override;
    void CurveTo(const Point2D& control1, const Point2D& control2, const Point2D& end, bool corner) override;
    // These leave the line open; NewLine ends it.
    void Stroke(bool closed) { Text() << (closed ? 's' : 'S'); }
    void FillStroke(bool closed) { Text() << (closed ? 'b' : 'B'); }
    void Fill(bool closed) { Text() << (closed ? 'f' : 'F'); }
    void NoPaint(bool closed) { Text() << (closed ? 'n' : 'N'); }
    void Clip() { Text() << "h\nW\nn"; }
    void BeginGuide() { Text() << '('; }
    void EndGuide() { Text() << ")*"; }
    void NewLine() { Text().EndLine(); }

    // --- Containers. Names, which may be null, are written in kWriteNative only.
    void BeginCompound(const char* name);
    void EndCompound();
    void BeginClipGroup(const char* name, bool isMask);
    void EndClipGroup(bool isMask);
    void WriteArtName(const char* name);
    void WriteArtState(uint32_t artFlags); // before paths, texts and pictures: whether they are hidden or locked
    void WriteArtNote(const char* name);   // before any art: with `keepsNames`, its name

    // --- Text and pictures (PsOutputText.cpp, PsOutputImage.cpp)
    void WriteText(const TextBuffer& text, const TextFont& font, const Matrix4& matrix, bool stroked, bool filled,
                   const char* name);
    // Only these pixels of the image, in their place. The matrix is that of all of it.
    void WriteImage(const RasterData& image, const IntRect& part, const Matrix4& matrix, int32_t resolution,
                    const char* name);
    void MarkPictureStroke(); // the path that comes next, as a comment, which other readers pass over

    bool keepsNames = false; // also outside documents, as comments, which other readers pass over
    PreviewKind previewKind = kPlainFile;
    Point2D origin; // added to every place written
    IntRect pageRect;
    IntRect printRect;
    int32_t resolutionX = 100; // of the printer, in dots per inch
    int32_t resolutionY = 100;

private:
    struct ColorOperators {
        char process, custom, gray;
    };

    void AttachStream(std::ostream& attached);
    void DetachStream();
    TextOutput Text() const { return TextOutput(*stream); }
    void WriteLine(std::string_view line) { (Text() << line).EndLine(); }
    void WritePoint(const Point2D& point);
    void WriteName(const char* name); // as a string
    void Remember(ColorValue& written, const ColorValue& color) const;
    void WriteColor(const ColorValue& color, const ColorOperators& operators);
    bool HasDash(const PaintAttribute& paint) const;

    void CollectTextFonts(const ArtList& art);
    void WriteHeader(const ArtList* art, const PaintAttributeTable* attributes, const Rect2D& box);
    void WriteIntegerBox(const char* comment, const Rect2D& box);
    void WriteCustomColors(const ArtList& art, const PaintAttributeTable& attributes);
    void WriteResolutionScale();
    void WriteProlog();
    void WritePrologResource(int id);
    void WriteSetup();
    void WriteEncodings();
    void WriteDefaults();

    static std::string FontNameOf(const TextFont& font);
    void WriteTextRuns(const TextBuffer& text);
    void WriteNativeText(const TextBuffer& text, const TextFont& font, const Matrix4& matrix, const char* name);
    void WriteTextMatrix(const Matrix4& matrix, const Point2D& offset);

    ObjectAge age;
    std::ostream* stream = nullptr;
    WriteMode mode = kWriteLM6;
    bool forceFullPaint = true;
    PaintAttribute paintState; // written last
    int32_t lastStyleId = -1;
    std::vector<std::string> fontNames; // of the texts, as they were met
};
