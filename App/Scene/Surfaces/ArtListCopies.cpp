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
    ArtList*& copy = current->copies[&source];
    if (!copy)
        copy = source.Clone();
    if (copy)
        copy->AddReference();
    else
        current->copies.erase(&source);
    return copy;
}
