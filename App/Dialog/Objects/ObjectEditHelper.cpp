/*
 * Works out which object the selection comes down to, and builds a list of named actions for it.
 * The constructor fills selected and single, and the other methods go by these two alone.
 * ListEntries picks the entries by the type of single; EditObject builds the same list again and
 * runs one of them. The actions hold this and references to objects, so they are good only as long
 * as the helper and those objects exist.
 */
#include "App/Dialog/Objects/ObjectEditHelper.h"

#include "App/Dialog/Objects/ObjectTree.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/Scene/Objects/EditableDrawing.h"
#include "App/Scene/Surfaces/Surface3D.h"
#include "Resources/StringIds.h"

static std::vector<BaseObject*> SelectedPartsOf(BaseObject& group)
{
    std::vector<BaseObject*> parts = PartsOf(group);
    std::erase_if(parts, [](const BaseObject* part) { return !part->IsSelected(); });
    return parts;
}

static void SelectAlone(DocumentWindow& document, BaseObject& object)
{
    document.scene->PostSelectCommands([&](Command* command) { document.DoCommand(command); }, &object);
}

ObjectEditHelper::ObjectEditHelper(DocumentWindow& document) : document(document)
{
    if (document.scene)
        selected = SelectedPartsOf(*document.scene);
    // Goes down through groups as long as exactly one part is selected. If two children of a group
    // are selected, or none, single stays at the group, while selected keeps the top level.
    // Without a scene both remain empty.
    for (auto level = selected; level.size() == 1; level = SelectedPartsOf(*single)) {
        single = static_cast<Object3D*>(level[0]);
        if (single->GetType() != kTypeGGroup)
            break;
    }
}

std::string ObjectEditHelper::GetName() const
{
    if (single)
        return GetObjectLabel(*single);
    return FormatSelectionText(selected.empty() ? kSelectionTextNone : kSelectionTextCount,
                               static_cast<int>(selected.size()));
}

ObjectEditHelper::Entry ObjectEditHelper::Selecting(BaseObject& object) const
{
    return {GetObjectLabel(object), [this, &object] { SelectAlone(document, object); }};
}

void ObjectEditHelper::AddProfileEntries(std::vector<Entry>& entries) const
{
    // The three texts must follow one another in the order of ObjectEditor, since the bevel's
    // number is kSelectionTextProfile + 2. The callers make sure that single is not null.
    for (const int editor : {kRevolveEditor, kExtrudeEditor, kBevelEditor})
        if (HasEditor(*single, editor))
            entries.push_back({LoadUIString(kStringsSelection, kSelectionTextProfile + editor - kRevolveEditor),
                               [this, editor] { OpenEditor(document, *single, editor); }});
}

void ObjectEditHelper::AddSurfaceEntries(std::vector<Entry>& entries) const
{
    // Surfaces without artwork are counted too, so the number tells the surface's place: artwork
    // on the first and third gives entries 1 and 3.
    int number = 0;
    for (BaseObject* const surface : PartsOf(*single)) {
        ++number;
        if (!static_cast<Surface3D*>(surface)->GetArtB(0))
            continue;
        // When all surfaces share one artwork, the object stands for them, and a single entry is
        // enough.
        BaseObject* const mapped = SharesOneArtwork(*single) ? single : surface;
        entries.push_back({FormatSelectionText(kSelectionTextSurface, number), [this, mapped] {
                               SelectAlone(document, *mapped);
                               OpenEditor(document, *mapped, kMappingEditor);
                           }});
        if (mapped == single)
            return;
    }
}

std::vector<ObjectEditHelper::Entry> ObjectEditHelper::ListEntries() const
{
    std::vector<Entry> entries;
    // With a group, or with several objects, choosing an entry narrows the selection to one of
    // them. With nothing selected the list stays empty.
    if (!single || single->GetType() == kTypeGGroup) {
        for (BaseObject* const object : single ? PartsOf(*single) : selected)
            entries.push_back(Selecting(*object));
        if (single)
            AddProfileEntries(entries);
    } else if (single->GetType() == kTypeArtGObject) {
        entries.push_back({GetObjectLabel(*single), [this] { document.OpenObject(*single); }});
    } else {
        if (single->extension)
            entries.push_back({GetObjectLabel(*single), [this] { single->extension->Edit(document, *single); }});
        AddProfileEntries(entries);
        // This wraps the entries made so far and comes before AddSurfaceEntries, whose actions
        // select for themselves. The old action is captured by value, because entry.choose is
        // being replaced.
        for (Entry& entry : entries)
            entry.choose = [this, edit = entry.choose] {
                if (!single->IsFullySelected())
                    SelectAlone(document, *single);
                edit();
            };
        AddSurfaceEntries(entries);
    }
    // The entries of a drawing that may not be edited keep their text, but do nothing when chosen.
    if (single && !MayEditDrawing(*single, DrawingAccess::kPressOnObject))
        for (Entry& entry : entries)
            entry.choose = [] {};
    return entries;
}

void ObjectEditHelper::EditObject(int entryFromOne) const
{
    if (const auto entries = ListEntries(); entryFromOne >= 1 && entryFromOne <= std::ssize(entries))
        entries[entryFromOne - 1].choose();
}
