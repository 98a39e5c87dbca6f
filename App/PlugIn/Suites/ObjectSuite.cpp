/*
 * Assembles kZVBaseObject, a suite of smaller tables with one pointer for each kind of object a
 * plug-in can meet, from generic queries to art, scenes, groups and solids. The walks take a
 * visitor and a reference that is handed back to it unchanged; objects pass through ToFace on
 * their way out, and a null visitor is tested for before it would be called. New groups and solids
 * go through Introduce, which links them to a parent and has the scene name them, while entering
 * the parent's list of children is left to a separate GroupAddChild call.
 */
#include "App/Art/ObjectNames.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Picture/RasterArt.h"
#include "App/Art/RefExtension.h"
#include "App/Art/Text/ArtText.h"
#include "App/PlugIn/Suites/HostSuites.h"
#include "App/PlugIn/Suites/Slot.h"
#include "App/Scene/ArtExtension.h"
#include "App/Scene/Light.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/Scene/Objects/GObject.h"
#include "App/Scene/Objects/Scene3D.h"
#include "App/Scene/Solids/Primitives.h"

using ObjectVisit = ZVVisitor<ZVObject>;

// These work on BaseObject alone, so the same functions answer for art and for 3D objects.
// SetTagValue takes the value before the key, the reverse of the order in which the plug-in passes
// them.
static constexpr ZVGenericTable kGeneric = {
    .GetTypeGroup = Slot([](BaseObject& object) { return object.GetTypeCategory(); }),
    .GetType = Slot([](BaseObject& object) { return object.GetType(); }),
    .GetName = Slot([](BaseObject& object) { return object.GetName(); }),
    .GetNamedData = Slot([](BaseObject& object, const char& key) { return object.GetTagValue(&key); }),
    .SetNamedData = Slot([](BaseObject& object, const char& key, uintptr_t value) { object.SetTagValue(value, &key); }),
    .IsHidden = Slot([](BaseObject& object) { return object.IsHidden(); }),
    .IsLocked = Slot([](BaseObject& object) { return object.IsLocked(); }),
    .IsSelected = Slot([](BaseObject& object) { return object.IsSelected(); }),
    .IsFullySelected = Slot([](BaseObject& object) { return object.IsFullySelected(); }),
};

// --- Art

static int Traverse(Art& art, ObjectVisit visit, void* reference, int type)
{
    // A null visitor is answered with 1 and no art is touched. The lambda adds the reference,
    // which ForEachOfType knows nothing of.
    return visit ? art.ForEachOfType([&](Art& each) { return visit(ToFace(&each), reference); }, type) : 1;
}

// What counts as the body depends on the type: the list of children for text, the path for paths
// and pictures, null for the rest. The result points into the art itself, so it must not be used
// once the art is gone.
static void* BodyOf(Art& art)
{
    if (art.GetType() == kTypeArtText)
        return ToFace(&static_cast<ArtText&>(art).children);
    // Pictures share this branch, which holds only as long as RasterArt derives from ArtPath; the
    // static_cast checks nothing at run time.
    if (art.GetType() == kTypeArtPath || art.GetType() == kTypeRasterArt)
        return ToFace(&static_cast<ArtPath&>(art).path);
    return nullptr;
}

static constexpr ZVArtTable kArt = {.ArtGetAttrIndex = Slot([](Art& art) { return art.GetAttrIndex(); })};
// An empty function instead of a null pointer, so that a plug-in may call the entry without
// testing it.
static constexpr ZVArtworkTable kArtwork = {.DoNothing = [](ZVObject*) {}};
// One table for groups, compounds and plain paths alike; kArtText also takes its traversal from
// here, so this must be defined before it.
static constexpr ZVArtTreeTable kArtTree = {
    .ArtTraverse = Slot<1>(
        [](Art& art, ObjectVisit visit, void* reference, int type) { return Traverse(art, visit, reference, type); }),
};
// ArtTextGetBody has two uses: with a place for the body it stores the body there and returns it
// too, null included; without one it returns the art it was given.
static constexpr ZVArtTextTable kArtText = {
    .ArtTextGetBody = Slot([](Art& art, void** body) -> void* { return body ? *body = BodyOf(art) : ToFace(&art); }),
    .ArtTextTraverse = kArtTree.ArtTraverse,
};

// --- 3D objects

static constexpr ZVObject3DTable kObject3D = {
    .Object3DGetBounds = Slot([](Object3D& object, BBox3D& box) { object.GetBounds(box, false); }),
    .Object3DIsMarked = Slot([](Object3D& object) { return (object.state & kObjectPlugInMark) != 0; }),
    .Object3DMark = Slot([](Object3D& object) { object.state |= kObjectPlugInMark; }),
    .Object3DClearMarks = Slot([](Object3D& object) { object.state = 0; }),
    .Object3DGetTransform = Slot([](Object3D& object, Matrix4& matrix) { matrix = object.GetMatrix(); }),
    .Object3DSetTransform = Slot([](Object3D& object, const Matrix4& matrix) { object.SetMatrix(matrix); }),
    .Object3DApplyTransform = Slot([](Object3D& object, const Matrix4& matrix) { object.Transform(matrix, true); }),
};

