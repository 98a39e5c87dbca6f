/*
 * Paints the selection by copying table entries, changing the wanted fields in the copies, and
 * pointing the selected parts at them. Do saves the old paint, numbers the entries to copy,
 * appends the copies, paints, and only then compares; if nothing looks different, it puts
 * everything back and refuses. In a scene, placed artwork also gets art prepared for its new
 * paint, which is exchanged with what it has. Undo reverses these steps, and Redo runs Do again
 * with the copies that were made at first. The saved paint of single pieces of art is a plain list
 * without pointers, so it must be read in the order in which it was written.
 */
#include "App/Commands/Paint/ApplyMaterialCommand.h"

#include "App/Art/Artwork.h"
#include "App/Art/Lists/PreparedArt.h"
#include "App/Commands/Workspace.h"
#include "App/Scene/Objects/ArtGObject.h"
#include "App/Scene/Objects/Scene3D.h"
#include "App/System/Failure.h"

#include <algorithm>
#include <unordered_map>
#include <utility>

constexpr uint32_t kPaintFlags = kArtPainted | kArtHasWidth;

// A tint is taken only by what has one.
static void TakeInks(ColorValue& color, const ColorValue& wanted, uint32_t inks)
{
    if (wanted.kind == kColorCustom) {
        if (color.kind == kColorCustom)
            color.tint = wanted.tint;
        return;
    }
    // The inks that are not wanted must have values to keep, so the colour is first turned into
    // one of four inks.
    color.ToProcess();
    // The bit moves along with the inks: 0x100 for cyan, 0x200 for magenta, 0x400 for yellow and
    // 0x800 for black.
    uint32_t bit = kCyanBit;
    for (float ColorValue::*const ink : {&ColorValue::c, &ColorValue::m, &ColorValue::y, &ColorValue::k}) {
        if (inks & bit)
            color.*ink = wanted.*ink;
        bit <<= 1;
    }
}

// A part keeps its pattern while the kind of its colour stays.
int ApplyMaterialCommand::TakeColor(ColorSlot slot, ColorValue& color, const ColorValue& wanted) const
{
    if (sourceIndex != kPerPart)
        return color.AssignFrom(wanted);
    // Brings the bits of this slot down to those of kAllInks. For a slot numbered 1 the shift is
    // 5, so 0x2000 becomes 0x100, its cyan.
    const uint32_t inks = fields >> (kInksPerColor * slot) & kAllInks;
    // A gray has just one tone to give, and a part without colour has no other inks to keep. In
    // both cases the wanted colour is taken whole, as it is when the fields name no ink or all of
    // them.
    const bool areForAll = wanted.kind == kColorGray || (wanted.kind == kColorProcess && color.kind == kColorNone);
    if (inks && inks != kAllInks && !areForAll) {
        TakeInks(color, wanted, inks);
        return 0;
    }
    // A custom colour is assigned whole, even to another custom colour.
    if (color.kind != wanted.kind || color.kind == kColorCustom)
        return color.AssignFrom(wanted);
    color.TakeComponents(wanted);
    color.tint = wanted.tint;
    return 0;
}

static void TakeSettings(PaintAttribute& paint, const PaintAttribute& material, uint32_t fields)
{
    if (fields & kMaterialShader)
        paint.SetShader(material.GetShader());
    if (fields & kMaterialAmbient)
        paint.ka = material.ka;
    if (fields & kMaterialReflection) {
        paint.kd = material.kd;
        paint.ks = material.ks;
    }
    if (fields & kMaterialExponent)
        paint.Sp = material.Sp;
    if (fields & kMaterialBlends)
        paint.SetBlends(material.GetBlends());
    if (fields & kMaterialLineWidth)
        paint.lineWidth = material.lineWidth;
}

