/*
 * Writes shown text as PostScript paths instead of using fonts in the output. Both entry points
 * build the path with PathOf, in device space, and hand the moved pen back through `position`.
 * CopyShow keeps the text with a closing fill for ReplayCopies to write later, while PSShow writes
 * the bare path at once. Failures are trapped, and the caller sees them as a missing copy or as
 * `handled` left alone.
 */
#include "Fonts/Server/PostScriptText.h"

#include "Fonts/FontLibraryLock.h"
#include "Fonts/FontTrap.h"
#include "Fonts/Server/ShowText.h"

#include <charconv>

namespace {

// With a blank behind it, and a point whatever the locale.
void AppendNumber(double number, std::string& text)
{
    constexpr double kLargest = 1e9, kThousandths = 1000;
    char digits[32];
    // 12.34567 becomes "12.346 ". Adding 0.0 turns a negative zero into a plain one, so -0.0002
    // gives "0 " and not "-0 ".
    const double rounded = std::round(std::clamp(number, -kLargest, kLargest) * kThousandths) / kThousandths;
    text.append(digits, std::to_chars(digits, std::end(digits), rounded + 0.0, std::chars_format::fixed).ptr) += ' ';
}

const char* OperatorOf(SBSegment kind)
{
    return kind == kSBMoveTo    ? "moveto\n"
           : kind == kSBLineTo  ? "lineto\n"
           : kind == kSBCurveTo ? "curveto\n"
                                : "closepath\n";
}

// Empty when the text has no outlines.
std::string PathOf(const PVXShowRecord& record, const PVXMatrix& matrix, FontPoint& devicePen)
{
    const FontLibraryLock lock;
    std::string path;
    for (const OutlineSegment& segment : ShowText(record).Outlines(ToFontMatrix(matrix), devicePen)) {
        // PostScript takes operands before the operator: a line to (1, 2.5) becomes "1 2.5
        // lineto".
        for (const FontPoint& point : segment.Points()) {
            AppendNumber(point.x, path);
            AppendNumber(point.y, path);
        }
        path += OperatorOf(segment.kind);
    }
    return path;
}

void Write(PVXPSOutputRecord& output, std::string_view text)
{
    output.text->Write(text.data(), text.size());
}

// A copy is the text that fills its path.
void ReplayCopies(void* const* copies, int32_t count, PVXPSOutputRecord* output, PVXPSDevice*)
{
    for (void* const copy : std::span(copies, count)) {
        // Takes ownership, so a copy can be replayed only once. Without an output the copies are
        // just freed.
        const std::unique_ptr<std::string> text(static_cast<std::string*>(copy));
        if (output)
            Write(*output, *text);
    }
}

} // namespace

void CopyShow(const SBFontServer*, const PVXShowRecord* record, const PVXMatrix* matrix, PVXPoint* position,
              PVXShowReplayProc* replayProc, void** copy)
{
    *replayProc = nullptr;
    *copy = nullptr;
    Trapped([&] {
        FontPoint pen = ToFontPoint(*position);
        const std::string path = PathOf(*record, *matrix, pen);
        *position = ToFixedPoint(pen);
        // Text without outlines, such as blanks, has still moved the position but leaves no copy.
        if (!path.empty()) {
            *copy = new std::string(path + "fill\n");
            *replayProc = ReplayCopies;
        }
    });
}

void PSShow(const SBFontServer*, const PVXShowRecord* record, PVXPort*, const PVXMatrix* matrix, PVXPoint* position,
            PVXPSOutputRecord* output, PVXPSDevice*, uint8_t* handled)
{
    Trapped([&] {
        FontPoint userPen = ToFontPoint(*position);
        // A FontMatrix has no translation, so it is added here.
        FontPoint devicePen = ToFontMatrix(*matrix).Map(userPen) + FontPoint{matrix->Tx(), matrix->Ty()};
        const FontLibraryLock lock;
        // Run only to move the pen in user space, where `position` is wanted back; the outlines
        // are dropped. PathOf moves the device pen alone.
        ShowText(*record).Outlines({}, userPen);
        Write(*output, PathOf(*record, *matrix, devicePen));
        *position = ToFixedPoint(userPen);
        *handled = true;
    });
}
