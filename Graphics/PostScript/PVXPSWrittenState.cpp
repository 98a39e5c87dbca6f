/*
 * Writes paint and stroke settings to the printer only where they differ from what was written
 * last. Each setting is an optional that is empty until its first write, so unknown values count
 * as changed. This holds only while others who set the paint are followed by ForgetPaint.
 */
#include "Graphics/PostScript/PVXPSWrittenState.h"

#include "Graphics/Ports/PVXStrokeParams.h"
#include "Graphics/PostScript/PSWriter.h"

#include <algorithm>

namespace {

// True when it is another now.
template<class Value>
bool Change(std::optional<Value>& written, const Value& value)
{
    if (written == value)
        return false;
    written.emplace(value);
    return true;
}

} // namespace

// Dashes are cut off after ten, so a pattern of twelve loses its last two.
PVXPSWrittenState::Dashes::Dashes(const PVXStrokeParams& stroke, Fixed scale)
    : count(std::min(stroke.dashCount, int32_t(lengths.size()))),
      phase(PVXFixMul(stroke.dashPhase, scale))
{
    for (int32_t i = 0; i < count; ++i)
        lengths[size_t(i)] = PVXFixMul(stroke.dashArray[i], scale);
    // Unused lengths are zero and pass the test, so only the used ones decide. Without dashes the
    // line is solid.
    if (std::ranges::all_of(lengths, IsWrittenAsZero)) // a printer would stop at them
        count = 0;
}

void PVXPSWrittenState::SetPaint(PSWriter& writer, const PSColor& newColor, bool newOverPrint)
{
    if (Change(color, newColor))
        color->Write(writer);
    if (Change(overPrint, newOverPrint))
        writer.EnsureProcset().Boolean(*overPrint).Text("setoverprint\n");
}

void PVXPSWrittenState::ForgetPaint()
{
    color.reset();
    overPrint.reset();
}

void PVXPSWrittenState::SetStroke(PSWriter& writer, const PVXStrokeParams& stroke, Fixed scale)
{
    // Widths are compared after scaling: 2 at scale 3 and 6 at scale 1 are the same to the
    // printer, and the second is not written.
    if (Change(lineWidth, PVXFixMul(stroke.lineWidth, scale)))
        writer.Number(*lineWidth).Text("setlinewidth\n");
    if (Change(lineCap, stroke.lineCap))
        writer.Integer(*lineCap).Text("setlinecap\n");
    if (Change(lineJoin, stroke.lineJoin))
        writer.Integer(*lineJoin).Text("setlinejoin\n");
    if (Change(miterLimit, stroke.miterLimit))
        writer.Number(*miterLimit).Text("setmiterlimit\n");
    if (Change(dashes, Dashes(stroke, scale))) {
        writer.Text("[");
        for (int32_t i = 0; i < dashes->count; ++i)
            writer.Number(dashes->lengths[size_t(i)]);
        writer.Text("] ").Number(dashes->phase).Text("setdash\n");
    }
    if (Change(strokeAdjust, stroke.strokeAdjust != 0))
        writer.EnsureProcset().Boolean(*strokeAdjust).Text("setstrokeadjust\n");
}