// All art in the selected children of an artwork, or in the selected placed artwork of a scene.
static void ForEachArtInSelection(const CommandTarget& target, const std::function<void(Art&)>& visit)
{
    // SavePaint, HasRepainted and RestorePaint all walk through here, and match art and saved
    // paint by position alone. Whatever changes the order or the number of visits between them
    // gives art the paint of its neighbour.
    const ArtVisitor visitor = [&visit](Art& art) {
        visit(art);
        return 0;
    };
    if (target.artwork) {
        for (Art* art : target.artwork->children)
            if (art->IsSelected())
                art->ForEachOfType(visitor, 0);
        return;
    }
    const auto visitPlaced = [&visitor](Object3D& object) {
        if (object.GetType() != kTypeArtGObject)
            return kVisitParts;
        const ArtGObject& placed = static_cast<ArtGObject&>(object);
        // Either list may be null. The replacement is painted and saved along with the source.
        for (const ArtList* list : {placed.sourceArt, placed.replacementArt})
            for (int32_t i = 0; list && i < list->Count(); i++)
                (*list)[i]->ForEachOfType(visitor, 0);
        return kVisitNext;
    };
    target.scene->Visit(visitPlaced, {.onlySelected = true});
}

ApplyMaterialCommand::ApplyMaterialCommand(CommandTarget target, PaintAttributeTable& table,
                                           const PaintAttribute& material, uint32_t fields, int32_t sourceIndex)
    : NamedCommand(kUndoApplyMaterial, kCmdUndoable | kCmdMaterialsChanged),
      target(target),
      material(material),
      fields(fields),
      sourceIndex(sourceIndex),
      appended(table)
{
}

int ApplyMaterialCommand::Do()
{
    // Saved anew on each run, so that a Redo goes back to the paint it has found, not to that of
    // the first time.
    if (SavePaint())
        return 1;
    if (oldIndexes.IsEmpty())
        return kCommandRefused;

    IntList sources;
    if (NumberSources(sources, newIndexes))
        return 1;
    // The copies are made once. A Redo appends the same objects again, or finds them still in the
    // table.
    const bool isRedone = appended.Count() > 0;
    if (!isRedone && AppendPaintFrom(sources))
        return 1;
    if (appended.Append())
        return 1;

    // Until now these were numbers of copies, counted from 0. With First() 12 and 3 copies, 0, 1
    // and 2 become 12, 13 and 14. A Redo counts the numbers anew while the copies stay, so a
    // number beyond them gets the last copy.
    for (int32_t& index : newIndexes)
        index = appended.First() + std::min(index, appended.Count() - 1);
    Paint(newIndexes);
    const int32_t indexForNext = appended.First() + entryForNext;
    // The selection has to be painted by now, for HasRepainted looks at the art itself. A Redo
    // counts as new without comparing.
    const bool isNew = isRedone || !IsLike(appended.table.currentIndex, indexForNext) || HasRepainted(newIndexes);
    if (const int failure = isNew ? PreparePlacedArt() : kCommandRefused) {
        // The old paint goes back first, since Withdraw expects that the command's own objects
        // have let go of the entries. The current index has not been moved yet, so it does not
        // hold them either.
        RestorePaint();
        appended.Withdraw();
        return failure;
    }
    // Nothing from here on can fail, so there is nothing more to take back.
    ExchangePlacedArt();
    if (!placements.empty())
        SetFlags(kCmdObjectsChanged); // strokes come and go
    oldCurrentIndex = std::exchange(appended.table.currentIndex, indexForNext);
    TellWindows(oldIndexes, newIndexes);
    return 0;
}

// What is made next gets the first of them, but without dashes: if need be, that is one more.
int ApplyMaterialCommand::AppendPaintFrom(const IntList& sources)
{
    for (const int32_t source : sources)
        if (appended.Add(NewAttributeFrom(source)))
            return 1;
    // Without dashes entryForNext stays 0, the copy for the first selected part. With them, after
    // two copies numbered 0 and 1, the one without dashes becomes number 2.
    if (appended.table[sources[0]].DashCount() == 0)
        return 0;
    entryForNext = appended.Count();
    PaintAttribute* const undashed = NewAttributeFrom(sources[0]);
    if (undashed)
        undashed->SetDash(0, nullptr, 0);
    // Null, for want of memory, is passed on too: Add answers 1 for it.
    return appended.Add(undashed);
}

bool ApplyMaterialCommand::IsLike(int32_t index, int32_t other) const
{
    return appended.table[index].Equals(appended.table[other]);
}

