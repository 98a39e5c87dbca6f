/*
 * Passes drawing requests on to the objects of a list, for a port, for a page mapping or for a
 * camera. Each pass filters the objects by selection or visibility first, and an object left out
 * answers 0, so that the pass goes on to the next one.
 */
#include "App/Art/Lists/ArtList.h"

#include "App/Geometry/View/CameraMapping.h"
#include "App/Geometry/View/DrawingPortBase.h"
#include "App/Geometry/View/GfxPort.h"

static bool IsDrawn(const Art& art, int mode)
{
    // An object selected in part passes both filters: a group with one of three children selected
    // is drawn with kDrawSelected and also with kDrawNotSelected. Only full selection keeps it out
    // of the latter.
    return !((mode & kDrawSelected) && !art.IsSelected()) && !((mode & kDrawNotSelected) && art.IsFullySelected());
}

void Redraw(const ViewMapping* mapping, const IntRect& place)
{
    if (mapping && mapping->Port())
        mapping->Port()->InvalidateContent(place);
}

int ArtList::DrawAll(GfxPort& port, PaintAttributeTable& attributes, ViewMapping* guides)
{
    return FirstAnswer([&](Art& art) {
        // Each object starts with a fresh mode, so nothing done to it while drawing one object
        // reaches the next.
        DrawMode mode = kDrawPaint;
        return port.selectedOnly && !art.IsSelected() ? 0 : art.DrawToPort(port, attributes, mode, guides);
    });
}

int ArtList::DrawFiltered(ViewMapping& mapping, int mode, const Matrix4* drag)
{
    return FirstAnswer([&](Art& art) { return IsDrawn(art, mode) ? art.DrawFiltered(mapping, mode, drag) : 0; });
}

int ArtList::DrawSelectionMarksAll(ViewMapping& mapping, bool alsoDrawSelectedParts)
{
    return FirstAnswer([&](Art& art) { return art.DrawSelectionMarks(mapping, alsoDrawSelectedParts); });
}

int ArtList::DrawThroughCameraAll(CameraMapping& mapping, int mode)
{
    return FirstAnswer(
        [&](Art& art) { return IsDrawn(art, mode) && !art.IsHidden() ? art.DrawThroughCamera(mapping, mode) : 0; });
}

int ArtList::DrawMarksThroughCameraAll(CameraMapping& mapping)
{
    return FirstAnswer([&](Art& art) { return art.IsHidden() ? 0 : art.DrawMarksThroughCamera(mapping); });
}

int ArtList::EraseAndDraw(ViewMapping& mapping, const IntRect& rect, int mode)
{
    if (mapping.Port())
        mapping.Port()->EraseRect(rect);
    return DrawFiltered(mapping, mode, nullptr);
}

void ArtList::DrawFeedback(ViewMapping& mapping, const IntRect* rect)
{
    if (DrawingPortBase* const port = mapping.Port())
        port->ShowMarks(rect, [&] { DrawSelectionMarksAll(mapping, true); });
}
