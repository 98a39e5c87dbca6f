#pragma once

#include "App/Render/Items/RenderItem.h"

// The projected faces of the objects that are rendered together. It owns them. Runs inside a FailureTrap.
class RCFList : public OwningList<RenderItem> {
public:
    void Add(std::unique_ptr<RenderItem> item);

    // Puts the items in the order in which they must be painted. What is wholly covered may go; where no order is
    // right, faces are cut out of others.
    void ResolveHidden(const Camera& camera, const PaintAttributeTable& attributes);

    // Moves the art that the items have built to the output, as one object: a group, unless there is just one.
    void CollectArt(ArtList& output);

private:
    static void AddObjectItems(RenderItem& item, ArtList& target);
};
