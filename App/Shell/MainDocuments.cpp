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

void MainApplication::ImportClipboard()
{
    if (clipboard && clipboard->IsSystemTagGone())
        clipboard->ImportSystem();
}
