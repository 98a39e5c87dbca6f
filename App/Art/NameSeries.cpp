/*
 * Gives out free names by collecting the used ones once, then counting on from the latest name of
 * each text.
 */
#include "App/Art/NameSeries.h"

#include "App/Art/ObjectNames.h"

void NameSeries::Collect(const ArtList& list)
{
    for (const Art* art : list) {
        if (art->GetName())
            inUse.insert(art->GetName());
        if (art->GetType() == kTypeArtGroup)
            Collect(static_cast<const ArtGroup*>(art)->children);
    }
}

std::string NameSeries::Next(int text)
{
    if (latest.empty())
        Collect(artwork.children);
    std::string& name = latest.try_emplace(text, DefaultObjectName(text, 1)).first->second;
    // A successful insert also reserves the name.
    while (!inUse.insert(name).second)
        AppendNumberToName(name);
    return name;
}
