/*
 * Builds, titles, closes and destroys a document's window, and keeps its camera, view type and
 * view bar in step. CreateViewContents must succeed before the camera or the scene is used, since
 * GetCamera and SetDrawMode go through pointers that are null until then. Camera changes pass
 * through ApplyCameraSettings, which marks the artwork as outdated and refreshes the controls that
 * show the view. Windows opened on the document's objects are found through the owner, and are
 * dealt with before the document itself closes.
 */
#include "App/Document/Window/DocumentWindow.h"

#include "App/Commands/Notices.h"
#include "App/Commands/Workspace.h"
#include "App/Dialog/Bars/DocumentViewBar.h"
#include "App/Document/Window/NewScene.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Drawing/DrawingPort.h"
#include "App/Framework/Services/Cursors.h"
#include "App/PlugIn/Views/DocumentViewHandlers.h"
#include "App/System/ScopedValue.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

namespace {

constexpr float kNearDistance = 50;
constexpr Vector3 kFirstLightDirection = {0.15f, 0.65f, -0.75f};

Matrix4 LightMatrixOf(const Camera& camera)
{
    // Directions have no place, so the translation in elements 12 to 14 is cleared before the
    // inversion. For a pure rotation, inverting and transposing cancel out; a scale of 2 would
    // come out as 0.5.
    Matrix4 matrix = camera.GetViewMatrix();
    matrix.m[12] = matrix.m[13] = matrix.m[14] = 0;
    matrix.Invert();
    matrix.Transpose();
    return matrix;
}

} // namespace

DocumentWindow::DocumentWindow(Application* owner, WindowKindCode kindCode)
    : EditorWindow(owner, kindCode),
      viewAngles(preferences.viewAngles)
{
}

DocumentWindow::~DocumentWindow()
{
    // The order matters: the object windows go first, then the undo commands, and the scene last.
    // ClearUndo is called by its base class name, which passes over this class's own override. The
    // inner block ends the busy cursor before the arrow is set.
    CloseObjectWindows();
    {
        const BusyCursorGuard busy;
        ViewWindow::ClearUndo(); // while what the commands work on is still there
        viewHandlers.reset();
        artwork.reset();
        scene.reset();
    }
    SetCursorById(kCursorArrow);
}

bool DocumentWindow::CreateViewContents(WindowHandle view)
{
    if (!ViewWindow::CreateViewContents(view))
        return false;
    // cameraMapping owns the object and viewMapping merely points to it. It has to exist before
    // the calls of GetCamera below, which dereference it.
    cameraMapping.reset(new CameraMapping(viewPort.get(), Camera()));
    viewMapping = cameraMapping.get();
    scene = NewLitScene(kFirstLightDirection);
    if (!cameraMapping || !scene)
        return false;

    cameraMapping->SetPageRect({0, 0}, {static_cast<float>(pasteboardWidth), static_cast<float>(pasteboardHeight)});
    GetCamera().SetViewSize(static_cast<float>(pasteboardWidth));
    GetCamera().SetNearDistance(kNearDistance);
    // Brings the camera to the members' starting values: the angles from the preferences, with the
    // default lens and roll.
    ApplyCameraSettings(lens, viewAngles, roll);

    viewHandlers.reset(new DocumentViewHandlers);
    if (!viewHandlers || !viewHandlers->Init(*this) || !dragDrop.Register(view))
        return false;
    if (bar) // it was there before the view types
        bar->SetModePopup();
    ShowSelectionSummary();
    return true;
}

void DocumentWindow::SetTitle(const std::string& name)
{
    ViewWindow::SetTitle(name);
    owner->ForEachWindow(this, [](ViewWindow& objectWindow) {
        objectWindow.UpdateTitle();
        return 0;
    });
    workspace->RefreshPalette(FollowingPalette::kObjects);
}

// --- Saving and closing. The windows of objects are asked first what they have to apply, and stay open until the
// document closes: the user may still think better of it.

bool DocumentWindow::Close()
{
    if (!AskObjectWindows())
        return false;
    // Holds while the base class closes the window, so that an AskObjectWindows reached from there
    // answers true at once and the user is not asked twice.
    const ScopedValue asked(haveObjectWindowsAsked, true);
    return ViewWindow::Close();
}

