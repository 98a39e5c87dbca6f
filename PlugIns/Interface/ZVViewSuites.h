#pragma once

#include "Platform/Gdi/GdiObjects.h"
#include "Platform/User/Windows/Windows.h"
#include "PlugIns/Interface/ZVTypes.h"

// Ways to draw a window. A plug-in registers a view type while it starts; each window then calls the type's procedures
// with its own view. No exception may leave a procedure.
//
// Rectangles and points are pixels of all that the window can show. The client rectangle is the part to which it is
// scrolled, and the port's context draws in the same pixels. The point (x, y) of a document's page is found at
// (left + x * zoom, bottom - y * zoom) of the pasteboard.

using ZVViewProc = int32_t (*)(ZVView* view);
using ZVResizeProc = int32_t (*)(ZVView* view, int32_t width, int32_t height);
using ZVDrawProc = int32_t (*)(ZVView* view, const ZVRect* rect);
using ZVCommandDoneProc = int32_t (*)(ZVView* view, ZVCommand* command);
// What lies under the pixel: of a solid the surface. The point is where it was hit, on the page as ZVCameraSuite's
// ProjectPoint answers it. Its z is what drags measure with, so that what was grabbed stays under the pointer; 0 says
// that none was found, and a drag then measures at the middle of the selection.
using ZVHitTestProc = int32_t (*)(ZVView* view, int32_t x, int32_t y, ZVObject** object, ZVPoint3D* point);
using ZVTrackCommandProc = int32_t (*)(ZVView* view, ZVCommand* command, intptr_t extra);

// Procedures answer other than 0 for success, and one that is null counts as failed: begin with InitViewType. A type
// whose Create fails is left out of the menu; one whose Activate or Draw fails gives way to the wireframe.
struct ViewTypeRecord {
    char name[32];
    void* typeData; // what each window's entry starts with
    ZVViewProc Create;
    ZVViewProc Dispose;
    ZVViewProc Activate;
    ZVViewProc Deactivate;
    ZVResizeProc Resize;
    ZVDrawProc Draw;
    ZVCommandDoneProc CommandDone; // also after Undo and Redo
    ZVHitTestProc HitTest;
    ZVViewProc BeginTracking;
    ZVViewProc EndTracking;
    ZVTrackCommandProc TrackCommand; // one step of a drag, with the command that it builds
    // The picture for exports, which a view without this procedure can't make: what it shows within the rectangle, but
    // for the page's marks, with so many pixels for each of the window's. The world has 32 bits, and is black. Answers
    // 0 for success, 1 without memory, 2 after the user's cancel, and any other number for another failure.
    int32_t (*RenderToPixelWorld)(ZVView* view, const ZVRect* rect, ZVPixelWorld* world, int32_t onlySelected,
                                  float scaleX, float scaleY);
};

constexpr int32_t kZVViewTypeNotAdded = 0x10000000; // what a plug-in's start then answers

// The first argument means nothing. 1, or 0 on failure.
struct ZVViewMgrSuite {
    static constexpr char kName[] = "ZV ViewMgr Interface";
    static constexpr int32_t kVersion = kZVSuiteVersion;

    // With the default viewer's procedures; RenderToPixelWorld stays as it is.
    int32_t (*InitViewType)(const void* reserved, ViewTypeRecord* record, const char* name);
    int32_t (*AddViewer)(const void* reserved, const ViewTypeRecord* record);   // for object windows
    int32_t (*AddViewType)(const void* reserved, const ViewTypeRecord* record); // for documents
};

enum ZVFrameTarget : int32_t { kZVFrameIntoPixelWorld = 0, kZVFrameIntoContext = 1 };

// The host's ready-made view type: it paints the window's artwork, which a render procedure may make first, and keeps
// the selection's marks in a layer that inverts.
struct ZVDefaultViewerSuite {
    static constexpr char kName[] = "ZV DefaultViewer Interface";
    static constexpr int32_t kVersion = kZVSuiteVersion;

    ZVViewProc CreateHandler;
    ZVViewProc DisposeHandler;
    ZVViewProc Activate;
    ZVViewProc Deactivate;
    ZVResizeProc Resize;
    ZVHitTestProc HitTest; // finds nothing
    ZVCommandDoneProc CommandDone;
    ZVDrawProc Draw;
    ZVViewProc BeginTracking;
    ZVViewProc EndTracking;
    ZVTrackCommandProc TrackCommand;
    // What surrounds the pasteboard, the page's marks and the axes, over a picture of the client rectangle: a
    // ZVPixelWorld or a memory context.
    int32_t (*DrawFrameInto)(ZVView* view, const ZVRect* reserved, int32_t frameTarget, void* target);
    ZVViewProc RefreshMarks;
    int32_t (*Present)(ZVView* view, const ZVRect* rect, int32_t force); // the selection's marks, over a fresh picture
    ZVViewProc ClearMarks;
    int32_t (*GetRenderProc)(ZVView* view, ZVDrawProc* procedure);
    int32_t (*SetRenderProc)(ZVView* view, ZVDrawProc procedure);
    int32_t (*ForEachArt)(ZVView* view, ZVVisitor<ZVObject> visit, void* reference); // 1 without art
    int32_t (*AddArt)(ZVView* view, ZVObject* art);
    ZVPixelWorld* (*GetDrawTarget)(ZVView* view); // null is the screen
    int32_t (*SetDrawTarget)(ZVView* view, ZVPixelWorld* world);
};

