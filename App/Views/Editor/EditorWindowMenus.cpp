/*
 * Carries out the menu items that document and object windows share, and sets their state when a
 * menu is about to be used. DoMenuCommand sends view types to SelectViewType and looks up other
 * ids in kHandlers, whose entries mostly make a command and do it. EnableMenuCommands grays,
 * checks and names items from the history, the draw mode, the view types and the zoom. A new item
 * usually needs a change in both places.
 */
#include "App/Views/Editor/EditorWindow.h"

#include "App/Commands/CommandNames.h"
#include "App/Commands/CommandProcessor.h"
#include "App/Commands/Notices.h"
#include "App/Commands/SelectAllCommand.h"
#include "App/Commands/State/FlagCommands.h"
#include "App/Dialog/Settings/PreferencesDialog.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/PlugIn/Views/ViewHandlerAdapter.h"
#include "App/Scene/ViewModes.h"
#include "App/System/Failure.h"
#include "App/Views/Editor/MenuEnabling.h"
#include "App/Views/Editor/MenuHandler.h"
#include "Resources/StringIds.h"

namespace {

using Editor = EditorWindow;

// The step is a template argument, so undo and redo both become plain functions of a window, as
// the table needs.
template<int (CommandProcessor::*step)()>
void StepThroughHistory(Editor& window)
{
    // Running out of memory is the one result that is reported here; others pass without a word.
    if (((*window.commandProcessor).*step)() == kFailOutOfMemory)
        window.owner->NoMemoryAlert();
}

void InvertSelection(Editor& window)
{
    window.DoCommand(window.NewCommand<InvertSelectionCommand>(window.GetCommandTarget()));
}

template<HideObjectsCommand::Mode kMode>
void HideOrShow(Editor& window)
{
    window.DoCommand(window.NewCommand<HideObjectsCommand>(window.GetCommandTarget(), kMode));
}

// The notice has to follow the hiding, since it tells of a view that has changed by then.
void HideOthers(Editor& window)
{
    HideOrShow<HideObjectsCommand::kHideOthers>(window);
    window.DoCommand(window.NewCommand<ViewChangeNotice>());
}

// The command target is asked for again after the deselecting, so the showing works without the
// old selection.
void ShowAll(Editor& window)
{
    window.DoCommand(window.NewDeselectCommand());
    HideOrShow<HideObjectsCommand::kShowAll>(window);
}

// Make is for methods that answer a command and take no arguments; lambdas serve those that take
// some or answer nothing. EnableMenuCommands also sets items without an entry here, such as
// kMenuClose, which this table doesn't carry out.
constexpr MenuHandler<Editor> kHandlers[] = {
    {kMenuImport, Make<&Editor::Import>},
    {kMenuExport, [](Editor& w) { w.DoCommand(w.Export()); }},
    {kMenuPageSetup, [](Editor& w) { w.PageSetup(); }},
    {kMenuPrint, [](Editor& w) { w.Print(true, 0); }},
    {kMenuPreferences, [](Editor& w) { w.DocumentSetup(); }},

    {kMenuUndo, StepThroughHistory<&CommandProcessor::Undo>},
    {kMenuRedo, StepThroughHistory<&CommandProcessor::Redo>},
    {kMenuDuplicate, Make<&Editor::NewDuplicateCommand>},
    {kMenuClear, Make<&Editor::NewClearCommand>},
    {kMenuSelectAll, Make<&Editor::NewSelectAllCommand>},
    {kMenuDeselectAll, Make<&Editor::NewDeselectCommand>},
    {kMenuInvertSelection, InvertSelection},
    {kMenuHideSelection, HideOrShow<HideObjectsCommand::kHideSelection>},
    {kMenuHideOthers, HideOthers},
    {kMenuShowSelection, HideOrShow<HideObjectsCommand::kShowSelection>, kActsInHelpMode},
    {kMenuShowAll, ShowAll},

    {kMenuTransformAgain, Make<&Editor::NewTransformAgainCommand>},
    {kMenuGroup, Make<&Editor::NewGroupCommand>},
    {kMenuUngroup, Make<&Editor::NewUngroupCommand>},
    {kMenuBringToFront, Make<&Editor::NewArrangeCommand26>},
    {kMenuSendToBack, Make<&Editor::NewArrangeCommand27>},
    {kMenuLockSelection, Make<&Editor::NewLockCommand>},
    {kMenuLockOthers, Make<&Editor::NewLockOthersCommand>, kActsInHelpMode},
    {kMenuUnlockSelection, Make<&Editor::NewUnlockCommand>, kActsInHelpMode},
    {kMenuUnlockAll, Make<&Editor::NewUnlockAllCommand>},
    {kMenuAlignCenters, Make<&Editor::NewAlignCommand>},
    {kMenuAlignDirections, Make<&Editor::NewAlignAlongAxis1Command>},
    {kMenuAlignOnAxis, Make<&Editor::NewAlignAlongAxis2Command>},
    {kMenuAlignInPlane, Make<&Editor::NewAlignAlongAxis3Command>},

    {kMenuZoomIn, [](Editor& w) { w.ZoomIn(w.CenterPoint()); }},
    {kMenuZoomOut, [](Editor& w) { w.ZoomOut(w.CenterPoint()); }},
    {kMenuZoomActual, [](Editor& w) { w.ZoomActual(false); }},
    {kMenuZoomToFit, [](Editor& w) { w.ZoomToFit(); }},
    {kMenuToggleSelectionTool, [](Editor& w) { w.ToggleSelectionTool(); }, kActsInHelpMode},
};

// Without a command it is gray.
void NameHistoryItem(Menu& menu, uint16_t item, int format, const Command* command)
{
    // The text is set even without a command. The format then gets an empty name, so the name of
    // an earlier command doesn't linger in the gray item.
    const std::string name = command ? LoadUIString(kStringsUndo, CommandNameText(command->GetNameId())) : "";
    menu.EnableItem(item, command);
    menu.SetItemText(item, FillInText(LoadUIString(kStringsUndo, format), {name}));
}

void OfferViewTypes(Menu& menu, const ViewHandlerAdapter& types)
{
    // The whole range goes gray first. If the last window offered five types and this one has
    // three, the fourth and fifth would otherwise stay enabled.
    Withdraw(menu, kMenuFirstViewType, kMenuLastViewType);
    OfferChoice(menu, kMenuFirstViewType, types.Count(), types.ActiveIndex());
    for (int index = 0; index < types.Count(); ++index)
        menu.SetItemText(static_cast<uint16_t>(kMenuFirstViewType + index), LiteralMenuText(types.NameOf(index)));
}

} // namespace

