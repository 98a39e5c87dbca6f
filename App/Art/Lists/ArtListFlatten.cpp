#include "App/Art/Groups/ArtGroup.h"
static int32_t CountObjects(const ArtList& list)
{
    int32_t count = 0;
    const ArtVisitor visitor = [&count](Art&) {
        count++;
        return 0;
    };
    for (Art* art : list)
        art->ForEachOfType(visitor, 0);
    return count;
}

int32_t ArtList::CountLeavesAll(int kind, bool counted) const
{
    int32_t count = 0;
    for (const Art* art : *this)
        count += art->CountLeaves(kind, counted);
    return count;
}

int ArtList::ExpandGroups()
{
    return FirstAnswer(
        [](Art& art) { return art.GetType() == kTypeArtGroup ? static_cast<ArtGroup&>(art).ApplyClipMask() : 0; });
}

namespace {

// Objects on their way out of a list into their leaves. However the work ends, what has come of them
// stands in the list afterwards, with what is left behind it. `leaves` has room for all of them, so that
// only the making of art can fail.
class Flattening {
public:
    Flattening(ArtList& list, ArtList& leaves) : list(list), leaves(leaves) {}
    ~Flattening()
    {
        if (current)
            leaves.Append(current);
        while (Art* art = list.PopFront())
            leaves.Append(art);
        list.MoveAllFrom(leaves);
    }

    bool Next() { return (current = list.PopFront()) != nullptr; }
    int CollectCurrent();

private:
    ArtList& list;
    ArtList& leaves;
    Art* current = nullptr;
};

int Flattening::CollectCurrent()
{
    const int32_t first = leaves.Count();
    ArtComplex* const parent = current->parent;
    ArtComplex* const container = AsInnerContainer(current);
    const int failure = current->CollectLeaves(leaves);
    for (int32_t i = first; i < leaves.Count(); i++)
        leaves[i]->parent = parent;
    if (failure)
        return failure;
    delete container;
    current = nullptr;
    return 0;
}

} // namespace

int ArtList::Flatten()
{
    ArtList leaves;
    if (leaves.Reserve(CountObjects(*this))) // no object gives more than one item
        return 1;
    Flattening work(*this, leaves);
    while (work.Next())
        if (work.CollectCurrent())
            return 1;
    return 0;
}
