/*
 * Creates the viewers of an object window and activates the artwork viewer as soon as its entry
 * exists.
 */
#include "App/PlugIn/Views/ViewHandlerSet.h"

#include "App/Framework/Application/Application.h"
#include "App/PlugIn/Views/ViewTypeHandler.h"
#include "App/PlugIn/Views/ViewTypeRegistry.h"
#include "Resources/StringIds.h"

bool ViewHandlerSet::Init(ViewWindow& owner)
{
    ViewTypeRegistry* const registry = application->viewTypeRegistry;
    // Having no registry counts as success here, unlike in DocumentViewHandlers::Init.
    return !registry || CreateEntries(owner, registry->viewers, [this](int index) {
        if (IsNamed(index, kViewNameArtwork))
            Activate(index);
    });
}

void ViewHandlerSet::SetDrawFeedback(std::function<void()> draw)
{
    if (ViewTypeHandler* const handler = ActiveHandler())
        handler->preDrawFeedback = std::move(draw);
}
