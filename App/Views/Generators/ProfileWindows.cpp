/*
 * Fills the windows in which the profile or bevel of a solid is drawn, and ties them to
 * ProfilePalette. Loading finds the art in the object itself or in the record that extends it.
 * Applying only finishes the text and hands the window to the palette, which also hears of
 * changes, of an object that is lost and of the window's end.
 */
#include "App/Views/Generators/ProfileWindows.h"

#include "App/Art/RefExtension.h"
#include "App/Commands/NamedCommand.h"
#include "App/Dialog/Solids/ProfilePalette.h"
#include "App/Document/Placing/ArtReaders.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Services/Alerts.h"
#include "App/IO/Streams/FileStreams.h"
#include "App/Scene/ArtExtension.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/System/Failure.h"
#include "Resources/StringIds.h"

namespace {

template<class Record>
const Record* RecordOf(const Object3D* object)
{
    // Null for no object, no extension or an extension of another kind, so callers need only one
    // test.
    return object ? dynamic_cast<const Record*>(object->extension.get()) : nullptr;
}

// As it was drawn, where that is still known. Null when the object has none.
const ArtList* ProfileOf(const Object3D* object)
{
    if (object && object->GetType() == kTypeArtGObject)
        return static_cast<const ArtGObject*>(object)->GetEffectiveArt();
    // In both records the list kept beside the working one goes first where it exists. If neither
    // is there, the result is null.
    if (const auto* const extruded = RecordOf<RefExtension>(object))
        return (extruded->memoryList ? extruded->memoryList : extruded->artList).get();
    if (const auto* const revolved = RecordOf<ArtExtension>(object))
        return (revolved->replacementProfile ? revolved->replacementProfile : revolved->profile).get();
    return nullptr;
}

} // namespace

ProfileWindow::~ProfileWindow()
{
    // The palette must not go on referring to a window that is being destroyed.
    ProfilePalette::ForgetWindow(*this);
}

int ProfileWindow::ApplyToDocument()
{
    if (!FinishTextEdit())
        return kFailOutOfMemory;
    // Unlike in the mapping window, an unchanged drawing is answered with a refusal and not with
    // 0.
    return IsDirty() ? ProfilePalette::ApplyWindow(*this) : kCommandRefused;
}

void ProfileWindow::ShowChanged(bool isChanged)
{
    ObjectWindow::ShowChanged(isChanged);
    ProfilePalette::WindowChanged();
}

bool ProfileWindow::OutlivesObject()
{
    // Taken before the base class runs, which may let go of the object; the palette still needs it
    // to keep the settings. The object must not be null here.
    const Object3D& lost = *object;
    const bool outlives = ObjectWindow::OutlivesObject();
    if (outlives)
        ProfilePalette::KeepSettings(*this, lost);
    return outlives;
}

bool ProfileWindow::LoadObject()
{
    return LoadArt(ProfileOf(object));
}

// --- Bevels

bool ExtrudeObjectWindow::LoadObject()
{
    const auto* const extruded = RecordOf<RefExtension>(object);
    // A clone, so that drawing in the window leaves the solid's bevel alone until it is applied. A
    // solid without a bevel is no failure and gives an empty window.
    if (extruded && extruded->art && artwork->AppendNew(extruded->art->Clone()))
        return false;
    RegisterTextArt(*artwork);
    artwork->Select(0, 0);
    return true;
}

Command* ExtrudeObjectWindow::Import()
{
    FileSpec file;
    FourCharCode type = 0;
    bool wantsToDraw = false;
    if (!owner->AskOpenFile(file, type, kOpenWithCustomButton, &wantsToDraw, false))
        return wantsToDraw ? NewCommand<Command>() : nullptr;
    // Existence is tested first, so a missing file isn't reported as one of the wrong kind. Both
    // errors end in null.
    if (!FileSpecExists(file))
        owner->ErrorAlert(kStringsFailures, kFailureCannotOpen);
    else if (!IsArtworkFile(file))
        ErrorAlert(kErrorBevelNotPostScript);
    else
        return NewImportCommand(*this, ImportSource::OfFile(file, kFileTypeText));
    return nullptr;
}
