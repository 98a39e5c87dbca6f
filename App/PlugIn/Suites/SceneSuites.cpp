/*
 * Fills the tables through which plug-ins reach cameras, lights, commands and selections. Entries
 * are made with Slot, which turns the plug-in's pointers into the host's objects and answers the
 * fallback, or null for a pointer result, when something taken by reference is missing. Three
 * lookups at the top go from the application to its current window, from there to the scene, and
 * from a scene to its attribute table; each hands a null on, so callers test just the last result.
 * The document camera and lights are found through these lookups at the time of the call, so they
 * follow the window that is current then.
 */
#include "App/Art/Command.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/Geometry/CountedSelection.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/PlugIn/Suites/HostSuites.h"
#include "App/PlugIn/Suites/Slot.h"
#include "App/Scene/Light.h"
#include "App/Scene/Objects/Scene3D.h"

// Null when there is no application, no current window, or a current window of another kind. The
// resource id is compared first because the static_cast checks nothing itself.
ViewWindow* ActiveDocumentWindow()
{
    Window* const window = application ? application->currentWindow : nullptr;
    return window && window->GetResourceId() == kDocumentWindowId ? static_cast<ViewWindow*>(window) : nullptr;
}

Scene3D* ActiveScene()
{
    return ActiveDocumentWindow() ? ActiveDocumentWindow()->GetScene() : nullptr;
}

// Accepts null so that callers can write AttributesOf(surface.GetScene()) for a surface that is in
// no scene. The scene keeps ownership of the table.
PaintAttributeTable* AttributesOf(const Scene3D* scene)
{
    return scene ? scene->attributeTable.get() : nullptr;
}

// A getter writes through its last argument and leaves it untouched when either pointer is null.
// The names differ from the host's: GetDirection and SetDirection carry the camera's target,
// GetEyeDistance and SetEyeDistance its view size. SetProjection turns perspective on for
// kZVPerspective and off for any other value.
const ZVCameraSuite kZVCamera = {
    .GetPosition = Slot([](const Camera& camera, Vector3& eye) { eye = camera.GetEye(); }),
    .GetDirection = Slot([](const Camera& camera, Vector3& target) { target = camera.GetTarget(); }),
    .GetUp = Slot([](const Camera& camera, Vector3& up) { up = camera.GetUp(); }),
    .GetViewAngle = Slot([](const Camera& camera, float& angle) { angle = camera.GetLensAngle(); }),
    .GetEyeDistance = Slot([](const Camera& camera, float& size) { size = camera.GetViewSize(); }),
    .GetFocalLength = Slot([](const Camera& camera, float& distance) { distance = camera.GetPictureDistance(); }),
    .GetProjection = Slot([](const Camera& camera, int32_t& projection) { projection = camera.IsPerspective(); }),
    .GetHither = Slot([](const Camera& camera, float& near) { near = camera.GetNearDistance(); }),
    .GetYon = Slot([](const Camera& camera, float& far) { far = camera.GetFar(); }),
    .SetPosition = Slot([](Camera& camera, const Vector3& eye) { camera.SetEye(eye); }),
    .SetDirection = Slot([](Camera& camera, const Vector3& target) { camera.SetTarget(target); }),
    .SetUp = Slot([](Camera& camera, const Vector3& up) { camera.SetUp(up); }),
    .SetViewAngle = Slot([](Camera& camera, float angle) { camera.SetLensAngle(angle); }),
    .SetEyeDistance = Slot([](Camera& camera, float size) { camera.SetViewSize(size); }),
    .SetProjection =
        Slot([](Camera& camera, int32_t projection) { camera.SetPerspective(projection == kZVPerspective); }),
    .SetHither = Slot([](Camera& camera, float near) { camera.SetNearDistance(near); }),
    .SetYon = Slot([](Camera& camera, float far) { camera.SetFar(far); }),
    .ProjectPoint = Slot([](const Camera& camera, const Vector3& point, Vector3& onPage) {
        // The copy keeps the input intact when the plug-in passes one vector as both point and
        // onPage.
        return camera.ProjectChecked(Vector3(point), onPage);
    }),
    .WorldToCamera =
        Slot([](const Camera& camera, const Vector3& point, Vector3& inView) { inView = camera.ToViewSpace(point); }),
    .GetDocumentCamera = Slot([] {
        const ViewWindow* const window = ActiveDocumentWindow();
        // The cast relies on a document window's mapping being a CameraMapping. The plug-in gets
        // the address of the mapping's own camera, so the setters above act on the window's view.
        return window ? &static_cast<CameraMapping*>(window->viewMapping)->camera : nullptr;
    }),
};