static constexpr ZVSceneTable kScene = {
    .SceneForEachLight = Slot<1>([](Scene3D& scene, ZVVisitor<ZVLight> visit, void* reference) {
        // A missing visitor or a scene without a light list is answered with 1, the same as a
        // visitor that answers 1 to stop the walk.
        return !visit || !scene.lights ||
               FirstAnswer(*scene.lights, [&](Light& light) { return visit(ToFace(&light), reference); });
    }),
    .SceneForEachAttribute = Slot<1>([](Scene3D& scene, ZVVisitor<ZVAttrDictEntry> visit, void* reference) {
        // The count is read again on each turn, so entries appended by the visitor are reached as
        // well. Any answer but 0 ends the walk. The result is true if the walk was stopped or
        // could not begin, and false when it ran to the end, as it does for an empty table.
        const PaintAttributeTable* const table = scene.attributeTable.get();
        bool hasStopped = !visit || !table;
        for (int32_t index = 0; !hasStopped && index < table->Count(); ++index)
            hasStopped = visit(ToFace(&(*table)[index]), reference);
        return hasStopped;
    }),
    .GetActiveScene = Slot([] { return ActiveScene(); }),
};

// Takes an object just made, which may be null for want of memory.
static Object3D* Introduce(Object3D* object, GGroup* parent, int nameText)
{
    // A failed allocation goes back as null, and an object without a parent goes back unnamed,
    // because it has no scene yet to be unique in.
    if (!object || !parent)
        return object;
    // The parent comes first, so that GetScene and the naming meet an object that already has its
    // place. Only this link is set here; the parent's children are not touched.
    object->parent = parent;
    if (Scene3D* const scene = object->GetScene())
        scene->AssignUniqueName(object, nameText);
    return object;
}

static constexpr ZVGroupTable kGroup = {
    .GroupVisit = Slot<1>(
        [](Object3D& group, ObjectVisit visit, void* reference, bool onlySelected, bool skipHidden, bool skipLocked) {
            // Adapts the plug-in's visitor to the one group.Visit expects: the object is wrapped
            // and the reference added. The three flags filter within Visit, so the plug-in sees
            // only what passes them.
            const auto passOn = [&](Object3D& object) { return visit(ToFace(&object), reference); };
            return visit ? group.Visit(passOn, {onlySelected, skipHidden, skipLocked}) : 1;
        }),
    .GroupCountChildren = Slot<-1>([](GGroup& group) { return group.children.Count(); }),
    .GroupNew = Slot([](GGroup* parent) { return Introduce(new GGroup, parent, kNameOfGroup); }),
    .GroupDispose = Slot([](GGroup* group) { delete group; }),
    .GroupAddChild = Slot([](GGroup& group, Object3D& child) { return group.AddChild(&child); }),
    .GroupRemoveChildAtCursor = Slot([](GGroup& group) { return group.RemoveChildAtCursor(); }),
    .GroupCountRenderUnits =
        Slot([](GGroup& group, bool onlySelected) { return group.CountRenderUnits(onlySelected); }),
};

// Finds the flat art from which a solid was extruded or revolved. The list stays the property of
// the extension, so the caller must not delete it; solids with another generator, or with none,
// give null.
static ArtList* ArtOfGenerator(const ObjectExtension* extension)
{
    // The kind decides which class the extension is cast to. A new kind needs a branch of its own,
    // since a cast to the wrong class would read the wrong member.
    if (extension && extension->kind == kGeneratorExtrude)
        return static_cast<const RefExtension*>(extension)->artList.get();
    if (extension && extension->kind == kGeneratorRevolve)
        return static_cast<const ArtExtension*>(extension)->profile.get();
    return nullptr;
}

static int VisitSurfaces(GObject& object, ObjectVisit visit, void* reference, bool onlySelected)
{
    return FirstAnswer(object.surfaces, [&](Surface3D& surface) {
        // A surface left out by onlySelected counts as answer 0, and the visitor is never called
        // for it.
        const int answer = onlySelected && !surface.IsSelected() ? 0 : visit(ToFace(&surface), reference);
        // Only kVisitNext and kVisitStop are passed on as they are; anything else a plug-in
        // returns becomes 0, so a stray value cannot pass for one of the two.
        return answer == kVisitNext || answer == kVisitStop ? answer : 0;
    });
}

