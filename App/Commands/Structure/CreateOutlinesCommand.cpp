/*
 * Plans the deletion of each selected text at the artwork's top level, then adds one group of
 * cloned outlines for each text planned so. Planning leaves the tree as it is; Redo at the end of
 * Do makes the whole change. The clones are named after the text's characters, in step with its
 * buffer.
 */
#include "App/Commands/Structure/CreateOutlinesCommand.h"

#include "App/Art/Artwork.h"
#include "App/Art/Clip/WholeArt.h"
#include "App/Art/ObjectNames.h"
#include "App/Art/Text/ArtText.h"
#include "App/Commands/Structure/WholeObjects.h"

namespace {

// A code above 0xFF gives two bytes, high byte first, and a smaller one a single byte: 0x41 gives
// "A".
std::string NameOfCharacter(uint16_t code)
{
    const char lead = static_cast<char>(code >> 8);
    const char last = static_cast<char>(code);
    return lead ? std::string{lead, last} : std::string{last};
}

void NameOutlines(const ArtList& outlines, const TextBuffer& text)
{
    const std::string nameOfPath = LoadObjectName(kNameOfPath);
    int32_t next = 0;
    for (Art* outline : outlines) {
        while (next < text.Count() && text.Characters()[next]->code <= ' ') // these have no outline
            next++;
        if (!outline->GetName() && next < text.Count())
            outline->SetName(NameOfCharacter(text.Characters()[next]->code).c_str());
        // A named outline uses up its character too, or the names after it would slip by one.
        next++;
        if (outline->GetType() == kTypeArtCompound)
            for (Art* contour : AsInnerContainer(outline)->children)
                contour->SetName(nameOfPath.c_str());
    }
}

// Inside a FailureTrap.
Art* NewOutlines(const ArtText& text)
{
    auto group = std::make_unique<ArtGroup>();
    group->SetName(text.GetName());
    group->AppendClonesOf(text.children);
    NameOutlines(group->children, text.buffer);
    group->Select(1, 0);
    return LockOrHideLike(text, group.release());
}

} // namespace

int CreateOutlinesCommand::Do()
{
    KeepSelectedIf(artwork, IsFree);
    for (Art* art : artwork.children)
        if (art->IsSelected() && art->GetType() == kTypeArtText)
            artEdit.Delete(*art);
    for (const Art* text : artEdit.Deleted())
        artEdit.Add(artwork, MakeWhole([text] { return NewOutlines(static_cast<const ArtText&>(*text)); }));
    return Redo();
}
