/*
 * Draws the open text with its selection or caret, and tells the window system where it stands.
 * TextLayout gives corners in the text's own space; a matrix places them on the page and the view
 * mapping takes them to the device. Drawing goes letters first, then the inverted marks on top.
 * Redraw only invalidates the frame, so the painting itself comes later through DrawEditedText.
 * Apart from TellTextPlace, the methods here that measure or draw need an open text.
 */
#include "App/Views/Typing/TextEditState.h"

#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paint/PaintFlags.h"
#include "App/Art/Text/TextToOutlines.h"
#include "App/Framework/Drawing/DrawingPort.h"
#include "App/Framework/Services/Input.h"
#include "App/Geometry/View/GfxPort.h"
#include "App/Geometry/View/ViewMapping.h"
#include "App/Scene/ViewGfxPort.h"
#include "App/Views/Artwork/ObjectWindow.h"
#include "App/Views/Typing/TextLayout.h"
#include "Platform/Kernel/Clock.h"
#include "Platform/User/Input/Input.h"

#include <cmath>

// The furthest that a letter may be pushed from its exact place to keep clear of the one before
// it.
constexpr float kMostMoved = 0.9f; // pixels

static TextLayout::Corners Placed(TextLayout::Corners corners, const Matrix4& matrix)
{
    for (Point2D& corner : corners)
        corner = TransformPoint2(corner, matrix);
    return corners;
}

Rect2D TextEditState::GetEditFrame() const
{
    const TextLayout::Corners corners = Placed(TextLayout(*textArt).Frame(), textArt->textMatrix);
    // Starts as a single point and grows over all four corners, so a rotated text gets an upright
    // frame that encloses it.
    Rect2D frame(corners[0]);
    for (const Point2D& corner : corners)
        frame.Extend(corner);
    return frame;
}

void TextEditState::Redraw() const
{
    window.viewPort->InvalidateContent(window.viewMapping->PageRectToDevice(GetEditFrame()));
}

// In the device's pixels, to which the font library fits the letters: of outlines, thin strokes fall between them.
void TextEditState::ShowCharacters(GfxPort& port, const ViewMapping& mapping, const Matrix4& matrix)
{
    const SavedGState saved(port);
    // The origins below are already in device pixels, so the port must not transform them again.
    port.SetMatrix(Matrix4());
    Matrix4 toPixels = matrix;
    // Only the part that scales and turns takes the zoom, with one factor for both directions. The
    // position of each letter comes from its own origin instead.
    for (const int element : {0, 1, 4, 5})
        toPixels.m[element] *= mapping.GetMatrix().m[0];

    TextFont& font = textArt->textFont;
    TextBuffer& text = textArt->buffer;
    // The mode has to match the direction before Layout measures with this font.
    font.SetMode(!text.IsHorizontal());
    text.Layout(font);
    const std::vector<Point2D> places = PlacesOfCharacters(text, font);
    float nearest = -HUGE_VALF; // a letter that comes closer to the last one may touch it
    for (int32_t i = 0; i < text.Count(); ++i) {
        Point2D origin = mapping.PageToDeviceF(TransformPoint2(places[i], matrix));
        if (text.IsHorizontal() && matrix.m[1] == 0) {
            const float pixel = std::round(origin.x);
            // Say the last letter ends at pixel 20. One due at 19.4 lacks 0.6 and is moved to 20;
            // one due at 19.0 lacks a whole pixel, so it is meant to overlap and stays at 19. The
            // first letter meets minus infinity and is merely rounded.
            origin.x = nearest - origin.x < kMostMoved ? std::max(pixel, nearest) : pixel;
            nearest = origin.x + std::round(text.Characters()[i]->trackedAdvanceX * toPixels.m[0]);
        }
        port.ShowText(font, origin.x, origin.y, toPixels, text.Characters()[i]->code);
    }
}

// As the text will be painted when it is finished; a viewer of outlines shows it in black, to be read.
void TextEditState::DrawCharacters(ViewMapping& mapping, const Matrix4& matrix)
{
    PaintAttributeTable& attributes = *window.GetArtworkAttributes();
    const PaintAttribute& paint = attributes[textArt->attrIndex];
    const bool isOnlyFilled = (PaintFlagsOf(paint) & (kArtFilled | kArtStroked)) == kArtFilled && !paint.HasPattern();
    if (mapping.Port()->CurrentPixelMap()) {
        const ViewGfxPort picture(mapping);
        if (GfxPort* const port = picture.Get()) {
            PVXSetGray(port->port, 0);
            ShowCharacters(*port, mapping, matrix);
        }
    } else if (isOnlyFilled) {
        window.gfxPort->SetColor(paint.fillColor);
        ShowCharacters(*window.gfxPort, mapping, matrix);
    } else if (const std::unique_ptr<ArtList> outlines = PlacedOutlines(*textArt, matrix, attributes)) {
        outlines->DrawAll(*window.gfxPort, attributes, nullptr);
    }
}

void TextEditState::DrawEditedText(ViewMapping& mapping, const Matrix4& matrix)
{
    DrawCharacters(mapping, matrix);

    DrawingPortBase& port = *mapping.Port();
    const int32_t start = textArt->buffer.SelectionStart(), end = textArt->buffer.SelectionEnd();
    const TextLayout::Corners run = Placed(TextLayout(*textArt).Between(start, end), matrix);
    port.SetPenPattern(kPenSolid);
    // Inverting keeps the letters under the marks readable, but needs them to be there already.
    // The mode is set back at the end for whatever is drawn next.
    port.SetDrawMode(kPenInverts);
    if (start != end && window.HasFocus()) {
        mapping.PaintPolygon(run.data(), std::ssize(run));
    } else if (start != end) {
        // Without the focus the selection is only framed; the remainder joins the last corner to
        // the first.
        for (std::size_t i = 0; i < run.size(); ++i)
            mapping.DrawLine(run[i], run[(i + 1) % run.size()]);
    } else if (isCaretShown && window.HasFocus()) {
        // With start equal to end the band has no width, and its first two corners are the lower
        // and upper end of the caret.
        mapping.DrawLine(run[0], run[1]);
    }
    port.SetDrawMode(kPenPaints);
}

void TextEditState::TellTextPlace() const
{
    if (!textArt)
        return SetTextInputPlace(window.viewHandle, nullptr);
    const IntRect frame = window.viewMapping->PageRectToDevice(GetEditFrame());
    IntPoint corner = {frame.left, frame.top};
    window.viewPort->ContentToView(corner);
    const PixelRect place = {corner.x, corner.y, corner.x + WidthOf(frame), corner.y + HeightOf(frame)};
    SetTextInputPlace(window.viewHandle, &place);
}

void TextEditState::RestartCaret()
{
    // After each edit or move the caret is visible for a full interval, so it does not vanish
    // while one types.
    isCaretShown = true;
    caretTime = TickCount();
    TellTextPlace();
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
