/*
 * Picks the static function that opens the editor of a generator: one dialog serves the four
 * primitives, and revolve and extrude have a palette each. A kind outside the switch gives null.
 */
#include "App/Dialog/Solids/GeneratorEditors.h"

#include "App/Dialog/Solids/ExtrudePalette.h"
#include "App/Dialog/Solids/PrimitiveDialog.h"
#include "App/Dialog/Solids/RevolvePalette.h"

ObjectExtension::EditCallback FindEditorOfGenerator(GeneratorKind kind)
{
    switch (kind) {
    case kGeneratorBox:
    case kGeneratorCone:
    case kGeneratorCylinder:
    case kGeneratorSphere:
        return PrimitiveDialog::OpenForEdit;
    case kGeneratorRevolve:
        return RevolvePalette::ShowForEdit;
    case kGeneratorExtrude:
        return ExtrudePalette::ShowForEdit;
    }
    return nullptr;
}
