/*
 * Holds the tables in which the four primitives differ, and the code that reads them. A form ties
 * a kind and a tool to dialog items, a size check, a drag and a command class, the last two as
 * template instances behind plain function pointers. Size fields convert between what the user
 * enters and the extents on the axes. NewCommand packs kind, mode, centre and size into the record
 * that goes to the command.
 */
#include "App/Dialog/Solids/PrimitiveForm.h"

#include "App/Commands/Solids/CreatePrimitiveCommand.h"
#include "App/Dialog/Solids/PrimitiveDialog.h"
#include "App/Document/Window/DocumentWindow.h"
#include "App/Framework/Application/Tools.h"
#include "App/Views/Feedback/PrimitiveFeedback.h"
#include "Resources/Dialogs/SolidsItems.h"
#include "Resources/ResourceIds.h"
#include "Resources/StringIds.h"

#include <algorithm>
#include <bit>

namespace {

using enum SizeField::Axes;
using enum SizeField::Measure;

constexpr float kSmallestDiameter = 1; // points

// In these tables the order counts: the first field of a mode gets the focus when the dialog opens
// in it, and the remembered values belong to the fields by position.
constexpr SizeField kBoxSizes[] = {
    {kBoxCubeSize, kBoxCubeSizeLabel, kLinkedSizes, kX | kY | kZ, kExtent, 100, kRangeSize},
    {kBoxWidth, kBoxWidthLabel, kFreeSizes, kX, kExtent, 100, kRangeWidth},
    {kBoxHeight, kBoxHeightLabel, kFreeSizes, kY, kExtent, 100, kRangeHeight},
    {kBoxDepth, kBoxDepthLabel, kFreeSizes, kZ, kExtent, 100, kRangeDepth},
};
constexpr SizeField kSphereSizes[] = {
    {kSphereRadius, kSphereRadiusLabel, kLinkedSizes, kX | kY | kZ, kRadius, 50, kRangeRadius},
    {kSphereRadiusX, kSphereRadiusXLabel, kFreeSizes, kX, kRadius, 50, kRangeRadius},
    {kSphereRadiusY, kSphereRadiusYLabel, kFreeSizes, kY, kRadius, 50, kRangeRadius},
    {kSphereRadiusZ, kSphereRadiusZLabel, kFreeSizes, kZ, kRadius, 50, kRangeRadius},
};
// Linked here means one radius for x and z. The height has a field of its own in both modes.
constexpr SizeField kConeSizes[] = {
    {kConeHeight, kConeHeightLabel, kLinkedSizes, kY, kExtent, 50, kRangeHeight},
    {kConeRadius, kConeRadiusLabel, kLinkedSizes, kX | kZ, kRadius, 50, kRangeRadius},
    {kConeOvalHeight, kConeOvalHeightLabel, kFreeSizes, kY, kExtent, 50, kRangeHeight},
    {kConeRadiusX, kConeRadiusXLabel, kFreeSizes, kX, kRadius, 50, kRangeRadius},
    {kConeRadiusZ, kConeRadiusZLabel, kFreeSizes, kZ, kRadius, 50, kRangeRadius},
};

constexpr PrimitiveForm::Items kBoxItems = {kBoxCubeButton, kBoxFreeButton, kBoxNameLabel, kBoxName, kBoxSizes};
constexpr PrimitiveForm::Items kSphereItems = {kSphereRoundButton, kSphereOvalButton, kSphereNameLabel, kSphereName,
                                               kSphereSizes};
// Cone and cylinder share these items, so their two templates have to number them alike.
constexpr PrimitiveForm::Items kConeItems = {kConeRoundButton, kConeOvalButton, kConeNameLabel, kConeName, kConeSizes};

// Extents are only compared with zero, so a negative one passes.
bool MakesBox(const Vector3& size)
{
    return size.x != 0 && size.y != 0 && size.z != 0;
}

bool MakesSphere(const Vector3& size)
{
    return size.x >= kSmallestDiameter && size.y >= kSmallestDiameter;
}

bool MakesCone(const Vector3& size)
{
    // The diameter has to reach one point, while the height may be negative or tiny, just not
    // zero.
    return size.x >= kSmallestDiameter && size.y != 0;
}

// Gives every feedback class the same signature for the table. The centre and size are read only
// after Track has succeeded.
template<class Feedback>
std::optional<PrimitiveForm::Extent> Drag(DocumentWindow& document, const IntPoint& press)
{
    Feedback feedback;
    if (!feedback.Track(document, press, document.DeviceToScene(press)))
        return std::nullopt;
    return PrimitiveForm::Extent{feedback.centre, feedback.size};
}

// Does the same for the command classes, and moves the record on to the command.
template<class Kind>
Command* Make(DocumentWindow& document, std::unique_ptr<ParamExtension> record, Object3D* object,
              const std::string& name)
{
    return document.NewCommand<Kind>(&document, *document.scene, std::move(record), object, name);
}

constexpr PrimitiveForm kForms[] = {
    {kGeneratorBox, kBoxTool, kTemplateBox, kBoxItems, true, MakesBox, Drag<BoxFeedback>, Make<CreateBoxCommand>},
    {kGeneratorSphere, kSphereTool, kTemplateSphere, kSphereItems, true, MakesSphere, Drag<SphereFeedback>,
     Make<CreateSphereCommand>},
    {kGeneratorCone, kConeTool, kTemplateCone, kConeItems, false, MakesCone, Drag<ConeFeedback>,
     Make<CreateConeCommand>},
    {kGeneratorCylinder, kCylinderTool, kTemplateCylinder, kConeItems, false, MakesCone, Drag<CylinderFeedback>,
     Make<CreateCylinderCommand>},
};

} // namespace

float SizeField::ValueFor(const Vector3& size) const
{
    // The lowest set bit is the axis: kX | kZ is 5 and gives axis 0, kZ is 4 and gives axis 2. An
    // extent of 80 on a radius field thus becomes 40. `axes` must not be 0, or the index would be
    // out of range.
    return size[std::countr_zero(static_cast<unsigned>(axes))] / static_cast<float>(measure);
}

const PrimitiveForm& PrimitiveForm::OfKind(GeneratorKind kind)
{
    return *std::ranges::find(kForms, kind, &PrimitiveForm::kind);
}

const PrimitiveForm& PrimitiveForm::OfTool(int32_t tool)
{
    return *std::ranges::find(kForms, tool, &PrimitiveForm::tool);
}

// Only a field with several axes can fail here, as one with a single axis gets its own extent
// back. A box of 30 x 30 x 30 is linked. With 30 x 40 x 30 the cube field takes 30 from x, y
// differs, and the answer is free sizes.
PrimitiveMode PrimitiveForm::ModeFor(const Vector3& size) const
{
    for (const SizeField& field : items.sizes)
        for (int axis = 0; axis < 3; ++axis)
            if (field.Gives(axis) && size[axis] != field.ValueFor(size) * static_cast<float>(field.measure))
                return kFreeSizes;
    return kLinkedSizes;
}

Command* PrimitiveForm::NewCommand(DocumentWindow& document, PrimitiveMode mode, const Extent& extent, Object3D* object,
                                   const std::string& name) const
{
    std::unique_ptr<ParamExtension> record(new ParamExtension(kind, mode, extent.centre, extent.size));
    if (!record) {
        userInterface->NoMemoryAlert();
        return nullptr;
    }
    // This is the same editor that FindEditorOfGenerator gives for the primitives.
    record->editCallback = PrimitiveDialog::OpenForEdit;
    return makeCommand(document, std::move(record), object, name);
}
