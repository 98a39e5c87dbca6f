/*
 * Renders a document's scene into artwork that its window can draw. RunDocumentOperation drops the
 * old artwork, may ask about paint that shading cannot change, and then renders behind a progress
 * dialog inside a FailureTrap. Preferences and the render level together decide the flags for the
 * renderer. The window receives the new art and its attribute table at the very end, so a
 * cancelled or failed run leaves it without artwork and still marked for rendering if it was so
 * before.
 */
#include "App/Document/Window/DocumentWindow.h"

#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Dialogs/Progress.h"
#include "App/Framework/Drawing/DrawingPort.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/Cursors.h"
#include "App/Framework/Services/Input.h"
#include "App/Render/GScnRndr.h"
#include "App/Render/RenderFlags.h"
#include "App/Render/RenderPreferences.h"
#include "App/Render/Shading/ShadeContext.h"
#include "App/System/Failure.h"
#include "App/System/Flags.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

namespace {

// The full level is shaded in any case, the draft level when operationSetting is not 0.
bool IsShaded(RenderLevel level)
{
    return level == kFullRenderLevel || preferences.operationSetting != 0;
}

uint32_t PreviewFlags(RenderLevel level)
{
    // A draft with operationSetting 0 gets kRenderFlat and no kRenderDraftSteps; with 1 it gets
    // kRenderShade, kRenderPreview and kRenderDraftSteps. Note that kRenderCullBack is set when
    // renderFlag is off.
    uint32_t flags = IsShaded(level) ? kRenderShade | kRenderPreview : kRenderFlat;
    SetFlag(flags, kRenderDraftSteps, level == kDraftRenderLevel && IsShaded(level));
    SetFlag(flags, kRenderDropListB, level == kFullRenderLevel && preferences.renderOptionC);
    SetFlag(flags, kRenderCullBack, !preferences.renderFlag);
    SetFlag(flags, kRenderPatchLines, preferences.renderOptionA);
    SetFlag(flags, kRenderOption, preferences.renderOptionB);
    return flags;
}

// The light makes no difference to it.
bool LooksFlat(const PaintAttribute& paint)
{
    ColorValue lit = paint.fillColor, unlit = paint.shadeColor;
    if (paint.GetShader() != kShadeDiffuse || lit.kind == kColorNone || unlit.kind == kColorNone)
        return false;
    // Both are brought to process colors before the comparison, so that the same color given in
    // two kinds still counts as equal.
    lit.ToProcess();
    unlit.ToProcess();
    return lit.Equals(unlit);
}

// Runs inside a FailureTrap; the window gets nothing until all is done.
void RenderPreview(DocumentWindow& window)
{
    Scene3D& scene = *window.scene;
    DefaultBlendSteps = preferences.renderSetting;
    ShadeContext shading;
    shading.SetupLights(*scene.lights, &window.lightMatrix);
    shading.SetAttrList(scene.attributeTable.get(), false);

    auto art = std::make_unique<ArtList>();
    // The renderer gets a copy of the table to work on, which then belongs to the window along
    // with the art. The scene's own table stays as the source for the shading.
    std::unique_ptr<PaintAttributeTable> attributes(scene.attributeTable->Clone());
    GScnRndr(scene, window.GetCamera(), PreviewFlags(window.renderLevel), shading, *art, *attributes);
    if (preferences.renderOptionExtra) {
        ProgressSetMessage(kProgressMessageFinishing);
        art->ExpandGroups();
    }
    window.artwork = std::move(art);
    window.artworkAttributes = std::move(attributes);
}

// Without a dialog to cancel it with, it counts as cancelled.
int RenderWithProgress(DocumentWindow& window)
{
    const BusyCursorGuard busy;
    const ProgressScope progress(kProgressMessageRendering, kFirstProgressTotal);
    if (!IsProgressShown())
        return kFailUserCancel;
    window.owner->RedrawMarkedWindows();
    return FailureTrap::Run([&window] { RenderPreview(window); });
}

} // namespace

// Gathers the attribute indexes that the visible solids use, then tests those entries of the
// table. When CollectAttrIndexes answers true the visit stops, and the result is false without a
// look at any paint.
bool HasFlatShadedAttribute(Scene3D& scene, bool selectedOnly)
{
    IntList used;
    const auto collect = [&](Object3D& object) {
        const bool isSolid = object.GetType() == kTypeGObject;
        return isSolid && object.CollectAttrIndexes(used, selectedOnly) ? kVisitStop : kVisitParts;
    };
    if (scene.Visit(collect, {.onlySelected = selectedOnly, .skipHidden = true}) == kVisitStop)
        return false;
    const PaintAttributeTable& table = *scene.attributeTable;
    std::vector<bool> isSeen(table.Count());
    for (const int32_t index : used) {
        // The range is tested before isSeen is read with the index. With 5 entries and the indexes
        // 3, 3, -1 and 7, entry 3 is tested once and the others are skipped.
        if (index < 0 || index >= table.Count() || isSeen[index])
            continue;
        if (LooksFlat(table[index]))
            return true;
        isSeen[index] = true;
    }
    return false;
}

bool RunDocumentOperation(DocumentWindow& window)
{
    if (!window.scene || window.scene->children.IsEmpty()) {
        window.viewPort->InvalidateContent(window.GetClientRect());
        return true;
    }
    window.FreeArtwork();
    window.artworkAttributes.reset();
    // The walk through the scene comes last, after the cheap tests. A yes is remembered in
    // mayLookFlat; after a no the question comes again next time.
    if (!window.mayLookFlat && IsShaded(window.renderLevel) && HasFlatShadedAttribute(*window.scene, false)) {
        if (!ConfirmAlert(kAskRenderFlatShaded))
            return false;
        window.mayLookFlat = true;
    }

    if (const int failure = RenderWithProgress(window)) {
        // Puts back what an interrupted render may leave behind. A cancel gets no alert, while any
        // other failure is told as a lack of memory.
        SetCursorById(kCursorArrow);
        window.GetCamera().ResetModelMatrix();
        plugInProgressSwitch = false;
        if (failure != kFailUserCancel)
            window.owner->NoMemoryAlert();
        return false;
    }
    if (preferences.beepWhenDone)
        MessageBeep0();
    window.needsRender = false;
    return true;
}