// View types have a range of ids instead of table entries, because their number is known only at
// run time. The distance from the first id is the index, so kMenuFirstViewType + 2 picks the third
// type. OfferViewTypes numbers them the same way.
bool EditorWindow::DoMenuCommand(int16_t id)
{
    if (!IsWithin(id, kMenuFirstViewType, kMenuLastViewType))
        return RunMenuHandler(*this, kHandlers, id);
    SelectViewType(id - kMenuFirstViewType);
    // Comes after SelectViewType, which has put this window into the same draw mode.
    owner->BroadcastDocumentClosed(kNormalDrawMode);
    return true;
}

void EditorWindow::EnableMenuCommands(Menu& menu)
{
    const CommandProcessor& history = *commandProcessor;
    // In any other draw mode, undo, redo and the items that save, import or set up are gray, and
    // the sequence item offers to end instead of to begin.
    const bool edits = drawMode == kNormalDrawMode;
    // Null serves both ends: it grays the item and leaves out the name.
    NameHistoryItem(menu, kMenuUndo, kUndoItemFormat, edits && CanUndo() ? history.UndoCommand() : nullptr);
    NameHistoryItem(menu, kMenuRedo, kRedoItemFormat, edits && CanRedo() ? history.RedoCommand() : nullptr);
    menu.SetItemTextFromString(kMenuSequence, edits ? kItemBeginSequence : kItemEndSequence);
    menu.EnableItem(kMenuClose, CanClose());
    Enable(menu, {kMenuSaveAs, kMenuPageSetup, kMenuImport, kMenuImportColors, kMenuCustomColors}, edits);

    OfferViewTypes(menu, *GetViewHandlers());
    // At either end of the zoom range the item goes gray; CursorOfTool shows the same limits for
    // the zoom tools.
    menu.EnableItem(kMenuZoomIn, zoomIndex < kLargestZoom);
    menu.EnableItem(kMenuZoomOut, zoomIndex > kSmallestZoom);
    Enable(menu, {kMenuZoomActual, kMenuZoomToFit, kMenuSpareViewA, kMenuSpareViewB, kMenuObjectsPalette}, true);
}

// The settings are the program's, whichever window is in front.
void EditorWindow::DocumentSetup()
{
    PreferencesDialog::Run();
}
