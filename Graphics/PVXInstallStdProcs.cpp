/*
 * Fills a caller's record with the standard drawing procedures, to be called through pointers. One
 * table holds them in slot order, and the installer checks the record's version and count before
 * it copies the table's start or all of it.
 */
#include "Graphics/PVX.h"

#include <algorithm>
#include <iterator>

namespace {

// For entries without a meaning. Whoever expects an object from it gets none.
uintptr_t DoNothing()
{
    return 0;
}

template<class Result, class... Parameters>
PVXProc Entry(Result (*function)(Parameters...))
{
    // The cast drops the signature, so a caller has to cast back to the slot's real type before
    // the call.
    return reinterpret_cast<PVXProc>(function);
}

// Position decides which slot a procedure lands in, so entries must not be reordered, and unused
// slots need a filler.
const PVXProc kProcs[] = {
    Entry(PVXNewPath),
    Entry(PVXMoveTo),
    Entry(PVXRMoveTo),
    Entry(PVXLineTo),
    Entry(PVXCurveTo),
    Entry(PVXCurveToV),
    Entry(PVXClosePath),
    Entry(PVXClip),
    Entry(PVXEOClip),
    Entry(PVXStrokePathClip),
    Entry(PVXGSave),
    Entry(PVXGRestore),
    Entry(PVXTranslate),
    Entry(PVXScale),
    Entry(PVXConcat),
    Entry(DoNothing),
    Entry(PVXSetLineWidth),
    Entry(PVXSetLineDash),
    Entry(PVXSetLineCap),
    Entry(PVXSetLineJoin),
    Entry(PVXSetMiterLimit),
    Entry(PVXSetColor),
    Entry(PVXSetGray),
    Entry(PVXSetRGBColor),
    Entry(PVXSetCMYKColor),
    Entry(PVXSetCalGray),
    Entry(PVXSetCalRGBColor),
    Entry(PVXSetCalCMYKColor),
    Entry(PVXSetLabColor),
    Entry(PVXSetGrayCalibration),
    Entry(PVXSetRGBCalibration),
    Entry(PVXSetCMYKCalibration),
    Entry(PVXSetLabCalibration),
    Entry(PVXSetOverPrint),
    Entry(DoNothing),
    Entry(DoNothing),
    Entry(PVXFill),
    Entry(PVXEOFill),
    Entry(PVXStroke),
    Entry(PVXImage),
    Entry(PVXShow),
    Entry(PVXAddComment),
    // Records of the first count end here.
    Entry(PVXSetStrokeAdjust),
    Entry(PVXDeletePort),
    Entry(PVXNewPatternPort),
    Entry(PVXSetPattern),
    Entry(PVXSetColorAlpha),
    Entry(PVXSetOpacity),
    Entry(PVXImageAlpha),
    Entry(PVXSetColorServer),
    Entry(PVXSetAlphaServer),
    Entry(PVXClipAlpha),
    Entry(PVXClipAlphaServer),
    Entry(PVXClipAlphaImage),
};
static_assert(std::size(kProcs) == kPVXAllProcs);

} // namespace

bool PVXInstallStdProcs(PVXProcs* procs)
{
    // A record that fails here is left unwritten.
    if (procs->version != kPVXProcsVersion || procs->count < kPVXFirstProcs)
        return false;
    const bool all = procs->count == kPVXAllProcs;
    // A count between the two sizes, or above the larger, still gets the first kPVXFirstProcs
    // entries, but the answer is false.
    std::copy_n(kProcs, all ? kPVXAllProcs : kPVXFirstProcs, procs->procs);
    return all || procs->count == kPVXFirstProcs;
}
