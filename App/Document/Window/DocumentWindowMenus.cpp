#include "App/Document/Window/DocumentWindow.h"

#include "App/Art/Paint/CCDict.h"
#include "App/Art/SelectObjectCommand.h"
#include "App/Commands/CommandProcessor.h"
#include "App/Commands/Notices.h"
#include "App/Commands/Paint/DeleteCustomColorsCommand.h"
#include "App/Commands/State/FlagCommands.h"
#include "App/Commands/Transform/AlignCommands.h"
#include "App/Dialog/Export/SequenceExportDialog.h"
#include "App/Dialog/Paint/CustomColorsDialog.h"
#include "App/Dialog/Solids/PrimitiveTool.h"
#include "App/Document/Window/Lenses.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Tools.h"
#include "App/PlugIn/Views/DocumentViewHandlers.h"
#include "App/Scene/ViewModes.h"
#include "App/System/Failure.h"
#include "App/Views/Generators/MappingWindow.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

namespace {

using Document = DocumentWindow;

constexpr int32_t kOwnTopic = 0, kActsInHelpMode = -1;

struct MenuHandler {
    int16_t id;
    void (*run)(Document& document); // null: there is nothing to do
    int32_t topic = kOwnTopic;
};

template<auto make>
void Make(Document& document)
{
    document.DoCommand((document.*make)());
}

template<class Kind, auto... kModes>
void OnScene(Document& document)
{
    document.DoCommand(document.NewCommand<Kind>(*document.scene, kModes...));
}

template<int (CommandProcessor::*step)()>
void StepThroughHistory(Document& document)
{
    if (((*document.commandProcessor).*step)() == kFailOutOfMemory)
        document.owner->NoMemoryAlert();
}

void ChangeSelection(Document& document, SelectObjectCommand::Change change)
{
    document.DoCommand(document.NewCommand<SelectObjectCommand>(document.scene.get(), kModeSelectGroup, change));
}

void ImportArtwork(Document& document)
{
    ChangeSelection(document, SelectObjectCommand::kDeselect);
    document.DoCommand(document.Import());
}

void HideOthers(Document& document)
{
    OnScene<HideObjectsCommand, HideObjectsCommand::kHideOthers>(document);
    document.DoCommand(document.NewCommand<ViewChangeNotice>());
}

void ShowAll(Document& document)
{
    ChangeSelection(document, SelectObjectCommand::kDeselect);
    OnScene<HideObjectsCommand, HideObjectsCommand::kShowAll>(document);
}

// What can't be taken apart is deselected first.
void Ungroup(Document& document)
{
    for (Object3D* const object : document.scene->children) {
        const bool hasParts = object->GetType() == kTypeGGroup || object->GetType() == kTypeArtGObject;
        if (object->IsSelected() && !(hasParts && object->IsFullySelected()))
            object->Select(0, 0);
    }
    document.scene->ChildSelectionChanged(kModeRecount, nullptr);
    document.DoCommand(document.NewCommand<SelectCommand>());
    document.DoCommand(document.NewUngroupCommand());
}

// A sequence is made of all that the selection goes through between the two choices.
void ToggleSequence(Document& document)
{
    constexpr int kSequenceOver = 0;
    if (document.drawMode == kNormalDrawMode) {
        document.scene->accumulatedMatrix.SetIdentity();
        userInterface->ErrorAlert(kErrorSequenceBegun);
        document.SetDrawMode(kSequenceDrawMode);
        document.owner->BroadcastDocumentClosed(kSequenceDrawMode);
    } else {
        SequenceExportDialog::Open(document);
        document.SetDrawMode(kNormalDrawMode);
        document.owner->BroadcastDocumentClosed(kSequenceOver);
    }
}

void EditArtwork(Document& document)
{
    if (Object3D* const placed = document.scene->FindSelectedLeaf(kTypeArtGObject))
        document.OpenArtworkWindow(*placed);
}

template<int32_t kTool>
void CreatePrimitive(Document& document)
{
    PrimitiveTool::AskForSize(kTool, document, document.CenterPoint());
}

constexpr MenuHandler kHandlers[] = {
    {kMenuImport, ImportArtwork},
    {kMenuSave, [](Document& d) { d.Save(); }},
    {kMenuSaveAs, [](Document& d) { d.SaveAs(); }},
    {kMenuExport, [](Document& d) { d.DoCommand(d.Export(0, 0)); }},
    {kMenuRevert, [](Document& d) { d.Revert(); }},
    {kMenuPageSetup, [](Document& d) { d.PageSetup(); }},
    {kMenuPrint, [](Document& d) { d.Print(true, 0); }},
    {kMenuImportColors, [](Document& d) { d.ImportCustomColors(); }},

    {kMenuUndo, StepThroughHistory<&CommandProcessor::Undo>},
    {kMenuRedo, StepThroughHistory<&CommandProcessor::Redo>},
    {kMenuDuplicate, Make<&Document::NewDuplicateCommand>},
    {kMenuClear, Make<&Document::NewClearCommand>},
    {kMenuExportPostScriptView, nullptr, kActsInHelpMode},
    {kMenuSelectAll, Make<&Document::NewSelectAllCommand>},
    {kMenuDeselectAll, Make<&Document::NewDeselectCommand>},
    {kMenuInvertSelection, [](Document& d) { ChangeSelection(d, SelectObjectCommand::kToggle); }},
    {kMenuPreviousSurface, [](Document& d) { d.StepSurfaceSelection(true); }},
    {kMenuNextSurface, [](Document& d) { d.StepSurfaceSelection(false); }},
    {kMenuHideSelection, OnScene<HideObjectsCommand, HideObjectsCommand::kHideSelection>},
    {kMenuHideOthers, HideOthers},
    {kMenuShowSelection, OnScene<HideObjectsCommand, HideObjectsCommand::kShowSelection>, kActsInHelpMode},
    {kMenuShowAll, ShowAll},

    {kMenuTransformAgain, Make<&Document::NewTransformAgainCommand>},
    {kMenuGroup, Make<&Document::NewGroupCommand>},
    {kMenuUngroup, Ungroup},
    {kMenuBringToFront, Make<&Document::NewArrangeCommand26>},
    {kMenuSendToBack, Make<&Document::NewArrangeCommand27>},
    {kMenuLockSelection, OnScene<LockCommand, LockCommand::kSelection>},
    {kMenuLockOthers, OnScene<LockCommand, LockCommand::kOthers>, kActsInHelpMode},
    {kMenuUnlockSelection, OnScene<UnlockCommand, UnlockCommand::kSelection>, kActsInHelpMode},
    {kMenuUnlockAll, OnScene<UnlockCommand, UnlockCommand::kAll>},
    {kMenuSequence, ToggleSequence},
    {kMenuAlignCenters, OnScene<AlignCommand>},
    {kMenuAlignOnAxis, OnScene<AlignAlongAxisCommand2>},
    {kMenuAlignDirections, OnScene<AlignAlongAxisCommand1>},
    {kMenuAlignInPlane, OnScene<AlignAlongAxisCommand3>},

    {kMenuZoomIn, [](Document& d) { d.ZoomIn(d.CenterPoint()); }},
    {kMenuZoomOut, [](Document& d) { d.ZoomOut(d.CenterPoint()); }},
    {kMenuZoomActual, [](Document& d) { d.ZoomActual(false); }},
    {kMenuZoomToFit, [](Document& d) { d.ZoomToFit(); }},
    {kMenuToggleSelectionTool, [](Document& d) { d.ToggleSelectionTool(); }, kActsInHelpMode},
    {kMenuCustomView, nullptr, kActsInHelpMode},

    {kMenuCustomColors, [](Document& d) { CustomColorsDialog::Open(d.owner, d, -1); }},
    {kMenuMapArtwork, [](Document& d) { OpenMappingWindow(d); }},
    {kMenuEditArtwork, EditArtwork},
    {kMenuNewArtwork, [](Document& d) { d.NewArtworkObject(d.CenterPoint(), {}); }},
    {kMenuCreateBox, CreatePrimitive<kBoxTool>, kToolTopicBase + kBoxTool},
    {kMenuCreateCone, CreatePrimitive<kConeTool>, kToolTopicBase + kConeTool},
    {kMenuCreateCylinder, CreatePrimitive<kCylinderTool>, kToolTopicBase + kCylinderTool},
    {kMenuCreateSphere, CreatePrimitive<kSphereTool>, kToolTopicBase + kSphereTool},
};

void RunHandler(Document& document, const MenuHandler& handler)
{
    const int32_t topic = handler.topic == kOwnTopic ? kCommandTopicBase + handler.id : handler.topic;
    const bool isExplained = handler.topic != kActsInHelpMode && document.owner->ExplainInHelpMode(topic);
    if (!isExplained && handler.run)
        handler.run(document);
}

constexpr bool IsWithin(int id, int first, int last)
{
    return id >= first && id <= last;
}

bool IsForObjectWindows(int id)
{
    return IsWithin(id, kMenuCreateOutlines, kMenuReleaseClipGroup) && id != kMenuReverseSurface;
}

} // namespace

