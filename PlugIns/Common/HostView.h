#pragma once

#include "PlugIns/Common/PlugInStrings.h"
#include "PlugIns/Common/ViewTypeCall.h"

// What the view types of documents ask of the host.

inline const ZVDefaultViewerSuite& Viewer()
{
    return Host<ZVDefaultViewerSuite>();
}

inline ZVObject* SceneOf(ZVView* view)
{
    ZVObject* scene = nullptr;
    Host<ZVViewTypeSuite>().scene->GetScene(view, &scene);
    return scene;
}

inline ZVCamera* CameraOf(ZVView* view)
{
    ZVCamera* camera = nullptr;
    Host<ZVViewTypeSuite>().scene->GetCamera(view, &camera);
    return camera;
}

inline ZVRect PasteboardOf(ZVView* view)
{
    ZVRect rect;
    Window().GetViewRect(view, &rect);
    return rect;
}

constexpr PlugInString kHostHasNoMemory = {153, 9};

inline void ShowFailure(PlugInString ofTheHost)
{
    constexpr uint16_t kErrorAlert = 811;
    Host<ZVVDIUtilSuite>().ShowAlert(kErrorAlert, TextOf(ofTheHost, nullptr).c_str(), 1);
}
