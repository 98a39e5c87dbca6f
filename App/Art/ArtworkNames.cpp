#include "App/Art/Artwork.h"

#include "App/Art/ObjectNames.h"
#include "App/System/Failure.h"

#include <string_view>
#include <unordered_set>

namespace {

// Visits the names of all objects but one, as FindByName looks at them, until the visitor answers true.
template<class Visitor>
bool VisitNames(const ArtList& list, const Art* except, Visitor visitor)
{
    return list.FirstAnswer([&](const Art& art) {
        return (&art != except && art.GetName() && visitor(art.GetName())) ||
               (art.GetType() == kTypeArtGroup &&
                VisitNames(static_cast<const ArtGroup&>(art).children, except, visitor));
    });
}

// Counts on from the name until no other object has it.
void MakeFree(std::string& name, const ArtList& list, const Art* owner)
{
    if (!VisitNames(list, owner, [&name](const char* other) { return name == other; }))
        return;
    std::unordered_set<std::string_view> taken;
    VisitNames(list, owner, [&taken](const char* other) {
        taken.insert(other);
        return false;
    });
    while (taken.contains(name))
        AppendNumberToName(name);
}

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

} // namespace

std::string Artwork::MakeUniqueName(Art* object, int text)
{
    if (object && object->GetType() == kTypeArtwork)
        return {};
    std::string name;
    const int failure = FailureTrap::Run([&] {
        if (object && !object->GetName()) {
            name = LoadObjectName(NameTextOf(*object));
            return;
        }
        name = object ? object->GetName() : DefaultObjectName(text, 1);
        MakeFree(name, children, object);
    });
    if (failure)
        return {};
    if (object)
        object->SetName(name.c_str());
    return name;
}

void Artwork::NameSelectedArt()
{
    ForEachOfType(
        [this](Art& art) {
            if (art.IsSelected())
                MakeUniqueName(&art, 0);
            return 0;
        },
        0);
}
