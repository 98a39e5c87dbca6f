/*
 * Manages a pattern's tile artwork and its lifetime, which ends when Release gives back the last
 * reference.
 */
#include "App/Art/Paint/Pattern.h"

#include "App/Art/Groups/ArtGroup.h"

#include <cstring>

Pattern::Pattern(const char* text)
{
    // At most 255 characters, which leaves room for the closing zero.
    const std::size_t length = strnlen(text, sizeof name - 1);
    std::memcpy(name, text, length);
    name[length] = 0;
}

Pattern* Pattern::Clone() const
{
    Pattern* const copy = new Pattern(name);
    if (!copy)
        return nullptr;
    copy->tileBounds = tileBounds;
    copy->tileMatrix = tileMatrix;
    if (artwork && !(copy->artwork = static_cast<ArtGroup*>(artwork->Clone()))) {
        // The copy's only reference, so this deletes it; the destructor is private.
        copy->Release();
        return nullptr;
    }
    return copy;
}

Pattern* Pattern::Retain()
{
    ++refCount;
    return this;
}

void Pattern::Release()
{
    if (--refCount == 0)
        delete this;
}

bool Pattern::CreateArt()
{
    DeleteArt();
    artwork = new ArtGroup;
    return artwork;
}

void Pattern::DeleteArt()
{
    delete artwork;
    artwork = nullptr;
}
