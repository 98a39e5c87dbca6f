#include "App/Shell/MainApplication.h"

#include "App/Document/Clipboard/Clipboard.h"
#include "App/Document/Window/DocumentWindow.h"

ViewWindow* MainApplication::NewDocument()
{
    return new DocumentWindow(this, kFileTypeZV3D);
}

void MainApplication::ExportClipboard()
{
    if (clipboard && clipboard->IsChanged())
        clipboard->ExportSystem();
}

// What the user has copied here since the last exchange is newer.
void MainApplication::ImportClipboard()
{
    if (!clipboard || clipboard->IsChanged() || !clipboard->IsSystemTagGone())
        return;
    clipboard->ImportSystem();
    EnableMenuCommands(); // a menu may be open
}
