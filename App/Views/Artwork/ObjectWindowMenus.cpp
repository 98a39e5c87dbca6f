/*
 * Routes a chosen menu item to whatever carries it out. DoMenuCommand sends ids of the whole
 * document to the document window, answers those meant for document windows with help at most, and
 * tries its own handler table before the base class. The handlers in the table make commands on
 * the artwork or step the font size of the text.
 */
#include "App/Views/Artwork/ObjectWindow.h"

#include "App/Commands/Paths/JoinPathsCommand.h"
#include "App/Dialog/Artwork/PathModeDialog.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Views/Editor/MenuHandler.h"
#include "App/Views/Typing/TextEditState.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

namespace {

constexpr int kLargestFontSize = 1296;

// The step is a template argument so that each direction is a plain function that fits in the
// handler table.
template<int kStep>
void StepFontSize(ObjectWindow& window)
{
    if (!window.owner->fontList)
        return;
    // The change is made on a copy, so a refused size leaves the text as it was: at 1296 a step up
    // gives 1297, and the user is only told the range.
    TextFont font = window.textEdit->font;
    const int size = font.GetSize() + kStep;
    if (size < 1 || size > kLargestFontSize)
        return ValueAlert(kRangeFontSize, 1, kLargestFontSize);
    font.SetSize(static_cast<int16_t>(size));
    window.textEdit->ApplyFont(font, true, true);
}

constexpr MenuHandler<ObjectWindow> kHandlers[] = {
    {kMenuCreateOutlines, Make<&ObjectWindow::NewCreateOutlinesCommand>},
    {kMenuJoinPaths, [](ObjectWindow& w) { w.DoCommand(w.NewCommand<JoinPathsCommand>(*w.artwork)); }},
    {kMenuAveragePoints, [](ObjectWindow& w) { w.DoCommand(PathModeDialog::RunAndCreateCommand(w)); }},
    {kMenuMakeGuides, Make<&ObjectWindow::NewArtHideCommand>},
    {kMenuReleaseGuides, Make<&ObjectWindow::NewArtShowCommand>},
    {kMenuMakeCompound, Make<&ObjectWindow::NewCompoundPathCommand>},
    {kMenuReleaseCompound, Make<&ObjectWindow::NewReleaseCompoundCommand>},
    {kMenuMakeClipGroup, Make<&ObjectWindow::NewGroupArtCommand>},
    {kMenuReleaseClipGroup, Make<&ObjectWindow::NewUngroupArtCommand>},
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
           IsWithin(id, kMenuFirstStandardView, kMenuLastStandardView);
}

} // namespace

bool ObjectWindow::DoMenuCommand(int16_t id)
{
    if (IsPassedToDocument(id))
        return documentWindow.DoMenuCommand(id);
    // Returns the answer as it is, so these ids reach neither the table nor the base class.
    if (IsForDocumentWindows(id))
        return owner->ExplainInHelpMode(kCommandTopicBase + id);
    return RunMenuHandler(*this, kHandlers, id) || EditorWindow::DoMenuCommand(id);
}