void DocumentWindow::CloseObjectWindows()
{
    owner->ForEachWindow(this, [this](ViewWindow& window) {
        owner->RemoveWindow(&window);
        return 0;
    });
    owner->BroadcastDocumentChanged();
}

bool DocumentWindow::AskObjectWindows()
{
    if (haveObjectWindowsAsked)
        return true;
    // Asking may bring other windows to the front. The earlier one is put back if it is still
    // listed; until that is known its pointer is compared and looked up, but not followed.
    Window* const front = owner->currentWindow;
    const bool isRefused = owner->ForEachWindow(this, [](ViewWindow& window) { return !window.Close(); });
    if (front && front != owner->currentWindow && owner->IsListed(front))
        owner->BringToFront(*front);
    return !isRefused;
}

// --- Rendered artwork

ArtList* DocumentWindow::NewArtList()
{
    if (!artwork)
        artwork.reset(new ArtList);
    return artwork.get();
}

// --- The view type

ViewHandlerAdapter* DocumentWindow::GetViewHandlers()
{
    return viewHandlers.get();
}

std::string DocumentWindow::ViewTypeName() const
{
    // Before the handlers exist the name is empty, and IsViewType answers false for every name.
    return viewHandlers ? viewHandlers->ActiveName() : std::string();
}

bool DocumentWindow::IsViewType(int name) const
{
    return viewHandlers && viewHandlers->IsNamed(viewHandlers->ActiveIndex(), name);
}

bool DocumentWindow::IsVectorViewType() const
{
    return IsViewType(kViewNameWireframe) || IsViewType(kViewNameVector) || IsViewType(kViewNameSpare);
}

bool IsPostScriptViewType(const DocumentWindow& window)
{
    return window.ViewTypeName() == "PostScript";
}

Dialog* DocumentWindow::CreateViewBar()
{
    // The window owns the bar; the caller gets a plain pointer, which is valid until the bar is
    // replaced or the window goes.
    bar.reset(new DocumentViewBar(owner, *this));
    return bar.get();
}

Dialog* DocumentWindow::GetViewBar() const
{
    return bar.get();
}

void DocumentWindow::SetDrawMode(int mode)
{
    ViewWindow::SetDrawMode(mode);
    scene->SetInSequence(mode == kSequenceDrawMode);
    if (bar)
        bar->SetModePopup();
}

void DocumentWindow::ReapplyViewType()
{
    SelectViewType(viewHandlers->FallbackIndex());
}

// --- The camera

void DocumentWindow::ApplyCameraSettings(float newLens, ViewAngles angles, float newRoll)
{
    Camera& camera = GetCamera();
    // The members and the camera take the same values together. The light matrix is derived from
    // the view matrix, so it has to wait until ApplyViewAngles has run.
    camera.SetViewAngles(viewAngles = angles);
    camera.SetRoll(roll = newRoll);
    camera.SetLens(lens = newLens);
    camera.ApplyViewAngles();
    lightMatrix = LightMatrixOf(camera);
    needsRender = true;
    axesRect.reset();

    if (bar) {
        bar->SetViewPopup(viewAngles, roll);
        bar->SetLensPopup(lens);
    }
    workspace->RefreshPalette(FollowingPalette::kViewRotate);
    workspace->RefreshPalette(FollowingPalette::kLight);
    FlushView();
}

void DocumentWindow::ApplyPreset(float newLens, ViewAngles angles, float newRoll)
{
    // The custom lens is resolved before the comparison, because `lens` holds the resolved angle.
    // If that is 35 and `lens` is 35 already, with the same angles and roll, nothing happens: the
    // document gets no command and is not marked as changed.
    if (newLens == kCustomLens)
        newLens = GetCamera().GetCustomLens();
    if (newLens == lens && angles.horizontal == viewAngles.horizontal && angles.vertical == viewAngles.vertical &&
        newRoll == roll)
        return;
    ApplyCameraSettings(newLens, angles, newRoll);
    DoCommand(NewCommand<DocumentMarkCommand>());
    SetChanged();
    owner->RefreshMappingWindows(this);
}
