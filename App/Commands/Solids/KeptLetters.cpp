/*
 * Decides whether a rebuild can use the paths kept in the old solids instead of outlining text
 * whose font is only stood in for.
 */
#include "App/Commands/Solids/KeptLetters.h"

#include "App/Art/Text/ArtText.h"
#include "App/Commands/Solids/KeptArrangement.h"

#include <algorithm>

static bool LacksFont(Art* art)
{
    const auto standsIn = [](Art& text) { return static_cast<ArtText&>(text).textFont.IsStandIn(); };
    return art->ForEachOfType(standsIn, kTypeArtText);
}

// A solid by itself knows only the whole profile.
static bool IsLetter(const Art* path)
{
    return path && path->GetType() != kTypeArtText;
}

bool TakeKeptLetters(const ArtList& profile, Object3D& old, ArtList& paths)
{
    if (std::ranges::none_of(profile, LacksFont))
        return false;
    std::vector<const Art*> letters;
    for (const Object3D* const solid : PartsOf(old))
        letters.push_back(PathBehind(*solid));
    // It is all or nothing: one solid without a usable path rejects the rest, before anything is
    // added to the caller's list. An empty list would pass all_of.
    if (letters.empty() || !std::ranges::all_of(letters, IsLetter))
        return false;
    for (const Art* const letter : letters)
        paths.AppendNew(letter->Clone());
    return true;
}
