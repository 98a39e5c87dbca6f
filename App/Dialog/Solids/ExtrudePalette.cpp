/*
 * Adds to ProfilePalette what is special to extrusions: a depth with its limits, and a bevel with
 * a window of its own. kForm tells the base class which items and captions to use, and the
 * overrides do their own part before they call the base. ReadRecord fills the settings from an
 * existing extrusion, ItemHit and AcceptAmount change them, and NewBuildCommand turns them into a
 * new record and a command. That record carries ShowForEdit, which opens this palette.
 */
#include "App/Dialog/Solids/ExtrudePalette.h"

#include "App/Art/Paths/ArtPath.h"
#include "App/Commands/Solids/ExtrudeCommand.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/Views/Generators/ProfileWindows.h"
#include "Resources/Dialogs/SolidsItems.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <algorithm>

constexpr float kDefaultDepth = 50, kLeastDepth = 1, kGreatestDepth = 1000; // points
constexpr float kNoDepth = 0.0001f;                                         // less can only come from a file
constexpr int kDepthDecimals = 2;

// What the field gets in place of a depth beyond the limits: as close to them as each unit can show.
constexpr struct {
    // Indexed by preferences.unit. The 0.9 lies below kLeastDepth, so it would fail the range test
    // if AcceptAmount did not first let the present amount through.
    float least, greatest;
} kShownLimits[kUnitCount] = {{1, 1000}, {1, 999}, {0.9f, 999.8f}, {0.9f, 999.8f}};

const ProfilePalette::Form ExtrudePalette::kForm = {
    .templateId = kTemplateExtrude,
    .index = kIndex,
    .menuCommand = kMenuExtrudePalette,
    .kind = kGeneratorExtrude,
    .defaultAmount = kDefaultDepth,
    .profileWindowType = kExtrudeProfileWindow,
    .bevelWindowType = kExtrudeBevelWindow,
    .newProfileCaption = kCaptionNewOutline,
    .editProfileCaption = kCaptionEditOutline,
    .emptyProfileError = kErrorNothingToExtrude,
    .amountLabel = kExtrudeDepthLabel,
    .amount = kExtrudeDepth,
    .nameLabel = kExtrudeNameLabel,
    .name = kExtrudeName,
    .profileButton = kExtrudeProfileButton,
    .caps = {kExtrudeEndsLabel, kExtrudeCapped, kExtrudeCappedPicture, kExtrudeOpen, kExtrudeOpenPicture},
};

const ProfilePalette::Choice ExtrudePalette::kBevelChoice = {kExtrudeBevelLabel, kExtrudeInward, kExtrudeInwardPicture,
                                                             kExtrudeOutward, kExtrudeOutwardPicture};

// --- Life

void ExtrudePalette::Show(Application* owner)
{
    Toggle<ExtrudePalette>(owner);
}

void ExtrudePalette::ShowForEdit(ObjectExtension&, DocumentWindow& document, BaseObject&)
{
    // Obtain may answer null, and then nothing opens.
    if (auto* const palette = Obtain<ExtrudePalette>(document.owner))
        palette->Open();
}

void ExtrudePalette::OpenProfileWindow()
{
    // Goes by way of the palette's own button, so that there is one path to the window, whether
    // from here or from a click.
    if (auto* const palette = Obtain<ExtrudePalette>(application))
        palette->Press(kExtrudeProfileButton);
}

void ExtrudePalette::OpenBevelWindow()
{
    if (auto* const palette = Obtain<ExtrudePalette>(application))
        palette->Press(kExtrudeBevelButton);
}

ExtrudePalette::ExtrudePalette(Application* owner) : ProfilePalette(owner, kForm)
{
}

bool ExtrudePalette::OnCreate()
{
    GetItem(kExtrudeDepth)->flags |= kFieldHasUnit;
    GetItem(kExtrudeDepth)->SetPrecision(kDepthDecimals);
    return ProfilePalette::OnCreate();
}

// --- The items

void ExtrudePalette::ReadRecord(const ObjectExtension& record)
{
    // The cast is not checked, so the caller must pass the record of an extrusion. The depth and
    // setting2 are read back just as NewBuildCommand stores them.
    const auto& extrusion = static_cast<const RefExtension&>(record);
    settings.amount = extrusion.depth;
    settings.capped = extrusion.setting1 != 0;
    settings.bevelMode = extrusion.setting2 != 0;
}

void ExtrudePalette::ShowAmount()
{
    GetItem(kExtrudeDepth)->SetPointValue(settings.amount);
}

void ExtrudePalette::LoadItems()
{
    ShowChoice(kBevelChoice, settings.bevelMode);
    ProfilePalette::LoadItems();
}

bool ExtrudePalette::HasStoredBevel() const
{
    // The type is tested before the cast, because a kTypeArtGObject target must not be read as an
    // extrusion with a RefExtension.
    return subject.target && subject.target->GetType() != kTypeArtGObject &&
           static_cast<const RefExtension&>(*subject.target->extension).art;
}

