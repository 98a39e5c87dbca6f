/*
 * Keeps the palettes that make solids from outlines in step with the selection, the drawing
 * windows and the settings not yet applied. SelectionChanged is the centre: it derives a subject
 * from the current window, loads the settings that go with it and refreshes the items. Hits on
 * items change `settings` and raise `changed`, on which the Apply button depends. While a window
 * opens or closes, `isBusy` holds SelectionChanged off, so that the subject stays put. The
 * settings of drafts are kept by the address of their profile window, and are dropped when that
 * window is forgotten.
 */
#include "App/Dialog/Solids/ProfilePalette.h"

#include "App/Art/FreeObjects.h"
#include "App/Dialog/Solids/NameField.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/System/ScopedValue.h"
#include "App/Views/Artwork/ObjectWindow.h"
#include "Resources/StringIds.h"

#include <utility>

static ObjectWindow* WindowOf(const Object3D* object, int type)
{
    return static_cast<ObjectWindow*>(application->FindObjectWindow(object, type));
}

bool ProfilePalette::Subject::IsFree() const
{
    // Without a target there is nothing that could be locked in place, so a draft counts as free.
    // The qualifier is needed because the member hides the global function.
    return !target || ::IsFree(*target);
}

bool ProfilePalette::Subject::IsUnbuilt() const
{
    return target && target->GetType() == kTypeArtGObject && IsFree();
}

bool ProfilePalette::Subject::HasDrawing() const
{
    return (profileWindow && profileWindow->changed) || (bevelWindow && bevelWindow->changed);
}

// --- Life

ProfilePalette::ProfilePalette(Application* owner, const Form& form)
    : FloatingPalette(owner, form.templateId, form.index, form.menuCommand),
      settings{.amount = form.defaultAmount},
      form(form)
{
}

bool ProfilePalette::OnCreate()
{
    LoadItems();
    return true;
}

void ProfilePalette::Open()
{
    SelectionChanged(owner->currentWindow);
    FloatingPalette::Show();
    FocusFirstField();
}

// Acts as if the button had been hit, without showing the palette. The subject is refreshed first,
// so that the hit applies to the present selection.
void ProfilePalette::Press(int button)
{
    SelectionChanged(owner->currentWindow);
    ItemHit(button, 0, 0, 0);
}

void ProfilePalette::ForBoth(const std::function<void(ProfilePalette&)>& visit)
{
    // A palette that does not exist is passed over. The cast needs both numbers to belong to
    // palettes of this class.
    for (const int index : {kExtrudePalette, kRevolvePalette})
        if (Window* const palette = application->FindPalette(index))
            visit(static_cast<ProfilePalette&>(*palette));
}

// --- Following the user

bool ProfilePalette::Serves(int windowType) const
{
    // A form without a bevel has an empty optional here, which equals no window type.
    return windowType == form.profileWindowType || windowType == form.bevelWindowType;
}

// Flat artwork is for both palettes, until one of them has opened a window on it.
bool ProfilePalette::CanWorkOn(const Object3D& object) const
{
    if (object.GetType() != kTypeArtGObject)
        return object.extension && object.extension->kind == form.kind;
    // Types that this palette serves are skipped, so its own open windows never stand in the way.
    for (const int type : {kRevolveProfileWindow, kExtrudeBevelWindow, kExtrudeProfileWindow})
        if (!Serves(type) && WindowOf(&object, type))
            return false;
    return true;
}

// There are four outcomes: nothing without a view or a scene, a draft for a drawing without an
// object, the document alone when no suitable object is found, and otherwise the object with its
// open windows. The document alone is still enough to begin a new profile.
ProfilePalette::Subject ProfilePalette::SubjectOf(Window* window) const
{
    ViewWindow* const view = AsViewWindow(window);
    if (!view)
        return {};
    DocumentWindow* const document = view->GetDocument();
    if (!document->scene)
        return {};
    ObjectWindow* const drawing = Serves(view->WindowType()) ? static_cast<ObjectWindow*>(view) : nullptr;
    if (drawing && !drawing->object)
        return DraftOf(document, drawing);
    // A drawing window stands for its own object, whatever is selected in the document. From other
    // views it is the first selected leaf.
    Object3D* const object = drawing ? drawing->object : document->scene->FindSelectedLeaf(0);
    if (!object || !CanWorkOn(*object))
        return {.document = document};
    return {document, object, WindowOf(object, form.profileWindowType),
            form.bevelWindowType ? WindowOf(object, *form.bevelWindowType) : nullptr};
}

