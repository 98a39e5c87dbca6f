#pragma once

#include "PlugIns/Common/PlugInStrings.h"
#include "PlugIns/Common/ViewTypeCall.h"

// What the view types of documents ask of the host.

inline const ZVDefaultViewerSuite& Viewer()
{
    return Host<ZVDefaultViewerSuite>();
}

// The end of a window's view, which the view type keeps with the default viewer's.
template<class OwnedView>
int32_t DisposeView(ZVView* view)
{
    const OwnedView own(static_cast<typename OwnedView::pointer>(Window().GetTypeData(view)));
    if (own) {
        Window().SetTypeData(view, nullptr);
        Viewer().DisposeHandler(view);
    }
    return 1;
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

// The point at which the camera looks, the middle of the pasteboard: in an image of `shown` with so many pixels for
// each of the view's.
inline ZVPoint2D MiddleWithin(ZVView* view, const ZVRect& shown, float scaleX, float scaleY)
{
    const ZVRect pasteboard = PasteboardOf(view);
    return {float(pasteboard.left + pasteboard.right - 2 * shown.left) / 2 * scaleX,
            float(pasteboard.top + pasteboard.bottom - 2 * shown.top) / 2 * scaleY};
}

inline ZVPoint2D PictureShiftOf(ZVView* view)
{
    ZVPoint2D shift;
    Window().GetPictureShift(view, &shift);
    return shift;
}

constexpr PlugInString kHostHasNoMemory = {153, 9};

inline void ShowFailure(PlugInString ofTheHost)
{
    constexpr uint16_t kErrorAlert = 811;
    Host<ZVVDIUtilSuite>().ShowAlert(kErrorAlert, TextOf(ofTheHost, nullptr).c_str(), 1);
}
