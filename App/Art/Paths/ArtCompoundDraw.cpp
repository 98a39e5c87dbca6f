/*
 * Sends a compound's contours to a port, as a bare outline or painted in two passes: one joint
 * fill, then a stroke for each child.
 */
#include "App/Art/Groups/PaintChildren.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/Geometry/View/GfxPort.h"

int ArtCompound::OutlineToPort(GfxPort& port)
{
    OutlineChildren(*this, port);
    return 0;
}

// The contours are filled as one path, so that holes stay open, and then stroked one by one.
int ArtCompound::DrawToPort(GfxPort& port, PaintAttributeTable& attributes, DrawMode& mode, ViewMapping* guides)
{
    if (!IsPainted(*this, port, mode))
        return 0;
    int answer = 0;
    if (mode >= kDrawPaint) {
        const bool fills = mode == kDrawPaint;
        if (fills)
            mode = kDrawStartColored;
        answer = children.FirstAnswer([&](Art& child) { return child.DrawToPort(port, attributes, mode, guides); });
        if (fills) {
            // The children change mode by reference; kDrawAddOutline here means that one of them
            // has begun a path to fill.
            const bool hasPath = mode == kDrawAddOutline;
            mode = kDrawPaint;
            if (!answer && hasPath)
                answer = FillShape(*this, port);
        }
    }
    // Modes above kDrawPaint end with the first pass; the strokes are left out.
    if (answer || mode > kDrawPaint)
        return answer;
    return children.FirstAnswer([&](Art& child) {
        DrawMode strokes = kDrawStrokes;
        return child.DrawToPort(port, attributes, strokes, nullptr);
    });
}
