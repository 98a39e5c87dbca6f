#pragma once

#include "App/Commands/Structure/TreeEditCommand.h"

#include <string>

class ArtGObject;

// An object window hands its artwork to the scene. Without an object, one is made of it with that name, its centre
// at the position, and lies on top. Without art, the object is removed.
class CommitArtGObjectCommand : public TreeEditCommand {
public:
    CommitArtGObjectCommand(Scene3D& scene, ArtGObject* object, std::unique_ptr<ArtList> art, const Vector3& position,
                            std::string name);

    int Do() override;
    int Undo() override;
    int Redo() override;

private:
    void HandOverWindows(bool isUndone) override;
    int Prepare();
    void Install();
    void ExchangeArt();

    ArtGObject* object;
    const bool updates;
    const Vector3 position;
    const std::string name;

    // What the object has not got at present.
    std::unique_ptr<ArtList> art;
    std::unique_ptr<ArtList> replacementArt;
    uint32_t hiddenOrLocked = 0;
};
