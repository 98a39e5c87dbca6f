#pragma once

#include "App/Commands/Paint/AppendedAttributes.h"
#include "App/Commands/Structure/TreeEditCommand.h"
#include "App/Scene/ParamExtension.h"
#include "App/Scene/Solids/Primitives.h"

#include <string>

// Builds a primitive around the parameters' centre `a`, of their size `b`, and selects it. It lies on top of the
// scene, or takes the place of an old one with that one's matrix, paint, mapped art and windows.
class CreatePrimitiveCommand : public TreeEditCommand {
public:
    int Do() override;
    int Undo() override;
    int Redo() override;

protected:
    using Builder = GObject* (*)(const Vector3& center, const Vector3& size, int32_t attrIndex);

    CreatePrimitiveCommand(CommandName nameId, Builder build, DocumentWindow* document, Scene3D& scene,
                           std::unique_ptr<ParamExtension> parameters, Object3D* oldObject, std::string name);

private:
    void HandOverWindows(bool isUndone) override;
    int PrepareNew();
    int TakeOverFromOld();

    const Builder build;
    DocumentWindow* const document;
    std::unique_ptr<ParamExtension> parameters; // the object's once it is built
    Object3D* const oldObject;
    GObject* newObject = nullptr;
    std::string name;
    AppendedAttributes attribute; // primitives leave the steps of their shading to the renderer
    int32_t oldCurrentIndex = 0;
};

// The document, which is only passed on, and the old object may be null. A new object without a name is named after
// its kind.
template<CommandName kName, auto kBuilder>
class CreateSolidCommand : public CreatePrimitiveCommand {
public:
    CreateSolidCommand(DocumentWindow* document, Scene3D& scene, std::unique_ptr<ParamExtension> parameters,
                       Object3D* oldObject = nullptr, std::string name = {})
        : CreatePrimitiveCommand(kName, kBuilder, document, scene, std::move(parameters), oldObject, std::move(name))
    {
    }
};

using CreateBoxCommand = CreateSolidCommand<kUndoBox, BuildBoxObject>;
using CreateSphereCommand = CreateSolidCommand<kUndoSphere, BuildSphereObject>;
using CreateConeCommand = CreateSolidCommand<kUndoCone, BuildConeObject>;
using CreateCylinderCommand = CreateSolidCommand<kUndoCylinder, BuildCylinderObject>;