// Whether anything looks different from how SavePaint has found it.
bool ApplyMaterialCommand::HasRepainted(const IntList& indexes)
{
    // Lists of different length count as repainted as well.
    bool isRepainted = !std::ranges::equal(oldIndexes, indexes, [this](int32_t a, int32_t b) { return IsLike(a, b); });
    oldArtPaint.SetCursor(0);
    ForEachArtInSelection(target, [&](const Art& art) {
        const ArtPaint before = oldArtPaint.Current();
        isRepainted |= before.flags != (art.flags & kPaintFlags) || !IsLike(before.index, art.GetAttrIndex());
        oldArtPaint.StepCursor();
    });
    return isRepainted;
}

int ApplyMaterialCommand::Undo()
{
    // The saved paint belongs to the art that was placed before Do. It must be back in its objects
    // before RestorePaint walks them, or the list would be read against other art.
    ExchangePlacedArt();
    RestorePaint();
    // The table may have become shorter since, and then the old index is not put back. This comes
    // before Withdraw, which keeps the entries while the current index is among them.
    if (oldCurrentIndex < appended.table.Count())
        appended.table.currentIndex = oldCurrentIndex;
    // With placed artwork the entries stay in the table, even if nothing else needs them.
    if (!TellWindows(newIndexes, oldIndexes))
        appended.Withdraw();
    workspace->RefreshPalette(FollowingPalette::kColor);
    return 0;
}

int ApplyMaterialCommand::Redo()
{
    const int failure = Do();
    workspace->RefreshPalette(FollowingPalette::kColor);
    return failure;
}

int ApplyMaterialCommand::SavePaint()
{
    oldIndexes.Clear();
    oldArtPaint.Clear();
    int failure = target.scene ? target.scene->CollectAttrIndexes(oldIndexes, true)
                               : target.artwork->CollectAttrIndexes(oldIndexes, true);
    ForEachArtInSelection(target, [&](const Art& art) {
        // The walk cannot be stopped from here, so failures are gathered and answered at the end.
        failure |= oldArtPaint.Append({art.GetAttrIndex(), art.flags & kPaintFlags});
    });
    return failure;
}

void ApplyMaterialCommand::RestorePaint()
{
    // Painting by parts comes first, and the saved values of each piece of art then correct it
    // where its paint differed from its part's.
    Paint(oldIndexes);
    oldArtPaint.SetCursor(0);
    ForEachArtInSelection(target, [this](Art& art) {
        const ArtPaint paint = oldArtPaint.Current();
        // A group gets back only its flags, but it has its place in the list like other art, so
        // the cursor steps for it too.
        if (art.GetType() != kTypeArtGroup)
            art.SetAttrIndex(nullptr, paint.index, false);
        art.flags = (art.flags & ~kPaintFlags) | paint.flags;
        oldArtPaint.StepCursor();
    });
}

// Lists the entries of which copies are made, and for each part which of them it gets. Placed artwork gets one for each
// of its paints, also where these are alike: by them its windows find back to the old ones.
int ApplyMaterialCommand::NumberSources(IntList& sources, IntList& numbers) const
{
    numbers.Clear();
    // With room for all, the Append at the end of the loop needs no check.
    if (numbers.Reserve(oldIndexes.Count()))
        return 1;
    const bool hasPlacedArt = target.scene && !oldArtPaint.IsEmpty();
    std::unordered_map<int32_t, int32_t> numberOf;
    for (const int32_t old : oldIndexes) {
        const int32_t source = sourceIndex == kPerPart ? old : sourceIndex;
        // Parts with old entries 4, 7, 4 get numbers 0, 1, 0, and per part the sources are 4 and
        // 7. With the single source 3 there is one copy, and all get 0; but with placed artwork
        // the old entry is the key, which gives sources 3, 3 and numbers 0, 1, 0.
        const auto [entry, isNew] = numberOf.try_emplace(hasPlacedArt ? old : source, sources.Count());
        if (isNew && sources.Append(source))
            return 1;
        numbers.Append(entry->second);
    }
    return 0;
}

