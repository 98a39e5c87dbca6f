/*
 * Renders a window's scene into a new list of art. RenderSceneToArt chooses the attribute table
 * and runs the work in a FailureTrap; Render turns the preferences into flags, sets up the shading
 * and calls GScnRndr. The pieces it gets are then moved one by one into the list for the caller,
 * and those that stem from selected objects are marked as selected on the way.
 */
#include "App/Render/RenderDriver.h"

#include "App/Art/Groups/ArtComplex.h"
#include "App/Art/UserInterface.h"
#include "App/Geometry/Contour/Segment2D.h"
#include "App/Geometry/View/Camera.h"
#include "App/Render/GScnRndr.h"
#include "App/Render/RenderFlags.h"
#include "App/Render/RenderPreferences.h"
#include "App/Render/Shading/ShadeContext.h"
#include "App/Scene/Objects/Scene3D.h"
#include "App/System/Failure.h"
#include "App/System/Flags.h"

namespace {

uint32_t ChooseFlags(const RenderPreferences& preferences, bool isShaded, bool selectedOnly)
{
    // Dropping list B and culling depend on shading as well as on their preference, so an outline
    // render has neither.
    uint32_t flags = isShaded ? kRenderShade | kRenderPreview : kRenderOutline;
    SetFlag(flags, kRenderDropListB, isShaded && preferences.shadeMappedArt);
    SetFlag(flags, kRenderCullBack, isShaded && !preferences.keepBackFaces);
    SetFlag(flags, kRenderPatchLines, preferences.patchLines);
    SetFlag(flags, kRenderOption, preferences.renderOption);
    SetFlag(flags, kRenderSelectedOnly, selectedOnly);
    return flags;
}

std::unique_ptr<ArtList> Render(RenderWindow& window, PaintAttributeTable& attributes, bool selectedOnly)
{
    const RenderPreferences preferences = GetRenderPreferences();
    // This is a global and keeps its value after the render.
    DefaultBlendSteps = preferences.blendSteps;
    Scene3D& scene = window.GetRenderScene();
    ShadeContext shading;
    if (scene.lights)
        shading.SetupLights(*scene.lights, &window.GetLightMatrix());
    shading.SetAttrList(scene.attributeTable.get(), false);

    ArtList rendered;
    GScnRndr(scene, window.GetRenderCamera(), ChooseFlags(preferences, window.ShowsRenderedArt(), selectedOnly),
             shading, rendered, attributes);
    if (preferences.prefKeepCurvesRaw)
        rendered.ExpandGroups();
    rendered.SelectAll(false);

    std::unique_ptr<ArtList> kept(new ArtList);
    while (!rendered.IsEmpty()) {
        std::unique_ptr<Art> art(rendered.PopFront());
        art->parent = nullptr;
        // Marking comes first in the condition because it has to happen even when everything is
        // kept; the other way round, || would skip it. Art that isn't kept is destroyed at the end
        // of its turn.
        if (MarkSelectedPathArt(*art) || !selectedOnly)
            kept->AppendNew(art.release());
    }
    return kept;
}

} // namespace

ArtList* RenderSceneToArt(RenderWindow& window, bool selectedOnly)
{
    ArtList* art = nullptr;
    const int failure = FailureTrap::Run([&] {
        const BusyCursorGuard busy;
        // A window without attributes is rendered with a copy of the scene's table. It receives
        // the copy only once Render has come through, so a failure leaves it without one.
        std::unique_ptr<PaintAttributeTable> firstTable;
        if (!window.GetRenderAttributes())
            firstTable.reset(window.GetRenderScene().attributeTable->Clone());
        art = Render(window, firstTable ? *firstTable : *window.GetRenderAttributes(), selectedOnly).release();
        if (firstTable)
            window.SetRenderAttributes(firstTable.release());
    });
    if (failure == kFailNone)
        return art;

    window.RenderFailed();
    // The render may have broken off while the matrix of an object was set on the camera.
    window.GetRenderCamera().ResetModelMatrix();
    // Every failure except the user's own cancelling is reported as a lack of memory.
    if (failure != kFailUserCancel)
        userInterface->NoMemoryAlert();
    return nullptr;
}

bool MarkSelectedPathArt(Art& rendered)
{
    bool isMarked = false;
    const auto mark = [&isMarked](Art& path) {
        // One path is enough: the first whose hit target is selected gets marked, and isMarked
        // makes the others pass untouched.
        if (!isMarked && path.hitTarget && path.hitTarget->IsSelected()) {
            isMarked = true;
            path.Select(kSelectAll, 0);
            path.ChildSelectionChanged(kSelectSegment, nullptr);
        }
        return 0;
    };
    rendered.ForEachOfType(mark, kTypeArtPath);
    return isMarked;
}
