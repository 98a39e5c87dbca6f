/*
 * Connects the lower layers to the running program through global pointers and replaceable
 * functions. The constructor points them at the adapters defined here and at functions of the
 * dialogs; the destructor puts neutral objects back behind the pointers and removes the functions
 * that look at the current window. The adapters keep no state of their own but pass each call on
 * to the program's functions, its preferences or the application. Those that use the application
 * need it to exist when they are called.
 */
#include "App/Shell/ProgramServices.h"

#include "App/Art/Lists/ArtList.h"
#include "App/Art/Paint/CCDict.h"
#include "App/Art/UserInterface.h"
#include "App/Dialog/Export/ExportOptionsDialog.h"
#include "App/Dialog/Export/RasterSizeDialog.h"
#include "App/Dialog/Paint/ColorPalette.h"
#include "App/Dialog/Solids/GeneratorEditors.h"
#include "App/Dialog/Transform/PaletteReadout.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/DataFiles.h"
#include "App/Framework/Application/Preferences.h"
#include "App/Framework/Dialogs/Progress.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/Cursors.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/Framework/Windows/ViewWindow.h"
#include "App/PlanarMap/PlanarMapRuns.h"
#include "App/Render/RenderPreferences.h"
#include "App/Scene/Objects/Scene3D.h"
#include "App/Scene/ScenePreferences.h"
#include "App/Scene/Solids/CapNotices.h"
#include "App/Shell/Palettes/SplashWindow.h"
#include "App/Shell/ProgramWorkspace.h"
#include "Resources/StringIds.h"

namespace {

// Passes each request on to the program. The leading :: matters where a method has the same name
// as the function it calls: without it the method would call itself without end.
class ProgramInterface : public UserInterface {
public:
    bool ProgressPollCancel() override { return ::ProgressPollCancel(); }
    int32_t ProgressGetValue() override { return ::ProgressGetValue(); }
    void ProgressSetValue(int32_t value) override { ::ProgressSetValue(value); }
    void ProgressAdd(int32_t steps) override { ::ProgressAdd(steps); }
    void ProgressSetTotal(int32_t total) override { ::ProgressSetTotal(total); }
    void ProgressSetMessage(int message) override { ::ProgressSetMessage(message); }
    void ProgressSetMessageDirect(int message, int32_t total) override { ProgressSetPhase(message, total); }

    void BeginBusyCursor() override { ::BeginBusyCursor(); }
    void SpinBusyCursor() override { ::SpinBusyCursor(); }
    void EndBusyCursor() override { ::EndBusyCursor(); }
    void SplashStage(int stage, const char* text) override { ::SplashStage(stage, text); }

    bool Confirm(int question) override { return ConfirmAlert(question); }
    void ErrorAlert(int error) override { ::ErrorAlert(error); }
    // The number selects a string within the group of failures, while ErrorAlert above hands its
    // number on alone.
    void FailureAlert(int failure) override { application->ErrorAlert(kStringsFailures, failure); }
    void NoMemoryAlert() override { application->NoMemoryAlert(); }
    std::string LoadUIString(int group, int index) override { return ::LoadUIString(group, index); }