bool DocumentWindow::DoMenuCommand(int16_t id)
{
    if (const auto* const handler = std::ranges::find(kHandlers, id, &MenuHandler::id);
        handler != std::end(kHandlers)) {
        RunHandler(*this, *handler);
    } else if (IsWithin(id, kMenuFirstStandardView, kMenuLastStandardView)) {
        if (!owner->ExplainInHelpMode(kCommandTopicBase + id))
            ApplyPreset(lens, StandardViewAngles[id - kMenuFirstStandardView], 0);
    } else if (IsWithin(id, kMenuFirstLens, kMenuCustomLens)) {
        ApplyPreset(kMenuLenses[id - kMenuFirstLens], viewAngles, roll);
    } else if (IsWithin(id, kMenuFirstViewType, kMenuLastViewType)) {
        SelectViewType(id - kMenuFirstViewType);
        owner->BroadcastDocumentClosed(kNormalDrawMode);
    } else {
        return IsForObjectWindows(id) && owner->ExplainInHelpMode(kCommandTopicBase + id);
    }
    return true;
}

// The settings are the program's, whichever window is in front.
void DocumentWindow::DocumentSetup()
{
    owner->DoMenuCommand(kMenuPreferences);
}

void DocumentWindow::ImportCustomColors()
{
    CCDict* const colors = GetColorDictionary();
    FileSpec file;
    FourCharCode type = 0;
    if (!colors || !owner->AskOpenFile(file, type, kOpenDocument, nullptr, true))
        return;
    std::unique_ptr<CCDict> before(colors->Clone());
    if (!before)
        return owner->NoMemoryAlert();
    Command* const undoable = NewCommand<DeleteCustomColorsCommand>(this, *scene->attributeTable, std::move(before),
                                                                    *colors, nullptr, nullptr);
    if (undoable)
        colors->ReadFromDocument(file, type);
    DoCommand(undoable);
}
