/*
 * Builds small trees of solids, groups and placed artwork for tests, changes their flags by name,
 * and writes them out as text. Pieces are made from the inside out: surfaces go into solids,
 * solids into groups, and these into a scene, each parent taking over what it is given. Therefore
 * the makers return plain pointers that can be nested in one expression, and only NewScene returns
 * an owner.
 */
#include "Tests/App/Scene/SmallScenes.h"

#include "App/Geometry/Curves/PathCurve3D.h"
#include "App/Geometry/Curves/PathPoint3D.h"
#include "Tests/App/Art/Shapes.h"

#include <sstream>

// Returns the type it was given, so that the makers can name a new object and go on using its own
// methods.
template<class Object>
static Object* Named(Object* object, const char* name)
{
    object->SetName(name);
    return object;
}

// Splits at white space, so a name with a blank in it can't be reached. Every name must exist in
// the tree, since the result of the search is used without a test.
template<class Action>
static void ForNamed(GGroup& root, const std::string& names, Action action)
{
    std::istringstream words(names);
    for (std::string name; words >> name;)
        action(*root.FindByName(name.c_str()));
}

Polygon3D* NewPolygon(std::initializer_list<Vector3> vertices)
{
    Polygon3D* const polygon = new Polygon3D;
    polygon->SetVertices(static_cast<int32_t>(vertices.size()), vertices.begin());
    return polygon;
}

Region3D* NewRegion(const char* outline, const char* hole)
{
    Region3D* const region = new Region3D;
    // The ArtPath is a temporary that is deleted at the end of this statement; the region is
    // filled from it during the call.
    region->SetFromPath2D(std::unique_ptr<ArtPath>(NewPath(outline))->path);
    if (hole) {
        Path3D* const path = new Path3D;
        path->FromPath2D(std::unique_ptr<ArtPath>(NewPath(hole))->path);
        region->AddHole(path);
    }
    return region;
}

GObject* NewSolid(const char* name, std::initializer_list<Surface3D*> surfaces)
{
    GObject* const solid = Named(new GObject, name);
    for (Surface3D* surface : surfaces)
        solid->AddSurface(surface);
    return solid;
}

GObject* NewCube(const char* name, const Vector3& center, float edge)
{
    // The corners are laid out around the origin and moved to the center last; an edge of 100 puts
    // them at -50 and 50. The order of the vertices sets the direction of each normal, so
    // reversing one list would turn that single-sided face inward.
    const float r = edge / 2;
    GObject* const cube = NewSolid(name, {
                                             NewPolygon({{-r, -r, -r}, {-r, r, -r}, {r, r, -r}, {r, -r, -r}}),
                                             NewPolygon({{r, -r, r}, {r, r, r}, {-r, r, r}, {-r, -r, r}}),
                                             NewPolygon({{-r, -r, r}, {-r, r, r}, {-r, r, -r}, {-r, -r, -r}}),
                                             NewPolygon({{r, -r, -r}, {r, r, -r}, {r, r, r}, {r, -r, r}}),
                                             NewPolygon({{-r, -r, r}, {-r, -r, -r}, {r, -r, -r}, {r, -r, r}}),
                                             NewPolygon({{-r, r, -r}, {-r, r, r}, {r, r, r}, {r, r, -r}}),
                                         });
    for (Surface3D* surface : cube->surfaces)
        surface->flags |= kSurfaceSingleSided;
    cube->Translate(center, false);
    return cube;
}

ArtList* NewArtList(std::initializer_list<Art*> art)
{
    ArtList* const list = new ArtList;
    for (Art* item : art)
        list->Append(item);
    return list;
}

ArtGObject* NewPlacedArt(const char* name, std::initializer_list<Art*> art)
{
    ArtGObject* const placed = Named(new ArtGObject, name);
    placed->SetArt(NewArtList(art));
    return placed;
}

GGroup* NewGroup3D(const char* name, std::initializer_list<Object3D*> children)
{
    GGroup* const group = Named(new GGroup, name);
    for (Object3D* child : children)
        group->AddChild(child);
    return group;
}

std::unique_ptr<Scene3D> NewScene(std::initializer_list<Object3D*> children)
{
    auto scene = std::make_unique<Scene3D>();
    scene->InitAttributes();
    for (Object3D* child : children)
        scene->AddChild(child);
    return scene;
}

void SelectNamed(GGroup& root, const std::string& names)
{
    // The recount has to follow the selection, or it would count the old state.
    ForNamed(root, names, [](Object3D& object) {
        object.Select(1, 0);
        object.ChildSelectionChanged(kModeRecount, nullptr);
    });
}

void FlagNamed(GGroup& root, const std::string& names, uint32_t bit)
{
    // Sets the bit on the object first and then passes it to the groups above.
    ForNamed(root, names, [=](Object3D& object) {
        object.SetFlags(bit);
        object.UpdateParentFlags(bit);
    });
}

std::string DescribeScene(const Object3D& object)
{
    std::string text = object.GetName() ? object.GetName() : "";
    if (object.GetType() == kTypeGGroup || object.GetType() == kTypeScene3D) {
        const char* separator = "";
        text += '(';
        // The exchange yields the empty text for the first child and a blank for each later one,
        // so b and a locked c in g become "g(b cL)".
        for (const Object3D* child : static_cast<const GGroup&>(object).children)
            text += std::exchange(separator, " ") + DescribeScene(*child);
        text += ')';
    }
    // Full selection is asked first, which leaves + for what is selected only in part.
    text += object.IsFullySelected() ? "*" : object.IsSelected() ? "+" : "";
    return text + (object.IsLocked() ? "L" : "") + (object.IsHidden() ? "H" : "");
}

CameraMapping FrontView(DrawingPortBase* port)
{
    constexpr float kSize = 2 * kFrontViewMiddle;
    Camera camera;
    camera.SetPerspective(false);
    camera.SetViewSize(kSize);
    CameraMapping view(port, camera);
    // Device and page are both 2 * 256 = 512 wide and high, which makes a unit of the page one
    // pixel.
    view.SetDeviceRect({0, 0}, {static_cast<int32_t>(kSize), static_cast<int32_t>(kSize)});
    view.SetPageRect({0, 0}, {kSize, kSize});
    return view;
}

// One count says little by itself; a test compares the counts before and after its work.
unsigned CountSceneObjects()
{
    unsigned count = CountArtObjects();
    for (const BlockMgr* pool : {&GObject::Pool(), &Polygon3D::Pool(), &Region3D::Pool(), &Path3D::Pool(),
                                 &PathPoint3D::Pool(), &PathCurve3D::Pool()})
        count += pool->ElementsInUse();
    return count;
}