// The windows that belong together with that one, which has no object. Those of an object that has left the document
// can make it again. Without a window they are those of the document's object that is yet to be made.
ProfilePalette::Subject ProfilePalette::DraftOf(DocumentWindow* document, const ObjectWindow* window) const
{
    Subject draft{.document = document};
    owner->ForEachWindow(document, [&](ViewWindow& view) {
        auto& other = static_cast<ObjectWindow&>(view);
        const bool belongs = window && window->HasLostObject() ? other.HasLostSameAs(*window) : !other.HasLostObject();
        if (other.object || !belongs)
            return 0;
        if (other.WindowType() == form.profileWindowType)
            draft.profileWindow = &other;
        else if (other.WindowType() == form.bevelWindowType)
            draft.bevelWindow = &other;
        return 0;
    });
    return draft;
}

// What the user has entered for a subject stays for as long as that does.
void ProfilePalette::SelectionChanged(Window* window)
{
    if (isBusy)
        return;
    // This has to come before the exchange below, which would otherwise file the old draft's
    // settings under the new subject's window.
    if (subject.IsDraft())
        draftSettings[subject.profileWindow] = settings;
    // The old target may be gone by now, so only its address is compared. Unapplied settings
    // survive just when the same target is still there and free. In other cases they are loaded
    // anew, and `changed` starts out false except for flat artwork, from which a solid can be
    // built at once.
    const Object3D* const before = std::exchange(subject, SubjectOf(window)).target;
    if (!changed || !before || before != subject.target || !subject.IsFree()) {
        LoadSettings();
        changed = subject.IsUnbuilt();
    }
    LoadItems();
}

void ProfilePalette::LoadSettings()
{
    // A draft with no kept settings goes on with those shown. With neither draft nor target only
    // the name is replaced, so the amount and the choices carry over to the next object.
    if (subject.IsDraft()) {
        if (const auto kept = draftSettings.find(subject.profileWindow); kept != draftSettings.end())
            settings = kept->second;
    } else if (subject.target) {
        settings = SettingsOf(*subject.target);
    } else {
        settings.name = subject.document ? subject.document->scene->AssignUniqueName(nullptr, form.kind) : "";
    }
}

// Flat artwork has none yet, and gets those that were entered last.
ProfilePalette::Settings ProfilePalette::SettingsOf(const Object3D& object)
{
    // ReadRecord writes into `settings`, so the member serves as workspace: the shown values are
    // set aside, and the exchange at the end puts them back while it returns the loaded ones. An
    // object that is not flat artwork must have an extension here, as CanWorkOn makes sure for a
    // subject.
    const Settings shown = settings;
    settings.name = object.NameOrEmpty();
    if (object.GetType() != kTypeArtGObject)
        ReadRecord(*object.extension);
    return std::exchange(settings, shown);
}

void ProfilePalette::CommandDone(Command& command)
{
    if (!command.SelectionChanged() && !command.TestFlags(kCmdObjectsChanged | kCmdNamesChanged))
        return;
    SelectionChanged(owner->currentWindow);
    // SelectionChanged keeps the unapplied settings of an unchanged target, and with them its old
    // name. The new name is therefore set here, in the settings and the field at once.
    if (command.TestFlags(kCmdNamesChanged) && subject.target && !isBusy)
        GetItem(form.name)->SetText(settings.name = subject.target->NameOrEmpty());
}

void ProfilePalette::DocumentChanged()
{
    // The bevel goes first, so that the subject found afterwards does not hold its window.
    if (!isBusy)
        CloseLoneBevel();
    SelectionChanged(owner->currentWindow);
}

