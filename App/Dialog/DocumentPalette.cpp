#include "App/Dialog/DocumentPalette.h"

#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"

DocumentWindow* DocumentPalette::Target() const
{
    DocumentWindow* const document = owner->CurrentDocument();
    return document == owner->currentWindow && document && document->scene ? document : nullptr;
}

void DocumentPalette::Open()
{
    hiddenNoDocument = false;
    Retarget();
    Show();
    ReleaseToApplication(); // or the space bar, which gives the hand tool, would press its first button
}

void DocumentPalette::DocumentChanged()
{
    if (Target() && hiddenNoDocument && owner->palettesShown) {
        hiddenNoDocument = false;
        Show();
        ReleaseToApplication();
    } else if (!Target() && owner->currentWindow && IsVisible()) {
        hiddenNoDocument = true;
        Hide();
    }
}
