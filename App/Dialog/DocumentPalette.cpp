/*
 * Gives a palette its document, or null when another window is current or the scene is missing,
 * and loads values before appearing.
 */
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
    Retarget();
    Appear();
}
