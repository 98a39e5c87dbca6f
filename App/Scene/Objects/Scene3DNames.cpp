#include "App/Art/ObjectNames.h"
#include "App/Scene/Objects/Scene3D.h"
#include "App/Scene/SceneWindows.h"

#include <unordered_map>
#include <vector>

namespace {

// Gives out names that no object of a scene has. An object only ever gives up a name that another one keeps, so
// what was once found taken stays taken, and a search can leap over it.
class Namer {
public:
    explicit Namer(Scene3D& scene)
    {
        scene.Visit([&](Object3D& object) {
            if (&object != &scene && object.GetName())
                names[object.GetName()].holders++;
            return kVisitParts;
        });
    }

    // `isInScene`: the object's present name is among those counted.
    std::string Name(BaseObject* object, bool isInScene, int kind)
    {
        const char* const present = object ? object->GetName() : nullptr;
        if (present && isInScene)
            names[present].holders--;
        std::string name = !object   ? FirstFree(DefaultObjectName(kind, 1), kind)
                           : present ? FirstFree(std::string(present).substr(0, kLongestObjectName), kind)
                                     : DefaultNameFromString(kind);
        if (object) {
            object->SetName(name.c_str());
            names[name].holders++;
        }
        return name;
    }

private:
    struct Use {
        int32_t holders = 0;
        std::string leapTo; // all variants between this name and that one are taken
    };

    // Objects of these kinds are made in windows, which hold their names until then.
    static bool IsTakenByWindow(const std::string& name, int kind)
    {
        return kind >= kNameOfRevolution && kind <= kNameOfPlacedArt &&
               sceneWindows->HasObjectWindowNamed(name.c_str());
    }

    std::string FirstFree(std::string name, int kind)
    {
        std::vector<Use*> passed;
        for (Use* use = &names[name]; use->holders > 0 || IsTakenByWindow(name, kind); use = &names[name]) {
            passed.push_back(use);
            if (use->leapTo.empty())
                AppendNumberToName(name);
            else
                name = use->leapTo;
        }
        for (Use* use : passed)
            use->leapTo = name;
        return name;
    }

    std::unordered_map<std::string, Use> names;
};

} // namespace

std::string Scene3D::AssignUniqueName(BaseObject* object, int kind)
{
    if (object && object->GetType() == kTypeScene3D)
        return {};
    const auto findObject = [=](Object3D& met) { return &met == object ? kVisitStop : kVisitParts; };
    return Namer(*this).Name(object, Visit(findObject) == kVisitStop, kind);
}

void Scene3D::AssignNames()
{
    Namer namer(*this);
    Visit([&](Object3D& object) {
        if (&object != this && object.IsSelected())
            namer.Name(&object, true, kNameOfCopy);
        return kVisitParts;
    });
}

void Scene3D::AssignNames(const PtrList<Object3D>& objects)
{
    Namer namer(*this);
    const ObjectVisitor name = [&namer](Object3D& object) {
        namer.Name(&object, true, kNameOfCopy);
        return kVisitParts;
    };
    for (Object3D* object : objects)
        object->Visit(name);
}
