/*
 * Carries out the menu commands of a document window. DoMenuCommand first takes the ranges of
 * lenses and standard views, whose ids serve as indexes, then tries the handler table, then the
 * base class, and last explains commands that belong to the windows of objects. The handlers get
 * the document as their one argument and keep no state of their own.
 */
#include "App/Document/Window/DocumentWindow.h"

#include "App/Art/Paint/CCDict.h"
#include "App/Commands/Notices.h"
#include "App/Commands/Structure/UngroupCommand.h"
#include "App/Commands/Structure/WholeObjects.h"
#include "App/Dialog/Export/SequenceExportDialog.h"
#include "App/Dialog/Paint/CustomColorsDialog.h"
#include "App/Dialog/Paint/CustomColorsEdit.h"
#include "App/Dialog/Solids/PrimitiveTool.h"
#include "App/Document/Window/Lenses.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Tools.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Scene/ViewModes.h"
#include "App/Views/Editor/MenuHandler.h"
#include "App/Views/Generators/MappingWindow.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

namespace {

using Document = DocumentWindow;

void ImportArtwork(Document& document)
{
    // The deselection is carried out before Import is called, so that the new command is made with
    // nothing selected.
    document.DoCommand(document.NewDeselectCommand());
    document.DoCommand(document.Import());
}

// What can't be taken apart is deselected first.
void Ungroup(Document& document)
{
    // Objects are deselected one by one here. The scene therefore recounts once after the loop,
    // and a SelectCommand reports the change before the ungrouping command is made from what is
    // left.
    for (Object3D* const object : document.scene->children)
        if (object->IsSelected() && !(IsTakenWhole(*object) && CanBeTakenApart(*object)))
            object->Select(0, 0);
    document.scene->ChildSelectionChanged(kModeRecount, nullptr);
    document.DoCommand(document.NewCommand<SelectCommand>());
    document.DoCommand(document.NewUngroupCommand());
}

// A sequence is made of all that the selection goes through between the two choices.
void ToggleSequence(Document& document)
{
    constexpr int kSequenceOver = 0;
    // The first choice begins a sequence and the second ends it. The dialog is opened while the
    // sequence mode still holds; after that the mode is set back and the other windows are told
    // with a 0.
    if (document.drawMode == kNormalDrawMode) {
        NoteAlert(kErrorSequenceBegun);
        document.SetDrawMode(kSequenceDrawMode);
        document.owner->BroadcastDocumentClosed(kSequenceDrawMode);
    } else {
        SequenceExportDialog::Open(document);
        document.SetDrawMode(kNormalDrawMode);
        document.owner->BroadcastDocumentClosed(kSequenceOver);
    }
}

void Save(Document& document)
{
    // The menu item stays enabled during a sequence, so saving has to be turned down here, with a
    // notice that says why.
    if (document.drawMode == kSequenceDrawMode)
        NoteAlert(kErrorSaveInSequence);
    else
        document.Save();
}

void OpenObjectWindow(Document& document)
{
    if (Object3D* const placed = document.scene->FindSelectedLeaf(kTypeArtGObject))
        document.OpenArtworkWindow(*placed);
}

// With the tool as a template argument each instance takes just the document, as the table
// demands.
template<int32_t kTool>
void CreatePrimitive(Document& document)
{
    PrimitiveTool::AskForSize(kTool, document, document.CenterPoint());
}

// The rows for primitives name a help topic counted from the tool, not from the command id.
constexpr MenuHandler<Document> kHandlers[] = {
    {kMenuImport, ImportArtwork},
    {kMenuSave, Save},
    {kMenuSaveAs, [](Document& d) { d.SaveAs(); }},
    {kMenuRevert, [](Document& d) { d.Revert(); }},
    {kMenuImportColors, [](Document& d) { d.ImportCustomColors(); }},

    {kMenuExportPostScriptView, nullptr, kActsInHelpMode},
    {kMenuPreviousSurface, [](Document& d) { d.StepSurfaceSelection(true); }},
    {kMenuNextSurface, [](Document& d) { d.StepSurfaceSelection(false); }},
    {kMenuUngroup, Ungroup},
    {kMenuSequence, ToggleSequence},
    {kMenuCustomView, nullptr, kActsInHelpMode},

    {kMenuCustomColors, [](Document& d) { d.OpenCustomColors(); }},
    {kMenuMapArtwork, [](Document& d) { OpenMappingWindow(d); }},
    {kMenuEditArtwork, OpenObjectWindow},
    {kMenuNewArtwork, [](Document& d) { d.NewArtworkObject(d.CenterPoint(), {}); }},
    {kMenuCreateBox, CreatePrimitive<kBoxTool>, kToolTopicBase + kBoxTool},
    {kMenuCreateCone, CreatePrimitive<kConeTool>, kToolTopicBase + kConeTool},
    {kMenuCreateCylinder, CreatePrimitive<kCylinderTool>, kToolTopicBase + kCylinderTool},
    {kMenuCreateSphere, CreatePrimitive<kSphereTool>, kToolTopicBase + kSphereTool},
};

bool IsForObjectWindows(int id)
{
    return IsWithin(id, kMenuCreateOutlines, kMenuReleaseClipGroup) && id != kMenuReverseSurface;
}

} // namespace

bool DocumentWindow::DoMenuCommand(int16_t id)
{
    // The ids must be consecutive and in the order of kMenuLenses: the second item gives index 1
    // and thus a lens of 35. Viewing angles and roll stay as they are.
    if (IsWithin(id, kMenuFirstLens, kMenuCustomLens)) {
        ApplyPreset(kMenuLenses[id - kMenuFirstLens], viewAngles, roll);
        return true;
    }
    // A standard view keeps the lens but sets the roll to 0. In help mode the view is explained
    // instead of applied, and the command still counts as handled.
    if (IsWithin(id, kMenuFirstStandardView, kMenuLastStandardView)) {
        if (!owner->ExplainInHelpMode(kCommandTopicBase + id))
            ApplyPreset(lens, StandardViewAngles[id - kMenuFirstStandardView], 0);
        return true;
    }
    // The order matters: the explanation comes up just for a command that neither the table nor
    // the base class has taken. Outside help mode such a command is reported as not handled.
    return RunMenuHandler(*this, kHandlers, id) || EditorWindow::DoMenuCommand(id) ||
           (IsForObjectWindows(id) && owner->ExplainInHelpMode(kCommandTopicBase + id));
}

void DocumentWindow::OpenCustomColors()
{
    constexpr int kNoColorChosen = -1;
    CustomColorsDialog::Open(owner, *this, kNoColorChosen);
}

void DocumentWindow::ImportCustomColors()
{
    // A document without a dictionary and a cancelled file dialog both end this quietly.
    CCDict* const colors = GetColorDictionary();
    FileSpec file;
    FourCharCode type = 0;
    if (!colors || !owner->AskOpenFile(file, type, kOpenDocument, nullptr, true))
        return;
    const CustomColorsEdit edit(*colors);
    // An edit that isn't ready skips the reading and falls through to the memory alert, as does a
    // Commit that returns null. A failed reading ends here with no alert from this method.
    if (edit.IsReady() && edit.Colors().ReadFromDocument(file, type) != kColorsRead)
        return;
    Command* const change = edit.IsReady() ? edit.Commit(this, *scene->attributeTable) : nullptr;
    if (!change)
        return owner->NoMemoryAlert();
    DoCommand(change);
}
