/*
 * Runs the dialog that builds a primitive or replaces one, with its sizes held in an entry per
 * kind that outlives the dialog. Both ways in settle the entry's mode before the constructor binds
 * to it, and editing also loads the sizes from the object's record. OnCreate fills the fields from
 * the entry. OK validates them, writes them back through ReadSizes and hands mode, centre, size
 * and name to the form's command.
 */
#include "App/Dialog/Solids/PrimitiveDialog.h"

#include "App/Art/SelectObjectCommand.h"
#include "App/Dialog/Solids/NameField.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Application.h"
#include "App/Framework/Application/Preferences.h"
#include "Resources/ResourceIds.h"

#include <algorithm>
#include <map>

constexpr int kSizeDecimals = 2;

// The entries live in a static std::map, whose references stay valid when other kinds are added,
// so a dialog can hold one for its whole life. The values are filled once, one per size field in
// the form's order. Other methods walk fields and values in step and need that match.
PrimitiveDialog::Remembered& PrimitiveDialog::RememberedFor(const PrimitiveForm& form)
{
    static std::map<GeneratorKind, Remembered> all;
    Remembered& remembered = all[form.kind];
    if (remembered.values.empty())
        for (const SizeField& field : form.items.sizes)
            remembered.values.push_back(field.initialValue);
    return remembered;
}

void PrimitiveDialog::OpenForNew(const PrimitiveForm& form, DocumentWindow& document, const Vector3& centre)
{
    if (!form.remembersMode)
        RememberedFor(form).mode = kLinkedSizes;
    RunDialog(new PrimitiveDialog(form, document, centre, nullptr));
}

void PrimitiveDialog::OpenForEdit(ObjectExtension& record, DocumentWindow& document, BaseObject& object)
{
    const auto& parameters = static_cast<const ParamExtension&>(record);
    const PrimitiveForm& form = PrimitiveForm::OfKind(record.kind);
    Remembered& remembered = RememberedFor(form);
    remembered.mode = parameters.value == kFreeSizes ? kFreeSizes : kLinkedSizes;
    // The fields of both modes get a value. A box of 30 x 40 x 50 gives 30 for the cube size,
    // taken from its x axis, and 30, 40 and 50 for the three free fields.
    std::ranges::transform(form.items.sizes, remembered.values.begin(),
                           [&](const SizeField& field) { return field.ValueFor(parameters.b); });
    RunDialog(new PrimitiveDialog(form, document, parameters.a, &static_cast<Object3D&>(object)));
}

PrimitiveDialog::PrimitiveDialog(const PrimitiveForm& form, DocumentWindow& document, const Vector3& centre,
                                 Object3D* object)
    : ModalDialog(document.owner, form.templateId, kToolTopicBase + form.tool),
      form(form),
      remembered(RememberedFor(form)),
      document(document),
      centre(centre),
      object(object)
{
}

bool PrimitiveDialog::OnCreate()
{
    auto value = remembered.values.begin();
    for (const SizeField& size : form.items.sizes) {
        DialogItem& field = *GetItem(size.item);
        field.flags |= kFieldHasUnit;
        field.SetPrecision(kSizeDecimals);
        field.SetPointValue(*value++);
    }
    // An object without a name leaves `name` empty, which AcceptNameField lets pass as long as the
    // field stays empty too.
    if (!object)
        name = document.scene->AssignUniqueName(nullptr, form.kind);
    else if (object->GetName())
        name = object->GetName();
    GetItem(form.items.name)->SetText(name);
    UpdateMode();
    return true;
}

// Of a locked object only the name can change.
void PrimitiveDialog::UpdateMode()
{
    const bool isLocked = object && object->IsLocked();
    for (const auto& [button, mode] :
         {std::pair(form.items.linkedButton, kLinkedSizes), std::pair(form.items.freeButton, kFreeSizes)}) {
        GetItem(button)->SetValue(mode == remembered.mode);
        EnableItem(button, !isLocked);
    }
    for (const SizeField& field : form.items.sizes)
        for (const int item : {field.label, field.item})
            EnableItem(item, field.mode == remembered.mode && !isLocked);

    // Each table has at least one field of either mode, which the unchecked dereference needs. A
    // new table must keep to that.
    const int first = std::ranges::find(form.items.sizes, remembered.mode, &SizeField::mode)->item;
    FocusItem(isLocked ? form.items.name : first, true);
}

int PrimitiveDialog::FieldOfLabel(int item) const
{
    // The nonzero item number doubles as the condition in ItemHit, where 0 means that there is
    // nothing to go to.
    if (item == form.items.nameLabel)
        return form.items.name;
    const auto field = std::ranges::find(form.items.sizes, item, &SizeField::label);
    return field != form.items.sizes.end() ? field->item : 0;
}

bool PrimitiveDialog::ItemHit(int item, int32_t, int32_t, uint16_t)
{
    if (item == kOkItem)
        return ValidateFocusedField() && Build();
    if (item == form.items.linkedButton || item == form.items.freeButton) {
        remembered.mode = item == form.items.linkedButton ? kLinkedSizes : kFreeSizes;
        UpdateMode();
    } else if (const int field = FieldOfLabel(item)) {
        GoToItem(field);
    }
    return item == kCancelItem;
}

bool PrimitiveDialog::ValidateFocusedField()
{
    const auto isInRange = [this](const SizeField& size) { return GetItemValueChecked(size.item, size.rangeMessage); };
    // ReadSizes stores the fields of both modes, so all of them must be in range, not just the
    // enabled ones. The first failure ends the checks.
    return Dialog::ValidateFocusedField() && std::ranges::all_of(form.items.sizes, isInRange) &&
           AcceptNameField(*this, form.items.name, *document.scene, object, name);
}

// The fields of both modes are remembered.
Vector3 PrimitiveDialog::ReadSizes()
{
    Vector3 size;
    auto value = remembered.values.begin();
    for (const SizeField& field : form.items.sizes) {
        // What is remembered is the field's own value, not the extent: a radius of 50 is kept as
        // 50 but gives 100 on its axes.
        const float extent = (*value++ = GetItem(field.item)->GetFloat()) * static_cast<float>(field.measure);
        for (int axis = 0; axis < 3; ++axis)
            if (field.mode == remembered.mode && field.Gives(axis))
                size[axis] = extent;
    }
    return size;
}

// False without memory.
bool PrimitiveDialog::Build()
{
    // A null command counts as a failure, and so does a nonzero result of DoCommand.
    const auto run = [this](Command* command) { return command && document.DoCommand(command) == 0; };
    const auto select = [&](BaseObject* target, int mode, SelectObjectCommand::Change change) {
        return run(document.NewCommand<SelectObjectCommand>(target, mode, change));
    };
    const Vector3 size = ReadSizes();
    // The order matters: the scene is deselected first, then the object to replace is selected,
    // and only then is the primitive built. A step that fails keeps the later ones from running.
    return select(document.scene.get(), kModeSelectGroup, SelectObjectCommand::kDeselect) &&
           select(object, kModeSelectSurface, SelectObjectCommand::kSelect) &&
           run(form.NewCommand(document, remembered.mode, {centre, size}, object, name));
}
