/*
 * Gives the view framework what it needs of the window's artwork: the bar, the extent, the drawing
 * and the hit test. Nearly all of it goes through viewMapping, which converts between the page and
 * the device.
 */
#include "App/Views/Artwork/ObjectWindow.h"

#include "App/Dialog/Artwork/ObjectWindowBar.h"
#include "App/Geometry/View/ViewMapping.h"
#include "App/Views/Artwork/HitArt.h"

// --- The bar

Dialog* ObjectWindow::CreateViewBar()
{
    bar.reset(new ObjectWindowBar(owner, *this));
    // The window keeps the bar; the caller gets a plain pointer.
    return bar.get();
}

Dialog* ObjectWindow::GetViewBar() const
{
    return bar.get();
}

void ObjectWindow::SetDrawMode(int mode)
{
    // There is no bar until CreateViewBar has run, but the mode is set all the same.
    if (bar)
        bar->SetEntryPopup(mode);
    ViewWindow::SetDrawMode(mode);
}

// --- Layout

Point2D ObjectWindow::DeviceToPage(const IntPoint& point) const
{
    return viewMapping->DeviceToPage(point);
}

std::optional<IntRect> ObjectWindow::GetContentsRect(bool selectedOnly)
{
    if (selectedOnly ? !artwork->IsSelected() : !artwork->HasLeaves())
        return std::nullopt;
    return artwork->GetDeviceBounds(*viewMapping, selectedOnly, nullptr);
}

bool ObjectWindow::PrepareView()
{
    UpdatePageFromPrinter();
    ComputeMargins();
    ScrollToMiddleOf(kCenterOnScene);
    UpdateScrollBars();
    UpdatePortGeometry();
    FlushView();
    return true;
}

// --- Drawing

int ObjectWindow::DrawObjectsInRect(const IntRect& rect, uint32_t drawFlags)
{
    return artwork->EraseAndDraw(*viewMapping, rect, static_cast<int>(drawFlags));
}

void ObjectWindow::DrawSelectionMarks(bool alsoSelectedParts)
{
    artwork->DrawSelectionMarks(*viewMapping, alsoSelectedParts);
}

bool ObjectWindow::GetSelectionRect(IntRect& rect)
{
    rect = artwork->children.GetBoundsInView(*viewMapping, true, nullptr);
    // The rectangle is filled in either way; the answer tells whether anything is selected.
    return artwork->IsSelected();
}

int ObjectWindow::HitArt(const Point2D& pagePoint, BaseObject*& hit)
{
    const int hitKind = artwork->HitTestTopmost(*viewMapping, pagePoint, &hit);
    // The kind is tested first, because the object counts only with a hit. Masked art is reported
    // as no hit, and hit is cleared to match.
    if (!hitKind || !IsMaskedAt(viewMapping->PageToDevice(pagePoint), ArtOfHit(*hit), *this))
        return hitKind;
    hit = nullptr;
    return 0;
}