// With the profile of an object that is yet to be made, its bevel has nothing left to shape.
void ProfilePalette::CloseLoneBevel()
{
    // The window is only noted during the walk and removed after it, so the list does not change
    // while it is being visited. A bevel with changes of its own stays open.
    ObjectWindow* lone = nullptr;
    owner->ForAllWindows([&](Window& window) {
        ObjectWindow* const view = AsObjectWindow(&window);
        if (view && view->WindowType() == form.bevelWindowType && !view->object && !view->HasLostObject() &&
            !view->changed && !DraftOf(&view->documentWindow).profileWindow)
            lone = view;
    });
    if (lone)
        owner->RemoveWindow(lone);
}

// --- The items

void ProfilePalette::LoadItems()
{
    ShowAmount();
    ShowChoice(form.caps, settings.capped);
    GetItem(form.name)->SetText(settings.name);
    UpdateEnabling();
}

// The name field is not among the items switched here, whether or not the subject is free.
void ProfilePalette::UpdateEnabling()
{
    const bool canChange = subject.IsFree();
    for (const int item : {form.amountLabel, form.amount, kDefaultsItem})
        EnableItem(item, canChange);
    EnableChoice(form.caps, canChange);
    GetItem(form.profileButton)
        ->SetText(LoadUIString(kStringsCaptions, subject.Exists() ? form.editProfileCaption : form.newProfileCaption));
    EnableItem(form.profileButton, subject.document && canChange);
    UpdateApply();
}

void ProfilePalette::UpdateApply()
{
    // Applying takes something to build from and something new: a changed setting, or a changed
    // drawing in the profile or bevel window.
    EnableItem(kApplyItem, subject.Exists() && (changed || subject.HasDrawing()));
}

void ProfilePalette::SetChanged()
{
    // Settings entered for a draft whose profile is still empty do not count as a change, since
    // there is no outline to apply them to. They stay in `settings` all the same.
    if (subject.target || (subject.profileWindow && !subject.profileWindow->GetArtList()->IsEmpty()))
        changed = true;
    UpdateApply();
}

void ProfilePalette::ClearChanged()
{
    changed = false;
    UpdateApply();
}

void ProfilePalette::ShowChoice(const Choice& choice, bool on)
{
    GetItem(choice.onButton)->SetValue(on);
    GetItem(choice.offButton)->SetValue(!on);
}

void ProfilePalette::EnableChoice(const Choice& choice, bool on)
{
    for (const int item : {choice.label, choice.onButton, choice.onPicture, choice.offButton, choice.offPicture})
        EnableItem(item, on);
}

void ProfilePalette::HitChoice(const Choice& choice, int item, bool& setting)
{
    // A picture works like the button beside it. An item of neither side is ignored, which lets
    // ItemHit pass on whatever is left over.
    const bool isOn = item == choice.onButton || item == choice.onPicture;
    if (!isOn && item != choice.offButton && item != choice.offPicture)
        return;
    ShowChoice(choice, setting = isOn);
    SetChanged();
}

void ProfilePalette::SetAmount(float amount)
{
    // Setting 10 over 10 leaves `changed` as it was. Setting 12 over 10 marks a change.
    if (std::exchange(settings.amount, amount) != amount)
        SetChanged();
}

bool ProfilePalette::ItemHit(int item, int32_t, int32_t, uint16_t)
{
    if (item == kApplyItem) {
        // The focused field may hold text that has not reached `settings` yet. Validation takes it
        // over, so it must come before Apply.
        if (ValidateFocusedField()) {
            Apply();
            ReleaseToApplication();
        }
    } else if (item == kDefaultsItem) {
        // The defaults replace everything but the name.
        settings = {form.defaultAmount, true, true, settings.name};
        LoadItems();
        SetChanged();
    } else if (item == form.amountLabel || item == form.nameLabel) {
        GoToItem(item == form.nameLabel ? form.name : form.amount);
    } else if (item == form.name) {
        // The typed text is only compared here, to enable Apply early. It reaches settings.name
        // through AcceptNameField when the field is validated.
        if (GetItem(item)->GetText() != settings.name)
            SetChanged();
    } else if (item == form.profileButton) {
        ShowProfileWindow();
    } else {
        HitChoice(form.caps, item, settings.capped);
    }
    return false;
}

