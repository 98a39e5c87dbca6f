/*
 * Builds the solid from a palette's subject and passes the drawing windows on to the result.
 * ApplyWindow first points the serving palette at the window, then Apply checks the subject and
 * runs Build. Build takes a profile, has the derived palette make the command and lets the
 * document do it. Zero means success; other results tell a refusal, a failure or an emptied
 * profile. Apply reads the subject again from the current window at the end, since the window
 * applied may be another one.
 */
#include "App/Dialog/Solids/ProfilePalette.h"

#include "App/Commands/Notices.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Services/Alerts.h"
#include "App/PlugIn/Views/ViewHandlerAdapter.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/System/ScopedValue.h"
#include "App/Views/Artwork/ObjectWindow.h"
#include "Resources/StringIds.h"

constexpr int kReportedFailure = 1;

// The window need not be the current one: it is built with the settings of its own object.
int ProfilePalette::ApplyWindow(ObjectWindow& window)
{
    int result = kCommandRefused;
    // The result stays a refusal unless an existing palette serves this type of window.
    ForBoth([&, type = window.WindowType()](ProfilePalette& palette) {
        if (palette.Serves(type)) {
            palette.SelectionChanged(&window);
            if (!palette.subject.Exists())
                ErrorAlert(kErrorObjectGone);
            result = palette.Apply();
        }
    });
    return result;
}

int ProfilePalette::Apply()
{
    if (subject.target && subject.target->IsLocked()) {
        ErrorAlert(kErrorObjectLocked);
        return kCommandRefused;
    }
    if (!subject.Exists() || !CloseArtworkWindow())
        return kCommandRefused;
    const int result = Build();
    SelectionChanged(owner->currentWindow);
    return result;
}

int ProfilePalette::Build()
{
    // While this holds, the palette keeps its subject, although the command changes the selection
    // and may close windows.
    const ScopedValue busy(isBusy, true);
    std::unique_ptr<ArtList> profile;
    if (!TakeProfile(profile))
        return kReportedFailure;
    // An empty profile is no error here. With a target it still goes to the command; a draft has
    // nothing to build, so its windows are dropped.
    const bool isEmptied = profile && profile->IsEmpty();
    if (isEmptied && !subject.target) {
        DropDraft();
        return ObjectWindow::kEmptied;
    }

    DocumentWindow& document = *subject.document;
    Command* const command = NewBuildCommand({&document, *document.scene, *document.cameraMapping, subject.target,
                                              std::move(profile), settings.name, subject.HasDrawing()});
    if (!command)
        return kReportedFailure;
    // Noted before the command runs, because afterwards the subject may have lost its windows.
    const bool hadWindows = subject.HasWindows();
    if (const int failure = document.DoCommand(command))
        return failure;

    changed = false;
    if (isEmptied) {
        DocumentChangeNotice notice;
        document.GetViewHandlers()->Notify(notice);
    }
    if (hadWindows && !subject.HasWindows()) // nothing came of the profile, and they went with the old object
        return ObjectWindow::kEmptied;
    HandOverWindows();
    return 0;
}

// Without a window there is no new profile, and the target's own is used. False when the user has been told why not.
bool ProfilePalette::TakeProfile(std::unique_ptr<ArtList>& profile)
{
    // The paths only prove that there is something to build from. They are discarded on return,
    // and the profile goes on as the whole art.
    ArtList paths;
    if (subject.profileWindow) {
        profile = CopyArtOf(*subject.profileWindow);
        return profile && (profile->IsEmpty() || CollectPaths(*profile, form.emptyProfileError, paths));
    }
    if (subject.target->GetType() != kTypeArtGObject)
        return true;
    ArtList* const art = static_cast<ArtGObject*>(subject.target)->GetArt();
    // Flat artwork passes the test with the profile still null, so the command works from the
    // target itself.
    return subject.IsUnbuilt() && art && CollectPaths(*art, form.emptyProfileError, paths);
}

std::unique_ptr<ArtList> ProfilePalette::CopyArtOf(ObjectWindow& window)
{
    // A text edit must be finished before the art is cloned; if that fails, there is no copy.
    if (!window.FinishTextEdit())
        return nullptr;
    std::unique_ptr<ArtList> copy(window.GetArtList()->Clone());
    if (!copy)
        application->NoMemoryAlert();
    return copy;
}

bool ProfilePalette::CollectPaths(ArtList& art, int error, ArtList& paths)
{
    if (art.CollectPathCopiesAll(paths, 0) != 0) {
        application->NoMemoryAlert();
        return false;
    }
    if (paths.IsEmpty())
        ErrorAlert(error);
    return !paths.IsEmpty();
}

void ProfilePalette::DropDraft()
{
    // Held locally, so that the check below does not depend on the subject once the profile window
    // is gone. A bevel window with changes stays open.
    ObjectWindow* const bevel = subject.bevelWindow;
    owner->RemoveWindow(subject.profileWindow);
    if (bevel && !bevel->IsDirty())
        owner->RemoveWindow(bevel);
    owner->BroadcastDocumentChanged();
}

// The command has left what it built as the selection.
void ProfilePalette::HandOverWindows()
{
    Object3D* const built = subject.document->scene->FindSelectedLeaf(0);
    if (!built)
        return;
    subject.target = built;
    for (ObjectWindow* const window : {subject.profileWindow, subject.bevelWindow}) {
        if (!window)
            continue;
        // From here on the window edits the new object. Its drawing is part of that object now, so
        // it no longer counts as changed.
        window->Retarget(*built);
        window->ClearChanged();
    }
}