struct ZVWindowQueries {
    void (*GetClientRect)(ZVView* view, ZVRect* rect);
    void (*GetViewRect)(ZVView* view, ZVRect* rect); // the pasteboard
    void (*GetPageRect)(ZVView* view, ZVRect* rect); // and with its margins
    float (*GetZoom)(ZVView* view);
    WindowHandle (*GetWindowHandle)(ZVView* view);
    DeviceContext (*GetPortDC)(ZVView* view);
    void (*GetScrollOffset)(ZVView* view, ZVPoint* offset);
    void (*SetPortOrigin)(ZVView* view, const ZVPoint* origin);
    void* (*GetTypeData)(ZVView* view); // what the type that is being called keeps for this window
    void (*SetTypeData)(ZVView* view, void* data);
    float (*GetScaleX)(ZVView* view); // 1 for null, as is the next
    float (*GetScaleY)(ZVView* view);
    int32_t (*IsActive)(ZVView* view);
    void (*InvalidateView)(ZVView* view);
    void (*InvalidateRect)(ZVView* view, const ZVRect* rect);
    void (*InvalidateSelection)(ZVView* view, const ZVSelection* selection);
    void (*GetSelectionRect)(ZVView* view, const ZVSelection* selection, ZVRect* rect);
    int32_t (*IsTracking)(ZVView* view);
    // For RenderToPixelWorld, where a picture may begin within a pixel: how far right and down in the world, in its
    // pixels, all is to be drawn.
    void (*GetPictureShift)(ZVView* view, ZVPoint2D* shift);
};

struct ZVArtworkQueries {
    void (*GetShownArt)(ZVView* view, ZVObject** art);
    void (*GetArtRect)(ZVView* view, ZVObject* art, ZVRect* rect);
};

struct ZVSceneQueries {
    void (*GetCamera)(ZVView* view, ZVCamera** camera);
    void (*GetScene)(ZVView* view, ZVObject** scene);
    void (*GetObjectScreenRect)(ZVView* view, ZVObject* object, ZVRect* rect);
};

struct ZVViewTypeSuite {
    static constexpr char kName[] = "ZV ViewType Interface";
    static constexpr int32_t kVersion = kZVSuiteVersion;

    const ZVWindowQueries* window;
    const ZVArtworkQueries* artwork;
    const ZVSceneQueries* scene;
    const void* end = nullptr;
};

enum ZVCopyMode : int16_t { kZVCopy = 0, kZVPaint = 1, kZVInvertWhereBlack = 2, kZVCopyInverted = 3 };

// A picture off the screen. With 32 bits its pixels lie from the top row down, as blue, green, red and 0.
struct ZVPixelWorldSuite {
    static constexpr char kName[] = "ZV PixelWorld Interface";
    static constexpr int32_t kVersion = kZVSuiteVersion;

    ZVPixelWorld* (*NewPixelWorld)(int16_t depth, int16_t width, int16_t height); // black
    void (*DisposePixelWorld)(ZVPixelWorld* world);
    void (*SetClipRect)(ZVPixelWorld* world, const ZVRect* rect);
    void (*GetClipRect)(ZVPixelWorld* world, ZVRect* rect);
    void (*SetOrigin)(ZVPixelWorld* world, int16_t x, int16_t y);
    void (*GetOrigin)(ZVPixelWorld* world, int16_t* x, int16_t* y);
    void (*SetSize)(ZVPixelWorld* world, int16_t width, int16_t height); // the pixels are lost
    void (*GetSize)(ZVPixelWorld* world, int16_t* width, int16_t* height);
    void (*SetBounds)(ZVPixelWorld* world, const ZVRect* rect); // origin and size
    void (*GetBounds)(ZVPixelWorld* world, ZVRect* rect);
    void (*SetUpdateRect)(ZVPixelWorld* world, const ZVRect* rect); // it moves with the origin
    void (*GetUpdateRect)(ZVPixelWorld* world, ZVRect* rect);
    void (*GetDC)(ZVPixelWorld* world, DeviceContext* dc); // while it is drawn on
    void (*GetBits)(ZVPixelWorld* world, uint8_t** bits);
    void (*GetRowBytes)(ZVPixelWorld* world, int32_t* rowBytes);
    // 0, or 1 on failure and for null. A rectangle that is null is the same as the other.
    int32_t (*DrawTo)(ZVPixelWorld* world, DeviceContext dc, int16_t mode, const ZVRect* source, const ZVRect* target);
    void (*BeginDrawing)(ZVPixelWorld* world);
    void (*EndDrawing)(ZVPixelWorld* world);
    void (*Lock)(ZVPixelWorld* world); // these two do nothing
    void (*Unlock)(ZVPixelWorld* world);
    void (*Clear)(ZVPixelWorld* world); // to white
    void (*SetOwner)(ZVPixelWorld* world, int32_t hasPicture);
};
