/*
 * Supplies what is particular to turning a profile about an axis: the angle, its limits, and the
 * command that builds the solid. The shared base class follows the subject and runs the building;
 * it calls back here to read a record, show or accept the angle, open a profile window and make
 * the command. The angle travels from a record or the field into the settings, and from there into
 * the record of the new solid.
 */
#include "App/Dialog/Solids/RevolvePalette.h"

#include "App/Commands/Solids/RevolveCommand.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Services/Alerts.h"
#include "App/Views/Generators/ProfileWindows.h"
#include "Resources/Dialogs/SolidsItems.h"
#include "Resources/MenuCommandId.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <algorithm>
#include <cmath>

constexpr float kWholeTurn = 360, kLeastAngle = 1; // degrees, in either direction
constexpr int kAngleDecimals = 1;

static float Limited(float angle)
{
    return std::abs(angle) < kLeastAngle ? kWholeTurn : std::clamp(angle, -kWholeTurn, kWholeTurn);
}

// The base class keeps a reference to this form, not a copy, so it must outlive the palette. The
// absent bevel type means that revolving has no bevel window.
const ProfilePalette::Form RevolvePalette::kForm = {
    .templateId = kTemplateRevolve,
    .index = kIndex,
    .menuCommand = kMenuRevolvePalette,
    .kind = kGeneratorRevolve,
    .defaultAmount = kWholeTurn,
    .profileWindowType = kRevolveProfileWindow,
    .bevelWindowType = std::nullopt,
    .newProfileCaption = kCaptionNewProfile,
    .editProfileCaption = kCaptionEditProfile,
    .emptyProfileError = kErrorNothingToRevolve,
    .amountLabel = kRevolveAngleLabel,
    .amount = kRevolveAngle,
    .nameLabel = kRevolveNameLabel,
    .name = kRevolveName,
    .profileButton = kRevolveProfileButton,
    .caps = {kRevolveEndsLabel, kRevolveClosed, kRevolveClosedPicture, kRevolveOpen, kRevolveOpenPicture},
};

// --- Life

void RevolvePalette::Show(Application* owner)
{
    Toggle<RevolvePalette>(owner);
}

// Its signature is that of a record's edit callback; of the arguments only the document counts,
// for its owner. The palette then opens on the current window's subject.
void RevolvePalette::ShowForEdit(ObjectExtension&, DocumentWindow& document, BaseObject&)
{
    if (auto* const palette = Obtain<RevolvePalette>(document.owner))
        palette->Open();
}

void RevolvePalette::EditProfile()
{
    if (auto* const palette = Obtain<RevolvePalette>(application))
        palette->Press(kRevolveProfileButton);
}

RevolvePalette::RevolvePalette(Application* owner) : ProfilePalette(owner, kForm)
{
}

bool RevolvePalette::OnCreate()
{
    GetItem(kRevolveAngle)->flags |= kFieldReal;
    GetItem(kRevolveAngle)->SetPrecision(kAngleDecimals);
    return ProfilePalette::OnCreate();
}

// --- The items

void RevolvePalette::ReadRecord(const ObjectExtension& record)
{
    // The cast relies on the base class passing only records of this palette's own kind, which are
    // ArtExtensions.
    const auto& revolution = static_cast<const ArtExtension&>(record);
    settings.amount = revolution.angle;
    settings.capped = revolution.caps != 0;
}

void RevolvePalette::ShowAmount()
{
    GetItem(kRevolveAngle)->SetFloatCurrentUnits(settings.amount);
}

bool RevolvePalette::ItemHit(int item, int32_t x, int32_t y, uint16_t flags)
{
    // While the user types, the setting follows in its limited form without a message. The field
    // itself is corrected later, in AcceptAmount.
    if (item == kRevolveAngle)
        SetAmount(Limited(GetItem(item)->GetRawFloat()));
    return ProfilePalette::ItemHit(item, x, y, flags);
}

bool RevolvePalette::AcceptAmount()
{
    const float typed = GetItem(kRevolveAngle)->GetRawFloat();
    // A valid angle comes back from Limited unchanged, so the exact comparison is enough. Typing
    // 400 stores 360, shows it in the field, reports the range and keeps the focus there.
    SetAmount(Limited(typed));
    if (typed == settings.amount)
        return true;
    ShowAmount();
    ErrorAlert(std::abs(typed) < kLeastAngle ? kErrorAngleTooSmall : kErrorAngleRange);
    FocusItem(kRevolveAngle, true);
    return false;
}

// --- Building

ObjectWindow* RevolvePalette::NewProfileWindow() const
{
    return new RevolveObjectWindow(owner, *subject.document, subject.target);
}

Command* RevolvePalette::NewBuildCommand(ReplaceObjectCommand::Request request)
{
    // A solid being rebuilt has its record cloned, so that whatever the palette does not show
    // survives; only the angle, the caps and the callback are overwritten. Flat art and drafts
    // start with a new record.
    const bool isRebuilt = subject.target && subject.target->GetType() != kTypeArtGObject;
    std::unique_ptr<ArtExtension> record(isRebuilt ? static_cast<ArtExtension&>(*subject.target->extension).Clone()
                                                   : new ArtExtension);
    if (!record) {
        owner->NoMemoryAlert();
        return nullptr;
    }
    record->angle = settings.amount;
    record->caps = settings.capped;
    record->editCallback = ShowForEdit;
    // The command takes over both the request and the record.
    return subject.document->NewCommand<RevolveCommand>(std::move(request), std::move(record));
}
