#pragma once

#include "App/Commands/Structure/TreeEditCommand.h"

class ArtGObject;

// Groups, and placed artwork that is more than one item.
bool CanBeTakenApart(const Object3D& object);

// Takes the selected groups of the top level apart; their children come to lie on top. In a scene, placed artwork
// becomes one object for each of its items, or of their members if it is one group, and children without a name keep
// the one they get after their group.
class UngroupCommand : public TreeEditCommand {
public:
    explicit UngroupCommand(CommandTarget target)
        : TreeEditCommand(kUndoUngroup, kCmdUndoable | kCmdRedrawView | kCmdRearranged, target)
    {
    }

    int Do() override;

private:
    int UngroupObjects(Scene3D& scene);
    int UngroupArt(Artwork& artwork);
    int ReleaseChildrenOf(const GGroup& group, Scene3D& scene);
    void AddPiecesOf(const ArtGObject& placed, Scene3D& scene);
};
