/*
 * Lets copies of surfaces share one clone of an art list while an ArtListCopies exists. Such
 * scopes nest, and the innermost one is used.
 */
#include "App/Scene/Surfaces/ArtListCopies.h"

#include "App/Art/Lists/ArtList.h"

#include <utility>

static ArtListCopies* current = nullptr;

ArtListCopies::ArtListCopies() : around(std::exchange(current, this))
{
}

ArtListCopies::~ArtListCopies()
{
    current = around;
    for (const auto& [source, copy] : copies)
        copy->Release();
}

ArtList* ArtListCopies::CopyOf(const ArtList& source)
{
    if (!current)
        return source.Clone();
    if (const auto known = current->copies.find(&source); known != current->copies.end()) {
        known->second->AddReference();
        return known->second;
    }
    ArtList* const copy = source.Clone();
    if (copy) {
        current->copies.emplace(&source, copy);
        // The clone's first reference stays with the map, which releases it at the end; this one
        // is the caller's.
        copy->AddReference();
    }
    return copy;
}