bool ProfilePalette::ValidateFocusedField()
{
    if (!Dialog::ValidateFocusedField())
        return false;
    if (IsFocusedField(form.amount))
        return AcceptAmount();
    // The document is looked up in the application's list before its scene is touched, as the
    // pointer may outlive it. When the name is not the focused field, AcceptNameField accepts at
    // once.
    return !owner->IsListed(subject.document) || // the field also loses the focus when the document has just gone
           AcceptNameField(*this, form.name, *subject.document->scene, subject.target, settings.name);
}

// --- The windows

void ProfilePalette::ShowProfileWindow()
{
    if (!subject.document || !subject.IsFree())
        return;
    // When no subject exists yet, a draft already open in the document is taken up again instead
    // of a second one being started.
    if (ObjectWindow* const open = subject.Exists() ? subject.profileWindow : DraftOf(subject.document).profileWindow) {
        open->Select();
        SelectionChanged(open);
    } else if (CloseArtworkWindow()) {
        OpenWindow(NewProfileWindow(), [this](ObjectWindow& window) {
            // Flat artwork has no solid yet, so its window counts as changed from the start and
            // Apply is available without any drawing.
            if (subject.IsUnbuilt())
                window.SetChanged();
            return true;
        });
    }
}

// What is edited there may be applied as it closes. False when the user keeps it open, or the target is gone then.
bool ProfilePalette::CloseArtworkWindow()
{
    Window* const window = WindowOf(subject.target, kPlacedArtWindow);
    if (!window)
        return true;
    // Closing may have replaced the target, so it is looked for by address and not read.
    const auto findTarget = [this](Object3D& met) { return &met == subject.target ? kVisitStop : kVisitParts; };
    // `busy` ends with this if statement. The SelectionChanged after it would return at once if
    // the flag were still set.
    if (const ScopedValue busy(isBusy, true);
        owner->CloseWindow(window) && subject.document->scene->Visit(findTarget) == kVisitStop)
        return true;
    SelectionChanged(owner->currentWindow);
    return false;
}

void ProfilePalette::OpenWindow(ObjectWindow* window, const std::function<bool(ObjectWindow&)>& prepare)
{
    if (window)
        window->SetName(settings.name);
    // Opening a window can change the current one, and the flag keeps the subject from being
    // replaced meanwhile. A subject without a target is given its new window by hand. One with a
    // target finds it again by a lookup on the object.
    if (const ScopedValue busy(isBusy, true); ObjectWindow::Open(window)) {
        if (!subject.target)
            (window->WindowType() == form.profileWindowType ? subject.profileWindow : subject.bevelWindow) = window;
        if (!prepare(*window))
            owner->RemoveWindow(window);
    }
    // The broadcast waits until the flag is down, as a SelectionChanged that it sets off would
    // otherwise be ignored.
    owner->BroadcastDocumentChanged();
    ReleaseToApplication();
}

void ProfilePalette::WindowChanged()
{
    // Either palette may hold the window, so both look at their Apply button again.
    ForBoth(&ProfilePalette::UpdateApply);
}

// What the user has entered for the object, and not applied yet, counts as well.
void ProfilePalette::KeepSettings(const ObjectWindow& window, const Object3D& lost)
{
    // Only the palette whose profile type the window has takes the settings. `lost` must still be
    // alive, as SettingsOf reads its name and record.
    ForBoth([&](ProfilePalette& palette) {
        if (window.WindowType() == palette.form.profileWindowType)
            palette.draftSettings[&window] =
                palette.changed && palette.subject.target == &lost ? palette.settings : palette.SettingsOf(lost);
    });
}

void ProfilePalette::ForgetWindow(const ObjectWindow& window)
{
    ForBoth([&window](ProfilePalette& palette) { palette.Forget(window); });
}

// The target may be gone already; the items follow with the next notice.
void ProfilePalette::Forget(const ObjectWindow& window)
{
    // Only the window pointers are cleared, and the target is not read.
    for (ObjectWindow** const held : {&subject.profileWindow, &subject.bevelWindow})
        if (*held == &window)
            *held = nullptr;
    // A later window could get the same address and would then inherit these settings.
    draftSettings.erase(&window);
    UpdateApply();
}