    std::string UserColorsPath() override { return dataFiles.userColors.FileSystemName(); }
    std::string FactoryColorsPath() override { return dataFiles.programColors.FileSystemName(); }
    void RefreshCustomColors() override { ColorPalette::RefreshCustomColors(); }
};

// Reads the preferences at every question, so a changed setting holds from the next question on
// without any notice to the scene.
class UserScenePreferences : public ScenePreferences {
public:
    bool DrawsMappedArt() const override { return preferences.drawOption; }
    bool WantsInnerPatchLines() const override { return preferences.renderOptionA; }
};

// Global pointers refer to these without owning them, so they must outlast the services and can't
// be locals of the constructor.
ProgramInterface programInterface;
UserScenePreferences userScenePreferences;
ProgramWorkspace programWorkspace;

RenderPreferences UserRenderPreferences()
{
    // Built anew for each call, so a caller holds a snapshot that later changes of the preferences
    // don't touch. The comparisons with 0 make the conversion to bool explicit, as braces reject a
    // narrowing one. The names differ on the two sides: renderOptionA becomes patchLines here and
    // also answers WantsInnerPatchLines.
    return {.patchLines = preferences.renderOptionA != 0,
            .renderOption = preferences.renderOptionB != 0,
            .keepBackFaces = preferences.renderFlag != 0,
            .shadeMappedArt = preferences.renderOptionC != 0,
            .prefKeepCurvesRaw = preferences.renderOptionExtra != 0,
            .prefFineShading = preferences.meshOption != 0,
            .blendSteps = preferences.renderSetting,
            .draftSteps = preferences.operationSetting};
}

const PaintAttributeTable* AttributesOfObjectWindow()
{
    // Null unless the current window is an object window, so a document in front gives no table
    // here.
    ViewWindow* const view = AsViewWindow(application->currentWindow);
    return view && view->GetResourceId() == kObjectWindowId ? view->GetArtworkAttributes() : nullptr;
}

PaintAttributeTable* AttributesOfDocument()
{
    ViewWindow* const view = AsViewWindow(application->currentWindow);
    const Scene3D* const scene = view ? view->GetScene() : nullptr;
    // Lent from the scene, which keeps owning the table. Null when the current window is no view
    // or its view has no scene.
    return scene ? scene->attributeTable.get() : nullptr;
}

void FollowChangedColors(DocumentWindow* document, const CCDict&)
{
    // The color palette and the views are refreshed even without a document; only the rendering
    // needs one. RefreshPaintedViews then matches the views whose own document is null.
    workspace->RefreshPalette(FollowingPalette::kColor);
    workspace->RefreshPaintedViews(document);
    if (document)
        document->RenderAgain();
}

} // namespace

ProgramServices::ProgramServices()
{
    userInterface = &programInterface;
    scenePreferences = &userScenePreferences;
    // One object serves as both the workspace and the windows of the scene, so both pointers must
    // be replaced together.
    workspace = &programWorkspace;
    sceneWindows = &programWorkspace;
    // Made when the first ProgramServices is constructed and kept until the program ends, so the
    // pointer to it outlives this constructor.
    static PaletteReadout readout;
    dragReadout = &readout;
    GetRenderPreferences = UserRenderPreferences;
    GetShownAttributes = AttributesOfObjectWindow;
    GetActiveAttributes = AttributesOfDocument;
    ShowChangedColors = FollowChangedColors;
    EditorOfGenerator = FindEditorOfGenerator;
    AskExportOptions = ExportOptionsDialog::Run;
    AskPictureSize = RasterSizeDialog::Run;
    // Asks through the pointer rather than the program's function, so it follows whichever
    // interface is installed at the time of the call.
    HasUserCancelled = [] { return userInterface->ProgressPollCancel(); };
    // Captures nothing and looks up the application only when called; what TrimAllUndo returns is
    // the answer of the procedure.
    SetPurgeProcedure([] { return application->TrimAllUndo(); });
}

ProgramServices::~ProgramServices()
{
    // Neutral objects instead of null let code that runs later keep using these pointers without a
    // test.
    userInterface = &nobody;
    scenePreferences = &plainScenePreferences;
    workspace = &emptyWorkspace;
    sceneWindows = &noSceneWindows;
    dragReadout = &noDragReadout;
    GetRenderPreferences = [] { return RenderPreferences(); };
    // From here on these are null and must be tested before a call, unlike GetRenderPreferences
    // and HasUserCancelled, which stay callable with plain answers.
    GetShownAttributes = nullptr;
    GetActiveAttributes = nullptr;
    ShowChangedColors = nullptr;
    EditorOfGenerator = nullptr;
    HasUserCancelled = [] { return false; };
    SetPurgeProcedure(nullptr);
}
