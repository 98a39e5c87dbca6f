/*
 * Makes random commands for a small scene that lives in one test window. NewCommandOfItsKind
 * chooses between commands that build or rebuild objects and others that, for example, paste,
 * move, map or rename. Targets are looked up in the live scene for each new command, since earlier
 * commands and their undoing may have added or removed objects. A lookup can therefore find
 * nothing, and the maker then answers null or passes the null on. Tests get all this through
 * CommandsOnScene.
 */
#include "App/Art/Paths/ArtPath.h"
#include "App/Commands/Paint/SetLightsCommand.h"
#include "App/Commands/Solids/CommitArtGObjectCommand.h"
#include "App/Commands/Solids/CreatePrimitiveCommand.h"
#include "App/Commands/Solids/ExtrudeCommand.h"
#include "App/Commands/Solids/MapArtworkCommand.h"
#include "App/Commands/Solids/RevolveCommand.h"
#include "App/Commands/State/RenameCommand.h"
#include "App/Commands/Structure/DropCommand.h"
#include "App/Commands/Structure/PasteObjectsCommand.h"
#include "App/Commands/Transform/ArrangeCommand.h"
#include "App/Commands/Transform/TransformCommands.h"
#include "App/Geometry/View/CameraMapping.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/Scene/Objects/GObject.h"
#include "Tests/App/Art/Shapes.h"
#include "Tests/App/Commands/RandomCommands.h"
#include "Tests/App/Geometry/View/RecordingPort.h"
#include "Tests/App/Scene/SmallScenes.h"

namespace {

class SceneCommands : public RandomCommands {
public:
    explicit SceneCommands(unsigned seed);

    PaintAttributeTable& Attributes() override { return *window->scene->attributeTable; }
    void SelectSomething() override;

private:
    Command* NewCommandOfItsKind() override { return Chance(50) ? NewBuildingCommand() : NewOtherCommand(); }
    Command* NewBuildingCommand();
    Command* NewOtherCommand();
    Command* NewPaste(Object3D* reference);

    std::vector<Object3D*> AllObjects(const std::function<bool(const Object3D&)>& isWanted);
    Object3D* AnyOfType(int type);
    Object3D* AnyMadeBy(GeneratorKind kind);
    std::unique_ptr<ArtList> SomeArt();
    Vector3 SomeVector() { return {Between(10, 90), Between(10, 90), Between(10, 90)}; }

