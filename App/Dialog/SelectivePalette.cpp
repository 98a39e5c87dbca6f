#include "App/Dialog/SelectivePalette.h"

void SelectivePalette::Open()
{
    if (IsOfUse())
        Appear();
    else
        isAside = true;
}

void SelectivePalette::Appear()
{
    isAside = false;
    Show();
    ReleaseToApplication(); // or the space bar, which gives the hand tool, would press its first button
}

void SelectivePalette::DocumentChanged()
{
    if (IsOfUse() && isAside && owner->palettesShown) {
        Appear();
    } else if (IsLeaving() && IsVisible()) {
        isAside = true;
        Hide();
    }
}