// Makes one table entry per solid out of a build function and a name. Both are template arguments,
// so the lambda captures nothing and can still become a plain function. A build that returns null
// passes through Introduce unharmed.
template<auto build, ObjectNameText name>
static constexpr auto kBuilder = Slot([](GGroup* parent, const Vector3& center, const Vector3& size,
                                         int32_t attrIndex) {
    return Introduce(build(center, size, attrIndex), parent, name);
});

// Surfaces are reached by walking or by index. Setting vector A or B stores the center or the size
// and does nothing else: the existing surfaces are not rebuilt here.
static constexpr ZVGObjectTable kGObject = {
    .GObjectGetArtwork = Slot([](Object3D& object) { return ArtOfGenerator(object.extension.get()); }),
    .GObjectForEachSurface =
        Slot<kVisitStop>([](GObject& object, ObjectVisit visit, void* reference, bool onlySelected) {
            return visit ? VisitSurfaces(object, visit, reference, onlySelected) : kVisitStop;
        }),
    .GObjectCountSurfaces = Slot([](GObject& object) { return object.surfaces.Count(); }),
    .GObjectGetSurface = Slot([](GObject& object, int32_t index) {
        // With three surfaces, 0 to 2 are valid, while -1 and 3 give null.
        return index >= 0 && index < object.surfaces.Count() ? object.surfaces[index] : nullptr;
    }),
    .GObjectNew = Slot([](GGroup* parent) { return Introduce(new GObject, parent, kNameOfObject); }),
    .GObjectBuildBox = kBuilder<BuildBoxObject, kNameOfBox>,
    .GObjectBuildCone = kBuilder<BuildConeObject, kNameOfCone>,
    .GObjectBuildCylinder = kBuilder<BuildCylinderObject, kNameOfCylinder>,
    .GObjectBuildSphere = kBuilder<BuildSphereObject, kNameOfSphere>,
    .GObjectDispose = Slot([](GObject* object) { delete object; }),
    .GObjectAddSurface = Slot([](GObject& object, Surface3D& surface) { return object.AddSurface(&surface); }),
    .GObjectGetVectorA = Slot([](GObject& object, Vector3& center) { center = object.center; }),
    .GObjectGetVectorB = Slot([](GObject& object, Vector3& size) { size = object.size; }),
    .GObjectSetVectorA = Slot([](GObject& object, const Vector3& center) { object.center = center; }),
    .GObjectSetVectorB = Slot([](GObject& object, const Vector3& size) { object.size = size; }),
};

static constexpr ZVArtObjectTable kArtObject = {
    .ArtObjectForEach = Slot<1>([](ArtGObject& object, ObjectVisit visit, void* reference) {
        // Each piece of art at the top of the list is traversed in turn with type 0. No list and
        // an empty list are both answered with 1, without a visit.
        const ArtList* const list = object.GetArt();
        return !list || list->IsEmpty()
                   ? 1
                   : FirstAnswer(*list, [&](Art& art) { return Traverse(art, visit, reference, 0); });
    }),
    .ArtObjectGetAttribute = Slot<1>([](ArtGObject& object, int32_t index, ZVAttrDictEntry*& entry) {
        const PaintAttributeTable* const table = AttributesOf(object.GetScene());
        // Index 0 is refused although the table may have an entry there; it is also what AddEntry
        // of kZVAttrDict answers for no index. With four entries, 1 to 3 are accepted. On refusal
        // `entry` keeps its old value.
        if (!table || index < 1 || index >= table->Count())
            return 1;
        entry = ToFace(&(*table)[index]);
        return 0;
    }),
    .ArtObjectGetBounds = Slot([](ArtGObject& object, Rect2D& bounds) { bounds = object.GetArtRect(); }),
    .ArtObjectRenderPreview = Slot([](ArtGObject& object, const Rect2D& part, int32_t width, int32_t height) {
        // RenderPreview takes the table by reference, so an object whose scene has none gets a
        // null preview and is not drawn.
        PaintAttributeTable* const table = AttributesOf(object.GetScene());
        return table ? object.RenderPreview(part, width, height, *table) : nullptr;
    }),
};

// Art groups, compounds and paths share kArtTree, so a change to that table shows in all three.
const ZVBaseObjectSuite kZVBaseObject = {
    .any = &kGeneric,
    .art = &kArt,
    .artwork = &kArtwork,
    .artGroup = &kArtTree,
    .artCompound = &kArtTree,
    .artPath = &kArtTree,
    .artText = &kArtText,
    .raster = &kZVRasterTable,
    .object3D = &kObject3D,
    .scene = &kScene,
    .group = &kGroup,
    .gObject = &kGObject,
    .artObject = &kArtObject,
    .surface = &kZVSurfaceTable,
    .patchMesh = &kZVPatchMeshTable,
    .polygon = &kZVPolygonTable,
    .region = &kZVRegionTable,
};