    // Declared before the view, which is built with the address of the port: members are made in
    // this order and destroyed in the reverse one.
    RecordingPort port;
    CameraMapping view = FrontView(&port);
};

SceneCommands::SceneCommands(unsigned seed) : RandomCommands(seed)
{
    // Cubes lie at the top, one group deep and two groups deep, with placed art beside them, so
    // that lookups by type and commands on nested objects have targets from the start.
    window = std::make_unique<TestWindow>(NewScene({
        NewCube("a"),
        NewGroup3D("g", {NewCube("b", {200, 0, 0}), NewGroup3D("h", {NewCube("c", {0, 200, 0}), NewCube("d")})}),
        NewPlacedArt("p", {NewSquare(0, 0), NewSquare(20, 0)}),
        NewCube("e", {0, 0, 300}),
    }));
    // SomeArt paints with the indices 0 to 2, so the table must be filled before the first command
    // is made.
    Attributes().AddForColor(ColorValue::Gray(0.3f));
    Attributes().AddFillStroke(ColorValue::Gray(0.6f), ColorValue::Gray(0), 2);
}

std::vector<Object3D*> SceneCommands::AllObjects(const std::function<bool(const Object3D&)>& isWanted)
{
    std::vector<Object3D*> all;
    window->scene->Visit([&](Object3D& object) {
        // The scene at the root has no parent and is left out, so that it never becomes the target
        // of a command.
        if (object.parent && isWanted(object))
            all.push_back(&object);
        return kVisitParts;
    });
    return all;
}

Object3D* SceneCommands::AnyOfType(int type)
{
    // Type 0 accepts every object. Callers must expect null, since undoing or replacing can leave
    // no object of a type.
    return OneOf(AllObjects([type](const Object3D& object) { return type == 0 || object.GetType() == type; }));
}

Object3D* SceneCommands::AnyMadeBy(GeneratorKind kind)
{
    // Objects that no generator made may have no extension, so its presence is tested before its
    // kind is read.
    return OneOf(
        AllObjects([kind](const Object3D& object) { return object.extension && object.extension->kind == kind; }));
}

std::unique_ptr<ArtList> SceneCommands::SomeArt()
{
    auto list = std::make_unique<ArtList>();
    // When Chance(10) hits, the list stays empty, so commands also meet art without members;
    // otherwise it gets one or two squares.
    for (int i = Chance(10) ? 0 : 1 + Below(2); i > 0; i--) {
        Art* const square = NewSquare(Between(5, 60), Between(5, 60));
        square->SetAttrIndex(&Attributes(), Below(3), false);
        // Locked is drawn only where hidden was not, so no square gets both flags here.
        square->SetFlags(Chance(5) ? kArtHidden : Chance(5) ? kArtLocked : 0u);
        list->Append(square);
    }
    return list;
}

void SceneCommands::SelectSomething()
{
    window->scene->Select(0, 0);
    for (int i = Below(3); i > 0; i--) {
        if (Object3D* const object = AnyOfType(0)) {
            object->Select(1, 0);
            // The objects around must follow the change: a snapshot reports a group whose selected
            // state differs from that of its children.
            object->ChildSelectionChanged(0, nullptr);
        }
    }
    for (int i = Below(4); i > 0; i--) {
        // The cast is valid because the lookup accepts this type alone, and a null stays null
        // through it.
        if (const GObject* const solid = static_cast<GObject*>(AnyOfType(kTypeGObject))) {
            Surface3D* const surface = solid->surfaces[Below(solid->surfaces.Count())];
            surface->Select(1, 0);
            surface->ChildSelectionChanged(0, nullptr);
        }
    }
    window->RecordSelection();
}

Command* SceneCommands::NewBuildingCommand()
{
    Scene3D& scene = *window->scene;
    // Art is left out only if there is an old object to rebuild. Without one there is always a
    // list, though it may be empty.
    const auto request = [&](Object3D* old) {
        return ReplaceObjectCommand::Request{nullptr, scene, view, old, old && Chance(50) ? nullptr : SomeArt(),
                                             "built"};
    };
    // Mostly an object of the same generator is built anew, but sometimes placed art is turned
    // into a solid.
    const auto oldObject = [&](GeneratorKind kind) {
        return Chance(20) ? AnyOfType(kTypeArtGObject) : AnyMadeBy(kind);
    };
    const auto sizes = [&](GeneratorKind kind) {
        return std::make_unique<ParamExtension>(kind, 0, SomeVector(), SomeVector());
    };
    // These are makers and not ready commands, so only the chosen one allocates anything or draws
    // random numbers.
    const std::function<Command*()> makers[] = {
        [&] { return new CreateBoxCommand(nullptr, scene, sizes(kGeneratorBox), AnyMadeBy(kGeneratorBox), "box"); },
        [&] { return new CreateSphereCommand(nullptr, scene, sizes(kGeneratorSphere)); },
        [&] { return new CreateConeCommand(nullptr, scene, sizes(kGeneratorCone), AnyMadeBy(kGeneratorCone), "cone"); },
        [&] { return new CreateCylinderCommand(nullptr, scene, sizes(kGeneratorCylinder)); },
        [&] {
            auto settings = std::make_unique<RefExtension>(Chance(50));
            settings->depth = Between(1, 4);
            std::unique_ptr<ArtList> bevel(Chance(30) ? NewArtList({NewPath("0 0 m 5 10 L")}) : nullptr);
            return new ExtrudeCommand(request(oldObject(kGeneratorExtrude)), std::move(settings), std::move(bevel));
        },
        [&] {
            Object3D* const old = oldObject(kGeneratorRevolve);
            // A clone keeps what is not set below, such as the profile and the axis, and leaves
            // the record of the old object untouched until the command is done.
            std::unique_ptr<ArtExtension> settings(
                old && old->extension ? static_cast<ArtExtension&>(*old->extension).Clone() : new ArtExtension);
            settings->caps = Chance(50);
            settings->angle = Chance(50) ? 360 : 100;
            return new RevolveCommand(request(old), std::move(settings));
        },
        [&] {
            ArtGObject* const old = static_cast<ArtGObject*>(Chance(50) ? AnyOfType(kTypeArtGObject) : nullptr);
            return new CommitArtGObjectCommand(scene, old, old && Chance(20) ? nullptr : SomeArt(), SomeVector(),
                                               "art");
        },
    };
    return makers[Below(static_cast<int>(std::size(makers)))]();
}

Command* SceneCommands::NewPaste(Object3D* reference)
{
    Scene3D* const source = NewScene({NewCube("a"), NewPlacedArt("p", {NewSquare(0, 0)})}).release();
    // The colour goes into the table of the source, so pasting also has to deal with paint from a
    // foreign table.
    source->children[0]->SetAttrIndex(nullptr, source->attributeTable->AddForColor(ColorValue::Gray(Between(0, 1))),
                                      false);
    const PasteObjectsCommand::Where where{reference, Placement(Below(3)), Chance(50) ? &view : nullptr};
    Command* const paste = new PasteObjectsCommand(*window->scene, *source, where);
    // Comes after the command is built, which needs the scene alive while it is constructed.
    source->Release();
    return paste;
}

Command* SceneCommands::NewOtherCommand()
{
    Scene3D& scene = *window->scene;
    Object3D* const any = AnyOfType(0);
    const auto map = [&]() -> Command* {
        GObject* const solid = static_cast<GObject*>(AnyOfType(kTypeGObject));
        if (!solid)
            return nullptr;
        Surface3D* const surface = solid->surfaces[Below(solid->surfaces.Count())];
        MapArtworkCommand::FaceRects rects;
        rects.fill({0, 0, 100, 80});
        return new MapArtworkCommand(scene, *solid, surface, SomeArt(), Chance(20), rects, surface->GetMapMode());
    };
    // Mapping stands here twice, so two of nine draws choose it. Its maker answers null when the
    // scene has no solid left, as the renaming one does without an object.
    const std::function<Command*()> makers[] = {
        map,
        map,
        [&] { return new MoveCommand(scene, SomeVector()); },
        [&] { return new BringToFrontCommand(scene, 1 << Below(6)); },
        [&] { return new SendToBackCommand(scene, 1 << Below(6)); },
        [&] { return NewPaste(Chance(50) ? any : nullptr); },
        [&] { return new DropCommand(*window, any, Placement(Below(3))); },
        [&] { return any ? new RenameCommand(*any, "renamed") : nullptr; },
        [&] {
            auto lights = std::make_unique<OwningList<Light>>();
            lights->Append(Light::New());
            (*lights)[0]->position = SomeVector();
            return new SetLightsCommand(scene, std::move(lights));
        },
    };
    return makers[Below(static_cast<int>(std::size(makers)))]();
}

} // namespace

std::unique_ptr<RandomCommands> CommandsOnScene(unsigned seed)
{
    return std::make_unique<SceneCommands>(seed);
}
