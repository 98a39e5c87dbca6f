#include "App/Views/Artwork/ObjectWindow.h"

#include "App/Art/SelectObjectCommand.h"
#include "App/Commands/CommandProcessor.h"
#include "App/Commands/Notices.h"
#include "App/Commands/Paths/JoinPathsCommand.h"
#include "App/Commands/State/FlagCommands.h"
#include "App/Commands/Structure/ClipGroupCommands.h"
#include "App/Commands/Structure/CompoundPathCommands.h"
#include "App/Commands/Structure/CreateOutlinesCommand.h"
#include "App/Commands/Transform/AlignCommands.h"
#include "App/Dialog/Artwork/PathModeDialog.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Scene/ViewModes.h"
#include "App/System/Failure.h"
#include "App/Views/Typing/TextEditState.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <algorithm>

namespace {

constexpr int kLargestFontSize = 1296;
constexpr bool kActsInHelpMode = true;

struct MenuHandler {
    int16_t id;
    void (*run)(ObjectWindow& window);
    bool actsInHelpMode = false;
};

template<auto make>
void Make(ObjectWindow& window)
{
    window.DoCommand((window.*make)());
}

template<class Kind, auto... kModes>
void OnArtwork(ObjectWindow& window)
{
    window.DoCommand(window.NewCommand<Kind>(*window.artwork, kModes...));
}

template<int (CommandProcessor::*step)()>
void StepThroughHistory(ObjectWindow& window)
{
    if (((*window.commandProcessor).*step)() == kFailOutOfMemory)
        window.owner->NoMemoryAlert();
}

template<SelectObjectCommand::Change kChange>
void ChangeSelection(ObjectWindow& window)
{
    window.DoCommand(window.NewCommand<SelectObjectCommand>(window.artwork.get(), kModeSelectGroup, kChange));
}

void HideOthers(ObjectWindow& window)
{
    OnArtwork<HideObjectsCommand, HideObjectsCommand::kHideOthers>(window);
    window.DoCommand(window.NewCommand<ViewChangeNotice>());
}

void ShowAll(ObjectWindow& window)
{
    ChangeSelection<SelectObjectCommand::kDeselect>(window);
    OnArtwork<HideObjectsCommand, HideObjectsCommand::kShowAll>(window);
}

void MakeCompoundPath(ObjectWindow& window)
{
    window.DoCommand(window.NewCommand<MakeCompoundPathCommand>(*window.artwork, *window.GetArtworkAttributes()));
}

template<int kStep>
void StepFontSize(ObjectWindow& window)
{
    if (!window.owner->fontList)
        return;
    TextFont font = window.textEdit->font;
    const int size = font.GetSize() + kStep;
    if (size < 1 || size > kLargestFontSize)
        return ValueAlert(kRangeFontSize, 1, kLargestFontSize);
    font.SetSize(static_cast<int16_t>(size));
    window.textEdit->ApplyFont(font, true, true);
}

constexpr MenuHandler kHandlers[] = {
    {kMenuImport, Make<&ObjectWindow::Import>},
    {kMenuExport, [](ObjectWindow& w) { w.DoCommand(w.Export(0, 0)); }},
    {kMenuPageSetup, [](ObjectWindow& w) { w.PageSetup(); }},
    {kMenuPrint, [](ObjectWindow& w) { w.Print(true, 0); }},
    {kMenuUndo, StepThroughHistory<&CommandProcessor::Undo>},
    {kMenuRedo, StepThroughHistory<&CommandProcessor::Redo>},
    {kMenuDuplicate, Make<&ObjectWindow::NewDuplicateCommand>},
    {kMenuClear, Make<&ObjectWindow::NewClearCommand>},
    {kMenuSelectAll, Make<&ObjectWindow::NewSelectAllCommand>},
    {kMenuDeselectAll, Make<&ObjectWindow::NewDeselectCommand>},
    {kMenuInvertSelection, ChangeSelection<SelectObjectCommand::kToggle>},
    {kMenuHideSelection, OnArtwork<HideObjectsCommand, HideObjectsCommand::kHideSelection>},
    {kMenuHideOthers, HideOthers},
    {kMenuShowSelection, OnArtwork<HideObjectsCommand, HideObjectsCommand::kShowSelection>, kActsInHelpMode},
    {kMenuShowAll, ShowAll},
    {kMenuTransformAgain, Make<&ObjectWindow::NewTransformAgainCommand>},
    {kMenuGroup, Make<&ObjectWindow::NewGroupCommand>},
    {kMenuUngroup, Make<&ObjectWindow::NewUngroupCommand>},
    {kMenuBringToFront, Make<&ObjectWindow::NewArrangeCommand26>},
    {kMenuSendToBack, Make<&ObjectWindow::NewArrangeCommand27>},
    {kMenuLockSelection, OnArtwork<LockCommand, LockCommand::kSelection>},
    {kMenuLockOthers, OnArtwork<LockCommand, LockCommand::kOthers>, kActsInHelpMode},
    {kMenuUnlockSelection, OnArtwork<UnlockCommand, UnlockCommand::kSelection>, kActsInHelpMode},
    {kMenuUnlockAll, OnArtwork<UnlockCommand, UnlockCommand::kAll>},
    {kMenuAlignCenters, OnArtwork<AlignCommand>},
    {kMenuAlignOnAxis, OnArtwork<AlignAlongAxisCommand2>},
    {kMenuAlignDirections, OnArtwork<AlignAlongAxisCommand1>},
    {kMenuAlignInPlane, OnArtwork<AlignAlongAxisCommand3>},
    {kMenuZoomIn, [](ObjectWindow& w) { w.ZoomIn(w.CenterPoint()); }},
    {kMenuZoomOut, [](ObjectWindow& w) { w.ZoomOut(w.CenterPoint()); }},
    {kMenuZoomActual, [](ObjectWindow& w) { w.ZoomActual(false); }},
    {kMenuZoomToFit, [](ObjectWindow& w) { w.ZoomToFit(); }},
    {kMenuCreateOutlines, OnArtwork<CreateOutlinesCommand>},
    {kMenuJoinPaths, OnArtwork<JoinPathsCommand>},
    {kMenuAveragePoints, [](ObjectWindow& w) { w.DoCommand(PathModeDialog::RunAndCreateCommand(w)); }},
    {kMenuMakeGuides, OnArtwork<GuidesCommand, GuidesCommand::kMake>},
    {kMenuReleaseGuides, OnArtwork<GuidesCommand, GuidesCommand::kRelease>},
    {kMenuMakeCompound, MakeCompoundPath},
    {kMenuReleaseCompound, OnArtwork<ReleaseCompoundPathCommand>},
    {kMenuMakeClipGroup, OnArtwork<MakeClipGroupCommand>},
    {kMenuReleaseClipGroup, OnArtwork<ReleaseClipGroupCommand>},
    {kMenuToggleSelectionTool, [](ObjectWindow& w) { w.ToggleSelectionTool(); }, kActsInHelpMode},
    {kMenuTextLarger, StepFontSize<1>, kActsInHelpMode},
    {kMenuTextSmaller, StepFontSize<-1>, kActsInHelpMode},
};

// These concern the whole document, whichever of its windows is in front.
bool IsPassedToDocument(int id)
{
    return id == kMenuSave || id == kMenuSaveAs || id == kMenuRevert || id == kMenuImportColors ||
           id == kMenuCustomColors;
}

bool IsForDocumentWindows(int id)
{
    return id == kMenuSequence || id == kMenuMapArtwork || id == kMenuEditArtwork || id == kMenuNewArtwork ||
           (id >= kMenuFirstStandardView && id <= kMenuLastStandardView);
}

} // namespace

bool ObjectWindow::DoMenuCommand(int16_t id)
{
    if (const auto* const handler = std::ranges::find(kHandlers, id, &MenuHandler::id);
        handler != std::end(kHandlers)) {
        if (handler->actsInHelpMode || !owner->ExplainInHelpMode(kCommandTopicBase + id))
            handler->run(*this);
        return true;
    }
    if (id >= kMenuFirstViewType && id <= kMenuLastViewType) {
        SelectViewType(id - kMenuFirstViewType);
        return true;
    }
    if (IsPassedToDocument(id))
        return documentWindow.DoMenuCommand(id);
    return IsForDocumentWindows(id) && owner->ExplainInHelpMode(kCommandTopicBase + id);
}
