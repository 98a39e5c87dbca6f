#include "App/Shell/MainApplication.h"

#include "App/Document/Window/DocumentWindow.h"

ViewWindow* MainApplication::NewDocument()
{
    return new DocumentWindow(this, kFileTypeZV3D);
}
