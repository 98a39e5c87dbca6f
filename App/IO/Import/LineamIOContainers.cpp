/*
 * Builds the tree of groups and compounds from their begin and end words. Containers being filled
 * stand on a stack; a finished one is taken off and placed in the one around it, or else in the
 * tile of a pattern or the resulting list. Flags and names read ahead of an object are kept until
 * it begins, and are then used up.
 */
#include "App/Art/Groups/ArtGroup.h"
#include "App/Art/Paths/ArtCompound.h"
#include "App/IO/Import/LineamIO.h"

bool LineamIO::ReadContainerOperator(int token)
{
    if (token == kLMBeginGroup || token == kLMBeginClipGroup)
        BeginGroup(token == kLMBeginClipGroup);
    else if (token == kLMEndGroup || token == kLMEndClipGroup)
        EndGroup();
    else if (token == kLMBeginCompound)
        BeginCompound();
    else if (token == kLMEndCompound)
        Place(EndCompound());
    else
        return false;
    return true;
}

// One that can't be had is only counted, so that its end is not taken for another's.
void LineamIO::Open(ArtComplex* container, uint32_t flags)
{
    std::unique_ptr<ArtComplex> made(container);
    // Once one is refused, all inside it are too, because ends arrive from the innermost outwards.
    // Two begins beyond the limit make the count 2; the next two ends bring it back to 0, and the
    // third closes a kept container. What is drawn meanwhile lands in the innermost kept one.
    if (!NoteMemory(made != nullptr) || nesting.notKept > 0 || nesting.open.size() >= kDeepestNesting) {
        ++nesting.notKept;
        return;
    }
    made->SetFlags(flags);
    GiveNextName(made.get());
    nesting.open.push_back(std::move(made));
}

std::unique_ptr<ArtComplex> LineamIO::Close()
{
    if (nesting.notKept > 0)
        --nesting.notKept;
    else if (!nesting.open.empty()) {
        std::unique_ptr<ArtComplex> container = std::move(nesting.open.back());
        nesting.open.pop_back();
        // An empty container is deleted here, and the caller gets null as for an end without a
        // begin.
        if (!container->children.IsEmpty())
            return container;
    }
    return nullptr;
}

void LineamIO::BeginGroup(bool clips)
{
    // When groups are flattened neither their begin nor their end may touch the stack, or
    // EndGroup() would close a compound instead.
    if (!(options & kImportFlattenGroups))
        Open(new ArtGroup, clips ? kArtMask : 0u);
}

void LineamIO::EndGroup()
{
    std::unique_ptr<ArtComplex> group = options & kImportFlattenGroups ? nullptr : Close();
    if (group)
        GiveDefaultName(*group, kNameOfGroup);
    Place(std::move(group));
}

void LineamIO::BeginCompound()
{
    // Only the outermost compound resets the flags; those nested in it share them.
    if (nesting.compounds++ == 0)
        nesting.compoundPaint = 0;
    Open(new ArtCompound, 0);
}

std::unique_ptr<ArtComplex> LineamIO::EndCompound()
{
    // A stray end must not reach Close(), which would take whatever container is innermost.
    if (nesting.compounds == 0)
        return nullptr;
    --nesting.compounds;
    return CloseCompound();
}

std::unique_ptr<ArtComplex> LineamIO::CloseCompound()
{
    std::unique_ptr<ArtComplex> compound = Close();
    if (!compound)
        return nullptr;
    // There is a first child, since Close() gives no empty container. It decides whether the whole
    // compound is a mask or a guide.
    compound->SetFlags(compound->children[0]->flags & (kArtMask | kArtGuide));
    GiveDefaultName(*compound, kNameOfCompound);
    GivePaint(*compound, nesting.compoundPaint);
    return compound;
}

void LineamIO::CloseContainers()
{
    // With the counts at zero each round takes one real container off the stack. It also means
    // that compounds must go through CloseCompound(), as EndCompound() would now refuse them.
    nesting.notKept = nesting.compounds = 0;
    while (OpenContainer()) {
        if (OpenContainer()->GetType() == kTypeArtCompound)
            Place(CloseCompound());
        else
            EndGroup();
    }
}

void LineamIO::Place(std::unique_ptr<Art> art)
{
    if (!art)
        return;
    // LastPlaced() makes the same choice, and the two have to agree.
    ArtComplex* const container = OpenContainer() ? OpenContainer() : nesting.tile;
    NoteMemory(!(container ? container->AppendNew(art.release()) : result->AppendNew(art.release())));
}

Art* LineamIO::LastPlaced() const
{
    const ArtComplex* const container = OpenContainer() ? OpenContainer() : nesting.tile;
    const ArtList& placed = container ? container->children : *result;
    return placed.IsEmpty() ? nullptr : placed[placed.Count() - 1];
}

void LineamIO::MarkMask()
{
    if (!currentPath)
        return;
    currentPath->SetFlags(kArtMask);
    if (ArtComplex* const container = OpenContainer())
        container->SetFlags(kArtMask);
}

// --- States and names

void LineamIO::GiveState(Art* begun)
{
    // Cleared even when nothing was begun, so that the state doesn't pass to a later object.
    const uint32_t state = std::exchange(nextState, 0);
    for (const uint32_t bit : {kArtLocked, kArtHidden}) // which contours take over one at a time
        if (begun && (state & bit))
            begun->SetFlags(bit);
    GiveNextName(begun);
}

void LineamIO::GiveNextName(Art* begun)
{
    if (begun && !nextName.empty())
        begun->SetName(nextName.c_str());
    nextName.clear();
}

void LineamIO::NameCurrentObject()
{
    const std::string name = lastString.substr(0, Scanner::kLongestToken);
    // The innermost thing under construction gets the name. A container keeps one that it has; the
    // others are renamed.
    if (openImage)
        openImage->SetName(name.c_str());
    else if (currentPath)
        currentPath->SetName(name.c_str());
    else if (openText)
        openText->SetName(name.c_str());
    else if (OpenContainer() && !OpenContainer()->GetName())
        OpenContainer()->SetName(name.c_str());
}

void LineamIO::GiveDefaultName(Art& art, ObjectNameText kind)
{
    if (art.GetName())
        return;
    // Each kind of name is loaded once and then taken from the map.
    const auto [entry, isNew] = defaultNames.try_emplace(kind);
    if (isNew)
        entry->second = LoadObjectName(kind);
    art.SetName(entry->second.c_str());
}
