/*
 * Makes a path of the chosen shape within the frame, then names, paints and selects it before
 * artEdit takes it over. A failure to make or name it ends the command with the selection and
 * artwork untouched.
 */
#include "App/Commands/Paths/CreateShapeCommand.h"

#include "App/Art/Artwork.h"
#include "App/Art/ObjectNames.h"
#include "App/Art/Paint/PaintAttributeTable.h"
#include "App/Art/Paths/ArtPath.h"
#include "App/Commands/Structure/NewNames.h"
#include "App/Render/ShapePaths.h"

int CreateShapeCommand::Do()
{
    std::unique_ptr<ArtPath> path(shape == kEllipse     ? MakeEllipsePath(frame)
                                  : shape == kRectangle ? MakeRectanglePath(frame)
                                                        : MakeRoundedRectPath(frame));
    if (!path || GiveFreeName(*path, artwork, kNameOfPath))
        return 1;
    path->SetAttrIndex(&attributes, attributes.currentIndex, false);
    artwork.Select(0, 0);
    path->Select(kSelectAll, 0);
    artEdit.Add(artwork, path.release());
    return artEdit.Apply();
}
