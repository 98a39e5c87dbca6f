/*
 * Fills a document window from a file, goes back to the stored version, and begins the placing of
 * another file. A native file is read whole into a StoredDocument first, and Adopt swaps it into
 * the window only after that has succeeded, so a failed read leaves the present scene alone. 3DMF
 * takes another way: the plug-in adds to the scene directly. Both ways end in ShowWhatWasRead,
 * which tells the rest of the program before it reports the gathered warnings.
 */
#include "App/Document/Window/DocumentWindow.h"

#include "App/Commands/CommandProcessor.h"
#include "App/Commands/Notices.h"
#include "App/Commands/Workspace.h"
#include "App/Document/Files/MetafileDocument.h"
#include "App/Document/Files/StoredDocument.h"
#include "App/Document/Files/WarningsDialog.h"
#include "App/Document/Placing/ImportCommand.h"
#include "App/Document/Printing/PrinterChoice.h"
#include "App/Document/Window/NewScene.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Services/Alerts.h"
#include "App/IO/Import/ReadingWarnings.h"
#include "App/IO/Streams/FileStreams.h"
#include "App/PlugIn/Views/DocumentViewHandlers.h"
#include "App/Scene/Light.h"
#include "App/System/LowMemory.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

bool DocumentWindow::ReadFile(const FileSpec& file, FourCharCode variant)
{
    if (variant == kFileType3DMF)
        return ReadMetafile(file);
    const std::unique_ptr<StoredDocument> stored = ReadStoredDocument(file, variant, *this);
    if (!stored)
        return false;
    // A file without lights takes over those of the window's present scene, which is about to be
    // replaced.
    if (stored->scene->lights->IsEmpty())
        std::swap(stored->scene->lights, scene->lights);
    Adopt(*stored);
    ShowWhatWasRead(file, stored->variant);
    return true;
}

bool DocumentWindow::ReadMetafile(const FileSpec& file)
{
    // Otherwise ShowWhatWasRead would report warnings of an earlier file. For native files
    // ReadStoredDocument does this.
    ClearReadingWarnings();
    if (!Import3DMFViaPlugin(*this, *OpenFileStream(file, kBinaryStream)))
        return false;
    ShowWhatWasRead(file, kFileType3DMF);
    return true;
}

void DocumentWindow::Revert()
{
    constexpr Vector3 kLightOfUnlitFiles = {1, 1, -1};
    FileSpec file = fileSpec;
    if (RunAlert(kTemplateRevert, file.GetName(), kAlertYes) != kAlertYes)
        return;
    if (!FileSpecExists(file))
        return owner->ErrorAlert(kStringsFailures, kFailureFileGone);
    // Noted in the copy only, so the window keeps its former state when the reading fails.
    file.RememberState();
    // With 0 the format is recognised from the file itself, whatever fileType says.
    std::unique_ptr<StoredDocument> stored = ReadStoredDocument(file, 0, *this);
    if (!stored)
        return;
    if (stored->scene->lights->IsEmpty() && !AddInfiniteLight(*stored->scene, kLightOfUnlitFiles))
        return owner->NoMemoryAlert();
    CloseObjectWindows();
    Adopt(*stored);
    ShowWhatWasRead(file, stored->variant);
    workspace->RefreshPalette(FollowingPalette::kObjects);
    // The former scene goes only now, after the notices and the palette, and before memory is
    // handed back.
    stored.reset();
    ReturnFreeMemory();
}

// The former scene is left in `stored`, so that it lasts until all who show it have been told.
void DocumentWindow::Adopt(StoredDocument& stored)
{
    ClearUndo();
    commandProcessor->ResetToBase();
    FreeArtwork();
    artworkAttributes.reset();
    std::swap(scene, stored.scene);
    GetCamera() = stored.camera;
    SetPageRects(stored.rects);
    ChoosePaperOfPage(*this);
    userInterface->RefreshCustomColors();
}

void DocumentWindow::ShowWhatWasRead(const FileSpec& file, FourCharCode variant)
{
    fileSpec = file;
    fileType = variant;
    untitled = false;
    scene->Select(0, 0);
    SetDrawMode(kNormalDrawMode);
    ApplyCameraSettings(GetCamera().GetPerspectiveAngle(), GetCamera().GetViewAngles(), GetCamera().GetRoll());
    DoCommand(NewCommand<DocumentMarkCommand>());
    CenterView(kCenterOnPasteboard);

    owner->BroadcastSelectionChanged(this);
    DocumentChangeNotice allIsNew;
    viewHandlers->Notify(allIsNew);
    // Comes after the command and the notices, so that no mark of a change left by them outlasts
    // the reading.
    ClearChanged();
    ReportReadingWarnings();
}

Command* DocumentWindow::Import()
{
    return AskForFileToPlace(*this);
}
