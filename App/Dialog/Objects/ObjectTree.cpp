/*
 * Walks scenes and artwork as trees, and decides which editors suit an object. PartsOf is the one
 * place that knows where each type keeps its parts; ListRows flattens the tree through it, guided
 * by the expanded state that SetExpanded stores as a tag on the object. HasEditor answers whether
 * an editor applies, and OpenEditor opens one without asking that again.
 */
#include "App/Dialog/Objects/ObjectTree.h"

#include "App/Art/Groups/ArtComplex.h"
#include "App/Art/RefExtension.h"
#include "App/Dialog/Solids/ExtrudePalette.h"
#include "App/Dialog/Solids/RevolvePalette.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Services/UIStrings.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Surfaces/Surface3D.h"
#include "App/Views/Generators/MappingWindow.h"
#include "Resources/StringIds.h"

constexpr char kRowTag[] = "HBWS";
// kRowSeen keeps the tag from being 0 when a row is collapsed: 0x01000000 is collapsed, 0x11000000
// expanded, and 0 means never set. Without it a group that was collapsed would fall back to
// expanded.
constexpr uintptr_t kRowSeen = 0x01000000, kRowExpanded = 0x10000000;

// Answers false for kTypeScene3D and kTypeArtwork, although PartsOf lists their children.
bool CanHaveParts(const BaseObject& object)
{
    const int type = object.GetType();
    return type == kTypeGGroup || type == kTypeGObject || type == kTypeArtGroup || type == kTypeArtCompound;
}

template<class List>
static std::vector<BaseObject*> ItemsOf(const List& list)
{
    return {list.begin(), list.end()};
}

// The vector is a copy of the list but points to the objects themselves. Types without parts give
// an empty one, which ends the recursion in AppendRows.
std::vector<BaseObject*> PartsOf(BaseObject& object)
{
    switch (object.GetType()) {
    case kTypeScene3D:
    case kTypeGGroup:
        return ItemsOf(static_cast<GGroup&>(object).children);
    case kTypeGObject:
        return ItemsOf(static_cast<GObject&>(object).surfaces);
    case kTypeArtwork:
    case kTypeArtGroup:
    case kTypeArtCompound:
        return ItemsOf(static_cast<ArtComplex&>(object).children);
    default:
        return {};
    }
}

bool IsExpanded(const BaseObject& object)
{
    const uintptr_t tag = object.GetTagValue(kRowTag);
    return tag ? (tag & kRowExpanded) != 0 : object.GetType() == kTypeGGroup;
}

void SetExpanded(BaseObject& object, bool expanded)
{
    object.SetTagValue(kRowSeen | (expanded ? kRowExpanded : 0), kRowTag);
}

static void AppendRows(BaseObject& parent, int depth, Listing listing, std::vector<ObjectRow>& rows)
{
    for (BaseObject* const part : PartsOf(parent)) {
        // A part comes before its own parts: an expanded A that holds B, followed by C, gives A at
        // depth 0, B at 1 and C at 0.
        rows.push_back({part, depth});
        if (listing == Listing::kAllRows || IsExpanded(*part))
            AppendRows(*part, depth + 1, listing, rows);
    }
}

std::vector<ObjectRow> ListRows(BaseObject& root, Listing listing)
{
    std::vector<ObjectRow> rows;
    AppendRows(root, 0, listing, rows);
    return rows;
}

std::string GetObjectLabel(BaseObject& object)
{
    if (object.GetName() && *object.GetName())
        return object.GetName();
    // An unnamed object gets a space, so that the label is not empty; an unnamed group gets the
    // number of its direct children.
    if (object.GetType() != kTypeGGroup)
        return " ";
    return FormatSelectionText(kSelectionTextGroup, static_cast<GGroup&>(object).children.Count());
}

std::string FormatSelectionText(int format, int number)
{
    return FillInText(LoadUIString(kStringsSelection, format), {std::to_string(number)});
}

bool SharesOneArtwork(const Object3D& solid)
{
    return (solid.flags & kObjectMappedAsOne) && (solid.flags & kObjectSharesArt);
}

bool HasEditor(const BaseObject& object, int editor)
{
    if (object.GetTypeCategory() == kCategorySurface3D) {
        const auto& surface = static_cast<const Surface3D&>(object);
        // A surface of a solid that shares one artwork has no mapping of its own; the solid
        // answers for it below.
        return editor == kMappingEditor && surface.GetArtB(0) && surface.owner && !SharesOneArtwork(*surface.owner);
    }
    if (object.GetType() == kTypeArtGObject)
        return editor == kExtrudeEditor;
    if (object.GetTypeCategory() != kCategoryObject3D)
        return false;

    const auto& solid = static_cast<const Object3D&>(object);
    if (editor == kMappingEditor)
        return solid.GetType() == kTypeGObject && SharesOneArtwork(solid);
    // Extrusion and bevel both need an extension of the extrude kind. The bevel also needs its
    // art, and the cast below relies on this test having passed.
    if (!solid.extension || solid.extension->kind != (editor == kRevolveEditor ? kGeneratorRevolve : kGeneratorExtrude))
        return false;
    return editor != kBevelEditor || static_cast<const RefExtension&>(*solid.extension).art;
}

void OpenEditor(DocumentWindow& document, BaseObject& selected, int editor)
{
    // Such an object is opened itself, whatever the editor. The other branches do not pass
    // selected on, so it has to be the document's selection by the time of the call.
    if (selected.GetType() == kTypeArtGObject)
        document.OpenObject(selected);
    else if (editor == kMappingEditor)
        OpenMappingWindow(document);
    else if (editor == kRevolveEditor)
        RevolvePalette::EditProfile();
    else if (editor == kExtrudeEditor)
        ExtrudePalette::OpenProfileWindow();
    else
        ExtrudePalette::OpenBevelWindow();
}