const ZVLightSuite kZVLight = {
    .GetDirection = Slot([](const Light& light, Vector3& direction) { direction = light.direction; }),
    .GetIntensity = Slot([](const Light& light, float& intensity) { intensity = light.color.x; }),
};

// AddLight passes on the address it was given and makes no copy, so the light has to live as long
// as the list refers to it.
const ZVLightListSuite kZVLightList = {
    .AddLight = Slot([](PtrList<Light>& list, Light& light) { return list.Append(&light); }),
    .GetDocumentLights =
        Slot([]() -> PtrList<Light>* { return ActiveScene() ? ActiveScene()->lights.get() : nullptr; }),
};

// The mask is a template argument because Slot keeps just the type of its lambda and makes a new
// one for each call, so a captured value would have nowhere to stay.
template<uint32_t mask>
static constexpr auto kFlagTest = Slot([](const Command& command) { return command.TestFlags(mask); });

// A null command answers the flag tests with 0, like a command without the flag, and gives null
// for both selections.
const ZVCommandSuite kZVCommand = {
    .HasFlag8 = kFlagTest<kCmdRedrawView>,
    .HasFlag16 = kFlagTest<kCmdObjectsChanged>,
    .HasFlag32 = kFlagTest<kCmdTransformed>,
    .HasFlag64 = kFlagTest<kCmdMaterialsChanged>,
    .HasFlag128 = kFlagTest<kCmdMappingChanged>,
    .HasFlag256 = kFlagTest<kCmdLightsChanged>,
    .HasFlag512 = kFlagTest<kCmdNamesChanged>,
    .HasFlag1024 = kFlagTest<kCmdViewChanged>,
    .HasFlag2048 = kFlagTest<kCmdCopied>,
    .SelectionChanged = Slot([](const Command& command) { return command.SelectionChanged(); }),
    .ChangesObjects = kFlagTest<kCmdAnyDocumentChange>,
    .GetSelectionBefore = Slot([](const Command& command) -> Selection* { return command.GetBefore(); }),
    .GetSelectionAfter = Slot([](const Command& command) -> Selection* { return command.GetAfter(); }),
    .HasFlag4096 = kFlagTest<kCmdDocumentChanged>,
    .HasFlag8192 = kFlagTest<kCmdRearranged>,
    .GetCommandID = Slot([](const Command& command) { return command.GetNameId(); }),
};

static int VisitSelection(const Selection& selection, ZVVisitor<const ZVSelectionState> visit, void* reference)
{
    // Visitor and reference travel together through the single data pointer of ForEach. The pair
    // lives in this frame, so its address must not be kept after the return.
    std::pair call(visit, reference);
    // Captures nothing, so that it can become a plain function pointer; decltype(call) names the
    // type without using the variable.
    const auto passOn = [](const SelectionState& entry, void* data) {
        const auto& [visitor, word] = *static_cast<decltype(call)*>(data);
        return visitor(ToFace(&entry), word);
    };
    return selection.ForEach(passOn, &call);
}

const ZVSelectionSuite kZVSelection = {
    .ForEach = Slot<1>([](const Selection& selection, ZVVisitor<const ZVSelectionState> visit, void* reference) {
        // Without a visitor the answer is 1, the same as the fallback for a null selection.
        return visit ? VisitSelection(selection, visit, reference) : 1;
    }),
};

// A null entry answers 0 to HasNoChildren, as an entry with children does.
const ZVSelectionStateSuite kZVSelectionState = {
    .HasNoChildren = Slot([](const SelectionState& entry) { return !entry.children; }),
    .GetObject = kGetter<SelectionState, &SelectionState::object>,
    .GetBounds2D = Slot([](const SelectionState& entry, Rect2D& box) {
        // Both corners are converted separately, the box's minimum first.
        box = {Point2DFromPoint3D(entry.bounds.min), Point2DFromPoint3D(entry.bounds.max)};
    }),
    .GetBounds3D = Slot([](const SelectionState& entry, BBox3D& box) { box = entry.bounds; }),
};
