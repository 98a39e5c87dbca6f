#include "App/Commands/CommandTarget.h"

#include "App/Art/Artwork.h"
#include "App/Scene/Objects/Scene3D.h"

BaseObject& CommandTarget::Root() const
{
    if (scene)
        return *scene;
    return *artwork;
}
