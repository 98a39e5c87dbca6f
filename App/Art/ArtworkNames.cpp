#include "App/Art/Artwork.h"

#include "App/Art/NameSeries.h"
#include "App/Art/ObjectNames.h"
#include "App/System/Failure.h"

#include <deque>
#include <string_view>
#include <unordered_map>

namespace {

int NameTextOf(const Art& art)
{
    switch (art.GetType()) {
    case kTypeArtGroup:
        return kNameOfGroup;
    case kTypeArtCompound:
        return kNameOfCompound;
    case kTypeArtText:
        return kNameOfText;
    case kTypeRasterArt:
        return kNameOfPicture;
    default:
        return kNameOfPath;
    }
}

struct NewName {
    Art* art;
    std::string name;
};

// How often each name is in use where FindByName looks, and the names that objects are to get. The objects
// keep theirs meanwhile. Lives inside a FailureTrap.
class NamesInUse {
public:
    explicit NamesInUse(const Artwork& artwork) : artwork(artwork) { Count(artwork.children); }

    void MakeFree(std::string& name) const; // counts on until the name is not in use
    void Rename(Art& art);

    std::deque<NewName> newNames;

private:
    void Count(const ArtList& list);
    bool IsSearched(const Art& art) const;
    bool IsInUse(const std::string& name) const;

    const Artwork& artwork;
    std::unordered_map<std::string_view, int> uses;
    // How far the search for a free name has come from each name that was in use. The last object of a name
    // keeps it, so what was in use on the way still is.
    std::unordered_map<std::string_view, std::string_view> reachedFrom;
};

void NamesInUse::Count(const ArtList& list)
{
    for (const Art* art : list) {
        if (art->GetName())
            ++uses[art->GetName()];
        if (art->GetType() == kTypeArtGroup)
            Count(static_cast<const ArtGroup*>(art)->children);
    }
}

// What lies in compounds and texts is never found by its name.
bool NamesInUse::IsSearched(const Art& art) const
{
    const Art* container = art.parent;
    while (container && container->GetType() == kTypeArtGroup)
        container = container->parent;
    return container == &artwork;
}

bool NamesInUse::IsInUse(const std::string& name) const
{
    const auto use = uses.find(name);
    return use != uses.end() && use->second > 0;
}

void NamesInUse::MakeFree(std::string& name) const
{
    while (IsInUse(name))
        AppendNumberToName(name);
}

void NamesInUse::Rename(Art& art)
{
    const bool isSearched = IsSearched(art);
    std::string& name = newNames.emplace_back(NewName{&art, art.NameOrEmpty()}).name;
    if (name.empty()) {
        name = LoadObjectName(NameTextOf(art)); // the same for all of them
    } else {
        if (isSearched)
            --uses[art.GetName()];
        if (IsInUse(name)) {
            std::string_view& reached = reachedFrom[art.GetName()];
            if (!reached.empty())
                name = reached;
            MakeFree(name);
            reached = name;
        }
    }
    if (isSearched)
        ++uses[name];
}

} // namespace

std::string Artwork::MakeUniqueName(Art* object, int text)
{
    if (object && object->GetType() == kTypeArtwork)
        return {};
    std::string name;
    const int failure = FailureTrap::Run([&] {
        if (object) {
            NamesInUse names(*this);
            names.Rename(*object);
            name = names.newNames[0].name;
        } else {
            name = nameSeries ? nameSeries->Next(text) : NameSeries(*this).Next(text);
        }
    });
    if (failure)
        return {};
    if (!object)
        return name;
    object->SetName(name.c_str());
    return object->NameOrEmpty();
}

void Artwork::NameSelectedArt()
{
    std::deque<NewName> newNames;
    const int failure = FailureTrap::Run([&] {
        NamesInUse names(*this);
        ForEachOfType(
            [&](Art& art) {
                if (&art != this && art.IsSelected())
                    names.Rename(art);
                return 0;
            },
            0);
        newNames.swap(names.newNames);
    });
    if (!failure)
        for (const NewName& renamed : newNames)
            renamed.art->SetName(renamed.name.c_str());
}
