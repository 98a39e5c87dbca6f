#pragma once

#include "App/Commands/Paint/AppendedAttributes.h"
#include "App/Commands/Paint/MergedColors.h"
#include "App/Commands/Placement.h"
#include "App/Commands/Structure/TreeEditCommand.h"

#include <optional>

// Inserts copies of the objects of another scene, with their paint, under names of their own, and selects them.
class PasteObjectsCommand : public TreeEditCommand {
public:
    struct Where {
        Object3D* reference = nullptr; // without one, they come to lie on top
        Placement placement = kPlaceInto;
        // With a view they are moved to the pixel of the drop, or else to its middle.
        CameraMapping* view = nullptr;
        std::optional<Point2D> dropPoint = std::nullopt;
    };

    // It takes a reference to the source.
    PasteObjectsCommand(Scene3D& scene, Scene3D& source, const Where& where);
    ~PasteObjectsCommand() override { source.Release(); }

    int Do() override;
    int Undo() override;
    int Redo() override;

private:
    int PlanCopies();
    int CopyPaint(OwningList<ColorValue>& customColors);
    void MoveIntoView();

    Scene3D& source;
    const Where where;
    AppendedAttributes attributes;
    MergedColors colors;
    PtrList<Art> tiles;         // of the patterns among them
    int32_t firstAttribute = 0; // where the copies believe the source's attributes to be
};