void ExtrudePalette::UpdateEnabling()
{
    // A bevel counts as soon as its window is open, even before anything is built. Without one the
    // button offers a new bevel, and the choice between inward and outward is disabled.
    const bool hasBevel = subject.bevelWindow || HasStoredBevel();
    GetItem(kExtrudeBevelButton)
        ->SetText(LoadUIString(kStringsCaptions, hasBevel ? kCaptionEditBevel : kCaptionNewBevel));
    EnableItem(kExtrudeBevelButton, subject.Exists() && subject.IsFree());
    EnableChoice(kBevelChoice, hasBevel && subject.IsFree());
    ProfilePalette::UpdateEnabling();
}

bool ExtrudePalette::ItemHit(int item, int32_t x, int32_t y, uint16_t flags)
{
    if (item == kExtrudeBevelButton)
        ShowBevelWindow();
    // The typed depth is compared as it would be after clamping: 2000 is no change when the amount
    // is 1000 already, while 0 with an amount of 50 counts as 1 and is one.
    if (item == kExtrudeDepth && std::clamp(GetItem(item)->GetFloat(), kLeastDepth, kGreatestDepth) != settings.amount)
        SetChanged();
    HitChoice(kBevelChoice, item, settings.bevelMode);
    return ProfilePalette::ItemHit(item, x, y, flags);
}

bool ExtrudePalette::AcceptAmount()
{
    DialogItem& field = *GetItem(kExtrudeDepth);
    // Kept apart from the field, which may be overwritten below, so that the alert can judge and
    // show what the user typed.
    const float typed = field.GetFloat();
    if (typed == settings.amount) // which may be one of the shown limits
        return true;
    if (typed < kLeastDepth)
        field.SetPointValue(kShownLimits[preferences.unit].least);
    else if (typed > kGreatestDepth)
        field.SetPointValue(kShownLimits[preferences.unit].greatest);
    // Read back from the field, so that the amount is exactly what it shows and the next call ends
    // at the first test. With 1500 typed in the first unit, field and amount become 1000, and the
    // alert still gets 1500.
    SetAmount(field.GetFloat());
    if (!RangeAlert(kRangeExtrusionDepth, typed, kLeastDepth, kGreatestDepth, kDepthDecimals))
        return true;
    FocusItem(kExtrudeDepth, true);
    return false;
}

// --- The windows

ObjectWindow* ExtrudePalette::NewProfileWindow() const
{
    return new ExtrudeObjectWindow2(owner, *subject.document, subject.target);
}

// A first bevel begins with a file, or with the user's wish to draw it.
void ExtrudePalette::ShowBevelWindow()
{
    // Tested here as well as in UpdateEnabling, since the call may come from OpenBevelWindow and
    // not from a click on an enabled button.
    if (!subject.Exists() || !subject.IsFree())
        return;
    // An open bevel window is brought forward, so a subject does not get a second one.
    if (subject.bevelWindow)
        return subject.bevelWindow->Select();
    // The function answers whether there is something to begin with: a stored bevel, or a command
    // from Import. Null from Import makes it false. After DoCommand the pointer is compared but
    // not followed.
    OpenWindow(new ExtrudeObjectWindow(owner, *subject.document, subject.target), [this](ObjectWindow& window) {
        if (HasStoredBevel())
            return true;
        Command* const start = window.Import();
        window.DoCommand(start);
        return start != nullptr;
    });
}

// --- Building

bool ExtrudePalette::CheckBevelArt(ArtList& art)
{
    ArtList paths;
    // CollectPaths gets the error to use when it finds nothing fitting; the first path is used
    // below on the strength of its answer.
    if (!CollectPaths(art, kErrorNoBevelPath, paths))
        return false;
    if (paths.Count() > 1) {
        ErrorAlert(kErrorSeveralBevelPaths);
        return false;
    }
    // Has to come before the cast to ArtPath below.
    if (paths[0]->GetType() != kTypeArtPath) {
        application->ErrorAlert(kStringsFailures, kFailureBevelNoPath);
        return false;
    }
    // A bevel is the profile of an edge, so a path that ends where it starts is refused.
    const bool isOpen = !static_cast<const ArtPath*>(paths[0])->path.EndsAtStart();
    if (!isOpen)
        application->ErrorAlert(kStringsFailures, kFailureBevelClosed);
    return isOpen;
}

Command* ExtrudePalette::NewBuildCommand(ReplaceObjectCommand::Request request)
{
    // Stops a depth of practically nothing, which the field's own limits do not let through but a
    // loaded record may have.
    if (settings.amount < kNoDepth) {
        ErrorAlert(kErrorDepthTooSmall);
        return nullptr;
    }
    // Stays null when no bevel window is open. An open window without art gives an empty list
    // instead, which skips CheckBevelArt, as there is no path to judge.
    std::unique_ptr<ArtList> bevel;
    if (subject.bevelWindow) {
        bevel = CopyArtOf(*subject.bevelWindow);
        if (!bevel || (!bevel->IsEmpty() && !CheckBevelArt(*bevel)))
            return nullptr;
    }
    std::unique_ptr<RefExtension> record(new RefExtension(settings.capped));
    if (!record) {
        owner->NoMemoryAlert();
        return nullptr;
    }
    record->setting2 = settings.bevelMode;
    record->depth = settings.amount;
    record->editCallback = ShowForEdit;
    // The request, the record and the bevel are moved into the call, so none of them may be used
    // here afterwards.
    return subject.document->NewCommand<ExtrudeCommand>(std::move(request), std::move(record), std::move(bevel));
}
