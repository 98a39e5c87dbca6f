#include "App/Views/Typing/TextEditState.h"

#include "App/Framework/Drawing/DrawingPort.h"
#include "App/Framework/Services/Input.h"
#include "App/Geometry/View/GfxPort.h"
#include "App/Geometry/View/ViewMapping.h"
#include "App/Views/Artwork/ObjectWindow.h"
#include "App/Views/Typing/TextLayout.h"
#include "Platform/Kernel/Clock.h"

static TextLayout::Corners Placed(TextLayout::Corners corners, const Matrix4& matrix)
{
    for (Point2D& corner : corners)
        corner = TransformPoint2(corner, matrix);
    return corners;
}

Rect2D TextEditState::GetEditFrame() const
{
    const TextLayout::Corners corners = Placed(TextLayout(*textArt).Frame(), textArt->textMatrix);
    Rect2D frame(corners[0]);
    for (const Point2D& corner : corners)
        frame.Extend(corner);
    return frame;
}

void TextEditState::Redraw() const
{
    window.viewPort->InvalidateContent(window.viewMapping->PageRectToDevice(GetEditFrame()));
}

// The text looks as it will when it is finished: painted on the screen, and as outlines in a viewer's own picture.
void TextEditState::DrawEditedText(ViewMapping& mapping, const Matrix4& matrix)
{
    DrawingPortBase& port = *mapping.Port();
    PaintAttributeTable& attributes = *window.GetArtworkAttributes();
    if (const std::unique_ptr<ArtList> outlines = PlacedOutlines(*textArt, matrix, attributes)) {
        if (port.CurrentPixelMap())
            outlines->DrawFiltered(mapping, kDrawAll, nullptr);
        else
            outlines->DrawAll(*window.gfxPort, attributes, nullptr);
    }

    const int32_t start = textArt->buffer.SelectionStart(), end = textArt->buffer.SelectionEnd();
    const TextLayout::Corners run = Placed(TextLayout(*textArt).Between(start, end), matrix);
    port.SetPenPattern(kPenSolid);
    port.SetDrawMode(kPenInverts);
    if (start != end && window.HasFocus()) {
        mapping.PaintPolygon(run.data(), std::ssize(run));
    } else if (start != end) {
        for (std::size_t i = 0; i < run.size(); ++i)
            mapping.DrawLine(run[i], run[(i + 1) % run.size()]);
    } else if (isCaretShown && window.HasFocus()) {
        mapping.DrawLine(run[0], run[1]);
    }
    port.SetDrawMode(kPenPaints);
}

void TextEditState::RestartCaret()
{
    isCaretShown = true;
    caretTime = TickCount();
    Redraw();
}

void TextEditState::BlinkCaret()
{
    if (window.HasSelection() || TickCount() - caretTime < CaretBlinkTicks())
        return;
    isCaretShown = !isCaretShown;
    caretTime = TickCount();
    Redraw();
}