PaintAttribute* ApplyMaterialCommand::NewAttributeFrom(int32_t source) const
{
    // Held here so that a colour that fails frees the half-made copy. The caller gets it only when
    // it is complete.
    std::unique_ptr<PaintAttribute> paint(appended.table[source].Clone());
    if (!paint || ((fields & kMaterialFill) && TakeColor(kFillSlot, paint->fillColor, material.fillColor)) ||
        ((fields & kMaterialStroke) && TakeColor(kStrokeSlot, paint->strokeColor, material.strokeColor)) ||
        ((fields & kMaterialShade) && TakeColor(kShadeSlot, paint->shadeColor, material.shadeColor)))
        return nullptr;
    TakeSettings(*paint, material, fields);
    // It comes after TakeSettings, so it wins over a shader that the fields name.
    if (sourceIndex == kPerPart && (fields & (kMaterialReflection | kMaterialExponent))) // or the change would not show
        paint->SetShader(kShadePhong);
    return paint.release();
}

void ApplyMaterialCommand::Paint(IntList& indexes) const
{
    indexes.SetCursor(0);
    if (target.scene)
        target.scene->TakeAttrIndexes(&appended.table, indexes, true);
    else
        target.artwork->TakeAttrIndexes(&appended.table, indexes, true);
}

// --- Placed artwork shows areas only, so those of its strokes follow their paint

int ApplyMaterialCommand::PreparePlacedArt()
{
    if (!target.scene || !placements.empty()) // later commands know the art that was made at first
        return 0;
    int failure = 0;
    const auto prepare = [&](Object3D& object) {
        if (object.GetType() != kTypeArtGObject)
            return kVisitParts;
        failure |= Prepare(static_cast<ArtGObject&>(object));
        return kVisitNext;
    };
    target.scene->Visit(prepare, {.onlySelected = true, .skipHidden = true, .skipLocked = true});
    // Placements that are there mean that preparing is done, so a failure must not leave some of
    // them behind.
    if (failure)
        placements.clear();
    return failure;
}

int ApplyMaterialCommand::Prepare(ArtGObject& placed)
{
    const ArtList* const drawn = placed.GetEffectiveArt();
    if (!drawn)
        return 0;
    std::unique_ptr<ArtList> art, asDrawn;
    const int failure = FailureTrap::Run([&] {
        std::unique_ptr<ArtList> copy(drawn->Clone()); // a failure frees it
        asDrawn = PrepareArt(*drawn, appended.table).Replace(copy);
        art = std::move(copy);
    });
    // Kept when the new paint needs a replacement, or when an old replacement has to go: asDrawn
    // is then null, and the exchange removes the old one. With neither, the object keeps its own
    // art.
    if (!failure && (asDrawn || placed.replacementArt))
        placements.push_back({&placed, std::move(art), std::move(asDrawn)});
    return failure;
}

void ApplyMaterialCommand::ExchangePlacedArt()
{
    // A second call reverses the first, so Do and Undo share it. What the object does not have now
    // is owned by the placement.
    for (auto& [object, art, replacementArt] : placements) {
        art.reset(object->SetArt(art.release()));
        replacementArt.reset(object->SetReplacementArt(replacementArt.release()));
    }
}

// Answers whether there is any placed artwork. Then its windows may need the new paint for good: also what was undone
// there meanwhile has it.
bool ApplyMaterialCommand::TellWindows(const IntList& from, const IntList& to) const
{
    if (!target.scene)
        return false;
    NewPaint newPaint;
    // Old entries 4, 7, 4 painted with 12, 13, 12 give 4 to 12 and 7 to 13. Undo passes the lists
    // the other way round, and 12 leads back to 4 alone, since each old paint of placed artwork
    // has its own copy.
    for (int32_t i = 0; i < from.Count(); i++)
        newPaint.emplace(from[i], to[i]);
    bool isAny = false;
    const auto tell = [&](Object3D& object) {
        if (object.GetType() != kTypeArtGObject)
            return kVisitParts;
        workspace->AppliedArtRepainted(object, newPaint);
        isAny = true;
        return kVisitNext;
    };
    target.scene->Visit(tell, {.onlySelected = true, .skipHidden = true, .skipLocked = true});
    return isAny;
}
